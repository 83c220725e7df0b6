#pragma once
// A pass is a ladder of steps with a free track and paid ones. These rules serve the game passes and the three season
// passes alike; they read the player's records anew at each call. Steps and tracks count from 0, and track 0 is free.
#include <array>
#include <optional>
#include <string>
#include <vector>

#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "shell/Ask.h"

namespace network {
class TItem;
}

class PassData {
 public:
  enum class Kind {
    Level,         // its record holds the step reached, the tracks paid for and how many of each are claimed
    Achievements,  // each step of each track is one
    Daily,         // each step is one, with a second reward for who has paid
  };
  explicit PassData(const ResourceItem& row);
  const ResourceItem* passItem;
  Kind kind;
  std::optional<int> reached;  // of a pass that all players climb together: in place of its own level

  bool IsOpen() const;
  const network::TItem& Item() const;
  double GetUntilAt() const;  // server seconds; 0 for never

  // --- Steps
  int GetStep() const;  // how many are reached
  int GetMaxStep() const;
  bool IsReached(int step) const { return step < GetStep(); }  // from 0, in whatever order deeds were done
  bool IsPassAllComplete() const { return GetStep() >= GetMaxStep(); }
  const ResourceAchievement* GetTargetAchievement() const;  // the first that runs, else the last that is done
  std::string GetStepString(int step) const;                // from 1
  int GetStepPrice() const;                                 // in rubies; 0 when the next one is not for sale

  // --- Tracks
  int TrackCount() const;
  bool IsTrackActivated(int track) const;
  const ResourceItem* GetTrackPaidItem(int track) const;
  double GetTrackUntilAt(int track) const;
  std::string GetTrackPriceString(int track) const;
  int GetPassProgressParam(int track) const;  // how many of its rewards are taken
  const std::vector<int>& GetAchievementIDs(int track) const;

  // --- Rewards
  const AddItem* GetRewardItem(int step, int track) const;
  bool IsStepDoing(int step, int track) const;      // not reached yet, or not the next one of a season pass
  bool IsStepCompleted(int step, int track) const;  // its reward waits
  bool IsStepGotReward(int step, int track) const;
  bool HasReceivableReward() const;
  RewardClaim ClaimOf(int step, int track) const;
  std::vector<RewardClaim> GetClaims() const;  // all that wait, in the order in which they are asked for

 private:
  bool IsOfSeason() const;          // the month's or an event's
  int CountSteps(int track) const;  // that may be done; a paid track may have more than the free one
  int AchievementOf(int step, int track) const;
  bool IsRewardTaken(int step, int track) const;
  bool IsWaiting(int step, int track) const;

  std::vector<const ResourceItem*> subPaidTrackItems;
  std::vector<const ResourceAchievement*> progressAchievements;
};

int ChooseFirstPass(const std::vector<PassData>& passes);  // to be shown: one with a reward, else one that goes on

// How far all players together are on the goals of an event pass
struct SharedGoals {
  int shownLevel = 0, reached = 0;
  int64_t next = 0;
  static SharedGoals Of(const ResourceItem& pass, int64_t value);
};

// --- Season passes
enum SeasonTab { dailyTab, monthlyTab, eventTab };
const ResourceItem* GetSeasonPass(int tab);  // null when none runs
bool MonthlyPassAvailable();
const ResourceItem* GetDailyRewardBox();  // the last paid reward, for the player's level
namespace SeasonPass {
std::array<bool, 3> HasNew();  // by tab: a reward waits
}

void AskToBuyStep(Component* owner, const PassData& pass);

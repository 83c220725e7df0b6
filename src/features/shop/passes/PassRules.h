#pragma once
// A pass is a ladder of steps with a free track and paid ones. These rules serve the game passes and the three season
// passes alike; they read the player's records anew at each call. Steps and tracks count from 0, and track 0 is free.
#include <array>
#include <memory>
#include <string>
#include <vector>

#include "core/ServerMoment.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "net/messages/Names.h"
#include "shell/Ask.h"

class PassData {
 public:
  explicit PassData(const ResourceItem& row);
  virtual ~PassData() = default;
  const ResourceItem* const passItem;

  bool IsOpen() const;
  const network::TItem& Item() const;
  virtual ServerMoment GetUntilAt() const;

  // --- Steps
  virtual int GetStep() const = 0;  // how many are reached
  virtual int GetMaxStep() const = 0;
  virtual bool IsReached(int step) const = 0;  // from 0; deeds are done in any order
  bool IsPassAllComplete() const { return GetStep() >= GetMaxStep(); }
  const ResourceAchievement* GetTargetAchievement() const;  // the first that runs, else the last that is done
  std::string GetStepString(int step) const;                // from 1
  virtual bool MarksNextStep() const { return false; }      // by a line
  virtual int GetStepPrice() const;                         // in rubies; 0 when the next one is not for sale

  // --- Tracks
  virtual int TrackCount() const = 0;
  bool IsTrackActivated(int track) const;
  virtual const ResourceItem* GetTrackPaidItem(int track) const = 0;
  virtual ServerMoment GetTrackUntilAt(int track) const;
  std::string GetTrackPriceString(int track) const;
  int GetPassProgressParam(int track) const;  // how many of its rewards are taken
  virtual const std::vector<int>& GetAchievementIDs(int track) const { return passItem->achievementIDs; }

  // --- Rewards
  virtual const AddItem* GetRewardItem(int step, int track) const = 0;
  virtual bool IsStepDoing(int step, int track) const = 0;  // not reached yet, or not the next one of a season pass
  virtual bool IsStepCompleted(int step, int track) const { return IsWaiting(step, track); }  // it can be tapped
  virtual bool IsStepGotReward(int step, int track) const;
  bool HasReceivableReward() const;
  virtual RewardClaim ClaimOf(int step, int track) const = 0;
  virtual std::vector<RewardClaim> GetClaims() const;  // all that wait, in the order in which they are asked for

 protected:
  virtual bool IsPaidFor(int track) const = 0;
  virtual bool IsEarned(int step, int track) const = 0;
  virtual bool IsTaken(int step, int track) const = 0;
  virtual bool IsDoneMission(const ResourceAchievement& goal) const;
  virtual int CountRewards(int track) const { return GetMaxStep(); }
  bool IsWaiting(int step, int track) const;

  std::vector<const ResourceItem*> subPaidTrackItems;
  std::vector<const ResourceAchievement*> progressAchievements;
};
using PassPtr = std::shared_ptr<const PassData>;

PassPtr PassOf(const ResourceItem& row);
PassPtr SharedPassOf(const ResourceItem& row, int reached);  // one that all players climb together

int ChooseFirstPass(const std::vector<PassPtr>& passes);  // to be shown: one with a reward, else one that goes on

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

void AskToBuyStep(Component* owner, const PassPtr& pass);

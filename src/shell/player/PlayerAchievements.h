#pragma once
// How far the player is with achievements, missions, guides and passes, and what is to happen when that changes.
#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>

#include "data/AchievementType.h"
#include "data/Tag.h"
#include "engine/base/Upcall.h"
#include "prefs/GamePrefs.h"
#include "rules/Owner.h"
#include "shell/items/ItemRules.h"

struct ResourceAchievement;
struct ResourceMap;
namespace network {
class TAchievement;
}

using AchievementPtr = RecordPtr<network::TAchievement>;
using AchievementList = std::vector<AchievementPtr>;

class PlayerAchievements : public Owner {
 public:
  const network::TAchievement* GoalRecord(int id) const override { return GetAchievementByDataID(id).get(); }

  // Null outside of the achievement's dates, and before the server has opened it. Some are open from the start.
  const AchievementPtr& GetAchievementByDataID(int id) const;
  const AchievementPtr& GetAchievementByResource(const ResourceAchievement* row) const;  // the same by its row
  // Null only for an id without an entry in the tables.
  const AchievementPtr& GetOrCreateAchievementByDataID(int id) const;

  // --- Those that the server has sent
  const AchievementList& GetAchievementsByCategory(int category) const { return byCategory[category]; }
  const AchievementList& GetAchievementsByTag(Tag tag) const { return byTag[tag]; }
  const AchievementList& GetAchievementsByType(AchievementType type) const { return byType[type]; }

  // --- States of a goal, which is given by its id, its row or its record. It is "completed" while its reward waits.
  bool IsAchievementReady(const auto& goal) const { return StateOf(goal) == State::READY; }
  bool IsAchievementDoing(const auto& goal) const { return StateOf(goal) == State::DOING; }
  // With `checkParentAchievement` not while the goals before it lock it.
  bool IsAchievementCompleted(const auto& goal, bool checkParentAchievement = false) const {
    return StateOf(goal) == State::COMPLETED && !(checkParentAchievement && IsLockedByParent(goal));
  }
  bool IsAchievementGotReward(const auto& goal) const { return StateOf(goal) > State::COMPLETED; }
  bool IsAchievementCompletedOrGotReward(const auto& goal) const { return StateOf(goal) >= State::COMPLETED; }
  // Also while it is not open to the player.
  bool IsAchievementDisabled(const auto& goal) const { return StateOf(goal) == State::DISABLED; }

  // Whether something that an event screen shows is completed; without a name, of any screen.
  bool GetCompletedEventPopupAchievementsExist(std::string_view eventPopup = {}) const;

  // Tells the server that the player has done what only the client can see. It is told again at each login until it
  // agrees. With `verbose` the loading indicator shows meanwhile.
  void ClearAchievement(int id, bool verbose = false);

  // Takes a reward that nobody collects by hand. Ask.h fills this in.
  static inline Upcall<void(const ResourceAchievement&)> claimByItself;

  // --- What new states have brought up. The lobby finds the moment for each and then removes it.
  GameListPrefs<int> recordedShowDialogs{"RecordedShowDialogs", {.autoSave = true, .eachChain = true}};
  GameListPrefs<int> recordedLazyShowDialogs{"RecordedLazyShowDialogs",
                                             {.autoSave = true, .eachChain = true}};  // only when nothing is open
  GameListPrefs<std::string> recordedShowPopups{"RecordedShowPopups",
                                                {.autoSave = true, .eachChain = true}};  // "700304|100|Popup_Stats:2"
  std::set<int> recordedExpiringMissions;                                                // missions with a time limit

 protected:
  // With `init` it is one of a login, which brings nothing up.
  void HandleAchievementUpdated(const AchievementPtr& achievement, bool init);
  void RepeatRequests();  // see ClearAchievement

 private:
  using State = AchievementState;
  template <class Key>
  using Index = RecordIndex<Key, network::TAchievement>;

  static int StateOf(const AchievementPtr& goal);
  int StateOf(const ResourceAchievement* goal) const { return StateOf(GetAchievementByResource(goal)); }
  int StateOf(int goal) const { return StateOf(GetAchievementByDataID(goal)); }
  bool IsLockedByParent(const ResourceAchievement* goal) const;
  bool IsLockedByParent(const AchievementPtr& goal) const;
  bool IsLockedByParent(int goal) const;
  void Put(const AchievementPtr& achievement, const ResourceAchievement& data);
  void RecordScreens(const ResourceAchievement& data, int before, int state);

  std::unordered_map<int, AchievementPtr> byID;
  Index<int> byCategory;
  Index<Tag> byTag;
  Index<AchievementType> byType;
  mutable std::unordered_map<int, AchievementPtr> initial;  // of those that the server has not sent
  std::unordered_map<int, int> recordedDialogs;             // the last one of each achievement
};

// What the player has pinned to the board on the lobby; the next ones take the places of those that are done.
inline Upcall<void()> refreshBulletinBoard;  // the lobby fills this in
extern GameHashSetPrefs<int> trackedAchIDs;

// --- What screens do with an achievement

// For lists: completed ones first, rewarded ones last, each group in the order that the tables give them.
namespace Comparer {
bool Compare(const ResourceAchievement* a, const ResourceAchievement* b);  // whether `a` comes before `b`
}

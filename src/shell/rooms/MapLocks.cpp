#include "shell/rooms/MapLocks.h"

#include <algorithm>

#include "core/Clock.h"
#include "core/Localization.h"
#include "core/NumberTexts.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "rules/Entry.h"
#include "rules/Maps.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/Stats.h"

namespace {

class LockTest {
 public:
  LockTest(const MyPlayer& player, const ResourceMap& asked, bool forNavigator)
      : player(player), asked(asked), main(asked.GetMainMap()), forNavigator(forNavigator) {}

  void Test(const ResourceMap& map) {
    TestPower(map);
    for (int id : MissingGoals(player, map)) TellGoal(map, id);
    if (!map.IsHuntable()) TestLevels(map);
  }

  const ResourceMap& Main() const { return main; }
  bool IsLocked() const { return isLocked; }
  void ForgetReasons() { reasons.clear(); }
  std::string Reasons() const {
    std::string all;
    for (const std::string& one : reasons) all += (all.empty() ? "" : "\n") + one;
    return all;
  }

 private:
  void Lock(std::string reason) {
    isLocked = true;
    if (!reason.empty()) reasons.push_back(std::move(reason));
  }

  void TestPower(const ResourceMap& map) {
    if (HasPowerFor(Stats::Power(), map)) return;
    Lock(L("Popup_QuickMove_BattlePower_Lock", std::string(map.name), Utility::ToUnitString(map.battlePower)));
  }

  void TellGoal(const ResourceMap& map, int id) {
    const AchievementPtr& own = player.GetAchievementByDataID(id);
    const ResourceAchievement* needed = ResourceAchievement::Get(id);
    Lock(needed ? ReasonOf(*needed, map, own ? GoalProgress(*own) : 0) : "");
  }

  std::string ReasonOf(const ResourceAchievement& needed, const ResourceMap& map, int64_t progress) const {
    auto text = [&](const char* onSign, const char* inList, const auto&... arguments) {
      return L(forNavigator ? onSign : inList, std::string(map.name), arguments...);
    };
    if (needed.ContainsTag(Tag::ACH_DEFEAT_MONSTER) && needed.completeParam1 == 1) {
      bool saidByMain =
          &main != &asked && std::ranges::find(main.achievementIDs, needed.id) != main.achievementIDs.end();
      if (saidByMain && !forNavigator) return "";
      const ResourceUnit* monster = ResourceUnit::Get(needed.param1);
      return text("MapNavigator_Blocked", "Popup_QuickMove_KillMonster_Lock", monster ? monster->name : std::string());
    }
    if (needed.ContainsTag(Tag::CONQUER)) {
      return text("MapNavigator_Conquer_Lock", "Popup_QuickMove_Achievement_Conquer_Lock",
                  ResourceMap::GetName(needed.param1));
    }
    if (needed.ContainsTag(Tag::FIELD_BOSS_POINT)) {
      return text("MapNavigator_KillMonsters_Lock", "Popup_QuickMove_Achievement_KillMonsters_Lock", needed.name,
                  progress, needed.completeParam1);
    }
    if (!needed.desc.empty()) return needed.desc;
    return text("MapNavigator_Achievement_Lock", "Popup_QuickMove_Achievement_Lock", needed.name);
  }

  // The texts say what the map needs that was asked for, be it its main map that is locked.
  void TestLevels(const ResourceMap& map) {
    constexpr std::array keys{"Popup_QuickMove_PlayerLevel_Lock", "Popup_QuickMove_PlayerWorldLevel_Lock",
                              "Popup_QuickMove_PlayerRealmLevel_Lock"};
    const std::array own = LevelsOf(player);
    const std::array bounds = BoundsOf(map), told = BoundsOf(asked);
    for (size_t i = 0; i < keys.size(); i++) {
      if (own[i] < bounds[i].least) Lock(L(keys[i], told[i].least, std::string(asked.name)));
    }
  }

  const MyPlayer& player;
  const ResourceMap &asked, &main;
  const bool forNavigator;
  bool isLocked = false;
  std::vector<std::string> reasons;
};

}  // namespace

bool Utility::CheckLock(const ResourceMap& map, std::string& desc, LockReasons which) {
  desc.clear();
  if (!MyPlayer::Get()) return true;
  LockTest test(*MyPlayer::Get(), map, which.navigatorDesc);
  test.Test(test.Main());
  bool isSaid = test.IsLocked() && (&test.Main() == &map || which.navigatorDesc);
  if (!isSaid) {
    if (!which.includeMainDesc) test.ForgetReasons();
    if (&test.Main() != &map) test.Test(map);
  }
  desc = test.Reasons();
  return test.IsLocked();
}

bool Utility::CheckLock(const ResourceMap& map) {
  std::string reasons;
  return CheckLock(map, reasons);
}

bool IsWorldClosed(const ResourceMap& map) { return IsWorldClosed(*MyPlayer::Get(), map, worldClock.ServerDateTime()); }

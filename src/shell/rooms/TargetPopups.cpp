#include "shell/rooms/TargetPopups.h"

#include <algorithm>
#include <array>
#include <ranges>

#include "core/Localization.h"
#include "data/MapType.h"
#include "data/ResourceManager.h"
#include "rules/Goals.h"
#include "rules/Maps.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/rooms/MapLocks.h"

namespace {

// Of the fields where it can be done the one for the player's level, rather an open one that asks for no tickets
const ResourceMap* FieldToGoTo(const ResourceAchievement& achievement) {
  const ResourceAchievement* goal = &achievement;
  for (int id : achievement.subIDs | std::views::reverse) {  // of a mission's goals the first that is not reached
    const ResourceAchievement* sub = ResourceAchievement::Get(id);
    if (sub && !MyPlayer::Get()->IsAchievementCompletedOrGotReward(id)) goal = sub;
  }
  std::vector<const ResourceMap*> fields = FieldsOf(*goal);
  if (fields.empty()) fields = ResourceManager::Get().GetMapsByType(MapType::DUNGEON);  // any will do
  const bool wantsLevel = goal->ContainsTag(Tag::ACH_LEVEL_UP_ITEM_CONDITION);  // for which each level has its field
  if (!wantsLevel && std::ranges::find(fields, playState.map) != fields.end()) return playState.map;
  auto worth = [level = MyPlayer::Get()->Level()](const ResourceMap* field) {
    return std::tuple(!Utility::CheckLock(*field), !NeedsWorldTicket(*field), -std::abs(field->fieldLevel - level));
  };
  return fields.empty() ? nullptr : *std::ranges::max_element(fields, {}, worth);
}

}  // namespace

void ShowTargetPopup(const ResourceAchievement& achievement) {
  std::string target = WayTo(achievement);
  if (target == "Popup_QuickMove") {
    if (const ResourceMap* field = FieldToGoTo(achievement)) target += ":" + std::to_string(field->id);
  }
  if (target == "HIDE") return GameManager::Get().HideAllPopups();
  const bool leadsAway = std::ranges::any_of(std::array{"Popup_QuickMove", "Popup_DungeonMove", "Popup_Join"},
                                             [&](const char* door) { return target.starts_with(door); });
  const ResourceMap* map = playState.map;
  bool canTravel = map && (map->type == MapType::LOBBY || map->IsHuntable());
  if (canTravel && target == "Popup_QuickMove:" + std::to_string(map->id)) {  // the road would begin anew
    GameManager::Get().HideAllPopups();
    PopupHost::Get().ShowToast(L("TargetPopup_Here"));
  } else if (!canTravel && leadsAway) {
    PopupHost::Get().ShowToast(L("Popup_ContentsGuide_Alert_TargetPopup"));
  } else if (!target.empty()) {
    PopupHost::Get().ShowPopup(target);
  }
}

#include "shell/rooms/TargetPopups.h"

#include "core/Localization.h"
#include "data/MapType.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceMap.h"
#include "shell/GameManager.h"
#include "shell/player/PlayState.h"

void ShowTargetPopup(const ResourceAchievement& achievement) {
  const std::string& target = achievement.targetPopup;
  if (target.empty()) return;
  if (target == "HIDE") return GameManager::Get().HideAllPopups();
  auto leadsTo = [&](const char* screen) { return target.find(screen) != target.npos; };
  const ResourceMap* map = playState.map;
  const bool leadsAway = leadsTo("Popup_QuickMove") || leadsTo("Popup_DungeonMove");
  if (leadsAway && !(map && (map->type == MapType::LOBBY || map->IsHuntable())))
    PopupHost::Get().ShowToast(L("Popup_ContentsGuide_Alert_TargetPopup"));
  else
    PopupHost::Get().ShowPopup(target);
}

// The places that a clan goes to together.
#include "data/MapType.h"
#include "data/ResourceMap.h"
#include "features/clan/ClanRules.h"
#include "modes/join/JoinRules.h"
#include "shell/GameManager.h"
#include "shell/rooms/MapLocks.h"
#include "shell/rooms/QuickMove.h"
#include "ui/OpenScreen.h"
#include "ui/controls/AnimatedButton.h"
#include "ui/lists/UITableView.h"
#include "units/body/UnitFigure.h"

class Popup_ClanContent : public UIPopup {
  FIELDS(UIPopup, table)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED)
 public:
  void Refresh() override {
    const MapRows maps = GetClanContentMaps();
    if (maps.empty()) return Hide();
    // The table may ask for a row after Refresh has returned, so the callback keeps its own copy
    // of the list.
    table->Initialize(this, int(maps.size()), [this, maps](int i, Node& row) { ShowMap(*At(maps, i), row); });
  }

 private:
  void ShowMap(const ResourceMap& map, Node& row) {
    std::string reason;
    // CheckLock also fills `reason`, so it must run before the label is set.
    const bool isLocked = Utility::CheckLock(map, reason);
    row.Find<Image>("Scene")->SetPicture(map.spriteBar.Get());
    row.Find<UnitFigure>("Boss")->Show(GetBoss(map));
    row.Find<Label>("Name")->SetText(map.name);
    row.Find<Label>("Available")->SetText(GetTicketLabel(map));
    row.Find("Lock")->SetActive(isLocked);
    row.Find<Label>("Reason")->SetText(reason);
    AnimatedButton& button = *row.Get<AnimatedButton>();
    button.SetInteractable(!isLocked);
    // Captures the address of the map's row, not the local reference, because the click comes long
    // after this call.
    button.SetOnClick(this, [map = &map] {
      // DEV maps are joined at once, without a screen of their own. For the others a missing
      // screen gives a notice instead of a failed opening.
      if (map->type == MapType::DEV) return QuickMove::JoinRoom(*map);
      if (!HasScreen(map->popupName)) return void(GameManager::Get().ShowAlert(L("ComingSoon")));
      OpenScreen(map->popupName);
    });
  }

  Ref<UITableView> table;
};
REGISTER(Popup_ClanContent)

#include <algorithm>

#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "engine/controls/CustomToggle.h"
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "prefs/GameSettings.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/Scene_Base.h"
#include "ui/Nodes.h"
#include "ui/UIPopup.h"

// Which currency the lobby shows beside the rubies.
class Popup_SceneLobby_GoodsSelector : public UIPopup {
  FIELDS(UIPopup, objCell, area)
  REDRAWS_ON(MY_PLAYER_UPDATED, MY_PLAYER_ITEM_UPDATED)
 public:
  void Refresh() override {
    std::vector<const ResourceItem*> items = ResourceManager::Get().GetItemsByTag(Tag::SHOW_LOBBY_SCENE);
    std::ranges::stable_sort(items, {}, &ResourceItem::order);
    int chosen = gameSettings.selectedGoodsDataId.Get();
    size_t next = 0;
    for (Node* cell : Utility::GetRecycleChildren(objCell.Get(), int(items.size()))) {
      const ResourceItem& item = *items[next++];
      cell->Find<Image>("Icon")->SetPicture(item.sprite.Get());
      cell->Find("Icon")->SetScale(item.spriteScale);
      cell->Find<Label>("Label")->SetText(MyPlayer::Get()->GetItemCountText(item.id));
      auto* toggle = cell->Get<CustomToggle>();
      toggle->SetIsOnWithoutNotify(item.id == chosen);
      toggle->onValueChanged.Set(this, [this, id = item.id](bool) { Choose(id); });
    }
  }

  void Update() override { HideIfClickedOutside(*area); }

 private:
  void Choose(int item) {
    gameSettings.selectedGoodsDataId.Set(item);
    if (Ref<Scene_Base> scene = GameManager::Get().scene) scene->Refresh();
    Redraw();  // a tap on the chosen one has switched it off
  }

  Ref<Node> objCell, area;
};
REGISTER(Popup_SceneLobby_GoodsSelector)

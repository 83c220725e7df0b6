// What conquering a field is, and brings: "Popup_ConqueredInfo:MAP"
#include "data/Localizer.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "items/RewardRules.h"
#include "items/ValueTexts.h"
#include "items/cells/Cell_Item.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "modes/LinkedMap.h"
#include "rules/Maps.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "ui/lists/GameObjectGenerator.h"

class Popup_ConqueredInfo : public UIPopup {
  FIELDS(UIPopup, imgScene, txtMap, lines, objCell, goPrize, objRewardCell)
 public:
  using TooltipWords = std::optional<std::pair<std::string, std::string>>;  // title and text

  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    const ResourceMap* map = GetLinkedMap(tokens);
    // A link that leads to no map closes the popup without filling it.
    map ? Initialize(*map) : Hide();
  }

  void Initialize(const ResourceMap& selectedMap) {
    const MyPlayer& me = *MyPlayer::Get();
    // Both may be null: the player may have conquered nothing yet, or may not be on a map.
    const ResourceMap *top = GetCompletedTopConquer(me), *here = playState.map;
    imgScene->SetPicture(selectedMap.spriteBar.Get());
    txtMap->SetText(selectedMap.name);
    lines->Initialize(Localizer::Get().GetList("Popup_ConqueredInfo_Desc"),
                      [](const std::string& line, Label& label) { label.SetText(line); });
    SetCell(L("Popup_ConqueredInfo_TopConquered"),
            top ? std::string(top->name) : L("Popup_ConqueredInfo_TopConquered_Empty"));
    // This row is about the map the player is on, not the selected one, and appears just while
    // that map's conquest is in progress.
    if (here && here->conquerAchievementID > 0 && me.IsAchievementDoing(here->conquerAchievementID))
      SetCell(L("Popup_ConqueredInfo_Conquering"), here->name);
    ShowRewards(ResourceAchievement::Get(selectedMap.conquerAchievementID));
  }

  // Clones the template and fills the copy, so the order of the calls is the order of the rows.
  // Nothing removes earlier copies, so a second Initialize would add its rows to them.
  void SetCell(std::string_view title, std::string_view content, const TooltipWords& tooltip = {}) {
    Node& cell = *objCell->Clone();
    cell.Find<Label>("Title")->SetText(title);
    cell.Find<Label>("Text")->SetText(content);
    AnimatedButton& info = *cell.Find<AnimatedButton>("Info");
    info.node->SetActive(tooltip.has_value());
    // The words are copied into the handler, since the optional passed in may be a temporary.
    if (tooltip) info.SetOnClick(this, [tip = *tooltip] { Popup_ItemTooltip::Show(tip.first, tip.second); });
  }

  void SetItemCell(const ResourceItem& item, std::string_view count) {
    // The reward is made with a count of 0, and its text is then replaced, because a range such as
    // 5 to 10 does not fit a single number.
    Cell_Item& cell = *objRewardCell->CloneToReward({item.id, 0});
    cell.RefreshCountText(count);
    // Keeps the address of the item, so callers must pass one that outlives the popup, such as an
    // entry of the item tables.
    cell.bt->SetOnClick(this, [kind = &item] { Popup_ItemTooltip::Show(kind->name, kind->desc); });
  }

 private:
  void ShowRewards(const ResourceAchievement* conquest) {
    // A map without a conquest achievement hides the whole prize section.
    goPrize->SetActive(conquest);
    if (!conquest) return;
    for (auto [id, amount] : Utility::GetAddItems(std::vector<AddItem>(conquest->addItems), false)) {
      // IDs that have no item are passed over.
      if (const ResourceItem* item = ResourceItem::Get(id)) SetItemCell(*item, RangeText(amount.min, amount.max));
    }
  }

  Ref<Image> imgScene;
  Ref<Label> txtMap;
  Ref<GameObjectGenerator> lines;
  Ref<Node> objCell, goPrize;
  Ref<Cell_Item> objRewardCell;
};
REGISTER(Popup_ConqueredInfo)

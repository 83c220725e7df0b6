// Keys spent on the chest of the floor above the highest cleared: "Popup_JoinMoonlightTower_Chest:MAP"
#include "data/Localizer.h"
#include "data/ResourceItem.h"
#include "engine/base/Log.h"
#include "items/cells/RewardRow.h"
#include "items/received/Received.h"
#include "modes/LinkedMap.h"
#include "modes/tower/TowerRules.h"
#include "net/messages/items/using.pb.h"
#include "platform/PlatformManager.h"
#include "rules/Maps.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/controls/Stepper.h"
#include "ui/lists/GameObjectGenerator.h"

class Popup_JoinMoonlightTower_Chest : public UIPopup {
  FIELDS(UIPopup, txtCost, count, imgKey, spriteBoxA, spriteBoxB, lines, objBonus, objDisable, rewards, btOpen)
  ACTIONS(OnOpen, Refresh)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override { resMap = GetLinkedMap(tokens); }

  void Started() override {
    const ResourceItem* key = resMap ? ResourceItem::Get(resMap->ticket) : nullptr;
    if (!key) return Hide();
    // This may be the topmost floor of the tables, which the tower screen leaves out. With ten
    // floors in the table and 9 cleared, the chest is that of floor 10. Beyond the table there is
    // no wave, and the popup closes with boxWave null, which Refresh and Update test for.
    boxWave = FindFloor(*resMap, GetHighestFloor(*resMap) + 1);
    if (!boxWave) {
      LogError(
          "[Script] Popup_JoinMoonlightTower_Chest:62 Initialize(ResourceMap, long?, Popup_JoinMoonlightTower) "
          "(_chestWave.floor = {} + 1) is Null",
          GetHighestFloor(*resMap));
      return Hide();
    }
    imgKey->SetPicture(key->sprite.Get());
    lines->Initialize(Localizer::Get().GetList("Popup_JoinMoonlightTower_Chest_Desc"),
                      [](const std::string& line, Label& label) { label.SetText(line); });
    UIPopup::Started();
  }

  void Refresh() override {
    if (!boxWave) return;
    shownKeys = GetTowerKeys(*resMap).count;
    // How many chests the keys pay for: 17 keys at a cost of 5 make 3, giving a range of 1 to 3.
    // With 4 keys it is 0, and the range shrinks to 0 to 0.
    const int most = Ratio(shownKeys, boxWave->boxCost);
    count->SetRange(std::min(most, 1), most);
    // Where no chest can be paid for, the price of one is still shown. The product is formed in 64
    // bits so that a large count cannot overflow an int.
    txtCost->SetText(std::to_string(int64_t(boxWave->boxCost) * std::max(count->Value(), 1)));
    objDisable->SetActive(most < 1);
    // The button is off while a request of this popup is under way, so one press cannot spend keys
    // twice.
    btOpen->SetInteractable(!IsAsking(this));
    InitReward();
  }

  void Update() override {  // keys come back by themselves
    // Compares with the count last drawn, so the popup is redrawn just when the number of keys has
    // changed.
    if (boxWave && GetTowerKeys(*resMap).count != shownKeys) Redraw();
  }

 private:
  void InitReward() {
    const float bonus = TowerBonusOf(*MyPlayer::Get()).chestPercent;
    objBonus->SetActive(bonus > 0);
    std::vector<Reward> all;
    // Chest contents lie in the same groups as the floor rewards, shifted by chestGroups so that
    // the two do not collide.
    if (const AddItemGroup* chest = FindRewardGroup(*resMap, boxWave->floor + chestGroups)) {
      for (const AddItem& line : chest->addItems.Values())
        all.emplace_back(line.id, 0).countText = Utility::SFormat("X{0}", WithChestBonus(line.count, bonus));
    }
    rewards->Show(all);
    rewards->ExplainInWords();
  }

  void OnOpen() {
    // The stepper stands at 0 when the keys do not pay for a single chest.
    if (count->Value() < 1) {
      return GameManager::Get().ShowToast(L("Popup_JoinMoonlightTower_Chest_NotEnoughKeys"), 2);
    }
    network::UseCashItem request;
    request.set_item_data_id(resMap->ticket);
    request.set_param1(resMap->id);
    request.set_cnt(count->Value());
    // The count is taken from the request, because the stepper may have moved by the time the
    // result arrives.
    auto opened = [this, count = request.cnt()](const network::UseCashItem::Result& result) {
      PlatformManager::LogEvent("Moonlight_Box", {{"Floor", boxWave->floor}, {"Count", count}});
      ShowReceived(result.add_items(), {.form = ReceivedForm::Box,
                                        .title = L("Popup_JoinMoonlightTower_Chest_Opened"),
                                        .boxAImage = spriteBoxA,
                                        .boxBImage = spriteBoxB});
    };
    Ask(this, request, opened, {.skipRefreshEdge = true});
  }

  Ref<Label> txtCost;
  Ref<Stepper> count;
  Ref<Image> imgKey;
  Ref<GameObjectGenerator> lines;
  Ref<Node> objBonus, objDisable;
  Ref<RewardRow> rewards;
  Ref<AnimatedButton> btOpen;
  const Picture *spriteBoxA = nullptr, *spriteBoxB = nullptr;

  const ResourceMap* resMap = nullptr;
  // Chosen once in Started, so the price, the contents and the logged floor belong to the same
  // chest.
  const ResourceMap::Wave* boxWave = nullptr;
  int shownKeys = 0;
};
REGISTER(Popup_JoinMoonlightTower_Chest)

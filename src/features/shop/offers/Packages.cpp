// Packages that go on giving after they are bought say so before.
#include "core/Parse.h"
#include "data/GameData.h"
#include "features/shop/PurchaseManager.h"
#include "features/shop/offers/OfferRules.h"
#include "items/Price.h"
#include "items/cells/RewardRow.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "ui/lists/GameObjectGenerator.h"

namespace {

int LevelOf(const AddItemGroup& step) {
  return step.realmLevel > 0 ? step.realmLevel : step.worldLevel > 0 ? step.worldLevel : step.level;
}

std::string LevelText(const AddItemGroup& step) {
  const std::string level = Utility::SFormat("Lv.{0}", LevelOf(step));
  if (step.realmLevel <= 0 && step.worldLevel <= 0) return level;
  const char* key = step.realmLevel > 0 ? "Hex_RealmLevel" : "Hex_WorldLevel";
  return Utility::SFormat("<color={0}>{1}</color>", GameData::Get().GetString(key, "#ffa913"), level);
}

}  // namespace

class PackagePromotion : public UIPopup {
  FIELDS(UIPopup, imgBanner, imgSubject, txtTitle, txtDesc, txtMinLevel, txtInfo1, txtInfo2, txtInfo3, rewards,
         laterRewards, steps, btBuy)
  ACTIONS(OnBuy)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    resItem = ResourceItem::Get(Utility::TryParse<int>(Utility::GetSafe(tokens, 0)).value_or(0));
  }

  void Refresh() override {
    if (!resItem) return Hide();
    imgBanner->SetPicture(resItem->sprite2.Get());
    imgSubject->SetPicture(resItem->sprite.Get());
    txtTitle->SetText(resItem->name);
    txtDesc->SetText(resItem->desc);
    Utility::ApplyPriceInfo(*resItem, *btBuy->node);
    rewards->Show(resItem->addItems);
    Describe(*resItem);
  }

  void HandleEvent(const GameEvent& event) override {
    if (event.type == GameEventType::BUY_ITEM_SUCCESS) Hide();
  }

 protected:
  virtual void Describe(const ResourceItem& package) = 0;
  virtual std::string Lack(const ResourceItem& package) const { return GetUnmetRequirementText(package); }

  Ref<Label> txtMinLevel, txtInfo1, txtInfo2, txtInfo3;
  Ref<RewardRow> rewards, laterRewards;
  Ref<GameObjectGenerator> steps;

 private:
  void OnBuy() {
    const std::string lack = Lack(*resItem);
    lack.empty() ? PurchaseManager::RequestPurchase(resItem) : GameManager::Get().ShowToast(lack);
  }

  Ref<Image> imgBanner, imgSubject;
  Ref<Label> txtTitle, txtDesc;
  Ref<AnimatedButton> btBuy;
  const ResourceItem* resItem = nullptr;
};

class Popup_LevelPackage_Promotion : public PackagePromotion {
  FIELDS(PackagePromotion)

 private:
  void Describe(const ResourceItem& package) override {
    constexpr float lowest = 60, rise = 28;
    int highest = 0;
    steps->Initialize(int(package.addItemGroups.size()), [&](int index, Node& cell) {
      const AddItemGroup& step = At(package.addItemGroups, index);
      highest = std::max(highest, LevelOf(step));
      cell.GetInChildren<RewardRow>()->Show(step.addItems);
      Node* stone = cell.Find("Stone");
      stone->SetHeight(lowest + rise * float(index));
      stone->Find<Label>("Level")->SetText(LevelText(step));  // an item's cell has one too
    });
    txtInfo1->SetText("Popup_LevelPackage_Promotion_Immediate");
    txtInfo2->SetText("Popup_LevelPackage_Promotion_ReachLevel");
    txtInfo3->SetText(L("Popup_LevelPackage_Promotion_Alert1", highest) + "\n" +
                      L("Popup_LevelPackage_Promotion_Alert2") + "\n" + L("Popup_LevelPackage_Promotion_Alert3"));
  }

  std::string Lack(const ResourceItem& package) const override {
    return MyPlayer::Get()->Level() < package.minLevel ? GetRequirementText(package) : "";
  }
};
REGISTER(Popup_LevelPackage_Promotion)

class Popup_DailyRewardsPackage_Promotion : public PackagePromotion {
  FIELDS(PackagePromotion)

 private:
  void Describe(const ResourceItem& package) override {
    txtMinLevel->SetText(GetRequirementText(package));
    txtInfo1->SetText("Popup_DailyRewardsPackage_Promotion_Immediate");
    txtInfo2->SetText("Popup_DailyRewardsPackage_Promotion_DailyReward");
    if (!package.addItemGroups.empty()) laterRewards->Show(package.addItemGroups[0].addItems);
    txtInfo3->SetText("Popup_DailyRewardsPackage_Promotion_Alert");
  }
};
REGISTER(Popup_DailyRewardsPackage_Promotion)

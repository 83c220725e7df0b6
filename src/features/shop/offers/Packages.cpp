// Packages that go on giving after they are bought say so before.
#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "features/shop/PurchaseManager.h"
#include "features/shop/offers/OfferRules.h"
#include "items/Price.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "ui/controls/AnimatedButton.h"

namespace {

int LevelOf(const AddItemGroup& step) {
  return step.realmLevel > 0 ? step.realmLevel : step.worldLevel > 0 ? step.worldLevel : step.level;
}

std::string LevelText(const AddItemGroup& step) {
  const std::string level = Utility::SFormat("Lv. {0}", LevelOf(step));
  if (step.realmLevel <= 0 && step.worldLevel <= 0) return level;
  const char* key = step.realmLevel > 0 ? "Hex_RealmLevel" : "Hex_WorldLevel";
  return Utility::SFormat("<color={0}>{1}</color>", GameData::Get().GetString(key, "#ffa913"), level);
}

std::string Heading(std::string_view key) { return "<color=#F6DA65>" + L(key) + "</color>"; }

std::string RewardLine(const AddItem& line) {
  const ResourceItem* reward = ResourceItem::Get(line.id);
  const std::string name = reward ? reward->name : "";
  return line.count < 2 ? name : name + " " + L("Count_F", Utility::ToMoneyNum(line.count));
}

std::string ListOf(const AddItems& rewards, bool withNameless) {
  std::string text;
  for (const AddItem& line : rewards.Values() | std::views::filter(IsForMe)) {
    const ResourceItem* reward = ResourceItem::Get(line.id);
    if (withNameless || (reward && !reward->name.empty())) text += "\n· " + RewardLine(line);
  }
  return text;
}

}  // namespace

class PackagePromotion : public UIPopup {
  FIELDS(UIPopup, imgBanner, imgSubject, txtTitle, txtDesc, txtMinLevel, txtInfo1, txtInfo2, txtInfo3, btBuy)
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
    Describe(*resItem);
  }

  void HandleEvent(const GameEvent& event) override {
    if (event.type == GameEventType::BUY_ITEM_SUCCESS) Hide();
  }

 protected:
  virtual void Describe(const ResourceItem& package) = 0;
  virtual std::string Lack(const ResourceItem& package) const { return GetUnmetRequirementText(package); }

  Ref<Label> txtMinLevel, txtInfo1, txtInfo2, txtInfo3;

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
    int highest = 0;
    std::string steps;
    for (const AddItemGroup& step : package.addItemGroups) {
      highest = std::max(highest, LevelOf(step));
      steps += "\n· " + LevelText(step) + " :";
      for (int i = 0; const AddItem& line : step.addItems.Values())
        steps += (i++ == 0 ? " " : " + ") + RewardLine(line);
    }
    txtInfo1->SetText(Heading("Popup_LevelPackage_Promotion_Immediate") + ListOf(package.addItems, true));
    txtInfo2->SetText(Heading("Popup_LevelPackage_Promotion_ReachLevel") + steps);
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
    const AddItemGroup* daily = Utility::TryGet(package.addItemGroups, 0);
    txtInfo1->SetText(Heading("Popup_DailyRewardsPackage_Promotion_Immediate") + ListOf(package.addItems, false));
    txtInfo2->SetText(Heading("Popup_DailyRewardsPackage_Promotion_DailyReward") +
                      (daily ? ListOf(daily->addItems, false) : ""));
    txtInfo3->SetText("Popup_DailyRewardsPackage_Promotion_Alert");
  }
};
REGISTER(Popup_DailyRewardsPackage_Promotion)

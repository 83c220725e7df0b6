// Packages that go on giving after they are bought say so before.
#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "data/GameData.h"
#include "features/shop/PurchaseManager.h"
#include "features/shop/offers/OfferRules.h"
#include "items/Price.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"

namespace {

std::string Heading(std::string_view key) { return "<b><color=gold>" + L(key) + "</color></b>"; }

std::string RewardLine(const AddItem& line) {
  const ResourceItem* item = ResourceItem::Get(line.id);
  if (!item || item->name.empty()) return "";
  return line.count < 2 ? item->name : item->name + " " + L("Count_F", Utility::ToMoneyNum(line.count));
}

std::string RewardLines(const AddItems& lines) {
  std::string text;
  for (const AddItem& line : lines.Values()) {
    if (std::string one = RewardLine(line); !one.empty()) text += "\n· " + one;
  }
  return text;
}

int LevelOf(const AddItemGroup& step) {
  return step.realmLevel > 0 ? step.realmLevel : step.worldLevel > 0 ? step.worldLevel : step.level;
}

std::string StepLine(const AddItemGroup& step) {
  std::string text = Utility::SFormat("\n· Lv.{0}:", step.level);
  if (step.realmLevel > 0 || step.worldLevel > 0) {
    std::string color = GameData::Get().GetString(step.realmLevel > 0 ? "Hex_RealmLevel" : "Hex_WorldLevel", "gold");
    text = Utility::SFormat("\n· <color={0}>Lv.{1}</color>:", color, LevelOf(step));
  }
  const char* joint = " ";
  for (const AddItem& line : step.addItems.Values()) text += std::exchange(joint, " + ") + RewardLine(line);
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
    std::string steps = Heading("Popup_LevelPackage_Promotion_ReachLevel");
    int highest = 0;
    for (const AddItemGroup& step : package.addItemGroups) {
      steps += StepLine(step);
      highest = std::max(highest, LevelOf(step));
    }
    txtInfo1->SetText(Heading("Popup_LevelPackage_Promotion_Immediate") + RewardLines(package.addItems));
    txtInfo2->SetText(steps);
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
    txtInfo1->SetText(Heading("Popup_DailyRewardsPackage_Promotion_Immediate") + RewardLines(package.addItems));
    txtInfo2->SetText(Heading("Popup_DailyRewardsPackage_Promotion_DailyReward") +
                      (package.addItemGroups.empty() ? "" : RewardLines(package.addItemGroups[0].addItems)));
    txtInfo3->SetText("Popup_DailyRewardsPackage_Promotion_Alert");
  }
};
REGISTER(Popup_DailyRewardsPackage_Promotion)

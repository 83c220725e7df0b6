// The passes of the day, the month and the event, and the screens that sell their paid tracks.
#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "core/ServerMoment.h"
#include "features/shop/PurchaseManager.h"
#include "features/shop/passes/PassScreen.h"
#include "items/Price.h"
#include "items/received/Received.h"
#include "lobby/display/ContentsButtons.h"
#include "net/messages/notices.pb.h"
#include "shell/items/ItemTexts.h"
#include "ui/badges/NoticeSystem.h"

// By tab
constexpr struct MonthlyPassContentKeys {
  const char *timeLeft, *title, *desc, *succeed, *succeed2, *promotion;
} contentKeys[] = {
    {"Popup_SeasonPass_Daily_UntilAt", "Popup_SeasonPass_Daily", "Popup_SeasonPass_Daily_Desc",
     "Popup_SeasonPass_Daily_Succeed", "Popup_SeasonPass_Daily_Succeed", "Popup_SeasonPass_Promotion_Daily"},
    {"Popup_SeasonPass_Monthly_UntilAt", "Popup_SeasonPass_Monthly", "Popup_SeasonPass_Monthly_Desc",
     "Popup_SeasonPass_Monthly_Succeed", "Popup_SeasonPass_Monthly_MissionSucceed",
     "Popup_SeasonPass_Promotion_Monthly"},
    {"Popup_SeasonPass_Event_UntilAt", "Popup_SeasonPass_Event", "Popup_SeasonPass_Event_Desc",
     "Popup_SeasonPass_Event_Succeed", "Popup_SeasonPass_Event_MissionSucceed", "Popup_SeasonPass_Promotion_Event"}};

constexpr int paidTrack = 1;

// All players climb it together.
static bool IsShared(const ResourceItem& pass) {
  return pass.type == ItemType::EVENT_PASS && pass.globvarMinLongValue.Has();
}

class Popup_SeasonPass : public PassScreen {
  FIELDS(PassScreen, goActive, goInActive, txtItemTimeLeft, btItemInfo, btBuy)
  ACTIONS(OnBuy)
 public:
  void Created() override {
    PassScreen::Created();
    txtItemTimeLeft->SetEndAction(this, [this] { Redraw(); });
    tabPass->AllocateTabs(std::size(contentKeys));
    for (int i = 0; auto& keys : contentKeys) tabPass->GetTab(i++)->label->SetText(keys.title);
    if (!MonthlyPassAvailable() || !GetSeasonPass(monthlyTab))
      tabPass->SetLocked(this, monthlyTab, [] { Utility::ToToast("ComingSoon"); });
    tabPass->SetTabEnableValidator(
        this, eventTab, [] { return GetSeasonPass(eventTab) != nullptr; },
        [] { Utility::ToToast("Popup_SeasonPass_Event_ComingSoon"); });
  }

  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    tabPass->SelectSilently(Utility::TryParse<int>(Utility::GetSafe(tokens, 0)).value_or(dailyTab));
  }

  void Refresh() override {
    const PassPtr pass = CurrentPass();
    if (!pass && tabPass->Selected() == eventTab) {  // it has just ended
      Utility::ToToast("Popup_SeasonPass_Event_ComingSoon");
      return tabPass->SetSelected(tabPass->PrevSelected() == monthlyTab ? monthlyTab : dailyTab);
    }
    if (!pass) return Hide();
    for (int tab = 0; bool isNew : SeasonPass::HasNew()) tabPass->GetTab(tab++)->SetBadges(isNew);
    txtTimeLeft->formatKey = Keys().timeLeft;
    const AddItemGroup* free = Utility::TryGet(pass->passItem->addItemGroups, 0);
    ShowPass(pass, IsDaily() ? pass->GetMaxStep() : free ? free->addItems.Count() : 0);
    IsShared(*pass->passItem) ? ShowSharedGoal(*pass) : ShowOwnGoal(*pass);
    const bool isOwned = pass->IsTrackActivated(paidTrack);
    goActive->SetActive(isOwned);
    goInActive->SetActive(!isOwned);
    btBuy->node->SetActive(!isOwned || IsDaily());  // the pass of the day can be prolonged
    btItemInfo->node->SetActive(IsDaily() && GetDailyRewardBox());
    txtItemTimeLeft->node->SetActive(IsDaily() && isOwned);
    txtItemTimeLeft->SetTargetTimeAt(pass->GetTrackUntilAt(paidTrack));
  }

 private:
  PassPtr CurrentPass() override {
    const ResourceItem* row = GetSeasonPass(tabPass->Selected());
    if (!row) return nullptr;
    return IsShared(*row) ? SharedPassOf(*row, SharedGoals::Of(*row, eventGlobvarValue).reached) : PassOf(*row);
  }

  bool IsDaily() const { return tabPass->Selected() == dailyTab; }

  void OnClickReceiveAll() override {
    const PassPtr pass = CurrentPass();
    if (!pass) return;
    if (auto claims = pass->GetClaims(); !claims.empty())
      return Claim(this, claims,
                   {.view = ClaimView::ListAlways, .atOnce = IsDaily(), .notice = GameManager::Notice::None});
    if (pass->IsTrackActivated(paidTrack)) return Utility::ToToast("Popup_SeasonPass_GetAllReward_None_Toast");
    OnBuy();
    Utility::ToToast("Popup_SeasonPass_Promotion_Toast");
  }

  bool OnClickReward(const PassData& pass, int step, int track) override {
    if (!pass.IsTrackActivated(track)) return OnBuy(), true;
    if (!pass.IsStepCompleted(step, track)) return false;
    if (IsDaily()) {
      Claim(this, std::vector{pass.ClaimOf(step, track)}, {.view = ClaimView::List});
    } else {
      auto show = [](const ItemList& added) { ShowReceived(added); };
      UseCashItem(this, pass.Item().id(), {.param1 = track, .param2 = 0, .targetItemID = 0, .got = show});
    }
    return true;
  }

  void OnBuy() { ShowPopup(Keys().promotion); }

  void ShowOwnGoal(const PassData& pass) {
    const bool isAtEnd = pass.IsPassAllComplete();
    txtPassName->SetText(Keys().title);
    txtPassDesc->SetText(Keys().desc);
    const std::string level = isAtEnd ? "MAX" : pass.GetStep() < 1 ? "" : std::to_string(pass.GetStep());
    const bool isFull = ShowMission(pass, IsMissionDone(pass), level, "");
    txtSucceed->node->SetActive(IsDaily() ? isAtEnd : isFull);
    txtSucceed->SetText(L(isAtEnd ? Keys().succeed : Keys().succeed2));
  }

  void ShowSharedGoal(const PassData& pass) {
    const ResourceItem& row = *pass.passItem;
    AskForSharedValue(row);
    const SharedGoals goals = SharedGoals::Of(row, eventGlobvarValue);
    const bool isAtEnd = goals.shownLevel >= pass.GetMaxStep();
    txtPassName->SetText(row.title);
    txtSucceed->node->SetActive(isAtEnd || eventGlobvarValue >= goals.next);
    txtSucceed->SetText(L(isAtEnd ? Keys().succeed : Keys().succeed2));
    ShowProgress(std::to_string(goals.shownLevel), row.shortDesc,
                 Utility::ToUnitString(eventGlobvarValue, 1) + "/" + Utility::ToUnitString(goals.next, 1),
                 Ratio(float(eventGlobvarValue), float(goals.next)));
  }

  // What all players do together goes on, so it is asked for anew whenever the screen is drawn.
  void AskForSharedValue(const ResourceItem& pass) {
    constexpr double secondsBetween = 10;
    if (eventGlobvarValueUpdateAvailableAt >= worldClock.ServerTime()) return;
    const bool isFirst =
        std::exchange(eventGlobvarValueUpdateAvailableAt, worldClock.ServerTime() + secondsBetween) < 0;
    network::GetGlobvars request;
    request.add_ids(pass.globvarID);
    auto answered = [this](const network::GetGlobvars::Result& result) {
      if (result.values_size() > 0) eventGlobvarValue = result.values(0).value_long();
      Redraw();
    };
    // Not by Load, since a refusal is nothing to tell.
    WorldClient::Get().SendPacket(this, request, answered, {.withLoading = isFirst, .checkPopupDestroyed = true});
  }

  const MonthlyPassContentKeys& Keys() { return At(contentKeys, tabPass->Selected()); }

  Ref<AnimatedButton> btItemInfo, btBuy;
  Ref<Node> goActive, goInActive;
  Ref<TextTimeLeft> txtItemTimeLeft;
  int64_t eventGlobvarValue = 0;
  double eventGlobvarValueUpdateAvailableAt = -1;
};
REGISTER(Popup_SeasonPass)

class PassPromotion : public UIPopup {
  FIELDS(UIPopup, imgBanner, imgSubject, txtTitle, txtDesc, txtUntilAt, btBuy)
  ACTIONS(OnBuy)
 public:
  void Started() override {
    txtUntilAt->SetEndAction(this, [this] { Redraw(); });
    UIPopup::Started();
  }

  void Refresh() override {
    const ResourceItem* row = GetSeasonPass(Tab());
    if (!row || !(product = PassOf(*row)->GetTrackPaidItem(paidTrack))) return Hide();
    imgBanner->SetPicture(GetSprite(*row, "Banner"));
    imgSubject->SetPicture(product->spriteDetail.Get() ? product->spriteDetail.Get() : product->sprite.Get());
    txtTitle->SetText(product->name);
    txtDesc->SetText(product->desc);
    txtUntilAt->SetTargetTimeAt(Tab() == dailyTab ? ServerMoment() : PassOf(*row)->GetUntilAt());
    Utility::ApplyPriceInfo(*product, *btBuy->node);
  }

  void HandleEvent(const GameEvent& event) override {
    if (event.type == GameEventType::BUY_ITEM_SUCCESS) Hide();
  }

 private:
  virtual SeasonTab Tab() const = 0;
  void OnBuy() { PurchaseManager::RequestPurchase(product); }

  Ref<Image> imgBanner, imgSubject;
  Ref<Label> txtTitle, txtDesc;
  Ref<TextTimeLeft> txtUntilAt;
  Ref<AnimatedButton> btBuy;
  const ResourceItem* product = nullptr;
};

class Popup_SeasonPass_Promotion_Daily : public PassPromotion {
  FIELDS(PassPromotion)
  SeasonTab Tab() const override { return dailyTab; }
};
REGISTER(Popup_SeasonPass_Promotion_Daily)

class Popup_SeasonPass_Promotion_Monthly : public PassPromotion {
  FIELDS(PassPromotion)
  SeasonTab Tab() const override { return monthlyTab; }
};
REGISTER(Popup_SeasonPass_Promotion_Monthly)

class Popup_SeasonPass_Promotion_Event : public PassPromotion {
  FIELDS(PassPromotion)
  SeasonTab Tab() const override { return eventTab; }
};
REGISTER(Popup_SeasonPass_Promotion_Event)

// The way there, with a dot while a reward waits
class HUD_SeasonPass : public HUDContentsButton {
  FIELDS(HUDContentsButton)
 public:
  void Initialize() override { NoticeSystem::ClearListener(button.Get()); }
  void Refresh() override {
    HUDContentsButton::Refresh();
    if (IsValid()) button->SetBadges(std::ranges::count(SeasonPass::HasNew(), true) > 0);
  }
};
REGISTER(HUD_SeasonPass)

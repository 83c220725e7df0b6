// Offers for the tokens of an event, a tab a token. "Popup_EventShop:SHOP"
#include "features/events/parts/Parts.h"
#include "features/shop/Shop.h"
#include "net/AchIDs.h"
#include "platform/PlatformManager.h"
#include "shell/player/ProgressReports.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/lists/UITableView.h"

// Takes the shop from its link, makes tabs from the tokens that its offers cost, and shows the
// balance and offers of the selected tab. The tokens and tabs must be set up together, since
// Refresh uses the tab's number as an index into `tokens`. A tab change and an update of the
// player both lead to a redraw.
class Popup_EventShop : public UIPopup {
  FIELDS(UIPopup, txtTitle, imgToken, txtToken, txtTalk, bar, table, leftTime, greetings)
  ACTIONS(OnAvatar, OnLink)
  REDRAWS_ON(MY_PLAYER_UPDATED)

 public:
  void InitializeUsingToken(const std::vector<std::string>& link) override {
    // A repeated call keeps the shop and the selected tab.
    if (resEventShop) return;
    resEventShop = GetLinkedItem(link);
    if (!resEventShop) return Hide();
    tokens = GetShopTokens(*resEventShop);
    txtTitle->SetText(resEventShop->name);
    CountDownToEnd(*leftTime, *resEventShop);
    bar->AllocateTabs(int(tokens.size()));
    for (int i = 0; const auto& button : bar->AnimatedButtons()) button->label->SetText(At(tokens, i++)->name);
    // With fewer than two tokens there is nothing to switch between.
    bar->node->SetActive(tokens.size() >= 2);
    // It begins with the shop's own token.
    auto own = std::ranges::find(tokens, resEventShop->assetID, &ResourceItem::id);
    // Falls back to the first tab when no offer costs the shop's own token. The handler is
    // attached only afterwards, and the selection is silent, so neither causes a redraw here.
    bar->SelectSilently(own == tokens.end() ? 0 : int(own - tokens.begin()));
    bar->onChanged.Set(this, [this] { Redraw(); });
  }

  void Refresh() override {
    if (!resEventShop) return Hide();
    // Tested at each redraw, so a shop that ends while it is open closes at the next one.
    if (!IsOnShow(*resEventShop)) {
      GameManager::Get().ShowAlert(L("ComingSoon"));
      return Hide();
    }
    // Without tokens there is no tab to ask, so the shop's own asset supplies the picture and the
    // count.
    const int tokenID = tokens.empty() ? resEventShop->assetID : At(tokens, bar->Selected())->id;
    const ResourceItem* token = ResourceItem::Get(tokenID);
    imgToken->SetPicture(token ? token->sprite.Get() : nullptr);
    txtToken->SetText(MyPlayer::Get()->GetItemCountText(tokenID));
    offers = GetShopOffers(*resEventShop, tokenID);
    table->Initialize(this, int(offers.size()), [this](int row, Node& cell) {
      RefreshItemCell(&cell, {At(offers, row)}, [this] { Refresh(); });
    });
  }

 private:
  void OnAvatar() {
    std::vector<std::string> others = greetings;
    // Leaves out the line on show, so that a tap changes the text. A single greeting would leave
    // nothing to pick from, hence the test for more than one.
    std::erase(others, txtTalk->Text());
    if (greetings.size() > 1) txtTalk->SetText(Utility::PickOne(others));
  }

  void OnLink() {
    constexpr int visit = AchIDs::VISIT_ROZUR;
    PlatformManager::OpenURL(L("RozurURL"));
    // The link opens in any case; the visit is reported only if the goal exists in the tables and
    // its reward hasn't been taken.
    if (ResourceAchievement::Get(visit) && !MyPlayer::Get()->IsAchievementGotReward(visit)) ReportProgress(visit);
  }

  std::vector<std::string> greetings;
  Ref<Label> txtTitle, txtToken, txtTalk;
  Ref<Image> imgToken;
  Ref<UITabBar_Old> bar;
  Ref<UITableView> table;
  Ref<TextTimeLeft> leftTime;

  const ResourceItem* resEventShop = nullptr;
  ItemRows tokens, offers;
};
REGISTER(Popup_EventShop)

#include "data/ResourceItem.h"
#include "features/weapons/WeaponPanels.h"
#include "net/messages/items.pb.h"
#include "net/records/Parameters.h"
#include "shell/player/MyPlayer.h"

REGISTER(Panel_WeaponReview)

void Panel_WeaponReview::Show(const ItemPtr& item) {
  underReview = item;
  const int left = RerollsLeft();
  txtTimeLeft->SetEndAction(this, [this] { btReroll->node->SetActive(false); });
  txtTimeLeft->SetTargetTimeAt({worldClock, item->until_at()});
  btReroll->node->SetActive(item->until_at() == 0 || txtTimeLeft->Time() > 0);
  const bool isCounted = GetCandidate(*item)->rerollLimit.Get(1) >= 1 && left > 0;
  txtRerollLimit->SetText(isCounted ? L("Popup_WeaponInfo_UnderReviewRerollLimit_F", left) : "");
  goNoReroll->SetActive(left == 0);
}

int Panel_WeaponReview::RerollsLeft() const {
  return std::max(GetData(*underReview)->rerollLimit.Get(1) - std::max(CandidatesDrawn(*underReview), 0), 0);
}

void Panel_WeaponReview::OnUnderReviewReroll() {
  UIPopup* screen = node->GetInParents<UIPopup>();
  const int64_t id = underReview->id();
  if (RerollsLeft() == 0) return void(screen->ShowPopup("Popup_WeaponInfo_SelectReroll:" + std::to_string(id)));
  auto done = [screen, id](bool hasBought) {
    if (!hasBought) return;
    const ItemPtr& drawn = MyPlayer::Get()->GetItem(id);
    if (const ResourceItem* candidate = drawn ? GetCandidate(*drawn) : nullptr) Reveal(*candidate);
    screen->Hide();
  };
  Confirm(this, L("Popup_WeaponInfo_UnderReviewRerollAlert"), [=, this, dataID = underReview->data_id()] {
    Buy(this, {.offerID = dataID, .param1 = int(id)}, done);
  })->SetCashBuyInfo(CandidatePrice(*underReview));
}

void Panel_WeaponReview::OnUnderReviewConfirm() {
  // The item may be gone before the reply comes, and the screen with it.
  auto accepted = [screen = Ref(node->GetInParents<UIPopup>())] {
    ShowInField(true);
    if (screen) screen->Hide();
  };
  Confirm(this, L("Popup_WeaponInfo_UnderReviewConfirmAlert"),
          [=, this, id = underReview->id()] { UseCashItem(this, id, {}, accepted, {.outlives = true}); });
}

// Passes that a link names, as tabs. Their words and pictures stand in their rows, by key.
#include "core/DateManager.h"
#include "core/Parse.h"
#include "core/Renew.h"
#include "core/TimeTexts.h"
#include "features/shop/PurchaseManager.h"
#include "features/shop/passes/PassScreen.h"
#include "shell/items/ItemTexts.h"
#include "shell/player/Notices.h"
#include "ui/lists/GameObjectGenerator.h"

// The head of a track: its name, and for a paid one the button that buys it.
class PassBuyButton : public Component {
  FIELDS(Component, imgBack, txtName, btnButton, txtPriceInfo, goEfficiency, txtEfficiency)
 public:
  void Show(const PassPtr& shown, int index) {
    pass = shown;
    track = index;
    isActivated = pass->IsTrackActivated(track);
    imgBack->SetPicture(GetSprite(*pass->passItem, Key("TrackNameBack_{0}")));
    txtName->SetText(Text("TrackName_{0}"));
    btnButton->node->SetActive(track > 0);
    goEfficiency->SetActive(track > 0);
    if (track == 0) return;
    txtEfficiency->SetText(Text("TrackEfficiency_{0}"));
    btnButton->node->Find<Image>("Icon")->SetPicture(GetSprite(*pass->passItem, Key("TrackActivateButton_{0}")));
    const std::string owned = GetDescByKey(*pass->passItem, Key("Track_AlreadyActivated_{0}"), false);
    btnButton->GetInteractor()
        .Update(!isActivated, owned.empty() ? "Popup_GamePass_Track_AlreadyActivated" : owned)
        .Apply();
    btnButton->SetOnClick(this,
                          [product = pass->GetTrackPaidItem(track)] { PurchaseManager::RequestPurchase(product); });
    ShowCaption();
  }

  void LateUpdate() override {
    if (track == 0 || !Utility::Renew(shownSecond, int64_t(worldClock.ServerTime()))) return;
    ShowCaption();
    if (pass->IsTrackActivated(track) != isActivated) node->GetInParents<EventBehaviour>()->Redraw();
  }

 private:
  std::string Key(std::string_view format) const { return Utility::SFormat(format, track); }
  std::string Text(std::string_view format) const { return GetDescByKey(*pass->passItem, Key(format)); }

  void ShowCaption() {
    const int left = Saturate<int>(pass->GetTrackUntilAt(track).Left());
    txtPriceInfo->SetText(
        Utility::SFormat(Text(pass->IsTrackActivated(track) ? "TrackActivated_{0}" : "TrackPriceInfo_{0}"),
                         pass->GetTrackPriceString(track), Utility::BeautyTimeHHMMSS(left, 2)));
  }

  Ref<Image> imgBack;
  Ref<Node> goEfficiency;
  Ref<Label> txtName, txtPriceInfo, txtEfficiency;
  Ref<AnimatedButton> btnButton;
  PassPtr pass;
  int track = 0;
  bool isActivated = false;
  int64_t shownSecond = 0;
};
REGISTER(PassBuyButton)

class Popup_GamePass : public PassScreen {
  FIELDS(PassScreen, passBuyButtons, trPassBackAssetsParent, imgProgressGoodsIcon)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    std::optional<int> wanted;
    passData.clear();
    for (std::string_view token : tokens) {
      const size_t semicolon = token.find(';');
      if (semicolon != token.npos) wanted = Utility::TryParse<int>(token.substr(semicolon + 1));
      const ResourceItem* row = ResourceItem::Get(Utility::TryParse<int>(token.substr(0, semicolon)).value_or(0));
      if (row && row->visible &&
          (!row->ContainsTag(Tag::HIDE_PASS_IF_INVALID_TIME_AT) || Utility::CheckStartUntilAt(*row)))
        passData.push_back(PassOf(*row));
    }
    tabPass->AllocateTabs(int(passData.size()));
    tabPass->SelectSilently(wanted.value_or(ChooseFirstPass(passData)));
  }

  void Started() override {
    PassScreen::Started();
    if (Alive()) ScrollToStep();
  }

  void Refresh() override {
    const PassPtr pass = CurrentPass();
    if (!pass) return Hide();
    for (int i = 0; const PassPtr& one : passData) {
      const ResourceItem* row = one->passItem;
      tabPass->GetTab(i)->label->SetText(row->shortName);
      tabPass->GetTab(i)->SetBadges(HasRelevanceNotice(*row));
      tabPass->SetTabLock(i, false);
      if (!one->IsOpen())
        tabPass->SetLocked(this, i, [row] { PopupHost::Get().ShowToast(GetDescByKey(*row, "Pass_CommingSoon")); });
      i++;
    }
    const ResourceItem& row = *pass->passItem;
    ShowPass(pass, pass->GetMaxStep());
    const char* doneKey = pass->IsPassAllComplete() ? "Pass_AllCompleted" : "Pass_Completed";
    if (pass->IsPassAllComplete() || IsMissionDone(*pass))
      ShowMission(*pass, true, "MAX", GetDescByKey(row, doneKey));
    else
      ShowMission(*pass, false, std::to_string(pass->GetStep()), "");
    txtProgressInfo->node->SetActive(!row.ContainsTag(Tag::PASS_STEP_TO_ACH_NAME));
    imgProgressGoodsIcon->SetPicture(GetSprite(row, "GoodsIcon"));
    passBuyButtons->Initialize(pass->TrackCount(), [&](int track, PassBuyButton& head) { head.Show(pass, track); });
    if (std::exchange(decorated, &row) == &row) return;
    trPassBackAssetsParent->DestroyChildren();
    if (const Node* decoration = row.uiPrefab.Get()) decoration->Clone(trPassBackAssetsParent.Get());
  }

 private:
  PassPtr CurrentPass() override { return Utility::GetSafe(passData, tabPass->Selected()); }

  void OnTabSelected() override {
    Refresh();
    ScrollToStep();
  }

  void OnClickReceiveAll() override { Claim(this, CurrentPass()->GetClaims(), {.view = ClaimView::ListAlways}); }

  bool OnClickReward(const PassData& pass, int step, int track) override {
    if (!pass.IsStepCompleted(step, track)) return false;
    OnClickReceiveAll();
    return true;
  }

  Ref<GameObjectGenerator> passBuyButtons;
  Ref<Node> trPassBackAssetsParent;
  Ref<Image> imgProgressGoodsIcon;
  std::vector<PassPtr> passData;
  const ResourceItem* decorated = nullptr;
};
REGISTER(Popup_GamePass)

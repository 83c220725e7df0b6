/*
 * Plays the scene after a promotion: the old figure turns white and gives way to the new one, then
 * the name, the stats and finally the button appear. ShowPromotion opens the popup and hands both
 * items to Initialize, which has to happen before Started, since that closes a popup without a new
 * skin. Play then runs the steps as one chain of routines. Steps that are awaited hold up the
 * chain, while animations started without waiting run beside it and are matched by explicit
 * pauses.
 */
#include "core/NumberTexts.h"
#include "engine/elements/Plain.h"
#include "engine/figures/Clips.h"
#include "engine/figures/Particles.h"
#include "features/closet/ClosetParts.h"
#include "features/closet/skins/PromotionResult.h"
#include "items/cells/Cell_Skin.h"
#include "net/messages/items.pb.h"
#include "shell/items/ItemTexts.h"

class Popup_PromoteSkin_Result : public UIPopup {
  FIELDS(UIPopup, animator, imgBg, goLight, figureCurrent, figureNext, fxInnerPulse, fxOuterPulse, fxExplode, panelName,
         txtName, panelStats, goStat, btOk)
 public:
  // Reads both sets of stats at once, so the scene doesn't depend on the items afterwards.
  void Initialize(const network::TItem& before, const network::TItem& after) {
    resNext = GetData(after);
    stats = Utility::GetSkinStats(before);
    nextStats = Utility::GetSkinStats(after);
    figureCurrent->Show(GetData(before));
    txtName->SetText(GetNameByGrade(*resNext));
  }

  void Started() override {
    if (!resNext) return Hide();
    UIPopup::Started();
    Run(Play());
  }

 private:
  // Returns immediately while the part is still growing, so the caller must wait if the next step
  // should come later. OutBack overshoots full size a little before it settles.
  static void PopUp(Node& part, float seconds = 0.3f) {
    part.SetActive(true);
    part.SetScale(0);
    ScaleTo(&part, 1, seconds).SetEase(Ease::OutBack);
  }

  Routine Play() {
    co_await Transform();
    PopUp(*panelName);
    co_await Seconds(0.3);
    PopUp(*panelStats);
    co_await Seconds(0.15);
    // One row after the other: a main stat takes 0.7 seconds and a sub option 0.5, so four and two
    // of them take 3.8.
    for (const SkinStat& stat : nextStats) co_await ShowStat(stat);
    co_await Seconds(0.3);
    PopUp(*btOk->node);
  }

  Routine Transform() {
    co_await Seconds(0.3);
    // Not awaited, so whitening, background fade and the pause below run through the same half
    // second.
    Animate(this, 0, 1, 0.5f, [this](float white) { figureCurrent->avatar->dark = {white, white, white}; });
    FadeTo(imgBg->node, 1, 0.5f);
    fxInnerPulse->Play();
    PlayFX("promote_pet.mp3");
    co_await Seconds(0.5);
    // Freezes the old figure once it is fully white.
    figureCurrent->avatar->speed = 0;
    co_await Seconds(0.5);
    animator->Play("Promote");
    fxOuterPulse->Play();
    co_await Seconds(1);
    // Awaited, so that the background is completely white when the figures are exchanged.
    co_await Animate(this, 0, 1, 0.3f, [this](float white) { imgBg->color = {white, white, white}; });

    fxInnerPulse->Stop();
    fxOuterPulse->Stop();
    fxExplode->Play();
    figureCurrent->node->SetActive(false);
    goLight->SetActive(true);
    PopUp(*figureNext->node, 0.5f);
    figureNext->Show(resNext);
    co_await Seconds(0.5);
    // Idle is queued only if the attack could be played.
    if (figureNext->avatar->Play(0, "Attack1")) figureNext->avatar->ThenLoop("Idle");
    co_await Seconds(0.3);
  }

  // What a stat has gained counts up, as a share of its new value.
  Routine ShowStat(SkinStat stat) {
    constexpr size_t mostBelowEachOther = 7;  // of more, the newest stands on top
    // goStat serves as the template: it is copied for each stat and also gives the height that the
    // row grows to.
    Node* row = goStat->Clone();
    row->SetActive(true);
    Animate(this, 0, goStat->LayoutShare().min.y, 0.2f, [row](float height) {
      Node::Share share = row->LayoutShare();
      share.min.y = height;
      row->SetLayoutShare(share);
    });
    // With 8 stats or more each new row goes to the top, while up to 7 stay in order.
    if (nextStats.size() > mostBelowEachOther) row->SetSiblingIndex(0);
    // Sub options are left out, so a main stat isn't compared with a sub option of the same kind.
    // Sub options themselves count as new.
    auto old = std::ranges::find_if(stats, [&](auto& one) { return !one.isSubOption && one.stat == stat.stat; });
    const bool isNew = stat.isSubOption || old == stats.end();
    const std::string value = Utility::ToStatString(stat.stat, stat.value);
    ShowSkinLine(*row->Find("Line"),
                 {.option = stat.isSubOption ? 0 : SkinLine::own, .name = L(std::string(NameOf(stat.stat)))});
    row->Find<Label>("Value")->SetText(isNew ? "<color=#FB4E5F>" + value + "</color>" : value);
    if (!stat.isSubOption) {
      co_await Seconds(0.2);
      if (isNew) {
        Node* highlight = row->Find("Highlight");
        highlight->SetActive(true);
        highlight->opacity = 0;
        FadeTo(highlight, 1, 0.2f);
        ScaleTo(highlight, 1, 0.2f).From({3, 3});
      } else {
        // From 100 to 120 the gain is 20 of 120, so the text runs from 0 up to 16.7%.
        Animate(this, 0, Utility::RoundDown(stat.value - old->value, 2) / stat.value * 100, 0.2f,
                [change = row->Find<Label>("Change")](float percent) {
                  change->SetText(Utility::SFormat("{0:F1}%", percent));
                });
      }
    }
    co_await Seconds(0.5);
  }

  Ref<Clips> animator;
  Ref<Box> imgBg;
  Ref<Node> goLight, panelName, panelStats, goStat;
  Ref<UnitFigure> figureCurrent, figureNext;
  Ref<Particles> fxInnerPulse, fxOuterPulse, fxExplode;
  Ref<Label> txtName;
  Ref<AnimatedButton> btOk;

  const ResourceItem* resNext = nullptr;
  std::vector<SkinStat> stats, nextStats;
};
REGISTER(Popup_PromoteSkin_Result)

void ShowPromotion(const ItemPtr& before, const ItemPtr& after) {
  // Initialize follows in the same call, and Started relies on it having run first.
  GameManager::Get().ShowPopup<Popup_PromoteSkin_Result>()->Initialize(*before, *after);
}

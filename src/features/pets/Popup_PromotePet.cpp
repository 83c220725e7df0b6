// A pet turns into light, and out of it comes its next form with what that has gained.
#include "core/NumberTexts.h"
#include "engine/figures/Clips.h"
#include "engine/figures/Particles.h"
#include "features/pets/PetCareRules.h"
#include "features/pets/PetParts.h"
#include "features/pets/Pets.h"
#include "shell/GameManager.h"
#include "ui/GlobalData.h"

// The scale is set to 0 before the node becomes active, so it does not flash at full size. OutBack
// grows a little past 1 and then settles there.
static void PopUp(Node* node, float seconds = 0.3f) {
  node->SetScale(0);
  node->SetActive(true);
  ScaleTo(node, 1, seconds).SetEase(Ease::OutBack);
}

// Animation is the timeline: it awaits the other routines one after another, so each starts when
// the one before has ended. Calls that are not awaited, such as PopUp and FadeTo, run alongside
// whatever follows them.
class Popup_PromotePet : public UIPopup {
  FIELDS(UIPopup, animator, imgBg, skeletonCurrent, skeletonNext, fxInnerPulse, fxOuterPulse, fxExplode, panelName,
         txtName, imgGrade, panelStats, goRow, btOk)
 public:
  // Takes the kind the pet had before its promotion and derives the next form from it. Without a
  // next form the popup closes at once.
  void Initialize(int dataID) {
    const ResourceItem* before = ResourceItem::Get(dataID);
    const ResourceItem* after = before ? PromotedForm(*before) : nullptr;
    if (!after) return Hide();
    skeletonCurrent->Initialize(before);
    skeletonNext->Initialize(after);
    txtName->SetText(after->name);
    imgGrade->color = GlobalData::Get().GetGradeColor(after->grade);
    Run(Animation(PromotedStatsOf(*before)));
  }

  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    Initialize(Saturate<int>(FirstToken(tokens)));
  }

 private:
  Routine Animation(std::vector<PromotedStat> stats) {
    constexpr float mostAtEase = 7;
    co_await Frames(1);
    SetContentActive(true);
    co_await Seconds(0.3);
    co_await TurnIntoLight();
    co_await Reveal();
    PopUp(panelName.Get());
    co_await Seconds(0.3);
    PopUp(panelStats.Get());
    co_await Seconds(0.15);
    // Up to seven rows keep their full height and more have to share the space: 4 rows give 1.75,
    // cut to 1, while 10 rows give 0.7 each.
    const float room = std::min(Ratio(mostAtEase, float(stats.size())), 1.0f);
    for (const PromotedStat& stat : stats) co_await ShowStat(stat, room);
    co_await Seconds(0.3);
    // The button comes last, after every stat has been shown.
    PopUp(btOk->node);
  }

  Routine TurnIntoLight() {
    SkeletonPlayer* figure = skeletonCurrent->skeletonGraphic.Get();
    // The figure's dark tint rises from black to white in half a second. The wait below lasts as
    // long, so the figure is stopped when it is fully light.
    Animate(figure, 0, 1, 0.5f, [figure](float light) { figure->dark = {light, light, light}; });
    FadeTo(imgBg.Get(), 0, 0.5f);
    fxInnerPulse->Restart();
    PlayFX("promote_pet.mp3");
    co_await Seconds(0.5);
    figure->speed = 0;
    co_await Seconds(0.5);
    animator->Play("Promote");
    fxOuterPulse->Restart();
    co_await Seconds(1);
    FadeTo(imgBg.Get(), 1, 0.3f);
    co_await Seconds(0.3);
  }

  Routine Reveal() {
    // The old figure goes in the same step in which the burst starts and the new one begins to
    // grow.
    skeletonCurrent->node->SetActive(false);
    fxExplode->Restart();
    PopUp(skeletonNext->node, 0.5f);
    co_await Seconds(0.5);
    // The idle loop is queued behind the skill clip, and only if that clip could be played.
    if (skeletonNext->skeletonGraphic->Play(0, "skill")) skeletonNext->skeletonGraphic->ThenLoop("idle");
    co_await Seconds(0.3);
  }

  // Of many the rows are lower, and the newest is on top.
  Routine ShowStat(PromotedStat stat, float room) {
    Node* row = goRow->Clone();
    if (room < 1) row->SetSiblingIndex(0);
    // The wanted height is measured before the row is folded to 0, from which it then grows.
    const float height = row->WantedSize().y * room;
    row->SetHeight(0);
    Animate(this, 0, height, 0.2f, [row](float now) { row->SetHeight(now); });
    row->Find<Label>("Key")->SetText(PetStatName(stat.stat));
    row->Find<Label>("Value")->SetText(stat.Text());
    co_await Seconds(0.2);
    if (stat.isNew) {
      Node* highlight = row->Find("Highlight");
      highlight->SetActive(true);
      highlight->opacity = 0;
      highlight->SetScale(3);
      FadeTo(highlight, 1, 0.2f);
      ScaleTo(highlight, 1, 0.2f);
    } else {
      Label* increase = row->Find<Label>("Increase");
      // The sign turns stats that improve downwards into positive numbers. With a sign of -1, an
      // increase of -0.5 and a value of -2 become 0.5 and 2, so the label counts up to 25.0%.
      const float sign = float(GlobalConstants::GetStatSign(stat.stat));
      const float share = Ratio(Utility::RoundDown(sign * stat.increase, 2), sign * stat.value);
      Animate(increase, 0, share * 100, 0.2f,
              [increase](float percent) { increase->SetText(Utility::SFormat("{0:F1}%", percent)); });
    }
    // Together with the 0.2 seconds above, a stat takes about 0.7 seconds before the next one
    // starts.
    co_await Seconds(0.5);
  }

  Ref<Clips> animator;
  Ref<Node> imgBg, panelName, panelStats;
  Ref<Node> goRow;  // the template
  Ref<UIPetRenderer> skeletonCurrent, skeletonNext;
  Ref<Particles> fxInnerPulse, fxOuterPulse, fxExplode;
  Ref<Label> txtName;
  Ref<Image> imgGrade;
  Ref<AnimatedButton> btOk;
};
REGISTER(Popup_PromotePet)

void ShowPetPromotion(int dataID, OwnedCall<> closed) {
  Ref<Popup_PromotePet> screen = GameManager::Get().ShowPopup<Popup_PromotePet>();
  // This has to be set before Initialize, which may hide the popup right away. That way closed is
  // also called when there is no next form to show.
  screen->onHide.Set(screen.Get(), [closed = std::move(closed)] {
    closed();
    ForgetChosenPets();
  });
  screen->Initialize(dataID);
}

#include "features/progression/conversations/ConversationScreen.h"

#include "engine/controls/TouchArea.h"
#include "engine/elements/OnItsSide.h"
#include "engine/elements/Rows.h"
#include "engine/frame/Time.h"
#include "engine/input/Input.h"
#include "engine/input/SeenFirst.h"
#include "engine/stage/DrawList.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/Stage.h"
#include "world/GameContainer.h"

void ConversationScreen::Created() {
  UIPopup::Created();
  for (Ref<Node> area : {goMask, goSpeech})
    area->Get<TouchArea>()->click.Add(this, [this] {
      wasTouched = true;
      pause = Time().real - std::exchange(touchedAt, Time().real);
      touchedPlace = PointerInCanvas();
    });
}

void ConversationScreen::Activated() {
  UIPopup::Activated();
  touchedAt = Time().real;
  if (covers) covers->Destroy();  // whoever speaks next hears each tap
  onHide.Add(this, [this] { CoverForAMoment(); });
}

static bool HidesPurchase(const Node& covers, Vec2 thumb) {
  std::vector<Ref<Node>> under;  // from the front
  TouchedAt(thumb, under);
  auto behind = std::ranges::find_if(under, [&](auto& node) { return node->Parent() != &covers; });
  return behind != under.end() && (*behind)->GetInParents<SeenFirst>();
}

// A cover under the thumb lasts until it rests. Who reads slowly taps slowly: what pays is covered until the thumb
// would have tapped for the next words. Anything else is free by then: it has been seen, and is meant.
static Routine CoverThumb(Ref<Node> covers, Vec2 thumb, double pause) {
  constexpr double least = 1.2, late = 1.3, most = 4, rest = 0.6;
  constexpr float samePlace = 60;
  const double begun = Time().real;
  double end = begun + least, slowEnd = begun + late * pause;
  auto isOver = [&] { return Time().real >= end && (Time().real >= slowEnd || !HidesPurchase(*covers, thumb)); };
  for (; Time().real < begun + most && !isOver(); co_await Frames(1)) {
    if (PointerIsHeld() && Distance(PointerInCanvas(), thumb) < samePlace) end = slowEnd = Time().real + rest;
  }
  covers->Destroy();
}

// A thumb on the stick that moves on does not tap: it steers.
static void LeaveToStick(TouchArea& cover) {
  cover.dragBegun.Add(&cover, [&cover] {
    GameContainer* field = GameContainer::Get();
    if (field && field->dpadController) field->dpadController->OnPress(cover.Finger());
  });
}

// Whoever taps once more after the last words does not press what lies behind them, perhaps a purchase.
void ConversationScreen::CoverForAMoment() {
  constexpr double moment = 0.35, recently = 1;  // frames may be long
  constexpr Vec2 thumb{300, 300};
  constexpr int coverOrder = 29000;                                                 // above all screens
  const bool hasMovedOn = Distance(PointerInCanvas(), touchedPlace) > thumb.x / 2;  // to what a guide has lit
  if (Time().real > touchedAt + recently || hasMovedOn) return;
  covers = SceneCanvas()->Add("Covers");
  covers->Stretch();
  Lift(covers.Get(), Layer::UI, coverOrder);
  Node *all = covers->Add("Cover"), *spot = covers->Add("Cover");
  all->Stretch();
  spot->SetSize(thumb);
  spot->SetGlobalPosition(touchedPlace);
  for (Node* cover : {all, spot}) LeaveToStick(*cover->Add<TouchArea>());
  After(all->Get<TouchArea>(), moment, [all] { all->Destroy(); });
  spot->Get<TouchArea>()->Run(CoverThumb(covers, touchedPlace, pause));
}

void ConversationScreen::SetSpeakerName(std::string_view name) {
  txtName->SetText(name);
  goPlate->SetActive(!name.empty());
}

void ConversationScreen::SetPortrait(const Picture* portrait) {
  imgIcon->SetPicture(portrait);
  goPortrait->SetActive(portrait);
}

// The speech keeps its place when answers appear: they stand above it, or below it at the top of the screen.
void ConversationScreen::Place(DialogAlign side, DialogPosition position) {
  bool isLeft = side == DialogAlign::LEFT, isTop = position == DialogPosition::TOP;
  goSpeaker->Get<Row>()->justify = isLeft ? Align::Start : Align::End;
  goPortrait->SetSiblingIndex(isLeft ? 0 : -1);
  imgIcon->mirrorX = !isLeft;  // portraits look to the right
  goSpeaker->LayoutChanged();

  const float lowest = LiesOnItsSide() ? 0.01f : 0.05f;  // what it speaks of is near there
  goTalk->SetAnchor({0.5f, isTop ? 0.94f : position == DialogPosition::MID ? 0.38f : lowest});
  goTalk->SetPivot({0.5f, isTop ? 1.0f : 0.0f});
  goSpeech->SetSiblingIndex(isTop ? 0 : -1);
}

Routine ConversationScreen::WaitForTouch() {
  wasTouched = false;
  goNext->SetActive(true);
  co_await Until{[this] { return wasTouched; }};
  goNext->SetActive(false);
}

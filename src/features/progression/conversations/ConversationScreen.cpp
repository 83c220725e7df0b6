#include "features/progression/conversations/ConversationScreen.h"

#include "engine/controls/TouchArea.h"
#include "engine/elements/OnItsSide.h"
#include "engine/elements/Rows.h"
#include "engine/stage/Stage.h"

void ConversationScreen::Created() {
  UIPopup::Created();
  widest = goTalk->WantedSize().x;
  for (Ref<Node> area : {goMask, goSpeech}) area->Get<TouchArea>()->onClick.Add(this, [this] { wasTouched = true; });
}

// A palm that rests beside the words keeps no other finger from going on.
void ConversationScreen::OnMayDrag(const Touch&) {
  for (Ref<Node> area : {goMask, goSpeech}) area->Get<TouchArea>()->LetGo();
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

  const bool isLow = LiesOnItsSide();  // what it speaks of is near there, and must stay in sight
  const float highest = isLow ? 0.995f : 0.94f, lowest = isLow ? 0.01f : 0.05f;
  goTalk->SetAnchor({0.5f, isTop ? highest : position == DialogPosition::MID ? 0.38f : lowest});
  goTalk->SetPivot({0.5f, isTop ? 1.0f : 0.0f});
  goSpeech->SetSiblingIndex(isTop ? 0 : -1);
}

// On a phone's side a speech below what it explains would lie on it. Beside that it may be narrower.
void ConversationScreen::StandBeside(const Node& explained) {
  constexpr float gap = 16, narrowest = 800;
  float x = 0, width = widest;
  if (LiesOnItsSide()) {
    const Rect all = goTalk->Parent()->LocalRect(), lit = SeenFrom(*goTalk->Parent(), explained.GlobalRect());
    const float left = lit.x - all.x, right = all.Max().x - lit.Max().x, room = std::max(left, right) - 2 * gap;
    const bool isClear = std::abs(lit.Center().x - all.Center().x) > (widest + lit.width) / 2 + gap;
    if (!isClear && room > narrowest) {
      width = std::min(widest, room);
      const float half = width / 2 + gap;
      x = (right > left ? lit.Max().x + half : lit.x - half) - all.Center().x;
    }
  }
  goTalk->SetWidth(width);
  goTalk->SetPosition({x, goTalk->Position().y});
}

Routine ConversationScreen::WaitForTouch() {
  wasTouched = false;
  goNext->SetActive(true);
  co_await Until{[this] { return wasTouched; }};
  goNext->SetActive(false);
}

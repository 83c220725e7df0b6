#include "features/progression/tutorial/TutorialSpeech.h"

#include "core/ItemIDs.h"
#include "core/Renew.h"
#include "data/ResourceUnit.h"
#include "engine/elements/OnItsSide.h"
#include "engine/frame/Tween.h"
#include "net/messages/players.pb.h"
#include "shell/Sounds.h"
#include "shell/player/MyPlayer.h"
#include "units/MyPlayerUnit.h"

REGISTER(TutorialSpeech)

constexpr float lettersPerSecond = 20;
constexpr float wide = 1000, narrow = 800, edge = 24;  // canvas units
constexpr float fade = 0.2f;                           // seconds

// The one of the two heroes whom the player has not chosen
static const ResourceUnit* Guide() {
  using namespace ItemIDs;
  const bool isPlayer = MyPlayer::Get() && MyPlayer::Get()->Public().avatar().data_id() == DEFAULT_AVATAR2;
  return ResourceUnit::Get(isPlayer ? DEFAULT_AVATAR1 : DEFAULT_AVATAR2);
}

Routine TutorialSpeech::ShowPanelNPCChat(std::string text, bool isLow) {
  if (const ResourceUnit* guide = Guide()) {
    const Picture* portrait = guide->spriteIllustCropped.Get();
    imgDialogIcon->SetPicture(portrait ? portrait : guide->sprite.Get());
    txtDialogName->SetText(guide->name);
  }
  txtDialog->SetText(text);
  isAdviceLow = isLow;
  PlaceAdvice();
  panelDialog->SetActive(false);  // each line makes its entrance
  panelDialog->SetActive(true);
  co_await Seconds(fade);
}

void TutorialSpeech::PlaceAdvice() {
  const bool isBeside = LiesOnItsSide() && !isAdviceLow;  // the hero, and a new level, have the middle
  panelDialog->SetAnchor({isBeside ? 0 : 0.5f, isAdviceLow ? 0.3f : 1});
  panelDialog->SetWidth(isBeside ? narrow : wide);
  const float belowStates = isBeside ? 188 : 232;
  panelDialog->SetPosition({isBeside ? narrow / 2 + edge : 0, isAdviceLow ? 0 : -belowStates});
}

void TutorialSpeech::UpdatePanelChat(std::string_view text) {
  txtDialog->SetText(text);
  txtDialog->TypeOut(float(txtDialog->Words().LetterCount()) / fade).SetEase(Ease::OutCirc);
}

Routine TutorialSpeech::ShowPanelPCChat(std::string key, int speakerID) {
  canClose = forceCompleteText = false;
  ShowSpeaker(speakerID);
  goDialog2Arrow->opacity = 0;
  panelDialog2->opacity = 1;
  panelDialog2->SetActive(true);
  PlayFX("Units/Audio/User_Interface/USER_INTERFACE_Bubble_Click_04.wav");
  txtDialog2->SetText(key);
  txtDialog2->visibleLetters = 0;
  co_await Seconds(fade);  // the panel comes in
  StopTweens(goDialog2Arrow.Get());
  Tween blinking = FadeTo(goDialog2Arrow.Get(), 1, 0.5f).BackAndForth();
  Tween typing = txtDialog2->TypeOut(lettersPerSecond);
  for (int heard = 0; typing.IsRunning() && !forceCompleteText;) {
    if (Utility::Renew(heard, txtDialog2->visibleLetters))
      PlayFX("Units/Audio/User_Interface/USER_INTERFACE_Click_03.wav");
    co_await Frames(1);
  }
  typing.Finish();
  blinking.Stop();
  FadeTo(goDialog2Arrow.Get(), 0, fade);
  canClose = true;
  co_await Until{[this] { return !IsSpeaking(); }};
}

void TutorialSpeech::ShowSpeaker(int speakerID) {
  const bool isPlayer = speakerID == thePlayer;
  const MyPlayerUnit* mine = MyPlayerUnit::Get();
  const ResourceUnit* unit = isPlayer && mine ? mine->resUnit : ResourceUnit::Get(speakerID);
  const Picture* portrait = !unit ? nullptr : isPlayer ? unit->spriteIllustCropped.Get() : unit->sprite.Get();
  if (portrait || !isPlayer) imgDialog2Icon->SetPicture(portrait);
  txtDialog2Name->SetLiteralText(isPlayer ? MyPlayer::Get()->Name() : unit ? unit->name : "");
}

void TutorialSpeech::OnTap() {
  forceCompleteText = true;
  if (canClose) panelDialog2->SetActive(false);
}

Routine TutorialSpeech::HidePanelChat() {
  PlayFX("Units/Audio/User_Interface/USER_INTERFACE_Error_04.wav");
  if (panelDialog->IsActiveSelf()) {
    ScaleTo(panelDialog.Get(), 0, fade).SetEase(Ease::OutCirc);
    co_await FadeTo(panelDialog.Get(), 0, fade).SetEase(Ease::OutCirc);
    panelDialog->SetActive(false);
  }
  if (!IsSpeaking()) co_return;
  co_await FadeTo(panelDialog2.Get(), 0, fade);
  panelDialog2->SetActive(false);
}

void TutorialSpeech::Clear() {
  for (Ref<Node> panel : {panelDialog, panelDialog2}) panel->SetActive(false);
}

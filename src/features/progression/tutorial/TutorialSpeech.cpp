#include "features/progression/tutorial/TutorialSpeech.h"

#include "core/Renew.h"
#include "data/ResourceUnit.h"
#include "engine/elements/OnItsSide.h"
#include "engine/frame/Tween.h"
#include "features/progression/conversations/DialogRules.h"
#include "shell/Sounds.h"
#include "shell/player/MyPlayer.h"
#include "units/MyPlayerUnit.h"

REGISTER(TutorialSpeech)

namespace {

constexpr float lettersPerSecond = 20;
constexpr float wide = 1000, narrow = 800, edge = 24;  // canvas units

const Picture* PortraitOf(const ResourceUnit* unit) {
  if (!unit) return nullptr;
  return unit->spriteIllustCropped.Get() ? unit->spriteIllustCropped.Get() : unit->sprite.Get();
}

}  // namespace

void TutorialSpeech::ShowPanelNPCChat(std::string_view text, bool isLow) {
  const ResourceUnit* guide = FindGuide();
  imgDialogIcon->SetPicture(PortraitOf(guide));
  txtDialogName->SetText(guide ? guide->name : "");
  txtDialog->SetText(text);
  const bool isBeside = LiesOnItsSide() && !isLow;  // the hero, and a new level, have the middle
  panelDialog->SetAnchor({isBeside ? 0 : 0.5f, isLow ? 0.3f : 0.9f});
  panelDialog->SetWidth(isBeside ? narrow : wide);
  panelDialog->SetPosition({isBeside ? narrow / 2 + edge : 0, 0});
  panelDialog->SetActive(false);  // each line makes its entrance
  panelDialog->SetActive(true);
}

void TutorialSpeech::UpdatePanelChat(std::string_view text) {
  constexpr float seconds = 0.2f;
  txtDialog->SetText(text);
  txtDialog->TypeOut(float(text.size()) / seconds);
}

Routine TutorialSpeech::ShowPanelPCChat(std::string key, int speakerID) {
  canClose = forceCompleteText = false;
  ShowSpeaker(speakerID);
  goDialog2Arrow->SetActive(false);
  panelDialog2->SetActive(true);
  PlayFX("USER_INTERFACE_Bubble_Click_04");
  txtDialog2->SetText(key);
  Tween typing = txtDialog2->TypeOut(lettersPerSecond);
  for (int heard = 0; typing.IsRunning() && !forceCompleteText;) {
    if (Utility::Renew(heard, txtDialog2->visibleLetters)) PlayFX("USER_INTERFACE_Click_03");
    co_await Frames(1);
  }
  typing.Stop(true);
  goDialog2Arrow->SetActive(true);
  canClose = true;
  co_await Until{[this] { return !IsSpeaking(); }};
}

void TutorialSpeech::ShowSpeaker(int speakerID) {
  const bool isPlayer = speakerID == thePlayer;
  const MyPlayerUnit* mine = MyPlayerUnit::Get();
  const ResourceUnit* unit = isPlayer && mine ? mine->resUnit : ResourceUnit::Get(speakerID);
  if (const Picture* portrait = PortraitOf(unit)) imgDialog2Icon->SetPicture(portrait);
  txtDialog2Name->SetLiteralText(isPlayer ? MyPlayer::Get()->Name() : unit ? unit->name : "");
}

void TutorialSpeech::OnTap() {
  forceCompleteText = true;
  if (canClose) panelDialog2->SetActive(false);
}

void TutorialSpeech::HidePanelChat() {
  if (panelDialog->IsActiveSelf() || IsSpeaking()) PlayFX("USER_INTERFACE_Error_04");
  panelDialog->SetActive(false);
  panelDialog2->SetActive(false);
}

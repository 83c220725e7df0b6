#include "lobby/DuelLadder.h"
#include "lobby/Scene_Lobby.h"
#include "shell/GameManager.h"
#include "ui/UIPopup.h"
#include "ui/controls/AnimatedButton.h"

// Below the menu button: everything that has no button of its own on the display. What it opens takes its place.
class Popup_LobbyMenu : public UIPopup {
  FIELDS(UIPopup, btQuickMove, btRankHonor, effectRankHonor)
 public:
  void HandleEvent(const GameEvent& event) override {
    UIPopup::HandleEvent(event);
    if (event.type != GameEventType::POPUP_SHOWN) return;
    const Ref<UIPopup> shown = GameManager::Get().shownNow;
    if (shown && shown.Get() != this && shown->blockRaycasts) Hide();  // not for what is said in passing
  }

  void Started() override {
    UIPopup::Started();
    ShowTravel();
    InitRankHonor();
  }

 private:
  void ShowTravel() { btQuickMove->SetInteractable(!LobbyHud::Get() || LobbyHud::Get()->AllowsTravel()); }

  void InitRankHonor() {
    DuelLadder ladder = DuelLadder::Read();
    if (!ladder.isAvailable) btRankHonor->SetActive(false);
    btRankHonor->Find<Label>("Label")->SetText(ladder.label);
    btRankHonor->Find("Icon")->grey = ladder.isPlayable ? 0 : 1;
    effectRankHonor->SetActive(ladder.isHighlighted);
  }

  Ref<AnimatedButton> btQuickMove;
  Ref<Node> btRankHonor, effectRankHonor;
};
REGISTER(Popup_LobbyMenu)

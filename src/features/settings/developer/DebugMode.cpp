// Buttons for developers: those over the field for the edge server's commands, and a list of screens to open.
#include "core/Config.h"
#include "core/RoomMode.h"
#include "engine/controls/TextInput.h"
#include "engine/elements/Label.h"
#include "features/settings/developer/Commands.h"
#include "lobby/Scene_Lobby.h"
#include "ui/OpenScreen.h"
#include "ui/UIPopup.h"
#include "ui/controls/AnimatedButton.h"
#include "world/Room.h"

class DebugMode : public Component {
  FIELDS(Component, canvas, goCommands, inputField)
  ACTIONS(ClickButton, OnDebug)
 public:
  void Created() override { canvas->SetActive(Utility::IsDebugMode()); }

 private:
  void ClickButton(int btnType) {
    constexpr int fold = -1;
    // Behind a blank comes what stands in the input.
    constexpr std::string_view commands[] = {"/buff ",   "/wave ",  "/end",         "/reload", "/attackunit ",
                                             "/card ",   "/card2 ", "/cardbuff ",   "/sp ",    "/mp ",
                                             "/setdead", "/spawn ", "/enablespawn", "/timer ", "/test",
                                             "/clear",   "/win",    "/lose",        "/lock ",  "/BotIsDebugMode"};
    if (!Room::Get() || Room::Get()->State() != RoomState::PLAYING) return;
    if (btnType == fold) goCommands->SetActive(!goCommands->IsActiveSelf());
    if (btnType < 0 || btnType >= std::ssize(commands)) return;
    const std::string command(commands[btnType]);
    SayToEdge(command.ends_with(' ') ? command + inputField->Value() : command);
  }

  void OnDebug() { Scene_Lobby::Get()->OnDebug(); }

  Ref<Node> canvas, goCommands;
  Ref<TextInput> inputField;
};
REGISTER(DebugMode)

class Popup_Debug : public UIPopup {
  FIELDS(UIPopup, popupNames, objCell)
 public:
  void Created() override {
    UIPopup::Created();
    for (std::string link : popupNames) {
      Node* cell = objCell->Clone();
      cell->Find<Label>("Label")->SetLiteralText(link);
      std::ranges::replace(link, ';', ':');
      cell->Get<AnimatedButton>()->SetOnClick(this, [link] { OpenScreen(link); });
    }
    objCell->SetActive(false);
  }

 private:
  std::vector<std::string> popupNames;  // each with what the screen is told: "Popup_Ranking;601"
  Ref<Node> objCell;
};
REGISTER(Popup_Debug)

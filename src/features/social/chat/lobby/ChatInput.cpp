// Where the player writes to the chat that shows.
#include "core/Colors.h"
#include "core/Parse.h"
#include "data/BadWordFilter.h"
#include "engine/controls/TextInput.h"
#include "engine/input/Input.h"
#include "features/social/chat/lobby/LobbyChat.h"
#include "lobby/LobbyHooks.h"
#include "net/messages/players.pb.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"

class ChatInput : public Component {
  FIELDS(Component, panelOpen, btInput, input)
  ACTIONS(OnInput, OnChatClick, OnSubmit)
 public:
  void Started() override {
    lobbyHooks.closeChatInput = [self = Ref(this)] { return self && self->OnBack(); };
    node->Get<ChatLines>()->tapped.Add(this, [this] { OnChatClick(); });
  }

  void Update() override {
    if (!isInput) return;
    const bool isLeft = PointerWentDown() && !panelOpen->GlobalRect().Contains(PointerInCanvas());
    const bool isHidden = !panelOpen->IsActive() || GameManager::Get().IsPopupOpening();
    if (isHidden || isLeft) OnInput(false);
  }

 private:
  void OnInput(bool open) {
    constexpr int mostLetters = 50;
    const bool isGM = MyPlayer::Get() && MyPlayer::Get()->Public().is_gm();
    input->characterLimit = isGM ? 0 : mostLetters;
    isInput = open;
    if (!open) input->Unfocus();
    input->node->SetActive(open);
    btInput->SetActive(!open);
    if (open) input->Focus();
  }

  void OnChatClick() {
    if (!node->Get<ChatLines>()->IsDragging()) OnInput(false);
  }

  void OnSubmit() {
    const std::string line(Utility::Trim(input->Value()));
    const int64_t chatID = node->Get<LobbyChat>()->Shown().id;
    if (isInput) input->Focus();
    input->SetSilently("");
    if (line.empty() || takeChatCommand(line)) return;
    const SendThrottle::Verdict verdict = throttle.Ask(Time().game, worldClock.ServerTime());
    if (verdict == SendThrottle::Verdict::Wait)
      GameManager::Get().ShowCenterLabel(L("LobbyChat_Wait"), NamedColor("red"));
    if (verdict != SendThrottle::Verdict::Send || chatID == 0) return;
    ChatManager::Get().SendMessage(chatID, line.find('/') == line.npos ? BadWordFilter::FilterString(line) : line);
  }

  bool OnBack() {
    const bool wasInput = isInput;
    OnInput(false);
    return wasInput;
  }

  Ref<Node> panelOpen, btInput;
  Ref<TextInput> input;

  bool isInput = false;
  SendThrottle throttle;
};
REGISTER(ChatInput)

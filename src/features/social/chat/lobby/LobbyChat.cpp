#include "features/social/chat/lobby/LobbyChat.h"

#include "engine/frame/Tween.h"
#include "engine/input/Input.h"
#include "shell/GameManager.h"

REGISTER(LobbyChat)

void LobbyChat::Started() {
  EventBehaviour::Started();
  ApplySettings();
}

void LobbyChat::Refresh() {
  const ChatLine last = Lines().Last();
  if (!last) return;  // what was said before stays
  txtOneLine->SetText(Chosen() == ChatType::Direct ? GetDirectSummary(*last)
                                                   : GetSummary(*last, Chosen() == ChatType::Clan));
}

// --- The panel

void LobbyChat::OnOpen(bool open) {
  panelOpen->SetActive(open);
  panelClosed->SetActive(!open);
  if (!open) return;
  FadeTo(panelOpen.Get(), ChatOptions::PanelOpacity(), 0.15f).From({0, 0}).SetRealTime();
  Lines().Rebuild();
}

void LobbyChat::OnSettings() {
  GameManager::Get().ShowPopup("Popup_LobbyChat_Menu")->onHide.Add(this, [this] { ApplySettings(); });
}

void LobbyChat::ApplySettings() {
  Lines().Rebuild();
  Redraw();
  panelOpen->opacity = ChatOptions::PanelOpacity();
}

// It stands on the lobby's buttons or on the keyboard, and never leaves the screen.
void LobbyChat::Update() {
  constexpr float buttons = 168, top = 32;
  const float scale = node->GlobalRect().width / node->Width();  // the display is larger in landscape
  const float keyboard = GameManager::Get().IsPopupOpening() ? 0 : ScreenKeyboardHeight() / scale;
  const float lifted = std::max(keyboard - buttons, 0.0f);
  const float height = std::min(ChatOptions::PanelHeight(), node->Parent()->Height() - buttons - lifted - top);
  panelOpen->SetY(lifted);
  if (std::abs(panelOpen->WantedSize().y - height) > 0.01f) panelOpen->SetHeight(height);
  if (const bool isWatched = IsWatched(); std::exchange(wasWatched, isWatched) != isWatched) ReadShown();
}

void LobbyChat::Deactivated() {
  if (std::exchange(wasWatched, false)) ChatManager::Get().LeaveChat();
  EventBehaviour::Deactivated();
}

// --- Which chat shows

void LobbyChat::OnHeader() {
  for (Component* component : node->Components()) {
    auto* tab = dynamic_cast<ChatTab*>(component);
    if (tab) tab->type == Chosen() ? tab->Open() : tab->Leave();
  }
}

void LobbyChat::SetChat(ChatPtr shown) {
  if (!shown || shown != chat) choices++;
  chat = shown ? shown : std::make_shared<Chat>();
  ReadShown();
  Lines().Show(chat, Chosen());
  Redraw();
}

bool LobbyChat::IsWatched() const { return panelOpen->IsActive() && !GameManager::Get().IsPopupOpening(); }

void LobbyChat::ReadShown() {
  if (GameManager::Get().GetPopup("Popup_FriendChat")) return;  // which is what the player sees
  ChatManager::Get().selectedChatID = IsWatched() ? chat->id : 0;
  if (IsWatched()) chat->ReadLatest();
}

ChatManager::Joined LobbyChat::ShowWhenJoined() {
  return {this, [this, choice = choices](const ChatPtr& joined) {
            if (Alive()) SetChat(choice == choices ? joined : chat);
          }};
}

void LobbyChat::ShowNewsOfFriends(bool on) {
  newBadge->SetActive(on);
  tabHeader->GetTab(ChatType::Direct)->SetBadges(on);
}

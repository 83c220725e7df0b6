#include "ui/UIPopup.h"

#include <algorithm>

#include "engine/controls/CustomSelectable.h"
#include "engine/frame/Tween.h"
#include "engine/input/Input.h"
#include "engine/input/KeyboardHandler.h"
#include "engine/input/ScreenChange.h"
#include "net/Client.h"
#include "ui/GlobalData.h"

using google::protobuf::Message;

// --- Life

void UIPopup::Created() {
  UIPanel::Created();
  node->isGroup = true;
  if (!contents) {
    contents = node->Find("Frame");  // of the kit's window
    animated = faded = bool(contents);
  }
  if (!clearEventSystemOnAwake) return;
  GiveKeyboard(nullptr);
  CustomSelectable::SetCurrent(nullptr);
}

void UIPopup::Activated() {
  isOpen = true;
  coversField = !contents;
  if (clearEventSystemOnAwake) ScreenHasOpened();
  MeansAnother(node);  // it may have been there a moment ago, with another question
  for (GameEventType type : std::exchange(missed, {})) {
    Guard(TypeName(), "an event that it missed", [&] { HandleEvent({type, {}}); });
  }
  if (pooled && HasStarted()) Redraw();
  if (contents && contents->IsActiveSelf()) SetContentActive(true);
}

void UIPopup::Hear(const GameEvent& event) {
  if (RedrawsOn(event.type)) Redraw();
  if (isOpen && node->IsActive()) return HandleEvent(event);
  bool isPacket = event.type == GameEventType::SOCKET_GOT_PACKET;
  if (!isPacket && std::ranges::find(missed, event.type) == missed.end()) missed.push_back(event.type);
}

void UIPopup::Hide() {
  if (blockHide || !isOpen || isHiding) return;
  isHiding = true;
  onHide();
  isHiding = false;
  isOpen = false;
  PopupHost::Get().HandlePopupRemoved(this);
  if (clearEventSystemOnAwake) ScreenHasClosed();
  if (!Alive()) return;
  onHide.Clear();
  const bool isKept = pooled && !clientHooks.isLoginScene();
  isKept ? node->SetActive(false) : node->Destroy();
}

void UIPopup::OnOK() {
  PlayClick();
  Hide();
}

void UIPopup::OnCancel() {
  PlayClick();
  Hide();
}

// --- Contents

void UIPopup::SetContentActive(bool isActive) {
  SetLobbyContentsCanvasActive(isActive);
  if (!contents || areContentsShown == isActive) return;
  areContentsShown = isActive;
  contents->SetActive(isActive);
  if (!isActive) return;
  if (animated || faded) StopTweens(contents.Get());
  if (animated) {
    contents->SetScale(0.7f);
    ScaleTo(contents.Get(), 1, animDuration).SetEase(GlobalData::curve).SetRealTime();
  }
  if (faded) {
    contents->opacity = 0;
    FadeTo(contents.Get(), 1, animDuration).SetEase(GlobalData::curve).SetRealTime();
  }
}

bool UIPopup::CoversField() const { return hideContentsCanvas && coversField && isOpen && node->IsActive(); }

void UIPopup::HideIfClickedOutside(const Node& area) {
  if (!PointerWentDown() || CameTooEarly(Touches().back()) || !area.IsActive()) return;
  if (!area.LocalRect().Contains(area.GlobalMatrix().Inverse() * PointerInCanvas())) Hide();
}

// --- Requests

static void Send(Client& client, UIPopup* popup, const Message& message, PacketCallback reply, RequestOptions options) {
  if (!options.failed) options.failed = [](int) {};
  client.SendPacket(popup, message, std::move(reply), std::move(options));
}

void UIPopup::SendPacket(const Message& message, PacketCallback reply, RequestOptions options) {
  Send(WorldClient::Get(), this, message, std::move(reply), std::move(options));
}

void UIPopup::SendPacketToEdge(const Message& message, PacketCallback reply, RequestOptions options) {
  Send(EdgeClient::Get(), this, message, std::move(reply), std::move(options));
}

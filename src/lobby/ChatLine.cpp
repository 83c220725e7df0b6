#include "lobby/ChatLine.h"

#include "net/Envelope.h"
#include "net/messages/packet.pb.h"
#include "net/messages/social.pb.h"

REGISTER(ChatLine)

void ChatLine::HandleEvent(const GameEvent& event) {
  auto* packet = event.type == GameEventType::SOCKET_GOT_PACKET ? event.args[0].As<network::Packet>() : nullptr;
  if (!packet || packet->type() != network::Packet::WriteChat) return;
  auto chat = Utility::Get<network::WriteChat>(*packet);
  bool isPrivate = chat.chat_type() == network::TChat::Direct;
  if (chat.has_message() && !isPrivate) Say(chat.message().sender_name(), chat.message().text());
}

void ChatLine::Say(std::string_view sender, std::string_view words) {
  node->opacity = 1;
  txtSender->SetLiteralText(sender);
  txtWords->SetLiteralText(words);
}

#include "lobby/display/ChatLine.h"

#include <fmt/format.h>

#include "core/Localization.h"
#include "net/Envelope.h"
#include "net/messages/items.pb.h"
#include "net/messages/packet.pb.h"
#include "net/messages/social.pb.h"
#include "shell/items/ItemTexts.h"

REGISTER(ChatLine)

void ChatLine::HandleEvent(const GameEvent& event) {
  auto* packet = event.type == GameEventType::SOCKET_GOT_PACKET ? event.args[0].As<network::Packet>() : nullptr;
  if (packet) HandlePacket(*packet);
}

void ChatLine::HandlePacket(const network::Packet& packet) {
  if (packet.type() == network::Packet::WriteChat) {
    auto chat = Utility::Get<network::WriteChat>(packet);
    bool isPrivate = chat.chat_type() == network::TChat::Direct;
    if (chat.has_message() && !isPrivate) Say(chat.message().sender_name(), chat.message().text());
  } else if (packet.type() == network::Packet::ShowGotItems) {
    auto got = Utility::Get<network::ShowGotItems>(packet);
    std::string finds;
    for (const network::TItem& item : got.items()) {
      finds += fmt::format("{}{} ×{}", finds.empty() ? "" : ", ", GetName(item), GetItemCountText(item));
    }
    if (got.inventory_full()) finds += (finds.empty() ? "" : ". ") + L("ShowLog_InventoryFull");
    if (got.show_log() && !finds.empty()) Say(L("Lobby_Found"), finds);
  }
}

void ChatLine::Say(std::string_view sender, std::string_view words) {
  node->opacity = 1;
  txtSender->SetLiteralText(sender);
  txtWords->SetLiteralText(words);
}

#pragma once
#include "core/EventBehaviour.h"
#include "engine/elements/Label.h"

namespace network {
class Packet;
}

// The latest words of players around, and what the player has just found, above the buttons at the lower edge.
class ChatLine : public EventBehaviour {
  FIELDS(EventBehaviour, txtSender, txtWords)
 public:
  void Say(std::string_view sender, std::string_view words);  // both as they were typed

  void HandleEvent(const GameEvent& event) override;

 private:
  void HandlePacket(const network::Packet& packet);
  Ref<Label> txtSender, txtWords;
};

#pragma once
#include "core/EventBehaviour.h"
#include "engine/elements/Label.h"

// The latest words of players around, above the buttons at the lower edge.
class ChatLine : public EventBehaviour {
  FIELDS(EventBehaviour, txtSender, txtWords)
 public:
  void Say(std::string_view sender, std::string_view words);  // both as they were typed

  void HandleEvent(const GameEvent& event) override;

 private:
  Ref<Label> txtSender, txtWords;
};

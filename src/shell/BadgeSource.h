#pragma once
// A red dot of the lobby is a line in the feature's own .cpp file, and an attribute of the button that wears it:
//
//   const BadgeSource news("Shop", {GameEventType::MY_PLAYER_UPDATED}, HasNews);
//   <MenuButton icon="shop-ink" text="Lobby_Shop" ScreenButton.opens="Popup_Shop" ScreenButton.badge="Shop"/>
//
// The dot shows while one of its sources has news. The lobby asks a source when it begins and after each of its events,
// one in a frame. MY_BADGES_UPDATED tells what no other event does: the player has looked at something, or a wait is
// over.
#include <algorithm>
#include <source_location>
#include <string>
#include <string_view>
#include <vector>

#include "core/EventBus.h"

class BadgeSource {
 public:
  BadgeSource(std::string badge, std::vector<GameEventType> events, bool (*hasNews)(),
              std::source_location place = std::source_location::current())
      : badge(std::move(badge)), place(place), events(std::move(events)), hasNews(hasNews) {
    all.push_back(this);
  }
  BadgeSource(const BadgeSource&) = delete;

  const std::string badge;
  const std::source_location place;
  const std::vector<GameEventType> events;

  bool DependsOn(GameEventType event) const { return std::ranges::find(events, event) != events.end(); }
  bool IsOn() const { return isOn; }
  void Refresh() const { isOn = hasNews(); }
  void Clear() const { isOn = false; }

  static const std::vector<const BadgeSource*>& All() { return all; }
  static bool HasNews(std::string_view badge) {
    return std::ranges::any_of(all, [badge](auto* source) { return source->isOn && source->badge == badge; });
  }

 private:
  static inline std::vector<const BadgeSource*> all;

  bool (*const hasNews)();
  mutable bool isOn = false;
};

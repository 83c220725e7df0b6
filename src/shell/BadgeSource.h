#pragma once
// A red dot of the lobby is a line in the feature's own .cpp file, and an attribute of the button that wears it:
//
//   const BadgeSource news("Shop", {GameEventType::MY_PLAYER_UPDATED}, HasNews);
//   <MenuButton icon="shop-ink" text="Lobby_Shop" ScreenButton.opens="Popup_Shop" ScreenButton.badge="Shop"/>
//
// The dot shows while one of its sources has news. The lobby asks a source when it begins and after each of its events,
// one in a frame. AskAgain is for what no event tells: the player has looked at something, or a wait is over.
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
  bool IsStale() const { return isStale; }
  void Refresh() const {
    isStale = false;
    isOn = hasNews();
  }
  void Clear() const { isOn = false; }

  static const std::vector<const BadgeSource*>& All() { return all; }
  static void AskAgain(std::string_view badge) {
    for (const BadgeSource* source : all) source->isStale |= source->badge == badge;
  }
  static bool HasNews(std::string_view badge) {
    return std::ranges::any_of(all, [badge](auto* source) { return source->isOn && source->badge == badge; });
  }

 private:
  static inline std::vector<const BadgeSource*> all;

  bool (*const hasNews)();
  mutable bool isOn = false, isStale = false;
};

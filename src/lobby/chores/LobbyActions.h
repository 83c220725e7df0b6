#pragma once
// What is done once when the lobby shows, a little in each frame. A feature says so once, in a .cpp file:
//
//   static const LobbyAction askForGifts(50, [] { ... });     // smaller numbers come first
#include <functional>
#include <vector>

class LobbyAction {
 public:
  LobbyAction(int order, void (*call)());
  LobbyAction(const LobbyAction&) = delete;

  void Run() const;  // a failure is logged
  static const std::vector<const LobbyAction*>& All() { return all; }

 private:
  static inline std::vector<const LobbyAction*> all;

  const int order;
  void (*const call)();
};

// Calls that wait until the next map has loaded, whatever scene begins until then.
inline std::vector<std::function<void()>> mapLoadedActions;

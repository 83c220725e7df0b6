#pragma once
// The prepared player "smith", and the pieces that these tests work on.
#include "features/equipment/OptionRules.h"
#include "net/messages/items.pb.h"
#include "rules/Dice.h"
#include "server/model/Items.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "tests/Playing.h"

namespace smith {

constexpr int robe = 1600501, gauntlets = 1600502, wornCoat = 1600301, light = 1600002, wing = 31008, tama = 1600203;
constexpr int stone = 50615, thread = 1600101, clover = 1600102, will = 1600103, ticket = 51003;

struct Game : Session {
  Game() : Session({.as = "veteran+smith"}) {}
};

// Of several of a kind the one that came last, as the server has it.
inline network::TItem& Piece(int dataID) {
  return OwnedItem(MyAccount(), MyPlayer::Get()->GetOrCreateItem(dataID)->id());
}
inline void Open(const std::string& screen, int64_t id) {
  Pass(0.2);
  OpenLink(screen + ":" + std::to_string(id));
}
inline bool IsBusy() { return CountShown("Overlay/Dimmed") > 0; }
inline void WaitUntilIdle() {
  WaitFor("the end of the work", [] { return !IsBusy(); }, 300);
}
inline void CanBeClosed(const std::string& screen) {
  SeesNoMore("Popup_Toast");
  PressBack();
  SeesNoMore(screen);
}

}  // namespace smith

#pragma once

namespace MapIDs {
constexpr int LOBBY = 10000;       // the town, where everybody arrives and comes back to
constexpr int TUTORIAL = 5001;     // where a new character plays first
constexpr int RANK_HONOR = 70000;  // the arena of the duel ladder
}  // namespace MapIDs

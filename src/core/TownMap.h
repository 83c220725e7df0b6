#pragma once

namespace MapIDs {
constexpr int RANK_HONOR = 70000;  // the arena of the duel ladder
}

constexpr int townMapID = 10000;     // where everybody arrives and comes back to
constexpr int tutorialMapID = 5001;  // where a new character plays first

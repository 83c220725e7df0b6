#pragma once

// A finger has turned a toggle, opened a list or chosen from it. For the game's sound; its buttons have their own.
inline void (*controlTurned)() = [] {};

#pragma once

// What nobody surpasses: the automatic mode of a player of the highest level, on the first field. A test hunts there.
constexpr double mostKillsAnHour = 7'000;

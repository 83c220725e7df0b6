#pragma once
// The wayside chest, which the highest conquered map fills by the minute while its player is away. Tables and messages
// call it CONQUER_REWARD; the `until_at` of that record is when it was last emptied.
class Owner;

struct WayChest {
  int least;        // minutes after which it opens
  int usual, most;  // after which it is full: as the tables say, and with what this player has for it
  static WayChest Of(const Owner& owner, double now);
};

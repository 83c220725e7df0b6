#pragma once
// What the highest conquered map gives by the minute to who doesn't play: to who rests in the plaza, and into the
// wayside chest. Tables and messages call that CONQUER_REWARD; the `until_at` of its record is when it was last
// emptied.
class Owner;
struct ResourceMap;

const ResourceMap* GetRestMap(const Owner& owner);  // of equals the last one in the table; null before the first
float GetAfkEfficiency(const Owner& owner);         // of resting, in percent; 100 without a bonus

struct WayChest {
  int least;        // minutes after which it opens
  int usual, most;  // after which it is full: as the tables say, and with what this player has for it
  static WayChest Of(const Owner& owner, double now);
  static int MinutesSince(double emptiedAt, double now);  // without a limit; 0 when there is no chest yet
};

#pragma once
// Offers that run for a while. The device keeps those that a link has begun, the server those that are achievements.
#include <cstdint>
#include <vector>

struct TimeSpecial {
  int itemID = 0;
  uint32_t untilAt = 0;   // server seconds; 0 for no countdown
  int achievementID = 0;  // has to be running, and hears of the purchase
  bool operator==(const TimeSpecial&) const = default;
};

std::vector<TimeSpecial> GetTimeSpecials();  // the one that ends first comes first; forgets those that are over
void BeginTimeSpecial(const TimeSpecial& special);
void EndTimeSpecial(const TimeSpecial& special);  // it was bought

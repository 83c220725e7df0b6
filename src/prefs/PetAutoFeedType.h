#pragma once

// The values of the setting `petAutoFeed`: below which share of their fullness pets that are called out are fed.
struct PetAutoFeedType {
  static constexpr int NONE = -1, FEED_AT_20 = 0, FEED_AT_40 = 1, FEED_AT_60 = 2, FEED_AT_80 = 3;

  static constexpr int GetFeedAt(int type) { return type < 0 ? 0 : 20 * type + 20; }  // percent
  static constexpr int GetNext(int type) { return type < FEED_AT_80 ? type + 1 : NONE; }
};

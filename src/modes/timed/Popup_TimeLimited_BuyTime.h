#pragma once
// More play time for the time-limited dungeons, so many times a day. It has no screen but alerts.
#include "engine/object/OwnedCall.h"

struct ResourceItem;

struct Popup_TimeLimited_BuyTime {
  static const ResourceItem* ResItem();  // what is bought
  static int GetLimitLeft();             // today
  static bool Buyable() { return GetLimitLeft() > 0; }
  static void Show(OwnedCall<> callback = {});  // hears of a purchase
};

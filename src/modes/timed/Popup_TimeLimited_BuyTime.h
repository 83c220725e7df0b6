#pragma once
// More play time for the time-limited dungeons, so many times a day. It has no screen but alerts.
struct GameEvent;

struct Popup_TimeLimited_BuyTime {
  static int GetLimitLeft();  // today
  static bool Buyable() { return GetLimitLeft() > 0; }
  static void Show();
  static bool MayHaveBought(const GameEvent& event);  // so that there may be more time than a screen knows of
};

#pragma once
// The tour plays the game as a player would, by real taps and by what can be seen. It is made of roads: each begins by
// itself, with a prepared player and servers of its own, and leaves a picture at each of its stations. Where it gets
// stuck, or an error is logged, it fails. ./play tour Mail plays one of them.
//
//   ROAD(Letters, .as = "beginner") {              // .at = "2026-12-24" and more: see Outset
//     TapOn("Hud/Mail");
//     TakePicture("letters");
//     TapOn("Popup_Mailbox/ReceiveAll");
//     TapOn("Popup_GotItems_Simple/OK");
//     Expect(Owned(ItemIDs::RUBY) > 0);
//   }
//
// A screen that needs more than its name to show something says how it is opened. ./play look goes by that, and so
// does the test that opens every screen.
//
//   SAMPLE(Popup_Dialog) { OpenLink("Popup_Dialog:1001"); }
#include "game/autoplay/Steps.h"

bool AddRoad(const char* name, void (*play)(), Outset outset);
bool AddSample(const char* screen, void (*open)());

#define ROAD(Name, ...)                                                            \
  static void Name##Road();                                                        \
  static const bool added##Name##Road = AddRoad(#Name, Name##Road, {__VA_ARGS__}); \
  static void Name##Road()

#define SAMPLE(Screen)                                                          \
  static void Screen##Sample();                                                 \
  static const bool added##Screen##Sample = AddSample(#Screen, Screen##Sample); \
  static void Screen##Sample()

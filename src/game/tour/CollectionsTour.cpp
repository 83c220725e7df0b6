#include "core/ItemIDs.h"
#include "game/tour/Tour.h"

// The collection book, the wiki, the plaza and the wayside chest.

SAMPLE(Popup_WikiItem) { OpenLink("Popup_WikiItem:31001:1500013"); }
SAMPLE(Popup_Conquest_Collection_Monster) { OpenLink("Popup_Conquest_Collection_Monster:2900401"); }

ROAD(Book, .as = "veteran+collector") {
  OpenLink("Popup_Collection");
  TakePicture("titles");
  TapOn("tableNormal/Header#1");
  TapOn("tableNormal/Open#1");
  TakePicture("monster");
  PressBack();
  TapOn("Regions/~Dungeons");
  TakePicture("dungeons");
  TapOn("Pages/~Gear");
  TakePicture("gear");
  TapOn("equipTable/Header#1");
  TapOn("equipTable/Cell_Collection_Equipment#1");
  TapOn("EquipLevelMax");
  TakePicture("piece");
  TapOn("Popup_WikiItem/Completed#1");
  TakePicture("achievement-book");
  TapOn("Popup_Achievements/Cell_Achievement~Wax Gloves/~Collect");
  TakePicture("reward");
  CloseScreens();
  OpenLink("Popup_Collection:EQUIPMENT");
  TapOn("GearPage/Effects");
  TakePicture("gear-bonuses");
  PressBack();
  TapOn("GearPage/Wiki");
  TapOn("Popup_Wiki/Header#3");
  TakePicture("wiki");
  CloseScreens();
  OpenLink("Popup_CollectionStats:ACH_GOT_NEW_AVATAR");
  TakePicture("skins");
}

// Pages of the book that only links open.
ROAD(BookByLinks, .as = "veteran+collector") {
  for (const char* screen :
       {"Popup_Collection_Monster", "Popup_Collection_Equipment", "Popup_Conquest_Collection_Stats"}) {
    OpenLink(screen);
    TakePicture(screen);
    CloseScreens();
  }
}

ROAD(BookOfConquests, .as = "veteran+collector") {
  OpenLink("Popup_Collection:CONQUEST");
  TakePicture("conquests");
  TapOn("tableCollection/Cell_Conquest_Collection#1");
  TapOn("Popup_Conquest_Collection_Monster/Views/~Prefixes");
  TapOn("PrefixBox");
  TakePicture("prefixes");
  TapOn("Prefixes/~Steadfast");
  PressBack();
  TapOn("Views/~Set");
  TapOn("btSetEmptyStats");
  TakePicture("sets");
  TapOn("Popup_Conquest_Collection_Set/Equip");
  Sees("setPrefixes/~Health +1%");
  TakePicture("set");
  TapOn("SetClear");
  Sees("SetEmptyStats");
}

ROAD(Plaza) {
  OpenLink("Popup_AFK");
  TapOn("Popup_AFK/Move");
  ArrivesIn(2900001);
  Pass(2);
  const int64_t coins = Owned(ItemIDs::COIN), rubies = Owned(ItemIDs::RUBY);
  SkipTime(35 * 60);
  Expect(Owned(ItemIDs::COIN) > coins, "resting pays");
  Sees("tableAFKReward");
  TakePicture("plaza");
  OpenLink("Popup_AFK");
  TakePicture("rest");
  TapOn("dailyRewardCells/Reward#1");
  WaitFor("both daily rewards", [=] { return Owned(ItemIDs::RUBY) == rubies + 10; });
}

ROAD(WayChest) {
  OpenLink("Popup_OfflineChange");
  TakePicture("going-offline");
  TapOn("Stay");
  SkipTime(7 * oneHour);
  OpenLink("Popup_OfflineReward");
  TakePicture("chest");
  const int64_t coins = Owned(ItemIDs::COIN);
  TapOn("GetReward");
  TakePicture("gathered");
  Expect(Owned(ItemIDs::COIN) > coins, "the chest pays");
  CloseScreens();
  OpenLink("Popup_OfflineChange");
  Pass(16);
  TakePicture("offline");
  TapOn("Return");
  Sees("Scene_Login");
}

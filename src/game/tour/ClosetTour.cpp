#include <fmt/format.h>

#include "features/closet/SkinRules.h"
#include "game/tour/Tour.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "server/Accounts.h"
#include "server/model/Items.h"
#include "shell/player/MyPlayer.h"

constexpr int strawHat = 2300110, foxTwoStars = 2300132, inkShade = 2300140;

// Also after it has been promoted
static int64_t GetStrawHat() {
  MyAccount().FindItemByDataID(strawHat)->set_count(1);
  WaitFor("the hat", [] { return GetOwnedLook(strawHat) != nullptr; });
  return GetOwnedLook(strawHat)->id();
}

SAMPLE(Popup_Closet_Title) { OpenLink("Popup_Closet_Title:2300502"); }
SAMPLE(Popup_Closet_DamageSkin) { OpenLink("Popup_Closet_DamageSkin:2300401"); }
SAMPLE(Popup_CraftSkin) { OpenLink(fmt::format("Popup_CraftSkin:{}", inkShade)); }
SAMPLE(Popup_PromoteSkin) { OpenLink(fmt::format("Popup_PromoteSkin:{}", GetStrawHat())); }
SAMPLE(Popup_SkinSubOptionChange) {
  OpenLink(fmt::format("Popup_SkinSubOptionChange:{}:0", RecordOf(MyAccount(), foxTwoStars).id()));
}
SAMPLE(Popup_SetEmblem) { OpenLink("Popup_SetEmblem:EMBLEM:11000"); }
SAMPLE(Popup_PromoteSkin_Result) {
  OpenLink(fmt::format("Popup_PromoteSkin:{}", GetStrawHat()));
  TapOn("Popup_PromoteSkin/OK");
  Sees("Popup_PromoteSkin_Result/Ok");
}

ROAD(Closet, .as = "veteran+smith") {
  TapOn("Hud/~Bag");
  TapOn("Popup_Inventory/Closet");
  TapOn("Skins/Cell#1");
  TapOn("Popup_Closet/Equip");
  Sees("Popup_Closet/Worn");
  TakePicture("characters");
  TapOn("Popup_Closet/Tell");
  TakePicture("story");
  PressBack();

  TapOn("Popup_Closet/Stats");
  TakePicture("skin-stats");
  PressBack();

  TapOn("Popup_Closet/TitlesTab");
  TapOn("Popup_Closet/MapName");
  TakePicture("titles");
  TapOn("Mobs/Cell#2");
  TapOn("Popup_Closet_Title/Track");
  TakePicture("title");
  PressBack();
  TapOn("Mobs/Cell#1");
  TapOn("Popup_Closet_Title/Equip");
  Sees("Popup_Closet_Title/~Take off");
  PressBack();

  TapOn("Popup_Closet/GearTab");
  TapOn("Skins/Cell#2");
  TapOn("Popup_Closet/Equip");
  Sees("Popup_Closet/Worn");
  TakePicture("gear-skins");
  TapOn("Popup_Closet/Capes");
  TapOn("Skins/Cell#2");
  TapOn("Popup_Closet/Equip");
  Sees("Popup_Closet/Worn");
  TakePicture("capes");

  TapOn("Popup_Closet/DamageTab");
  Pass(0.4);  // the sheet goes back to its top
  TapOn("Numbers/Cell#2");
  TapOn("Popup_Closet_DamageSkin/Equip");
  TapOn("Popup_Closet_DamageSkin/CriticalHit");
  TakePicture("damage-skin", 0.4);
  PressBack();
  Sees("Numbers/Cell#2/Equipment");
  TakePicture("damage-skins");
  CloseScreens();
  TakePicture("new-look");

  OpenLink("Popup_SetEmblem:EMBLEM:11000");
  TapOn("Popup_SetEmblem/Cell#3");
  TakePicture("emblem");
  TapOn("Popup_SetEmblem/OK");
  WaitFor("the emblem", [] { return MyPlayer::Get()->Public().emblem_data_id() == 2300602; });
}

// A title that lasts a week.
ROAD(FestivalGuest, .as = "veteran") {
  OpenLink("Popup_Shop:1900194");
  TapOn("Offer~Festival Guest");
  TapOn("Popup_BuyItem/OK");
  Sees("Popup_GotItems_Simple");
  CloseScreens();
  OpenLink("Popup_Closet_Title:2300509");
  TapOn("Popup_Closet_Title/Equip");
  CloseScreens();
  OpenLink("Popup_Closet");
  TapOn("Popup_Closet/TitlesTab");
  TapOn("Lists/Etc");
  TakePicture("title-for-a-week");
  CloseScreens();
  SkipTime(8 * oneDay);
  WaitFor("its end", [] { return MyPlayer::Get()->Public().title_data_id() == 0; });
  OpenLink("Popup_Mailbox");
  Sees("Popup_Mailbox/~Festival Guest");
  TakePicture("told-by-mail");
}

ROAD(Skins, .as = "veteran") {
  OpenLink("Popup_Closet:0");
  TapOn("Skins/Cell#6");
  TapOn("Popup_Closet/Promote");
  TakePicture("craft");
  TapOn("Popup_CraftSkin/OK");
  Expect(Owned(inkShade) == 1, "the crafted skin");
  CloseScreens();

  OpenLink("Popup_Closet:0");
  TapOn("Skins/Cell#1");
  TapOn("Popup_Closet/Promote");
  TakePicture("promote");
  TapOn("Popup_PromoteSkin/OK");
  Sees("Popup_PromoteSkin_Result/Ok");
  TakePicture("promoted");
  TapOn("Popup_PromoteSkin_Result/Ok");
  Expect(Owned(inkShade + 1) == 1, "its next tier");
  PressBack();

  TapOn("Popup_Closet/Reroll");
  TakePicture("reroll");
  TapOn("Popup_SkinSubOptionChange/Roll");
  TapOn("Popup_Alert/Yes");
  TakePicture("reroll-review");
  TapOn("Popup_SkinSubOptionChange/Take");
  TapOn("Popup_SkinSubOptionChange/Close");

  TapOn("Popup_Closet/Combine");
  for (const char* piece : {"Pieces/Cell#1", "Pieces/Cell#1", "Pieces/Cell#2"}) TapOn(piece);
  TapOn("Popup_Closet_Combine/RightArrow");
  TapOn("Popup_Closet_Combine/AutoSelect");
  TakePicture("combine");
  TapOn("Popup_Closet_Combine/Odds");
  TakePicture("combine-odds");
  PressBack();
  TapOn("Popup_Closet_Combine/GradeUp");
  TakePicture("combining", 1.3);
  Sees("Popup_GotItems_Simple");
  TakePicture("combined");
}

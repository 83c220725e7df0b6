#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "engine/input/PushInput.h"
#include "game/tour/BagSteps.h"
#include "game/tour/Maps.h"
#include "game/tour/Tour.h"
#include "net/messages/items.pb.h"
#include "net/messages/units.pb.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/edge/EdgeRoom.h"
#include "server/edge/Respawn.h"
#include "shell/player/MyPlayer.h"
#include "units/MyPlayerUnit.h"
#include "units/controls/FieldButtons.h"
#include "world/DropItem.h"
#include "world/GameContainer.h"

// A player takes buffs, finds things, and gets up again on the spot.

constexpr int tea = 50609, sweet = 50610;

static void Drink(int itemID) {
  Give(itemID, 1);
  *UseItemButton::CooldownAt = 0;
  OpenOwned("Popup_Item", itemID);
  TapOn("Popup_Item/Use");
  WaitFor("its buff", [=] { return MyPlayerUnit::Get()->HasBuffByDataID(ResourceItem::Get(itemID)->addBuffs[0]); });
}

static void Fall() {  // the monsters here would take too long
  EdgePlayer& me = *TheServers().rooms.FindPlayer(MyPlayer::Get()->ID());
  me.Unit().record->set_dead(true);
  me.Room().UpdateUnit(me.Unit());
  AwaitRespawn(me);
  Sees("Popup_PlayerDead");
}

static void TakeBuffs() {
  for (int item : {tea, sweet}) Drink(item);
  SeesNoMore("Popup_CenterLabel");
  PushKey(Key::D, true);
  TakePicture("buffs");
  PushKey(Key::D, false);
  TapOn("BuffPanel");
  TakePicture("buff-list");
  TapOn("Popup_Buffs/Close");
}

// What the first kill leaves. Then, as nobody can count on luck, a row of every grade as the server would put it down.
static void FindThings() {
  Sees("Landed");
  TakePicture("drop", 0.3);
  Vec2 place = MyPlayerUnit::Get()->position + Vec2{-4.5f, -3};
  network::TDropItem drop;
  for (int item : {-1, -2, 50702, tea, sweet, 50704, 10205}) {
    drop.set_id(drop.id() - 1);
    drop.set_pos_x(std::exchange(place.x, place.x + 1.5f));
    drop.set_pos_y(place.y);
    drop.mutable_item()->set_data_id(item);
    GameContainer::Get()->CreateDropItem(drop, false);
  }
  TakePicture("drops", 0.4);
}

static void GetUpAgain() {
  Fall();
  TakePicture("ticket", GameContainer::Get()->resMap->minRespawnDelay + 0.2);
  TapOn("Popup_PlayerDead/Ticket");
  SeesNoMore("Popup_PlayerDead");
  TakePicture("revived", 0.9);
  Fall();
  TapOn("Popup_PlayerDead/Leave");
  SeesNoMore("Popup_PlayerDead");
  Sees("Map/MapName");
}

SAMPLE(Popup_PlayerDead) {
  GoTo(reedBank);
  Fall();
}

SAMPLE(Popup_Buffs) {
  for (int item : {tea, sweet}) Drink(item);
  CloseScreens();
  TapOn("BuffPanel");
}

ROAD(Buffs, .as = "beginner", .map = reedBank) {
  TakeBuffs();
  FindThings();
  GetUpAgain();
}

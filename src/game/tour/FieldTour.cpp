#include "core/ItemIDs.h"
#include "engine/frame/Time.h"
#include "engine/input/PushInput.h"
#include "game/autoplay/Company.h"
#include "game/tour/Tour.h"
#include "net/messages/items.pb.h"
#include "net/messages/progress.pb.h"
#include "prefs/GameSettings.h"
#include "server/Accounts.h"
#include "server/Hub.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"

// From the town on foot to a hunting field, and back.

static void Walk(Key key, double seconds) {
  PushKey(key, true);
  Pass(seconds);
  PushKey(key, false);
}

// Until the sign of the way to this map shows, and then on that way. Townspeople have signs too.
static void Travel(Key key, const std::string& map, const std::string& picture) {
  const std::string sign = "Sign~" + map;
  PushKey(key, true);
  Sees(sign);
  PushKey(key, false);
  TakePicture(picture);
  TapOn(sign);
  SeesNoMore(sign);
  Sees("Map/MapName");
}

static MovableUnit* FindOtherPlayer() {
  for (MovableUnit* unit : GameContainer::Get()->Units()) {
    if (unit->UnitType() == MovableUnit::Type::PLAYER && !unit->isLocalPlayer) return unit;
  }
  return nullptr;
}

// Whoever else is there moves as smoothly as the player's own unit.
ROAD(Company, .as = "beginner") {
  constexpr float jump = 12, speed = 3;     // units a second
  constexpr double betweenMessages = 0.25;  // seconds
  Company mina("Mina");
  WaitFor("the other player", FindOtherPlayer);
  Ref<MovableUnit> other = FindOtherPlayer();
  Vec2 seen = other->node->GlobalPosition(), place = seen, start = seen;
  for (float way : {1, 1, 1, 1, -1, -1, 1, 1, 0}) {
    mina.Walk(place, {way * speed, 0});
    for (const double end = Time().real + betweenMessages; Time().real < end;) {
      Session::Get().Frame();
      place.x += way * speed * Time().delta;
      Vec2 before = std::exchange(seen, other->node->GlobalPosition());
      Expect(Distance(seen, before) < jump * Time().delta, "that the other player does not jump");
    }
  }
  Expect(seen.x > start.x + 2, "that the other player has walked");
  TakePicture("company");
}

ROAD(Field, .as = "beginner") {
  gameSettings.autoMode.Set(false);  // else who lets go of the key hunts by itself and walks off
  Travel(Key::S, "Reed Bank", "town-gate");
  Walk(Key::W, 2);
  TakePicture("field");
  network::ShowGotItems find;
  find.set_show_log(true);
  find.set_show_popup(false);
  for (int item : {ItemIDs::COIN, 1700041, 50607}) {
    network::TItem& one = *find.add_items();
    one.set_data_id(item);
    one.set_count(1);
  }
  MyAccount().client->Send(find);
  TakePicture("find", 0.6);
  Travel(Key::S, "Lantern Town", "field-gate");
  TakePicture("town-again");
}

#include "engine/physics/Collider.h"
#include "game/tour/Maps.h"
#include "game/tour/Raids.h"
#include "lobby/display/LobbyHud.h"
#include "server/edge/MapFile.h"
#include "server/edge/RoomRun.h"
#include "tests/Playing.h"
#include "tests/SampleWorld.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"
#include "world/MapObjects.h"
#include "world/MapRoot2.h"
#include "world/offered/MapMarks.h"

namespace {

TEST(MapObjects, AreFoundByKeyAndWriteTheirBounds) {
  Session game;
  Node& mark = *Scene()->Add("Mark");
  mark.Add<MapObject>()->key = "Home";
  mark.SetSize({4, 2});
  mark.SetPosition({1, 3});
  EXPECT_EQ(mark.Add<MapObstacle>()->Dump(), R"({"xmin":-1.0,"xmax":3.0,"ymin":2.0,"ymax":4.0})");
  mark.SetSize({});
  mark.Add<BoxCollider>();
  EXPECT_EQ(mark.Get<MapObstacle>()->Dump(), R"({"xmin":0.5,"xmax":1.5,"ymin":2.5,"ymax":3.5})");
  mark.SetActive(false);
  EXPECT_EQ(MapObject::Find("Home")->node, &mark);
  EXPECT_EQ(MapObject::Find("Away"), nullptr);
}

TEST(MapObjects, MonstersMeetTheWallsThatPlayersSee) {
  Session game;
  for (int map : {kilnLord, reedBank}) {
    GoTo(map);
    const Place& place = MyServerRoom().place;
    int trunks = 0;
    for (CircleCollider* trunk : GameContainer::Get()->mapRoot->node->AllInChildren<CircleCollider>()) {
      if (!trunk->solid || !place.bounds.Contains(trunk->node->GlobalPosition())) continue;
      EXPECT_FALSE(place.IsFree(trunk->node->GlobalPosition())) << map;
      trunks++;
    }
    EXPECT_GT(trunks, 0);
  }
  EXPECT_TRUE(MyServerRoom().place.IsFree(MyServerRoom().place.Entrance("Spawn")));
}

TEST(MoonlitCourt, ThePlayerStandsWithTheOwnTeam) {
  Session game;
  const MapFile court("MoonlitCourt");
  const Vec2 player = court.PlacesOf("Spawn")[0];
  EXPECT_LT(Distance(player, court.PlacesOf("Away")[0]), Distance(player, court.PlacesOf("Home")[0]));
}

TEST(DefenseBars, ComeOnceForEachUnitThoughNoPanelShows) {
  Session game({.map = reedBank});
  for (int i = 0; i < 2; i++) LobbyHud::Get()->UpdateDefenseUnit(MyPlayerUnit::Get()->TUnit());
  LobbyHud::Get()->UpdateDefenseUnit(GameContainer::Get()->GetUnitByDataID(SampleWorld::blot)->TUnit());
  Pass(0.3);
  EXPECT_EQ(CountShown("ModeManagerMultiRaid/Guarded/Unit"), 2);
  EXPECT_EQ(CountShown("ModeManagerMultiRaid/Panel"), 0);
}

}  // namespace

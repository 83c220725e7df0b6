#include "FieldTest.h"
#include "data/ResourceMap.h"
#include "engine/physics/Collider.h"
#include "engine/stage/Stage.h"
#include "net/messages/field.pb.h"
#include "world/CoversField.h"
#include "world/MapNavigator.h"

namespace {

int Next(int map) { return MapNavigator::GetMap(*ResourceMap::Get(map), false)->id; }
int Previous(int map) { return MapNavigator::GetMap(*ResourceMap::Get(map), true)->id; }

using Type = MapNavigatorType;

struct WayTest : FieldTest {
  WayTest()
      : FieldTest({{"Maps", R"(<Map ID="10000" Type="LOBBY" Group="10000" Tags="MAIN" Name="Town"/>
                               <Map ID="1" Type="DUNGEON" Group="1" Name="One" FileNames="ReedBank"/>
                               <Map ID="2" Type="DUNGEON" Group="1" Name="Two"/>
                               <Map ID="3" Group="3" Name="Three" Level="9"/>
                               <Map ID="5" Group="5" Tags="MAIN" Name="Five"/>
                               <Map ID="6" Tags="DISABLE_PORTAL" FileNames="ReedBank"/>)"},
                   {"Units", R"(<Unit ID="7" Prefab="LampMaker"/>)"},
                   {"Dialogs", R"(<Dialog ID="10"><Action ID="1" ShowPopupNames="Popup_Text:3"/></Dialog>)"}}) {
    Enter(1, place);
  }

  // Under the player's feet, in place of the last one.
  void Put(Type type, std::function<void(MapNavigator&)> setUp = [](auto&) {}) {
    if (point) point->node->Destroy();
    Node* node = Node::New("Point");
    node->SetPosition(place);
    node->Add<BoxCollider>();
    point = node->Add<MapNavigator>();
    point->type = type;
    setUp(*point);
    node->SetParent(field->mapRoot->node);
    Pass(0.1);
  }
  static Node* Sign() { return SceneCanvas()->Find("Sign"); }
  static std::string Words() { return Sign() ? Sign()->Find<Label>("Label")->Text() : "no sign"; }
  static void Tap() { Sign()->Get<Button>()->onClick(); }

  static constexpr Vec2 place{0, -20};
  Ref<MapNavigator> point;
};

}  // namespace

// From the town through all fields and back.
TEST_F(ShellTest, WaysLeadFromMapToMap) {
  constexpr int town = 10000;
  LoadTables({{"Maps", R"(<Map ID="10000" Type="LOBBY" Group="10000" Tags="MAIN"/>
                          <Map ID="200" Type="DUNGEON" Group="20201" Tags="MAIN"/>
                          <Map ID="201" Type="DUNGEON" Group="20201"/>
                          <Map ID="202" Type="DUNGEON" Group="20201"/>
                          <Map ID="203" Type="TIME_LIMITED" Group="20201"/>
                          <Map ID="300" Type="DUNGEON" Group="20301" Tags="MAIN,HARD"/>
                          <Map ID="301" Type="DUNGEON" Group="20301" Tags="HARD"/>
                          <Map ID="302" Type="DUNGEON" Group="20301" Tags="HARD"/>)"}});
  EXPECT_EQ(Next(town), 201);
  EXPECT_EQ(Next(201), 202);
  EXPECT_EQ(Next(202), 301);
  EXPECT_EQ(Next(302), town);
  EXPECT_EQ(Previous(302), 301);
  EXPECT_EQ(Previous(301), town);  // no way from a hard field to an easy one
  EXPECT_EQ(Previous(202), 201);
  EXPECT_EQ(Previous(201), town);
}

TEST(NavigatorTest, SomeAreOpenAtTimes) {
  MapNavigator::ServerTimeRange range{1, 9, 30, 18, 0};
  struct {
    int hour, minute;
    bool isOpen;
  } const cases[] = {{9, 29, false}, {9, 30, true}, {17, 59, true}, {18, 0, false}};
  for (auto& c : cases) {
    for (bool invert : {false, true}) {
      range.invert = invert;
      EXPECT_EQ(range.Allows(c.hour * 60 + c.minute), c.isOpen != invert) << c.hour << ":" << c.minute;
    }
  }
}

TEST_F(WayTest, PortalsAskForTheirMaps) {
  struct {
    Type type;
    int mapID;
    const char *words, *asked;  // map and spawner
  } const cases[] = {
      {Type::PORTAL_NEXT, 0, "Two", "2 PortalPrev"},
      {Type::PORTAL_PREV, 0, "Town", "10000 PortalNext"},
      {Type::PORTAL, 10000, "Town", "10000 "},
      {Type::PORTAL, 5, "Five", "5 Pier forced"},
      {Type::PORTAL, 3, "Popup_QuickMove_PlayerLevel_Lock", ""},
      {Type::PORTAL, 404, "", ""},
      {Type::COMING_SOON, 0, "ComingSoon", ""},
  };
  for (auto& c : cases) {
    Put(c.type, [&](MapNavigator& way) { way.mapID = c.mapID, way.portalSpawner = "Pier"; });
    ASSERT_EQ(Words(), c.words);
    Tap();
    std::string asked;
    for (auto& join : Heard<network::JoinRoom>()) {
      asked += std::to_string(join.map_id()) + " " + join.spawner() + (join.force() ? " forced" : "");
    }
    EXPECT_EQ(asked, c.asked);
    QuickMove::HandleArrival();
  }
}

TEST_F(WayTest, SomeWantThePlayerToFaceThem) {
  MyPlayerUnit::Get()->LookAt(Core::Direction::LEFT);
  Put(Type::BOARD, [](MapNavigator& way) { way.direction = 1; });
  EXPECT_EQ(Words(), "Board");
  MyPlayerUnit::Get()->LookAt(Core::Direction::RIGHT);
  Pass(0.4);
  EXPECT_FALSE(Sign());
  MyPlayerUnit::Get()->LookAt(Core::Direction::LEFT);
  Pass(0.1);
  EXPECT_EQ(Words(), "Board");
}

TEST_F(WayTest, TheLabelWaitsForItsScreens) {
  Put(Type::SHOW_POPUP, [](MapNavigator& way) { way.popupName = "Popup_OfANewerVersion"; });
  Tap();
  EXPECT_EQ(Words(), "UpdateRequired");

  auto comesBackAfterTheScreen = [&] {
    Pass(0.5);
    EXPECT_FALSE(Sign());
    GameManager::Get().HideAllPopups();
    Pass(0.1);
    EXPECT_TRUE(Sign());
  };
  Put(Type::SHOW_POPUP, [](MapNavigator& way) { way.popupName = "Popup_Text"; });
  Tap();
  comesBackAfterTheScreen();

  Put(Type::SHOW_DIALOG2, [](MapNavigator& way) { way.dialogDataID = 10; });
  GameManager::Get().ShowPopup("Popup_Text");  // as an answer does
  gameEvents.DispatchEvent(GameEventType::DIALOG_ENDED, 10, std::map<int, int>{{10, 1}});
  comesBackAfterTheScreen();
}

TEST_F(WayTest, NoLabelLiesOverAnOpenPanel) {
  Put(Type::BOARD);
  EXPECT_TRUE(Sign());
  Node* chat = Node::New("Chat");
  chat->SetSize({1000, 1000});
  chat->Add<CoversField>()->hides = true;
  chat->SetParent(SceneCanvas());
  Pass(0.5);
  EXPECT_FALSE(Sign()) << "it would take the taps";
  chat->Destroy();
  Pass(0.1);
  EXPECT_TRUE(Sign());
}

TEST_F(WayTest, ATriggerNamesTheUnitThatCarriesIt) {
  Put(Type::TRIGGER);
  Tap();
  EXPECT_EQ(Heard<network::UnitTriggered>().size(), 0u);
  point->node->Destroy();

  MovableUnit* keeper = field->CreateUnit(Unit(20, 7, place + Vec2{1, 0}), false);
  Pass(0.1);
  ASSERT_EQ(Words(), "ShowDialog");
  Tap();
  auto sent = Heard<network::UnitTriggered>();
  ASSERT_EQ(sent.size(), 1u);
  EXPECT_EQ(sent[0].unit_id(), 20);
  keeper->ClearState(place + Vec2{0, 6}, {1, 0});
  Pass(1);
  EXPECT_FALSE(Sign()) << "it has walked away";
}

TEST_F(WayTest, WhoIsSilentOnOneMapSpeaksOnTheNext) {
  for (int map : {6, 1}) {
    Enter(map, place);
    MovableUnit* keeper = field->CreateUnit(Unit(20, 7, place + Vec2{1, 0}), false);
    Pass(0.1);
    EXPECT_EQ(Words(), map == 6 ? "no sign" : "ShowDialog");
    field->DestroyUnit(*keeper);  // its body serves the next one
  }
}

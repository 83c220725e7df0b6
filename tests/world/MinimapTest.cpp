#include "FieldTest.h"
#include "core/ItemIDs.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/players.pb.h"
#include "units/body/Mission_NPC.h"
#include "world/MinimapController.h"

namespace {

struct MinimapTest : FieldTest {
  MinimapTest()
      : FieldTest(
            {{"Maps", R"(<Map ID="1" Type="DUNGEON" FileNames="ReedBank"/><Map ID="2" FileNames="LanternTown"/>)"},
             {"Units", R"(<Unit ID="2" Tags="ENEMY" Prefab="Blot"/><Unit ID="3" Tags="ENEMY,BOSS" Prefab="Blot"/>
                                <Unit ID="4" Tags="ENEMY,NOT_SHOW_MINIMAP" Prefab="Blot"/>
                                <Unit ID="5" Tags="NPC" Prefab="TeaKeeper"/><Unit ID="6" Tags="NPC" Prefab="LampMaker"/>)"}}) {
  }
  ~MinimapTest() override { Mission_NPC::news = newsBefore; }

  const std::function<MissionNews()> newsBefore = Mission_NPC::news;
};

}  // namespace

TEST_F(MinimapTest, WhoGetsWhichMark) {
  using enum MinimapMark;
  Enter(1);
  struct {
    int dataID;
    MissionNews news;
    std::optional<MinimapMark> mark;
  } const cases[] = {
      {1, {}, {}},
      {2, {}, ENEMY},
      {3, {}, BOSS},
      {4, {}, {}},
      {5, {.ready = true}, NPC},  // gives no missions
      {6, {}, NPC},
      {6, {.ready = true}, QUEST},
      {6, {.doing = true, .ready = true}, NPC},
      {6, {.completed = true, .ready = true}, NPC},
  };
  for (auto& c : cases) {
    Mission_NPC::news = [&c] { return c.news; };
    EXPECT_EQ(MinimapController::MarkOf(*field->CreateUnit(Unit(20, c.dataID), false)), c.mark) << &c - cases;
  }
}

TEST_F(MinimapTest, TheFlagIsPlantedWhereThePlayerAsked) {
  network::LoginResult login;
  *login.mutable_player()->mutable_private_bag()->add_items() = Item(77, ItemIDs::MAP_FLAG);
  Login(login);
  TestServer world;
  WorldClient::Get().Connect("127.0.0.1", world.port);
  world.Accept();
  ASSERT_TRUE(Eventually([] { return WorldClient::Get().LateUpdate(), WorldClient::Get().IsConnected(); }));
  Node* button = Instantiate("Minimap", Scene())->Find("SetFlag");
  Enter(2);
  EXPECT_FALSE(button->IsActive());
  Enter(1, {-1.7f, -20.6f});
  ASSERT_TRUE(button->IsActive());

  button->Get<Button>()->onClick();
  MyPlayerUnit::Get()->ClearState({2, -10}, {1, 0});
  GameManager::Get().GetPopup<Popup_Alert>()->OnOK();
  auto use = Utility::Get<network::UseCashItem>(world.Receive());
  EXPECT_EQ(std::tuple(use.item_id(), use.param1(), use.param2(), use.param3()), std::tuple(77, 1, -1, -20));
  WorldClient::Get().CloseSilently();
}

TEST_F(MinimapTest, WhatIsFarAwayStandsAtTheEdgeOfTheWindow) {
  auto* minimap = Instantiate("Minimap", Scene())->GetInChildren<MinimapController>();
  Enter(1);
  Pass(0.1);
  const Vec2 middle = field->mapRoot->paddingOffset, far = middle + Vec2{100, 0};
  EXPECT_EQ(minimap->AdjustedPosition(middle + Vec2{3, 0}, false), Vec2(20, 0)) << "10 pixels a unit, shrunk by 1.5";
  EXPECT_FALSE(minimap->IsOutsideMap(MyPlayerUnit::Get()->position));
  EXPECT_TRUE(minimap->IsOutsideMap(far));
  const float edge = minimap->AdjustedPosition(far, true).x, beyond = minimap->AdjustedPosition(far * 2, true).x;
  EXPECT_EQ(edge, beyond);
  EXPECT_LT(edge, minimap->node->LaidRect().width);
}

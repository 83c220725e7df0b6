#include <numbers>

#include "engine/stage/Stage.h"
#include "game/tour/Maps.h"
#include "net/messages/items/using.pb.h"
#include "server/model/Items.h"
#include "tests/Playing.h"
#include "tests/SampleWorld.h"
#include "units/MyPlayerUnit.h"
#include "units/effects/EffectParts.h"
#include "units/effects/SkillShapes.h"
#include "units/offered/MoreEffectParts.h"
#include "world/Popup_UnitDialog.h"

using namespace SampleWorld;

namespace {

struct Ultimates : testing::Test {
  Session game{{.as = "veteran+ultimate", .map = reedBank}};
  MyPlayerUnit& me = *MyPlayerUnit::Get();

  Ultimates() {
    me.equipSkillDisabled = true;
    me.ClearClientElementPoints();
  }
  float Fire() { return me.GetClientElementPoint(Tag::ELEMENT_FIRE); }
};

TEST_F(Ultimates, TheThreeFullestAreShown) {
  me.AddClientElementPoints(100, Tag::ELEMENT_EARTH);
  me.AddClientElementPoints(50, Tag::ELEMENT_WATER);
  me.AddClientElementPoints(80, Tag::ELEMENT_ELECTRIC);
  me.AddClientElementPoints(20, Tag::ELEMENT_FIRE);
  Pass(0.2);
  EXPECT_FALSE(IsSwitchedOff("Ultimates/Earth"));
  EXPECT_TRUE(IsSwitchedOff("Ultimates/Water"));
  EXPECT_TRUE(IsSwitchedOff("Ultimates/Electric"));
  EXPECT_EQ(CountShown("Ultimates/Fire") + CountShown("Ultimates/Wind"), 0);
}

TEST_F(Ultimates, StayInSightWhileSomebodySpeaks) {
  for (auto [width, height] : {std::pair(720, 1280), {1280, 720}}) {
    Resize(width, height);
    Popup_UnitDialog::Open()->Initialize(1001, "Careful now!", 5);
    Pass(0.5);
    const float above = Sees("Popup_UnitDialog/Panel").GlobalRect().y - Sees("Ultimates").GlobalRect().Max().y;
    EXPECT_GT(above, 0) << width;
    EXPECT_LT(above, 50) << width << ": no higher, where the hero stands";
  }
}

TEST_F(Ultimates, CancellingKeepsTheChargeAndTheAutomaticModeDoesNotAsk) {
  me.AddClientElementPoints(100, Tag::ELEMENT_FIRE);
  TapOn("Ultimates/Fire");
  TapOn("Popup_SkillIndicator/Cancel");
  EXPECT_EQ(Fire(), 100);
  TapOn("Ultimates/Choose");
  TapOn("Popup_Ultimate/Auto");
  Pass(0.2);
  EXPECT_EQ(Fire(), 0);
  EXPECT_EQ(CountShown("Popup_SkillIndicator"), 0);
}

TEST_F(Ultimates, OnlyAnElementThatIsNewInHandBeginsUncharged) {
  auto changeFirstSlot = [](int dataID) {
    network::UseCashItem request;
    request.set_item_data_id(dataID);
    Ask(request);
    Pass(3);
  };
  me.AddClientElementPoints(40, Tag::ELEMENT_FIRE);
  me.AddClientElementPoints(60, Tag::ELEMENT_WATER);
  changeFirstSlot(pinwheel);
  changeFirstSlot(phoenixPlume);
  EXPECT_EQ(Fire(), 0);
  EXPECT_EQ(me.GetClientElementPoint(Tag::ELEMENT_WATER), 60);
}

// --- What their effects are made of, far from everything else

struct EffectParts : testing::Test {
  Session game{{.as = "beginner"}};
  Node* node = Scene()->Add("Effect");

  EffectParts() {
    node->SetActive(false);
    node->SetPosition({500, 500});
  }
};

TEST_F(EffectParts, AFanOpensFromAboveToTheRight) {
  FanCollider2D* fan = node->Add<FanCollider2D>();
  fan->outerRadius = 4;
  fan->theta = std::numbers::pi_v<float> / 2;
  node->SetActive(true);
  Pass(0.1);
  for (auto [place, isInside] : {std::pair<Vec2, bool>{{2, 2}, true}, {{-2, 2}, false}, {{2, -2}, false}}) {
    std::vector<FoundShape> found;
    Physics().Find(Hull::Circle(0.1f, node->Position() + place), PhysicsWorld::AllLayers, found);
    EXPECT_EQ(!found.empty(), isInside) << place.x << " " << place.y;
  }
}

TEST_F(EffectParts, ABeamEndsAtAWall) {
  Beam* beam = node->Add<Beam>();
  RaycastBasedMesh* ray = node->Add<RaycastBasedMesh>();
  ray->targetLayer.bits = PhysicsWorld::AllLayers;
  ray->trFollowEndPos = node->Add("End");
  node->SetActive(true);
  Pass(0.1);
  EXPECT_EQ(beam->length, ray->minDistance);
  Node* wall = Node::New("Wall");
  wall->SetPosition({503.5f, 500});
  wall->Add<BoxCollider>()->solid = true;
  wall->SetParent(Scene());
  Pass(0.1);
  EXPECT_NEAR(beam->length, 3, 0.01);
  EXPECT_NEAR(ray->trFollowEndPos->Position().x, 3, 0.01);
}

TEST_F(EffectParts, WhatFliesToTheLeftKeepsItsBackUp) {
  Node* dragon = node->Add("Dragon");
  dragon->Add<Upright>();
  node->SetActive(true);
  for (float way : {10.0f, 170.0f, -60.0f, -120.0f, 30.0f}) {
    node->SetRotation(way);
    Pass(0.1);
    EXPECT_GT(dragon->GlobalMatrix().up.y, 0) << way;
  }
}

TEST_F(EffectParts, AnEmitterSendsOnlyWhileItsTargetIsThere) {
  UnitTargetEmitter* emitter = node->Add<UnitTargetEmitter>();
  emitter->obj = node->Add("Spark");
  emitter->targetUnitDataIDs = {-5, MyPlayerUnit::Get()->TUnit().data_id()};
  node->SetActive(true);
  Pass(2.5);
  ASSERT_EQ(node->Children().size(), 1 + 3u);
  EXPECT_NEAR(node->Children()[1]->Position().Length(), 2.5, 0.2);
  emitter->targetUnitDataIDs = {-5};
  Pass(0.1);
  EXPECT_EQ(node->Children().size(), 1u);
}

TEST_F(EffectParts, TimedOnesBeginAnewWhenTheyAreShownAgain) {
  node->Add<ProjectorMaterialChanger>();
  Node* swinging = node->Add("Swinging");
  CompactTweener* tweener = swinging->Add<CompactTweener>();
  tweener->endValue = {510, 500};
  tweener->loopType = TweenLoop::Yoyo;
  tweener->loopDelay = 0.5f;
  for (int round = 0; round < 2; round++) {
    node->SetActive(true);
    for (auto [size, x] : {std::pair{0.375, 7.5}, {0.75, 5.0}, {0.875, 0.0}, {0.5, 5.0}}) {
      Pass(0.75);
      EXPECT_NEAR(node->Scale().x, size, 0.1);
      EXPECT_NEAR(swinging->GlobalPosition().x, 500 + x, 2);
    }
    node->SetActive(false);
  }
}

TEST_F(EffectParts, TheyHideAndEndInTimeAndRestOutOfSight) {
  Ref<Node> hiding = node->Add("Hiding"), ending = node->Add("Ending");
  Sprite* resting = node->Add("Resting")->Add<Sprite>();
  hiding->Add<DeactiveInTime>();
  ending->Add<DestroyInTime>()->lifetime = 2;
  node->Add<DisableWhenInvisible>()->target = resting;
  node->SetActive(true);
  Pass(0.5);
  EXPECT_TRUE(hiding->IsActiveSelf());
  EXPECT_FALSE(resting->IsEnabled());
  node->SetPosition(MyPlayerUnit::Get()->position);
  ending->SetActive(false);
  Pass(1);
  EXPECT_FALSE(hiding->IsActiveSelf());
  EXPECT_TRUE(resting->IsEnabled());
  EXPECT_TRUE(ending);
  Pass(1);
  EXPECT_FALSE(ending);
}

TEST_F(EffectParts, WhatRestsOutOfSightIsSwitchedOnlyWhenThatChanges) {
  node->Add<Sprite>();
  node->SetSize({1, 1});
  node->SetScale({8, 8});
  Sprite* resting = node->Add("Resting")->Add<Sprite>();
  node->Add<DisableWhenInvisible>()->target = resting;
  node->SetActive(true);
  for (auto [beyond, isSeen] : {std::pair(3, true), {5, false}, {3, true}}) {
    node->SetPosition({ToWorld(TheScreen().size / 2).x + float(beyond), fieldView.center.y});
    Pass(0.1);
    EXPECT_EQ(resting->IsEnabled(), isSeen) << beyond;
  }
  resting->SetEnabled(false);
  Pass(0.1);
  EXPECT_FALSE(resting->IsEnabled()) << "somebody else has switched it off";
  resting->SetEnabled(true);
  node->SetActive(false);
  EXPECT_FALSE(resting->IsEnabled());
}

TEST_F(EffectParts, WhoHasNoSoundOfItsOwnGetsTheUsualOne) {
  using enum GameSoundTypes;
  GameSounds* sounds = node->Add<GameSounds>();
  sounds->gameSounds = {{MONSTER_DEAD, 3, "own"}, {MONSTER_DEAD, 0, "usual"}};
  EXPECT_EQ(sounds->Find(MONSTER_DEAD, 3)->soundName, "own");
  EXPECT_EQ(sounds->Find(MONSTER_DEAD, 7)->soundName, "usual");
  EXPECT_FALSE(sounds->Find(MONSTER_SPAWN, 3));
}

}  // namespace

// The stick, the buttons and the radar, as the game's own files place them.
#include <gmock/gmock.h>

#include "UnitTools.h"
#include "core/Clock.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "engine/controls/TouchArea.h"
#include "engine/storage/PreferenceStore.h"
#include "net/messages/account.pb.h"
#include "net/messages/field.pb.h"
#include "net/messages/rooms.pb.h"
#include "prefs/GameSettings.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "units/MyPlayerUnit.h"
#include "units/body/UnitSkin.h"
#include "units/controls/FieldButtons.h"
#include "world/CoversField.h"
#include "world/Room.h"

namespace {

class ControlsTest : public UnitTest {
 protected:
  enum Item : int { Fan = 1, Star, Tonic, Water, Tea, Bird };
  enum Map : int { Field = 1, Dry, Event, ByHand };
  static constexpr Vec2 stickAt{-300, -600};

  void SetUp() override {
    UnitTest::SetUp();
    LoadRows({{"Units", R"(<Unit ID='1' Prefab='Blot' AttackRange='1'/><Unit ID='2' Prefab='Blot' Tags='IGNORE_RADAR'/>
                           <Unit ID='3' Prefab='Swallow' DeadRespawnDelay='20'/><Unit ID='4' Prefab='Blot' Tags='ENEMY'/>)"},
              {"Maps", R"(<Map ID='1' Type='LOBBY' PotionCooltime='5' Tags='NO_AUTO_ATTACK,SHOW_ENEMY_RADAR'/>
                          <Map ID='2' Type='LOBBY' Tags='NO_POTION' EnemyOverlapSkillID='1'/>
                          <Map ID='3' EventWeaponIDs='2'/><Map ID='4' Tags='NO_AUTO_MOVE,NO_AUTO_ATTACK'/>)"},
              {"Items", R"(<Item ID='1' DefaultSkillID='1'/><Item ID='2' DefaultSkillID='2'/>
                           <Item ID='3' Type='POTION' AddHP='5'/><Item ID='4' Type='POTION' AddMP='5'/>
                           <Item ID='5' Type='POTION'/><Item ID='6' Type='PET' UnitID='3'/>)"},
              {"Skills", R"(<Skill ID='1' CoolTime='2.4' MpCost='10'/><Skill ID='2' Stack='3'>
                 <StackUseSkill>3</StackUseSkill><StackUseSkill>3</StackUseSkill><StackUseSkill>3</StackUseSkill></Skill>
                 <Skill ID='3'/>)"}});
    network::TItem& tonic = *login.mutable_player()->mutable_private_bag()->add_items();
    tonic.set_id(7);
    tonic.set_data_id(Tonic);
    tonic.set_count(9);
    *login.mutable_player()->mutable_private_()->add_equip_items() = tonic;
    MyPlayer::Create(login);
    auto& weapons = *joined.mutable_me()->mutable_game()->mutable_equip_items();
    for (int dataID : {0, int(Fan), int(Star)}) weapons.Add()->set_data_id(dataID);
    weapons[2].mutable_option()->mutable_shuriken_option()->set_stack(1);
    Room::Initialize(joined.room(), joined.me());

    me = static_cast<MyPlayerUnit*>(&AddUnit(1, true));
    me->ClearAllSkills();
    *UseItemButton::PotionCooldownAt = *UseItemButton::CooldownAt = 0;
    SetVitals(100, 100);
    field->dpadController = stick = Instantiate<DpadController>("Dpad", SceneCanvas());
    stick->node->SetPosition(stickAt);
    Instantiate("FieldControls", SceneCanvas());
    Pass();
    GoTo(Field);
  }
  void TearDown() override {
    gameSettings.autoMode.Set(true);
    Preferences().WriteNow();
    Room::Destroy();
    MyPlayer::Destroy();
    UnitTest::TearDown();
  }
  void GoTo(Map map) {
    playState.map = field->resMap = ResourceMap::Get(map);
    field->RefreshControls(true);
    Pass();
  }
  void SetVitals(int hp, int mp) {
    network::TUnit record = me->TUnit();
    record.set_team_tag(1);
    record.set_attack_interval(1);
    record.set_max_hp(100);
    record.set_max_mp(100);
    record.set_hp(hp);
    record.set_mp(mp);
    me->HandleTUnit(record, false);
  }
  static Vec2 MiddleOf(const FieldButton& button) { return button.node->GlobalRect().Center(); }

  network::LoginResult login;
  network::JoinRoom::Result joined;
  MyPlayerUnit* me;
  DpadController* stick;
};

TEST_F(ControlsTest, TheStickPoints) {
  struct Case {
    Vec2 finger, direction, quad;
    float strength;
  };
  for (auto [finger, direction, quad, strength] :
       {Case{{100, 5}, {1, 0}, {1, 0}, 1}, Case{{0, 25}, {0, 1}, {0, 1}, 0.5f},
        Case{{-30, -40}, {-0.6f, -0.8f}, {0, -1}, 1}, Case{{-8, 3}, {}, {-1, 0}, 0}}) {
    MoveFinger(TouchPhase::Began, stickAt + finger);
    EXPECT_LT(Distance(stick->direction, direction), 0.01f) << finger.x;
    EXPECT_EQ(stick->quadDirection, quad) << finger.x;
    EXPECT_NEAR(stick->sizeDirection.Length(), strength, 0.02f) << finger.x;
    MoveFinger(TouchPhase::Ended, stickAt + finger);
    EXPECT_TRUE(stick->touched) << "a lifted finger counts once more";
    Pass();
    EXPECT_TRUE(stick->IsTouchUp());
  }
  MoveFinger(TouchPhase::Began, stickAt + Vec2{160, 160});
  EXPECT_FALSE(stick->touched) << "beyond its range";
}

TEST_F(ControlsTest, AFingerDrivesOnePad) {
  auto* other = Instantiate<DpadController>("Dpad", SceneCanvas());
  other->node->SetGlobalPosition(stick->node->GlobalPosition());
  Pass();
  const Vec2 finger = stickAt + Vec2{100, 0};
  EXPECT_TRUE(stick->HandleTouchMove(3, finger));
  EXPECT_FALSE(other->HandleTouchMove(3, finger));
  stick->Reset();
  EXPECT_TRUE(other->HandleTouchMove(3, finger));
}

TEST_F(ControlsTest, ASecondFingerCastsButDoesNotSteer) {
  stick->touchAreaTransform = SceneCanvas();
  MoveFinger(TouchPhase::Began, stickAt + Vec2{100, 0});
  MoveFinger(TouchPhase::Began, {-300, 100}, 1);
  MoveFinger(TouchPhase::Held, {-400, 100}, 1);
  EXPECT_EQ(me->Velocity(), Vec2(5, 0));
  MoveFinger(TouchPhase::Ended, {-400, 100}, 1);
  MoveFinger(TouchPhase::Began, MiddleOf(*field->shotSkillButtons[1]), 1);
  EXPECT_EQ(me->GetSkillCoolingTime(1), 0);
  MoveFinger(TouchPhase::Ended, MiddleOf(*field->shotSkillButtons[1]), 1);
  EXPECT_GT(me->GetSkillCoolingTime(1), 2);
  GameManager::Get().ShowToast("It stops nobody");
  Pass();
  EXPECT_EQ(me->Velocity(), Vec2(5, 0));
}

TEST_F(ControlsTest, OneThumbTakesOverAsTheOtherIsLifted) {
  stick->touchAreaTransform = SceneCanvas();
  MoveFinger(TouchPhase::Began, stickAt + Vec2{100, 0});
  PushTouch(0, TouchPhase::Ended, stickAt + Vec2{100, 0});
  MoveFinger(TouchPhase::Began, {-300, 100}, 1);
  MoveFinger(TouchPhase::Held, {-400, 100}, 1);
  Pass();
  EXPECT_EQ(me->Velocity(), Vec2(-5, 0));
}

TEST_F(ControlsTest, ASecondTapOnWhatHasGoneSteersOnceItMoves) {
  stick->touchAreaTransform = SceneCanvas();
  auto* window = SceneCanvas()->Add("window")->Add<TouchArea>();
  window->node->SetSize({2000, 2000});
  window->onClick.Add(window, [window] { window->node->Destroy(); });
  Pass();
  Tap({-300, 100});
  MoveFinger(TouchPhase::Began, {-300, 100});
  Pass();
  EXPECT_EQ(stick->node->Position(), stickAt);
  MoveFinger(TouchPhase::Held, {-400, 100});
  Pass();
  EXPECT_EQ(me->Velocity(), Vec2(-5, 0));
}

TEST_F(ControlsTest, AFingerOnAWindowThatIsGoneSteersNobody) {
  stick->touchAreaTransform = SceneCanvas();
  auto* window = SceneCanvas()->Add("window")->Add<TouchArea>();
  window->node->SetSize({2000, 2000});
  Pass();
  MoveFinger(TouchPhase::Began, {-300, 100});
  MoveFinger(TouchPhase::Held, {-400, 100});
  window->node->Destroy();
  Pass();
  Pass();
  EXPECT_EQ(me->Velocity(), Vec2());
}

TEST_F(ControlsTest, WeaponsShowWhenTheyAreReady) {
  ShotSkillButton &fan = *field->shotSkillButtons[1], &star = *field->shotSkillButtons[2];
  field->myPlayerSkillBlocked = true;
  Tap(MiddleOf(fan));
  EXPECT_EQ(fan.txtCooldown->Text(), "");
  field->myPlayerSkillBlocked = false;
  Tap(MiddleOf(fan));
  EXPECT_EQ(fan.txtCooldown->Text(), "3");
  MyPlayerUnit::MarkSkillCooling(1, 0.44f, Cooling::Exactly);
  Pass();
  EXPECT_EQ(fan.txtCooldown->Text(), "0.4");
  EXPECT_GT(fan.imgHighlight->node->opacity, 0.5f) << "it was cut short";

  EXPECT_EQ(star.txtStack->Text(), "2") << "its option saves one of three";
  EXPECT_FALSE(star.imgStackComplete->node->IsActive());
  Tap(MiddleOf(star));
  EXPECT_EQ(star.txtStack->Text(), "1");
  EXPECT_TRUE(star.imgStackComplete->node->IsActive());
}

TEST_F(ControlsTest, AMapGivesItsWeaponsOnceTheGameHasBegun) {
  for (auto [state, isGiven] :
       {std::pair{RoomState::FINAL_READY, false}, {RoomState::PLAYING, true}, {RoomState::WILL_ENDED, true}}) {
    joined.mutable_room()->set_state(state);
    Room::Initialize(joined.room(), joined.me());
    GoTo(Event);
    EXPECT_EQ(field->shotSkillButtons[0]->panelNotEquipped->IsActive(), !isGiven) << state;
    EXPECT_FALSE(field->shotSkillButtons[1]->resSkill);
  }
}

TEST_F(ControlsTest, AHeldPotionIsDrunkWhenItHelps) {
  MoveFinger(TouchPhase::Began, MiddleOf(*field->useItemButtons[0]));
  EXPECT_EQ(*UseItemButton::PotionCooldownAt, 0);
  SetVitals(50, 100);
  Pass();
  const double readyAt = *UseItemButton::PotionCooldownAt;
  EXPECT_EQ(readyAt, worldClock.ServerTime() + 5);
  Pass(4);
  EXPECT_EQ(*UseItemButton::PotionCooldownAt, readyAt);
  Pass(1.1);
  EXPECT_GT(*UseItemButton::PotionCooldownAt, readyAt);
}

TEST_F(ControlsTest, OnlyPotionsThatHealShareTheirRules) {
  auto use = [](Item item) {
    auto readyAt = [] { return std::pair(*UseItemButton::PotionCooldownAt, *UseItemButton::CooldownAt); };
    const auto before = readyAt();
    UseItemButton::UseItem(ResourceItem::Get(item), {});
    return readyAt() != before;
  };
  SetVitals(50, 50);
  GoTo(Dry);
  EXPECT_TRUE(field->useItemButtons[0]->panelBlocked->IsActive());
  EXPECT_FALSE(use(Tonic));
  GoTo(Field);
  UseItemButton::UseItem(ResourceItem::Get(Tonic), {.checkCondition = false});
  EXPECT_TRUE(use(Tonic));
  EXPECT_FALSE(use(Water));
  EXPECT_TRUE(use(Tea));
  EXPECT_FALSE(use(Tea));
}

TEST_F(ControlsTest, PlayingByItselfHasThreeSteps) {
  auto toggle = [&] {
    field->ToggleAutoMode();
    return field->goAutoModeIndicator->IsActive() + field->goAutoModeAutoDistance->IsActive();
  };
  for (int step : {2, 0, 1}) EXPECT_EQ(toggle(), step);
  GoTo(ByHand);
  EXPECT_EQ(toggle(), 0);
  EXPECT_TRUE(field->goBlockAutoMode->IsActive());
  EXPECT_FALSE(gameSettings.advancedAuto.Get());
}

TEST_F(ControlsTest, TheRadarPointsAtEnemiesOutOfView) {
  fieldView = {};
  MovableUnit& enemy = AddUnit(2, false, {30, 0});
  network::TUnit ignored = enemy.TUnit();
  ignored.set_id(3);
  ignored.set_data_id(2);
  field->CreateUnit(ignored, false);
  for (int i = 0; i < 10; i++) Pass();
  ASSERT_EQ(field->rectRadar->Children().size(), 2u) << "the template and one marker";
  Ref<Node> marker = field->rectRadar->Children()[1];
  EXPECT_NEAR(marker->GlobalRect().Max().x, 540, 1);
  SetVitals(100, 100);
  Change(enemy, [](auto& record) { record.set_data_id(4), record.set_team_tag(3); });
  enemy.ClearState({-30, 0}, {});
  for (int i = 0; i < 10; i++) Pass();
  EXPECT_NEAR(marker->GlobalRect().x, -540, 1) << "also at one that is at peace";
  enemy.ClearState({3, 0}, {});
  for (int i = 0; i < 10; i++) Pass();
  EXPECT_EQ(marker->Scale().x, 0);
  GoTo(Dry);
  Pass(0.1);
  EXPECT_FALSE(marker) << "that map has no radar";
}

// Its column reaches him, with nothing on it there: what stands beside him can still be read.
TEST_F(ControlsTest, OnlyAPlateThatLiesOnTheHeroTurnsPale) {
  fieldView = {};
  const Vec2 hero = ToCanvas(me->position + Vec2{0, 0.5f});
  Node* column = SceneCanvas()->Add("column");
  column->SetSize({800, 800});
  column->SetGlobalPosition(hero);
  column->Add<CoversField>()->yields = true;
  auto plateAt = [&](Vec2 place) {
    Node* plate = column->Add("row")->Add("plate");
    plate->Add<Image>()->SetPicture(FindPicture("panel-night"));
    plate->SetSize({100, 100});
    plate->SetGlobalPosition(hero + place);
    return plate;
  };
  const float arm = ToCanvas(me->position + me->unitSkin->GetSize() * me->UnitScale() * 0.4f).x - hero.x;
  Node *over = plateAt({}), *beside = plateAt({-300, 300}), *atHisArm = plateAt({arm + 50, 0});
  Pass(0.5);
  EXPECT_LT(over->opacity, 0.5f);
  EXPECT_EQ(beside->opacity, 1);
  EXPECT_EQ(atHisArm->opacity, 1);
  over->SetActive(false);
  Pass(0.1);
  over->SetGlobalPosition(hero + Vec2{300, 300});
  over->SetActive(true);
  Pass(0.5);
  EXPECT_EQ(over->opacity, 1) << "folded away while it was pale";
  over->SetGlobalPosition(hero);
  Pass(0.5);
  over->SetGlobalPosition(hero + Vec2{300, 300});
  Pass(0.5);
  EXPECT_EQ(over->opacity, 1);
}

TEST_F(ControlsTest, TouchingAnEnemyIsReportedOnceAnInterval) {
  AddUnit(2, false, {1.9f, 0});
  AddUnit(3, false, {-2.1f, 0});
  field->myPlayerMovementBlocked = field->myPlayerSkillBlocked = true;
  joined.mutable_room()->set_map_id(Dry);
  Room::Initialize(joined.room(), joined.me());
  Pass();
  Pass();
  ASSERT_EQ(field->packedUnitPackets->unit_attacks_size(), 1);
  EXPECT_EQ(field->packedUnitPackets->unit_attacks(0).target_id(), 2);
}

TEST_F(ControlsTest, PetsShowTheirHealthAndWhenTheyComeBack) {
  SpawnedPetButton &first = *field->spawnedPetButtons[0], &second = *field->spawnedPetButtons[1];
  EXPECT_FALSE(field->spawnedPetButtons[2]->IsActive()) << "no pets fight on this chain";
  network::TPlayer& player = *login.mutable_player();
  player.mutable_public_()->add_support_pets();
  network::TItem& bird = *player.mutable_public_()->add_support_pets();
  bird.set_id(8);
  bird.set_data_id(Bird);
  MyPlayer::Get()->SetTPlayer(player);
  Pass();
  EXPECT_TRUE(first.panelNotEquipped->IsActive());
  EXPECT_TRUE(second.panelEquipped->IsActive());

  network::TUnit pet = AddUnit(2).TUnit();
  pet.set_item_id(8);
  pet.set_hp(10);
  pet.set_max_hp(40);
  field->RefreshPetButton(*field->CreateUnit(pet, false));
  EXPECT_EQ(second.sliderHP->Value(), 0.25f);

  bird.mutable_option()->mutable_pet_option()->set_respawn_at(worldClock.ServerTime() + 5);
  MyPlayer::Get()->SetTPlayer(player);
  Pass();
  Pass();
  EXPECT_EQ(second.txtCooldown->Text(), "5");
  EXPECT_NEAR(second.imgCooldown->share, 0.25f, 0.01f);
}

}  // namespace

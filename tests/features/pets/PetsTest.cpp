#include <fmt/format.h>

#include "core/ItemIDs.h"
#include "data/ResourceManager.h"
#include "engine/controls/CustomDropdown.h"
#include "engine/input/PushInput.h"
#include "features/pets/PetCareRules.h"
#include "features/pets/PetRules.h"
#include "features/pets/Pets.h"
#include "game/tour/Maps.h"
#include "game/tour/PetSteps.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/progress.pb.h"
#include "prefs/GameSettings.h"
#include "prefs/PetAutoFeedType.h"
#include "rules/Maps.h"
#include "rules/PetGenes.h"
#include "rules/PetNumbers.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/edge/EdgeRoom.h"
#include "server/edge/Stats.h"
#include "server/model/Goals.h"
#include "server/model/Maps.h"
#include "tests/Playing.h"
#include "tests/SampleWorld.h"
#include "ui/OpenScreen.h"
#include "ui/lists/UITabBar_Old.h"
#include "world/GameContainer.h"

using namespace SampleWorld;
using namespace SamplePets;
using network::TItem;

namespace {

int Use(int dataID, int use, int param2 = 0, int param3 = 0) {
  network::UseCashItem request;
  request.set_item_id(MyPet(dataID).id());
  request.set_param1(use);
  request.set_param2(param2);
  request.set_param3(param3);
  return Ask(request).status();
}

int StartOrStop(int slot, bool starts) {
  network::StartStopPetConquers request;
  request.set_idx(slot);
  starts ? request.set_start(true) : request.set_stop(true);
  return Ask(request).status();
}

float MyStat(UnitStat stat) { return StatsOf(MyAccount())[size_t(stat)]; }

TEST(Pets, ASlotWaitsAfterEachSwitchAndTakesNoHungryPet) {
  Session game;
  OpenLink("Popup_Pet:0");
  TapOn("Info/Spawn");
  TapOn("Info/Spawn/~Summon");
  Sees("Popup_Toast/~You can summon it in");
  StateOf(pip).set_fullness(0);
  Pass(5);
  TapOn("Info/Spawn");
  Sees("Popup_Toast/~hungry");
  EXPECT_EQ(PetInSlot(PetSlots::TAB_SUPPORT_A), 0);
  EXPECT_NE(Use(pip, PetUse::SPAWN, -1), StatusCode::SUCCESS);
  EXPECT_EQ(Use(cinder, PetUse::SPAWN, -1), StatusCode::BAD_REQUEST);
}

TEST(Pets, SupportLastsUntilThePetIsHungry) {
  Session game;
  const float alone = MyStat(UnitStat::HP);
  ASSERT_EQ(Use(puddle, PetUse::SPAWN, -2), StatusCode::SUCCESS);
  EXPECT_EQ(MyStat(UnitStat::HP), alone + 38);
  SkipTime(oneHour);
  Pass(2);
  EXPECT_EQ(StateOf(puddle).fullness(), 80);
  EXPECT_EQ(StateOf(puddle).closeness(), 70);
  EXPECT_EQ(StateOf(quill).fullness(), 100) << "it was not called out";
  SkipTime(5 * oneHour);
  Pass(2);
  EXPECT_EQ(MyStat(UnitStat::HP), alone);
}

TEST(Pets, APlateHasTheLevelToWhichItsPetHasGrown) {
  Session game({.map = reedBank});
  for (int dataID : {cinder, pip}) {
    ASSERT_EQ(Use(dataID, PetUse::SPAWN, dataID == cinder ? 1 : -1), StatusCode::SUCCESS);
    Pass(0.5);
    MyPet(dataID).set_level(MyPet(dataID).level() + 1);
    Sees(fmt::format("~Lv.{}  {}", MyPet(dataID).level(), GetData(MyPet(dataID))->name));
  }
}

TEST(Pets, OneThatFightsKillsForItsOwner) {
  Session game({.map = reedBank});
  ASSERT_EQ(Use(cinder, PetUse::SPAWN, 1), StatusCode::SUCCESS);
  Pass(0.5);
  EdgeRoom& room = TheServers().rooms.FindPlayer(MyAccount().Player().id())->Room();
  EdgeUnit &me = *room.Players()[0]->unit, &pet = *room.Find(me.pets.at(MyPet(cinder).id()));
  OpenLink("Popup_Pet:2");
  Pass(0.5);
  EXPECT_EQ(pet.Stat(UnitStat::ATTACK), Utility::GetMyPetStats(MyPet(cinder))[size_t(UnitStat::ATTACK)]);

  me.player->Me().Player().mutable_game()->clear_equip_items();  // so that the player does nothing
  StateOf(cinder).set_fullness(0);
  GoTo(reedBank);
  EdgeRoom& again = TheServers().rooms.FindPlayer(MyAccount().Player().id())->Room();
  const int64_t coins = Owned(ItemIDs::COIN);
  again.Add({.dataID = blot}, again.Players()[0]->unit->position + Vec2{5, 0});
  Pass(4);
  EXPECT_EQ(Owned(ItemIDs::COIN), coins) << "it is hungry";
  StateOf(cinder).set_fullness(50);
  WaitFor("the pet's loot", [=] { return Owned(ItemIDs::COIN) > coins; }, 15);
}

TEST(Pets, OneOfGenesLooksTheSameOnTheField) {
  Session game({.map = reedBank});
  ASSERT_EQ(Use(rozoz, PetUse::SPAWN, 1), StatusCode::SUCCESS);
  Pass(0.5);
  EdgeRoom& room = TheServers().rooms.FindPlayer(MyAccount().Player().id())->Room();
  const EdgeUnit& pet = *room.Find(room.Players()[0]->unit->pets.at(MyPet(rozoz).id()));
  EXPECT_FALSE(StateOf(rozoz).genes().empty());
  EXPECT_EQ(pet.record->genes(), PetGenes(StateOf(rozoz).genes()).OfParts());
}

TEST(Pets, AreFedByThemselvesWithTheChosenFoodOnly) {
  Session game;
  ASSERT_EQ(Use(nimbus, PetUse::SPAWN, -2), StatusCode::SUCCESS);
  StateOf(nimbus).set_fullness(30);
  gameSettings.petAutoFeedItem.Set(moonCake);  // which a nimbus refuses
  gameSettings.petAutoFeed.Set(PetAutoFeedType::FEED_AT_80);
  Pass(5);
  EXPECT_LE(StateOf(nimbus).fullness(), 30);
  gameSettings.petAutoFeedItem.Set(riceBall);
  Pass(20);
  EXPECT_GE(StateOf(nimbus).fullness(), 80);
}

TEST(Pets, NobodyHearsOfAMealThatWasLost) {
  Session game;
  ASSERT_EQ(Use(nimbus, PetUse::SPAWN, -2), StatusCode::SUCCESS);
  gameSettings.petAutoFeedItem.Set(moonCake);
  gameSettings.petAutoFeed.Set(PetAutoFeedType::FEED_AT_80);
  LoseNextReply(network::UseCashItem());
  StateOf(nimbus).set_fullness(30);
  for (double passed = 0; passed < replyTimeOut + 5; passed += 0.5) {
    Pass(0.5);
    EXPECT_EQ(CountShown("Popup_Toast"), 0) << passed;
  }
}

TEST(Pets, AWeaponIsInOneHandOnly) {
  Session game({.as = "veteran+toys"});
  ASSERT_EQ(Use(pebble, PetUse::WEAPON, sling), StatusCode::SUCCESS);
  EXPECT_EQ(Use(cinder, PetUse::WEAPON, sling), StatusCode::FAILED_EQUIPPED);
  OpenLink("Popup_Pet:2");
  TapOn("GiveWeapon");
  TapOn("Cards/WeaponCard#1");
  Sees("Popup_Alert/~yourself");
  TapOn("Popup_Alert/OK");
  TapOn("Cards/WeaponCard#2");
  Sees("Popup_Alert/~Another pet");
  SeesNoMore("Popup_Weapon");
  EXPECT_EQ(StateOf(pebble).equip_item_data_id(), 0);
  EXPECT_EQ(StateOf(rozoz).equip_item_data_id(), sling);
}

TEST(Pets, TheirScreenDoesNotOpenWhereTheyAreForbidden) {
  Session game;
  GameContainer::Get()->resMap = ResourceManager::Get().GetMapsByTag(Tag::NO_PET)[0];
  for (int i = 0; i < 2; i++) {
    OpenScreen("Popup_Pet:1");
    Sees("Popup_Toast/~wait outside");
    SeesNoMore("Popup_Pet");
  }
}

TEST(Pets, WhatOneCanDoFitsItsSheetOnAPhonesSide) {
  Session game({.as = "veteran"});
  OpenLink("Popup_Pet");
  TapOn("~Combat A");
  Resize(1280, 720);
  Pass(0.5);
  constexpr float edge = 28;
  EXPECT_LE(Sees("Info/GroupEnabled").Height(), Sees("Popup_Pet/Sheet").Height() - 2 * edge);
}

TEST(Pets, GetNoWeaponOnTheTrainingGround) {
  Session game;
  GoTo(ResourceManager::Get().GetMapsByTag(Tag::GYM)[0]->id);
  OpenLink("Popup_Pet:2");
  TapOn("GiveWeapon");
  Sees("Popup_Toast/~training ground");
  EXPECT_EQ(CountShown("Popup_Weapon"), 0);
}

TEST(Pets, TheUltimateOneHasOptionsToRollAnew) {
  Session game;
  OpenLink("Popup_Pet:1");
  TapOn("tabSupportSubOption/~Options");
  TapOn("SubOptionChange");
  Pass(0.5);
  Sees("Popup_EquipmentSubOptionChange/~Nimbus");
}

TEST(Pets, AChosenPetStaysChosenOnceWhenItsRecordIsSentAnew) {
  Session game;
  OpenFor("Popup_Pet_Growth", mochi);
  TapOn("tableMaterials/Cell#3");
  for (TItem& item : *MyAccount().Player().mutable_private_bag()->mutable_items()) {
    if (item.data_id() == mochi) item.mutable_option()->mutable_pet_option()->set_fullness(7);
  }
  Pass(0.3);
  TapOn("tableMaterials/Cell#3");
  EXPECT_EQ(CountShown("tableSelectedMaterials/Cell"), 1);
  TapOn("btLevelUP");
  TapOn("Popup_Alert/Yes");
  EXPECT_EQ(Owned(mochi), 2);
  EXPECT_EQ(MyPet(mochi).level(), 2);
}

TEST(Pets, AHeldRepeatEndsWithItsRow) {
  Session game;
  OpenFor("Popup_Pet_Growth", mochi);
  TapOn("tableMaterials/Cell#3");
  TapOn("tableMaterials/Max#1");
  HoldOn("tableSelectedMaterials/Cell#1", 1);
  Pass(1);
  EXPECT_EQ(CountShown("tableSelectedMaterials/Cell"), 1);
}

TEST(Pets, TakeWhatLeadsToTheirHighestLevelAndNoMore) {
  Session game;
  Give(dumpling, 1000);
  const TItem before = MyPet(mochi);
  const int64_t dumplings = Owned(dumpling), each = ExpOfMaterial(RecordOf(MyAccount(), dumpling));
  OpenFor("Popup_Pet_Growth", mochi);
  TapOn("tableMaterials/Max#1");
  TapOn("btLevelUP");
  TapOn("Popup_Alert/Yes");
  const int64_t taken = dumplings - Owned(dumpling);
  EXPECT_EQ(MyPet(mochi).level(), GetData(before)->maxLevel);
  EXPECT_EQ(GrownBy(before, taken * each).level, GetData(before)->maxLevel);
  EXPECT_LT(GrownBy(before, (taken - 1) * each).level, GetData(before)->maxLevel);
}

TEST(Pets, AThumbOnAMaterialCountsNothingBehindTheQuestion) {
  constexpr int thumb = 1;
  Session game;
  Give(dumpling, 100);
  OpenFor("Popup_Pet_Growth", mochi);
  PushTouch(thumb, TouchPhase::Began, Sees("tableMaterials/Cell#1").GlobalRect().Center());
  Pass(0.5);
  TapOn("btLevelUP");
  const std::string chosen = TextOf("tableSelectedMaterials/Cell");
  Pass(1);
  EXPECT_EQ(TextOf("tableSelectedMaterials/Cell"), chosen);
  PushTouch(thumb, TouchPhase::Ended, {});
}

TEST(Pets, WhatIsFedIsNoLongerChosenWhileTheReplyIsOut) {
  Session game;
  Give(dumpling, 5);
  OpenFor("Popup_Pet_Growth", mochi);
  TapOn("tableMaterials/Max#1");
  EXPECT_EQ(CountShown("tableSelectedMaterials/Cell"), 1);
  LoseNextReply(network::LevelUpItem());
  TapOn("btLevelUP");
  TapOn("Popup_Alert/Yes");
  EXPECT_EQ(CountShown("tableSelectedMaterials/Cell"), 0);
}

TEST(Pets, APromotedPetKeepsItsSlotAndWhatItHasLearnt) {
  Session game;
  MyPet(nimbus).set_level(10);
  MyPet(nimbus).mutable_option()->add_pet_skill_data_ids(thunderclap);
  ASSERT_EQ(Use(nimbus, PetUse::SPAWN, -2), StatusCode::SUCCESS);
  network::TItem& ticket = RecordOf(MyAccount(), GetData(MyPet(nimbus))->rerollUtilityID.Get(1));
  SetRerollTargetID(ticket, MyPet(nimbus).id());  // a new option was paid for, and not decided on yet
  network::CreateItem request;
  request.set_item_data_id(2220508);
  request.add_selected_item_ids(MyPet(nimbus).id());
  ASSERT_EQ(Ask(request).status(), StatusCode::SUCCESS);
  EXPECT_EQ(PetInSlot(PetSlots::TAB_SUPPORT_B), MyPet(dawnNimbus).id());
  EXPECT_EQ(RerollTargetID(ticket), MyPet(dawnNimbus).id());
  EXPECT_EQ(Use(dawnNimbus, PetUse::SKILL, thunderclap), StatusCode::SUCCESS);
  EXPECT_EQ(Use(dawnNimbus, PetUse::SKILL, thunderclap + 1), StatusCode::BAD_REQUEST);
}

TEST(Pets, UltimateGrowthSendsWhatWasSteppedAndNeverSticks) {
  Session game;
  const int64_t before = Owned(wind);
  OpenLink("Popup_Pet_Growth_Ultimate:2210508");
  TapOn("btGrowths/Grow#1");
  EXPECT_EQ(Owned(wind), before - 1);
  DragTo("btGrowths/Grow#1", "sliderExp", 0);
  EXPECT_EQ(CountSent(network::LevelUpItem()), 1) << "a release without a step";

  LoseNextReply(network::LevelUpItem());
  HoldOn("btGrowths/Grow#2", 5);
  Pass(replyTimeOut);
  EXPECT_EQ(CountSent(network::LevelUpItem()), 2);
  EXPECT_EQ(MyPet(nimbus).level(), 10);
  EXPECT_EQ(StateOfGoal(MyAccount(), 2240508), GoalState::GOT_REWARD) << "the bonus for mastering it";
  TapOn("Right");
  Sees("HasNot");
}

TEST(Pets, ADispatchRowFindsItsRecordBySlot) {
  Session game;
  ASSERT_EQ(Use(quill, PetUse::JOIN_DISPATCH, 1, reedBank), StatusCode::SUCCESS);
  EXPECT_EQ(Use(mochi, PetUse::JOIN_DISPATCH, 0, reedBank), StatusCode::ALREADY_PET_CONQUERING_MAP);
  EXPECT_EQ(Use(pip, PetUse::JOIN_DISPATCH, 0, blossomPath), StatusCode::CANNOT_SELECT_SPAWNED_PET);
  OpenLink("Popup_Pet");
  TapOn("Pages/~Dispatch");
  TapOn("Slots/Submit#1");
  Sees("Popup_Toast");
  TapOn("Slots/Submit#2");
  EXPECT_NE(Use(quill, PetUse::LEAVE_DISPATCH, 1), StatusCode::SUCCESS) << "not while it is away";
  SkipTime(100 * 60 + 5);
  const int64_t rubies = Owned(ItemIDs::RUBY);
  ASSERT_EQ(StartOrStop(1, false), StatusCode::SUCCESS);
  EXPECT_NE(StartOrStop(1, false), StatusCode::SUCCESS);
  EXPECT_EQ(Owned(ItemIDs::RUBY), rubies + 1);
  EXPECT_EQ(StateOf(quill).closeness(), 30);
  EXPECT_TRUE(HasAchieved(MyAccount(), ResourceMap::Get(reedBank)->conquerAchievementID));
}

TEST(Pets, AreSentOnlyBelowTheHighestConquest) {
  Session game;
  EXPECT_EQ(Use(nimbus, PetUse::JOIN_DISPATCH, 0, GetCompletedTopConquer(MyAccount())->id), StatusCode::CANNOT_DO_NOW);
  EXPECT_EQ(Use(nimbus, PetUse::JOIN_DISPATCH, 0, reedBank), StatusCode::SUCCESS);
}

TEST(Pets, OneOfADuelTeamIsNotReleased) {
  Session game;
  MyAccount().Player().mutable_private_()->add_rank_honor_presets()->set_pet_item_id(MyPet(quill).id());
  Pass(0.5);
  network::DecomposeItem request;
  request.add_item_ids(MyPet(quill).id());
  EXPECT_EQ(Ask(request).status(), StatusCode::CANNOT_SELECT_RANK_HONOR_PRESET_PET);
}

TEST(Pets, OneClaimIsOutAtATime) {
  Session game;
  const float before = MyStat(UnitStat::HP);
  RefuseNext(network::GetAchievementReward());
  OpenLink("Popup_PetInfo:2210102");
  TapOn("Popup_Alert/OK");
  auto pages = Sees("Popup_PetInfo/tabMain").Get<UITabBar_Old>();
  pages->SetSelected(1);
  pages->SetSelected(2);
  Sees("Popup_GotItems_Simple");
  EXPECT_EQ(CountSent(network::GetAchievementReward()), 2);
  EXPECT_EQ(MyStat(UnitStat::HP), before + 10);
}

TEST(Pets, ReleaseAsksForPreciousOnesAndSparesThoseWithGenes) {
  Session game;
  OpenLink("Popup_Pet");
  TapOn("Pages/~Release");
  TapOn("ReleaseSelector");
  TapOn("tableList/Heading/Grade");
  TapOn("Grade/~All");
  TapOn("SelectAll");
  TapOn("Popup_SelectPet/Ok");
  StateOf(quill).set_fullness(7);
  TapOn("btRelease");
  TapOn("Popup_Alert/Yes");
  Sees("Popup_GotItems_Simple");
  EXPECT_EQ(GetOrderedPetList().size(), 2u);
  EXPECT_EQ(Owned(rozoz) + Owned(pip), 2);
}

TEST(Pets, TheChosenGradeOfThoseToReleaseStaysWhenAnotherComesIn) {
  Session game({.as = "beginner"});
  Give(quill, 1);
  OpenLink("Popup_Pet");
  TapOn("Pages/~Release");
  TapOn("ReleaseSelector");
  Sees("tableList/Heading/Grade").Get<CustomDropdown>()->Set(2);
  const std::string chosen = TextOf("tableList/Heading/Grade");
  Give(cinder, 1);
  Pass(0.5);
  EXPECT_EQ(TextOf("tableList/Heading/Grade"), chosen);
}

}  // namespace

#include "data/ResourceItem.h"
#include "data/ResourceUnit.h"
#include "engine/elements/Label.h"
#include "engine/elements/Surface.h"
#include "features/equipment/Equipment.h"
#include "features/equipment/EquipmentRules.h"
#include "game/autoplay/Elements.h"
#include "game/autoplay/Samples.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "server/edge/Stats.h"
#include "server/model/Goals.h"
#include "server/model/Slots.h"
#include "shell/player/PlayState.h"
#include "tests/features/equipment/Smith.h"
#include "ui/controls/AnimatedButton.h"

using namespace smith;

namespace {

constexpr const char* info = "Popup_EquipmentInfo";

int64_t GiveTama(int level) {
  network::TItem gift = GiftOf(tama);
  gift.set_level(level);
  int64_t id = Give(MyAccount(), gift).at(0).id();
  Pass(0.2);
  return id;
}

int Use(int64_t id, int64_t target, int param1) {
  network::UseCashItem request;
  request.set_item_id(id);
  request.set_target_item_id(target);
  request.set_param1(param1);
  return Ask(request).status();
}

}  // namespace

TEST(Equipment, TheComparisonForetellsThePower) {
  Game game;
  const float before = playState.power;
  Open(info, Piece(robe).id());
  TapOn("StatPage/Equip");
  const std::string foretold = TextOf("PowerToCompare");
  EXPECT_EQ(PowerOf(MyAccount()), before);
  TapOn("Popup_CompareEquipment/Equip");
  WaitFor("the new power", [&] { return playState.power != before; });
  EXPECT_EQ(std::stoi(foretold), int(playState.power - before));

  Open(info, Piece(robe).id());
  TapOn("StatPage/Equip~Take off");
  Sees("StatPage/Equip~Put on");
  EXPECT_LT(PowerOf(MyAccount()), before);

  Pass(0.5);
  TapOn("StatPage/Equip~Put on");
  Sees("StatPage/Equip~Take off");
  WaitFor("the robe", [] { return IsWorn(Piece(robe)); });
}

TEST(Equipment, APieceThatIsWornOrLockedCannotBeTakenApartAndSaysWhy) {
  constexpr int plainRobe = 1600001;
  Game game;
  const int64_t found = Give(MyAccount(), plainRobe).at(0).id();
  Open(info, Piece(wornCoat).id());
  TapOn("StatPage/Decompose");
  Sees("~" + L("Popup_EquipmentInfo_DecomposeAlert"));
  CloseScreens();
  Open(info, found);
  TapOn("Popup_EquipmentInfo/Lock");
  TapOn("StatPage/Decompose");
  Sees("~" + L("Popup_EquipmentInfo_DecomposeLockedAlert"));
}

// Red words can be read on paper, and not on vermilion.
TEST(Equipment, AnUpgradeThatLacksSomethingSaysSoWhereItCanBeRead) {
  for (const char* player : {"veteran", "veteran+penniless"}) {
    Session game({.as = player});
    OpenSample("Popup_UpgradeEquipment");
    const Label& words = *Sees("Popup_UpgradeEquipment/Upgrade/Contents/Label").Get<Label>();
    const bool isRed = words.color == Color{1, 0, 0};
    EXPECT_EQ(isRed, player != std::string("veteran"));
    EXPECT_EQ(words.node->GetInParents<Surface>()->paper, isRed);
  }
}

TEST(Equipment, WearsInFightsAndIsMendedByAHold) {
  Game game;
  const float whole = PowerOf(MyAccount());
  Piece(wornCoat).mutable_option()->set_durability(3);
  for (int i = 0; i < 200; i++) CountDeed(MyAccount(), {Tag::ACH_DEFEAT_MONSTER, 2001});
  Open(info, Piece(wornCoat).id());
  Sees("DurabilityAlert");
  EXPECT_LT(PowerOf(MyAccount()), whole);

  const int64_t threads = Owned(thread);
  HoldOn("RepairItem#2", 4);
  WaitFor("the repair", [] { return Piece(wornCoat).option().durability() == 350; });
  EXPECT_EQ(Owned(thread), threads - 7);
  TapOn("RepairItem#2");
  EXPECT_EQ(CountSent(network::RepairItem()), 1);
}

TEST(Equipment, WhatIsLockedIsNeitherChosenNorPicked) {
  Game game;
  auto isPicked = [](int dataID, int grade) {
    return std::ranges::count(PickForDecomposition(DecomposeType::EQUIPMENT, grade), Piece(dataID).id(),
                              &network::TItem::id) > 0;
  };
  EXPECT_EQ(std::tuple(isPicked(robe, 6), isPicked(robe, 5), isPicked(wornCoat, 6)), std::tuple(true, false, false));
  Open(info, Piece(robe).id());
  TapOn("Goods/Lock");
  EXPECT_EQ(Piece(robe).param1(), 1);
  EXPECT_FALSE(isPicked(robe, 6));
  CloseScreens();

  int chosen = 0;
  for (int dataID : {robe, wing}) {
    ShowEquipmentInfo(MyPlayer::Get()->GetItemByDataID(dataID), EquipmentMode::REGISTER,
                      {nullptr, [&] { chosen += dataID; }});
    TapOn("StatPage/Register");
    CloseScreens();
  }
  EXPECT_EQ(chosen, wing);

  OpenLink(std::string(info) + ":" + std::to_string(Piece(robe).id()) + ":VIEW_ONLY_WITH_OPTIONS");
  Sees("StatPage/SubOptions");
  for (auto part : {"TabBar", "Goods", "Repair", "Shortcuts", "Buttons", "TamaOption"}) {
    EXPECT_EQ(CountShown(std::string(info) + "/" + part), 0) << part;
  }
}

TEST(Equipment, GivesWhatThePreviewSaysAndLeavesItsTama) {
  constexpr int gleaming = 2;
  Game game;
  const int64_t id = Piece(robe).id(), tamaID = GiveTama(11);
  Piece(robe).mutable_option()->set_weapon_prefix_option_id(gleaming);
  Pass(0.2);
  EXPECT_LT(Use(tamaID, id, 0), 0) << "no slot yet";
  EXPECT_EQ(Use(id, id, 5), 0);
  EXPECT_LT(Use(GiveTama(3), id, 0), 0) << "not smelted";
  EXPECT_EQ(Use(tamaID, id, 0), 0);
  EXPECT_EQ(Use(id, id, 6), 0);
  EXPECT_EQ(Use(tamaID, id, 0), 0);

  const MyPlayer& me = *MyPlayer::Get();
  network::DecomposeItem request;
  for (int dataID : {robe, wing}) request.add_item_ids(Piece(dataID).id());
  const ItemAmounts preview = GetDecomposeYield({me.GetItem(id), me.GetItem(Piece(wing).id())});
  std::map<int, int64_t> got;
  for (auto result = Ask(request); auto& item : result.add_items()) got[item.data_id()] += item.count();
  EXPECT_EQ(got, (std::map<int, int64_t>(preview.begin(), preview.end())));
  EXPECT_GE(got.size(), 3u);
  EXPECT_EQ(OwnedPiece(MyAccount(), tamaID).level(), 11);
  EXPECT_FALSE(me.registeredTamas.contains(tamaID));
}

TEST(Equipment, SmeltsTheSelectedTamaAndOutlivesALostReply) {
  Game game;
  OpenLink("Popup_Inventory:1");
  TapOn("TamasTab");
  const int64_t id = GiveTama(9);
  GiveTama(1);
  TapOn("Tamas/Tama~+8");
  const network::TItem before = OwnedItem(MyAccount(), id);
  TapOn("Panel_TamaSmelt/Smelt");
  WaitUntilIdle();
  Sees("CurrentTamaLevel~+9");
  const network::TItem& after = OwnedItem(MyAccount(), id);
  const int line = FindSmeltedLine(before, after);
  EXPECT_EQ(GetTamaLines(after).at(size_t(line)).level, GetTamaLines(before).at(size_t(line)).level + 1);

  LoseNextReply(network::LevelUpItem());
  TapOn("Panel_TamaSmelt/Smelt");
  WaitUntilIdle();
  TapOn("Panel_TamaSmelt/Extend");
  TapOn("Popup_Alert/YesBuy");
  EXPECT_EQ(GetMaxLevel(OwnedItem(MyAccount(), id)), 12);
  CanBeClosed("Popup_Inventory");
}

TEST(Equipment, OffersNoSmeltingOfATamaThatIsInAPiece) {
  Game game;
  const int64_t pieceID = Piece(robe).id(), tamaID = GiveTama(12);
  EXPECT_EQ(Use(pieceID, pieceID, 5), 0);
  EXPECT_EQ(Use(tamaID, pieceID, 0), 0);
  OpenLink("Popup_Inventory:1");
  TapOn("TamasTab");
  TapOn("Tamas/Tama~+11");
  EXPECT_FALSE(Sees("Panel_TamaSmelt/Smelt").Get<AnimatedButton>()->IsInteractable());
  EXPECT_EQ(CountShown("Panel_TamaSmelt/TamaName"), 0);
}

TEST(Equipment, OnlyAGrownTamaGoesIntoAPiece) {
  Game game;
  const int64_t grown = GiveTama(GetMaxLevel(GiftOf(tama))), young = GiveTama(1);
  std::set<int64_t> offered;
  for (const ItemPtr& one : GetTamaCandidates(Piece(robe), 0)) offered.insert(one->id());
  EXPECT_TRUE(offered.contains(grown) && !offered.contains(young));
}

TEST(Equipment, WhoTakesSomethingPreciousApartIsWarned) {
  Game game;
  for (int grade : {6, 7}) {
    auto& row = const_cast<ResourceItem&>(RowOf(robe));
    const int before = std::exchange(row.grade, grade);
    const std::string question = GetDecomposeQuestion({MyPlayer::Get()->GetItemByDataID(robe)});
    row.grade = before;
    EXPECT_EQ(std::ranges::count(question, '\n'), grade == 7 ? 2 : 1) << question;
  }
}

TEST(Equipment, MonstersDropSomethingForEveryPlaceInSeveralGrades) {
  Game game;
  std::map<ItemType, std::set<int>> grades;
  for (int monster : {2001, 2011, 2002, 2012, 2003, 2000017}) {
    for (const network::TItem& drop : Draw(MyAccount(), ResourceUnit::Get(monster)->dropAddItems, 3000)) {
      const ResourceItem& row = RowOf(drop.data_id());
      if (IsEquipment(row)) grades[row.type].insert(row.grade);
    }
  }
  EXPECT_EQ(grades.size(), 10u);
  for (auto& [type, found] : grades) EXPECT_GE(found.size(), 3u) << NameOf(type);
}

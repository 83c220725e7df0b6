#include "features/weapons/Weapons.h"

#include "core/ItemIDs.h"
#include "data/AddStats.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "engine/elements/Label.h"
#include "features/weapons/WeaponMarks.h"
#include "features/weapons/WeaponScreen.h"
#include "game/tour/Maps.h"
#include "items/ValueTexts.h"
#include "items/received/Received.h"
#include "items/tooltip/Explanations.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "rules/WeaponGrowth.h"
#include "server/model/Items.h"
#include "server/world/weapons/Weapons.h"
#include "shell/GameManager.h"
#include "shell/items/NewWeapons.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/Scene_Base.h"
#include "tests/Playing.h"
#include "tests/SampleWorld.h"
#include "world/Room.h"

using namespace SampleWorld;
using network::TItem;

namespace {

constexpr int umbrella = 10204, dragonPearl = 1700072, cinnabar = 1700101, amber = 1700102, whetstone = 1700106,
              shard = 1700107;

TItem& OnServer(int dataID) { return OwnedWeapon(MyAccount(), dataID); }
int InSlot(int slot) { return MyAccount().Player().game().equip_items(slot).data_id(); }
bool Works(const auto& request) { return StatusCode::IsSuccess(Ask(request).status()); }

network::AwakenItem Awakening(int step, int material, int count) {
  network::AwakenItem request;
  request.set_item_data_id(phoenixPlume);
  request.set_awaken_level(step);
  *request.add_selected_material_items() = GiftOf(material, count);
  return request;
}

// --- Rules

TEST(WeaponRules, ValuesShowTheNextLevelWhereItDiffers) {
  ConditionValue<float> values;
  for (auto [level, value] : {std::pair(1, 12.5f), {2, 13}, {3, 13}}) values.Set(value, level);
  EXPECT_EQ(ColorStatMul("{0:0.#}", values, 1, 0), "12.5<color=#A0FF3A>(<sprite=\"emoji_arrow\" index=0>13)</color>");
  EXPECT_EQ(ColorStatMul("{0:0.#}", values, 2, 2), "26");
}

TEST(WeaponRules, BudgetsCountWhatLevelsHaveCost) {
  Session game({.as = "beginner"});
  network::TItemUltimateShurikenOption option;
  option.set_level(4);
  option.set_option_point(1);
  option.set_multi_shot_cnt(2);  // for 3 and 5
  EXPECT_EQ(Utility::GetOptionPointSum(option), 3);
  EXPECT_EQ(Utility::GetOptionPointCostSum(option, RowOf(phoenixPlume)), 9);
  EXPECT_EQ(Utility::GetOptionPointCostSum(option, RowOf(pinwheel)), 1) << "it has no such table";
  Utility::ClearOptionPoint(option);
  EXPECT_EQ(Utility::GetOptionPointSum(option), 0);
  EXPECT_EQ(option.level(), 4);
}

TEST(WeaponRules, PartingReturnsCopiesOfferingsAndWhetstones) {
  Session game({.as = "beginner"});
  TItem weapon = GiftOf(phoenixPlume, 2), none;
  weapon.set_level(3);
  weapon.mutable_option()->mutable_ultimate_shuriken_option()->set_level(3);
  auto returns = [&] {
    return GetResetReturns(RowOf(letterOfParting),
                           [&](int dataID) -> const TItem& { return dataID == phoenixPlume ? weapon : none; });
  };
  EXPECT_EQ(returns(), (ItemAmounts{{{shard, 4 * 16}}}));
  for (int count : {4, 6}) {
    *weapon.mutable_option()->mutable_shuriken_option()->add_awaken_options()->add_material_items() =
        GiftOf(amber, count);
  }
  EXPECT_EQ(returns(), (ItemAmounts{{{shard, 4 * 16}, {amber, 10}, {whetstone, 2 + 3}}}));
}

TEST(WeaponRules, OneThatIsNotOwnedShowsItsStatsToo) {
  Session game({.as = "beginner"});
  for (const ResourceItem* row : GetVisibleWeapons(1, awakenGrade)) {
    for (const AddStats* stats : {&row->addStats, &row->equipAddStats}) {
      for (auto& stat : stats->Stats()) EXPECT_GT(stat.value.Get(0), 0) << row->id;
    }
  }
}

TEST(WeaponMarks, AWeaponIsNewOnceAndItsBadgeNeedsCopiesAndGold) {
  Session game({.as = "beginner"});
  Give(umbrella, -1);
  EXPECT_FALSE(Weapons::HasNew());
  Give(sling, 2);
  EXPECT_TRUE(CheckNewItem(RowOf(sling)));
  EXPECT_FALSE(CheckNewItem(RowOf(sling)));
  Give(ItemIDs::COIN, 50);
  EXPECT_TRUE(Weapons::HasNew());
  Give(ItemIDs::COIN, -Owned(ItemIDs::COIN));
  EXPECT_FALSE(Weapons::HasNew());
}

// --- The server

TEST(WeaponServer, LevelsStopAtTheCapUntilTheNextAwakening) {
  Session game;
  network::LevelUpItem raise;
  raise.set_item_data_id(phoenixPlume);
  EXPECT_FALSE(Works(raise));
  EXPECT_FALSE(Works(Awakening(1, cinnabar, 9)));
  EXPECT_FALSE(Works(Awakening(1, shard, 10)));
  EXPECT_FALSE(Works(Awakening(2, cinnabar, 16)));
  EXPECT_EQ(Owned(cinnabar), 40);
  EXPECT_TRUE(Works(Awakening(1, cinnabar, 10)));
  EXPECT_FLOAT_EQ(GetAwakenBonuses(OnServer(phoenixPlume)).damage, 15);
  EXPECT_TRUE(Works(raise));
  EXPECT_EQ(OnServer(phoenixPlume).option().shuriken_option().option_point(), 5);
}

TEST(WeaponServer, OptionPointsKeepTheirBudget) {
  Session game;  // with 4 points
  ASSERT_TRUE(Works(Awakening(1, cinnabar, 10)));
  const struct {
    int unspent, shots, speed;
    bool works;
    int price;
  } cases[] = {{4, 1, 0, false, 0},  {1, 3, 0, false, 0}, {-1, 2, 3, false, 0},
               {5, -1, 0, false, 0}, {1, 2, 1, true, 0},  {1, 1, 2, true, 100}};
  for (auto [unspent, shots, speed, works, price] : cases) {
    network::SetShurikenOption request;
    request.set_item_data_id(phoenixPlume);
    request.mutable_option()->set_option_point(unspent);
    request.mutable_option()->set_multi_shot_cnt(shots);
    request.mutable_option()->set_velocity(speed);
    const int64_t rubies = Owned(ItemIDs::RUBY);
    EXPECT_EQ(Works(request), works) << unspent << " " << shots << " " << speed;
    EXPECT_EQ(rubies - Owned(ItemIDs::RUBY), price);
  }
  EXPECT_EQ(CountAwakenings(OnServer(phoenixPlume)), 1);
}

TEST(WeaponServer, OnlyAMasterTakesDivineWeaponsApartAndOnlyTheHighestLevelIsPromoted) {
  Session game;
  network::DecomposeItem apart;
  apart.set_item_id(OnServer(emberPinwheel).id());
  EXPECT_FALSE(Works(apart));
  network::UpgradeItem promote;
  promote.set_item_data_id(stormStar);
  EXPECT_FALSE(Works(promote));
  promote.set_item_data_id(pinwheel);
  const int64_t copies = Owned(pinwheel);
  auto result = Ask(promote);
  ASSERT_EQ(result.add_items_size(), 1);
  EXPECT_EQ(RowOf(result.add_items(0).data_id()).grade, 2);
  EXPECT_EQ(Owned(pinwheel), copies - 5);
}

TEST(WeaponServer, PartingTakesTheWeaponOfAPetToo) {
  Session game;
  const int64_t petID = Give(MyAccount(), ResourceManager::Get().GetItemsByType(ItemType::PET)[0]->id).at(0).id();
  MyAccount().FindItem(petID)->mutable_option()->mutable_pet_option()->set_equip_item_data_id(phoenixPlume);
  network::UseCashItem part;
  Give(letterOfParting, 1);
  part.set_item_id(MyAccount().FindItemByDataID(letterOfParting)->id());
  ASSERT_TRUE(Works(part));
  EXPECT_EQ(MyAccount().FindItem(petID)->option().pet_option().equip_item_data_id(), 0);
}

// --- Screens

TEST(WeaponScreens, AWeaponRisesWhileTheButtonIsHeld) {
  Session game;
  Give(pinwheel, 500);
  RecordOf(MyAccount(), pinwheel).set_level(1);
  OpenLink("Popup_WeaponInfo:" + std::to_string(pinwheel));
  HoldOn("Growth/LevelUp", 2);
  EXPECT_GE(CountSent(network::LevelUpItem()), 5);
  EXPECT_EQ(RecordOf(MyAccount(), pinwheel).level(), 1 + CountSent(network::LevelUpItem()));
}

TEST(WeaponScreens, ALevelTakesTheCoinsThatItsButtonShows) {
  Session game;
  OpenLink("Popup_WeaponInfo:10202");
  const std::string price = TextOf("Growth/LevelUp/Money/Amount");
  const int64_t coins = Owned(ItemIDs::COIN);
  TapOn("Growth/LevelUp");
  EXPECT_EQ(std::to_string(coins - Owned(ItemIDs::COIN)), price);
}

TEST(WeaponScreens, ButtonsWakeAfterALostReply) {
  Session game;
  OpenLink("Popup_WeaponInfo:10202");
  LoseNextReply(network::LevelUpItem());
  TapOn("Growth/LevelUp");
  Pass(replyTimeOut);
  TapOn("Growth/LevelUp");
  EXPECT_EQ(CountSent(network::LevelUpItem()), 2);

  OpenLink("Popup_WeaponUpgrade:1700011");
  Give(sling, 50);
  LoseNextReply(network::UpgradeItem());
  TapOn("Popup_WeaponUpgrade/Upgrade");
  Pass(replyTimeOut);
  TapOn("Popup_WeaponUpgrade/Upgrade");
  EXPECT_EQ(CountSent(network::UpgradeItem()), 2);
}

TEST(WeaponScreens, ARefusedPurchaseIsToldOnce) {
  Session game;
  TItem candidate = GiftOf(1700301);
  candidate.set_days(3);
  const int64_t id = Give(MyAccount(), candidate).at(0).id();
  Pass(0.3);
  OpenLink("Popup_WeaponInfo:REVIEW:" + std::to_string(id));
  RefuseNext(network::BuyCashItem());
  TapOn("Review/Reroll");
  TapOn("Popup_Alert/YesBuy");
  TapOn("Popup_Alert/OK");
  SeesNoMore("Popup_Alert");
}

TEST(WeaponScreens, AHeldOfferingEndsWithItsButton) {
  Session game;
  OpenLink("Popup_Awaken:1700071");
  TapOn("Material#1/Cell_Item");
  HoldOn("Popup_Awaken/Register", 4);
  EXPECT_EQ(TextOf("Experience"), "100/100");
  TapOn("Popup_Awaken/AwakenTab#2");
  Sees("~Complete the step before it first.");
  TapOn("Popup_Awaken/Wake");
  TapOn("Popup_Alert/Yes");
  TapOn("Popup_GotItemsSpecial/OK");
  EXPECT_EQ(Owned(cinnabar), 30);

  TapOn("Popup_Awaken/ReAwaken");
  TapOn("Material#1/Cell_Item");
  HoldOn("Popup_Awaken/Register", 4);
  LoseNextReply(network::AwakenItem());
  TapOn("Popup_Awaken/Wake");
  TapOn("Popup_Alert/Yes");
  Pass(replyTimeOut);
  EXPECT_EQ(Owned(cinnabar), 20);
  EXPECT_EQ(CountShown("Popup_Awaken/Wake"), 0);  // it is done, and need not be paid again

  TapOn("Popup_Awaken/ResetAwaken");
  TapOn("Popup_Alert/Yes");
  EXPECT_EQ(Owned(cinnabar), 30);
  const network::TItem& plume = OnServer(phoenixPlume);
  EXPECT_EQ(std::pair(CountAwakenings(plume), plume.option().shuriken_option().option_point()),
            std::pair(0, plume.level()));
}

TEST(WeaponScreens, AnEquipEventThatIsToldAgainIsIgnored) {
  Session game;
  OpenLink("Popup_Weapon");
  TapOn("Popup_Weapon/Close");
  Pass(1);
  gameEvents.DispatchEvent(GameEventType::TAB_ITEMS_EQUIP_CARD, MyPlayer::Get()->GetOrCreateItem(phoenixPlume));
  OpenLink("Popup_Weapon");
  Sees("Cards");
  EXPECT_EQ(CountSent(network::GetWeaponPower()), 0);
}

TEST(WeaponScreens, ACardExplainsItsWeaponAtItsLevel) {
  Session game;
  OpenLink("Popup_Weapon");
  ShowWeaponInfo(phoenixPlume);
  TapOn("Popup_WeaponInfo/Wield");
  TapOn("SetCardGuide/SelectCardCell");
  EXPECT_EQ(Sees("Popup_ItemTooltip/Desc").Get<Label>()->Text(), GetTooltipText(OnServer(phoenixPlume)));
}

TEST(WeaponScreens, TheListServesOthersUntilItCloses) {
  Session game;
  int picked = 0;
  Ref<UIPopup> list =
      PickWeapon(GameManager::Get().scene.Get(), [&](const ItemPtr& weapon) { picked = weapon->data_id(); });
  TapOn("Cards/WeaponCard#2");
  EXPECT_EQ(picked, sling);
  list->Hide();
  OpenLink("Popup_Weapon");
  TapOn("Cards/WeaponCard#1");
  Sees("Popup_WeaponInfo");
}

TEST(WeaponScreens, TheChosenOptionStaysWithinAShorterList) {
  Session game({.as = "veteran+ultimate"});
  OpenLink("Popup_WeaponInfo:1700072");
  TapOn("Pages/SubTab#2");
  TapOn("Choices/Option#9");
  OnServer(dragonPearl).mutable_option()->clear_ultimate_shuriken_option();
  Pass(0.5);
  EXPECT_EQ(CountShown("Choices/Option"), 6);
  EXPECT_EQ(CountShown("Choices/Selected"), 1);
}

TEST(WeaponScreens, OnTheTrainingGroundOnlyCopiesChange) {
  constexpr int seal = 1700075;  // which the veteran lacks
  Session game({.as = "veteran+toys"});
  OpenLink("Popup_Weapon_Presets");
  TapOn("NewPreset");
  CloseScreens();
  const int64_t petID = Give(MyAccount(), ResourceManager::Get().GetItemsByType(ItemType::PET)[0]->id).at(0).id();
  MyAccount().FindItem(petID)->mutable_option()->mutable_pet_option()->set_equip_item_data_id(stormStar);
  GoTo(ResourceManager::Get().GetMapsByTag(Tag::GYM)[0]->id);
  OpenLink("Popup_Weapon");
  auto equip = [](int dataID, const std::string& slot) {
    ShowWeaponInfo(dataID);
    TapOn("Popup_WeaponInfo/Wield");
    TapOn("Popup_Weapon/" + slot);
    TapOn("EquipFoot/Equip");
  };
  auto inHand = [](size_t slot) -> const TItem& { return *Room::Get()->MyTRoomPlayerEquipItems().at(slot); };
  equip(stormStar, "Slot0");
  EXPECT_EQ(inHand(0).data_id(), stormStar);
  EXPECT_EQ(inHand(1).data_id(), pinwheel);

  equip(seal, "Slot2");
  ShowWeaponInfo(seal);
  for (int i = 0; i < 5; i++) TapOn("ControlLevel/Up");
  TapOn("Pages/SubTab#2");
  TapOn("OptionUpgrade");
  EXPECT_EQ(inHand(2).level(), 4);
  EXPECT_EQ(inHand(2).option().shuriken_option().multi_shot_cnt(), 1);
  EXPECT_EQ(inHand(2).option().shuriken_option().option_point(), 3);
  EXPECT_EQ(MyPlayer::Get()->GetOrCreateItem(seal)->level(), 0);
  EXPECT_EQ(InSlot(0), pinwheel);

  OpenLink("Popup_Weapon_Presets");
  TapOn("Preset#1/Save");
  Sees("~be saved");
  TapOn("Preset#1/Load");
  TapOn("Popup_Alert/Yes");
  EXPECT_EQ(inHand(0).data_id(), pinwheel);
  EXPECT_EQ(CountSent(network::LoadWeapons()), 0);
  EXPECT_EQ(MyAccount().FindItem(petID)->option().pet_option().equip_item_data_id(), stormStar);
}

TEST(WeaponScreens, AnUltimateWeaponStaysOneOnTheTrainingGround) {
  Session game({.as = "veteran+ultimate"});
  const network::TItemOption owned = OnServer(dragonPearl).option();
  ASSERT_GT(owned.ultimate_shuriken_option().option_point(), 0);
  GoTo(ResourceManager::Get().GetMapsByTag(Tag::GYM)[0]->id);
  ShowWeaponInfo(dragonPearl);
  TapOn("Pages/SubTab#2");
  auto points = [] { return GetWeapon(dragonPearl)->option().ultimate_shuriken_option().option_point(); };
  TapOn("OptionUpgrade");
  EXPECT_LT(points(), owned.ultimate_shuriken_option().option_point());
  TapOn("ResetStats");
  TapOn("Popup_Alert/Yes");
  EXPECT_EQ(points(), OnServer(dragonPearl).level());
  EXPECT_EQ(GetWeapon(dragonPearl)->option().ultimate_shuriken_option().level(),
            owned.ultimate_shuriken_option().level());
  EXPECT_EQ(GetWeapon(dragonPearl)->option().shuriken_option().awaken_options_size(),
            owned.shuriken_option().awaken_options_size());
}

// It would have no ultimate skill there.
TEST(WeaponPresets, OnTheTrainingGroundWeaponsComeWithTheirLevelAndAwakenings) {
  Session game({.as = "veteran+ultimate"});
  OpenLink("Popup_Weapon_Presets");
  TapOn("NewPreset");
  CloseScreens();
  GoTo(ResourceManager::Get().GetMapsByTag(Tag::GYM)[0]->id);
  OpenLink("Popup_Weapon_Presets");
  TapOn("Preset#1/Load");
  TapOn("Popup_Alert/Yes");
  const TItem& inHand = *GetEquippedWeapons().at(0);
  EXPECT_EQ(inHand.level(), OnServer(inHand.data_id()).level());
  EXPECT_TRUE(IsUltimate(inHand));
}

TEST(WeaponPresets, PetsKeepTheirWeaponUntilThePlayerSaysYes) {
  Session game;
  OpenLink("Popup_Weapon_Presets");
  TapOn("NewPreset");
  const int first = InSlot(0);
  *MyAccount().Player().mutable_game()->mutable_equip_items(0) = OnServer(sling);
  const int64_t petID = Give(MyAccount(), ResourceManager::Get().GetItemsByType(ItemType::PET)[0]->id).at(0).id();
  MyAccount().FindItem(petID)->mutable_option()->mutable_pet_option()->set_equip_item_data_id(first);
  const int uses = CountSent(network::UseCashItem());
  Pass(0.5);
  TapOn("Preset#1/Load");
  TapOn("Popup_Alert/No");
  EXPECT_EQ(CountSent(network::UseCashItem()), uses);
  TapOn("Preset#1/Load");
  TapOn("Popup_Alert/Yes");
  Pass(0.5);
  EXPECT_EQ(MyAccount().FindItem(petID)->option().pet_option().equip_item_data_id(), 0);
  EXPECT_EQ(InSlot(0), first);
}

TEST(WeaponPresets, ANewOneOverwritesNothingUnaskedAndFieldsMakeWait) {
  Session game;
  OpenLink("Popup_Weapon_Presets");
  for (int i = 0; i < 6; i++) TapOn("NewPreset"), Pass(0.5);
  EXPECT_EQ(Ask(network::GetSavedWeapons()).weapon_data_ids_size(), 30);
  TapOn("NewPreset");
  TapOn("Popup_Alert/No");
  EXPECT_EQ(CountSent(network::SaveWeapons()), 6);

  SkipTime(60);
  GoTo(reedBank);
  OpenLink("Popup_Weapon_Presets");
  TapOn("Preset#1/Load");
  TapOn("Popup_Alert/Yes");
  Pass(1);
  TapOn("Preset#1/Load");
  Sees("~You can change again");
}

}  // namespace

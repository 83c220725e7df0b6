#include <fmt/format.h>

#include "core/ItemIDs.h"
#include "data/ResourceAchievement.h"
#include "engine/controls/CustomDropdown.h"
#include "engine/input/PushInput.h"
#include "features/clan/Clan.h"
#include "features/closet/Closet.h"
#include "features/closet/ClosetParts.h"
#include "features/closet/TitleRules.h"
#include "features/closet/Tripod.h"
#include "game/autoplay/Company.h"
#include "game/autoplay/Elements.h"
#include "game/tour/PetSteps.h"
#include "net/messages/clans.pb.h"
#include "net/messages/field.pb.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/players.pb.h"
#include "net/messages/rooms.pb.h"
#include "server/edge/Stats.h"
#include "server/model/Items.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "tests/Playing.h"
#include "tests/SampleWorld.h"
#include "units/effects/DamageSkin.h"

using namespace SampleWorld;

namespace {

constexpr int wornCoat = 1600301, strawPiece = 2300115, frostOneStar = 2300121, foxTwoStars = 2300132,
              inkShade = 2300140;

void OpenOwned(const char* link, int dataID) { OpenLink(fmt::format(fmt::runtime(link), GetOwnedLook(dataID)->id())); }
int FirstOption(int dataID) { return GetOwnedLook(dataID)->option().weapon_options(0).id(); }

TEST(Tripod, NeverTakesMoreThanIsOwned) {
  Tripod tripod([](int64_t piece) { return int(piece); });  // of each piece there are as many as its id says
  for (int piece : {2, 2, 2}) tripod.Register(piece);
  EXPECT_FALSE(tripod.IsFull());
  tripod.ResetTripod();
  for (int piece : {5, 5, 9}) tripod.Register(piece);
  EXPECT_EQ(tripod.GetMaxCraftQuantity(), 2);
  tripod.SetQuantity(2);
  EXPECT_EQ(tripod.GetRegisteredCount(), 3);
  tripod.AutoSelect();
  EXPECT_EQ(tripod.GetRegisteredCount(), 6);
  tripod.Register(9);
  EXPECT_EQ(tripod.Quantity(), 3);
  EXPECT_FALSE(tripod.IsEven());
  tripod.Reset(0);
  EXPECT_EQ(tripod.Quantity(), 1);
  EXPECT_EQ(tripod.GetRegisteredCount(), 2);
}

TEST(Closet, FiltersByGradeAndListsTheOwnedTier) {
  Session game({.as = "veteran"});
  const SkinData data;
  EXPECT_EQ(data.Of(101, false, 4), ItemRows{ResourceItem::Get(foxTwoStars)});
  OpenLink("Popup_Closet:0");
  CustomDropdown& filter = *Sees("Popup_Closet/Grades").Get<CustomDropdown>();
  filter.SetSilently(2);
  EXPECT_EQ(OfferGrades(filter, {2, 5, 6}), 5);
}

TEST(Closet, GroupsTitlesByWhereTheyAreEarned) {
  Session game({.as = "beginner"});
  const TitleData data;
  for (auto list : {TitleData::NORMAL, TitleData::HARD, TitleData::WORLD, TitleData::DUNGEON})
    EXPECT_FALSE(data.groups[list].empty()) << list;
  EXPECT_EQ(data.others, ItemRows{ResourceItem::Get(140002)});
  const ChainStep chain = GetChainStep(*ResourceAchievement::Get(cleanPage));
  EXPECT_EQ(std::tuple(int(chain.goal->id), chain.step, chain.steps), std::tuple(blotWiper, 1, 2));
}

TEST(Closet, PromotionKeepsOptionsAndWhatIsWornAlsoWhenItsReplyIsLost) {
  Session game({.as = "veteran"});
  const int option = FirstOption(frostOneStar);
  const float power = PowerOf(MyAccount());
  UseCashItemByDataID(nullptr, frostOneStar);
  OpenOwned("Popup_PromoteSkin:{}", frostOneStar);
  RefuseNext(network::GradeUpItem());
  TapOn("Popup_PromoteSkin/OK");
  TapOn("Popup_Alert/~OK");
  LoseNextReply(network::GradeUpItem());
  TapOn("Popup_PromoteSkin/OK");
  Pass(replyTimeOut);
  SeesNoMore("Popup_PromoteSkin/OK");
  EXPECT_EQ(Owned(frostOneStar), 0);
  EXPECT_EQ(FirstOption(frostOneStar + 1), option);
  EXPECT_EQ(GetOwnedLook(frostOneStar + 1)->option().weapon_options_size(), 2);
  EXPECT_EQ(MyPlayer::Get()->Public().avatar().data_id(), frostOneStar + 1);
  EXPECT_GT(PowerOf(MyAccount()), power);
}

TEST(Closet, ButtonsWakeAfterALostReply) {
  Session game({.as = "veteran"});
  OpenOwned("Popup_PromoteSkin:{}", strawHat);
  LoseNextReply(network::GradeUpItem());
  TapOn("Popup_PromoteSkin/OK");
  Pass(replyTimeOut + 3);
  TapOn("Popup_PromoteSkin/OK");
  EXPECT_EQ(Owned(strawHat + 2), 1);
  CloseScreens();

  OpenLink("Popup_Closet_Combine");
  for (int i = 0; i < 3; i++) TapOn("Pieces/Cell#1");
  LoseNextReply(network::CreateItem());
  TapOn("Popup_Closet_Combine/GradeUp");
  Pass(replyTimeOut + 3);
  TapOn("Popup_Closet_Combine/GradeUp");
  Sees("Popup_GotItems_Simple");
  CloseScreens();

  OpenLink(fmt::format("Popup_CraftSkin:{}", inkShade));
  LoseNextReply(network::CreateItem());
  TapOn("Popup_CraftSkin/OK");
  Pass(replyTimeOut);
  SeesNoMore("Popup_CraftSkin");
  EXPECT_EQ(Owned(inkShade), 1);
}

TEST(Closet, OthersOnTheFieldSeeTheNewLook) {
  Session game({.as = "veteran"});
  Company mina("Mina");
  OpenLink("Popup_Closet:0");
  TapOn("Skins/Cell#1");
  TapOn("Popup_Closet/Equip");
  OpenLink("Popup_Closet_Title:" + std::to_string(blotWiper));
  TapOn("Popup_Closet_Title/Equip");
  Pass(1);
  network::PackedUnitPackets news;
  for (auto& batch : mina.edge.Heard<network::PackedUnitPackets>()) news.MergeFrom(batch);
  for (auto& batch : mina.edge.Heard<network::CompressedPackedUnitPackets>())
    news.MergeFromString(Utility::Decompress(batch.packet()));
  EXPECT_TRUE(
      std::ranges::any_of(news.unit_updates(), [](auto& update) { return update.unit().data_id() == foxTwoStars; }));
  EXPECT_TRUE(std::ranges::any_of(mina.edge.Heard<network::RoomPlayerUpdated>(),
                                  [](auto& update) { return update.player().public_().title_data_id() == blotWiper; }));
}

TEST(Closet, WhatIsWornIsChosenAgainWithoutALongWait) {
  Session game({.as = "veteran"});
  int chosen = 0;
  for (int look : {blotWiper, ItemIDs::EMBLEM_1, blotWiper, ItemIDs::EMBLEM_1}) {
    UseCashItemByDataID(nullptr, look, {.param1 = 1}, [&] { chosen++; });
    Pass(0.7);
  }
  EXPECT_EQ(chosen, 4);
}

TEST(Closet, AWornGearSkinIsKnownAlsoAfterNewsWithoutClothes) {
  Session game({.as = "veteran+smith"});
  OpenLink("Popup_Closet:2");
  TapOn("Skins/Cell#2");
  TapOn("Popup_Closet/Equip");
  Sees("Popup_Closet/Worn");
  network::TPlayer news;
  news.set_id(MyPlayer::Get()->ID());
  *news.mutable_public_() = MyPlayer::Get()->Public();
  MyPlayer::Get()->SetTPlayer(news);
  Pass(0.1);
  Sees("Popup_Closet/Worn");
}

// The button does the opposite as soon as it has worked, however long that takes.
class ClosetLine : public testing::TestWithParam<double> {};
INSTANTIATE_TEST_SUITE_P(Delays, ClosetLine, testing::Values(0, 0.2));

TEST_P(ClosetLine, TwoQuickTapsWearOrTakeOffOnce) {
  Session game({.as = "veteran+smith", .line = {.delay = GetParam()}});
  network::TItem& learned = SamplePets::MyPet(SamplePets::cinder);
  learned.mutable_option()->add_pet_skill_data_ids(SamplePets::thunderclap);
  const struct {
    std::string link, row, button;
  } cases[] = {
      {"Popup_EquipmentInfo:" + std::to_string(MyPlayer::Get()->GetItemByDataID(wornCoat)->id()), "", "StatPage/Equip"},
      {"Popup_Closet:2", "Skins/Cell#2", "Popup_Closet/Equip"},
      {"Popup_Closet_Title:" + std::to_string(blotWiper), "", "Popup_Closet_Title/Equip"},
      {"Popup_PotionEquip:0", "", "Potion/UnEquip"},
      {"Popup_Pet:1", "", "Popup_Pet/Info/Spawn"},
      {"Popup_Pet_Skill_Selector:" + std::to_string(learned.id()), "Popup_Pet_Skill_Selector/Has", "btEquip"}};
  for (auto& one : cases) {
    OpenLink(one.link);
    if (!one.row.empty()) TapOn(one.row);
    const Vec2 button = Sees(one.button).GlobalRect().Center();
    Pass(0.5);
    const int before = CountSent(network::UseCashItem());
    PushTap(button);
    Pass(0.2);
    PushTap(button);
    Pass(1);
    EXPECT_EQ(CountSent(network::UseCashItem()) - before, 1) << one.link;
    CloseScreens();
  }
}

TEST(Closet, WhatHasEndedIsTakenOffAndToldByMail) {
  constexpr int title = blotWiper, numbers = 2300401;
  Session game({.as = "veteran"});
  for (int look : {title, numbers, frostOneStar}) UseCashItemByDataID(nullptr, look, {.param1 = 1}), Pass(0.3);
  auto& shown = MyPlayer::Get()->Public();
  ASSERT_EQ(std::tuple(shown.title_data_id(), shown.damage_skin_data_id(), shown.avatar().data_id()),
            std::tuple(title, numbers, frostOneStar));
  for (int look : {title, numbers, frostOneStar})
    MyAccount().FindItemByDataID(look)->set_until_at(uint32_t(worldClock.ServerTime()) + 1);
  Pass(3);
  auto& now = MyPlayer::Get()->Public();
  EXPECT_EQ(std::tuple(now.title_data_id(), now.damage_skin_data_id(), now.avatar().data_id()),
            std::tuple(0, ItemIDs::DEFAULT_DAMAGE_SKIN, ItemIDs::DEFAULT_AVATAR1));
  network::UseCashItem again;
  again.set_item_data_id(title);
  again.set_param1(1);
  EXPECT_EQ(Ask(again).status(), StatusCode::NOT_FOUND_ITEM);
  OpenLink("Popup_Mailbox");
  for (int look : {title, numbers, frostOneStar}) Sees("Popup_Mailbox/~" + ResourceItem::Get(look)->name);
}

TEST(Closet, ALineIsOwnedOnce) {
  Session game({.as = "veteran"});
  network::CreateItem craft;
  craft.set_item_data_id(ResourceItem::Get(strawHat)->recipeID);
  EXPECT_EQ(Ask(craft).status(), StatusCode::CANNOT_DO_NOW);
  const int64_t pieces = Owned(strawPiece);
  const auto given = Give(MyAccount(), strawHat);
  EXPECT_EQ(given.at(0).data_id(), strawPiece);  // the player is shown what has really come
  EXPECT_EQ(Owned(strawHat), 1);
  EXPECT_EQ(Owned(strawPiece), pieces + 10);
}

TEST(Closet, ARolledOptionWaitsAndTheLastIsChosen) {
  Session game({.as = "veteran"});
  const int first = FirstOption(foxTwoStars);
  for (int roll = 0; roll < 3; roll++) {
    OpenOwned("Popup_SkinSubOptionChange:{}:0", foxTwoStars);
    EXPECT_TRUE(IsSwitchedOff("Popup_SkinSubOptionChange/ChooseChange"));
    TapOn("Popup_SkinSubOptionChange/Roll");
    TapOn("Popup_Alert/Yes");
    PressBack();
    Sees("Popup_SkinSubOptionChange/Keep");
    CloseScreens();
    OpenLink("Popup_Closet");
    TapOn("Popup_SkinSubOptionChange/Keep");
    CloseScreens();
  }
  EXPECT_EQ(FirstOption(foxTwoStars), first);
  const auto candidates = GetOptionCandidates(*GetOwnedLook(foxTwoStars), first);
  for (auto& own : GetOwnedLook(foxTwoStars)->option().weapon_options())
    EXPECT_EQ(std::ranges::count(candidates, own.id(), &WeaponOptionGroup::id), 0) << "it is there already";
  const int wished = candidates.at(1)->id;
  OpenOwned("Popup_SkinSubOptionChange:{}:0", foxTwoStars);
  TapOn("Popup_SkinSubOptionChange/AfterOption#2");
  TapOn("Popup_SkinSubOptionChange/ChooseChange");
  TapOn("Popup_Alert/Yes");
  WaitFor("the chosen option", [&] { return FirstOption(foxTwoStars) == wished; });
}

TEST(Closet, WhoHasEarnedAChoiceNeedsNoTicketForIt) {
  Session game({.as = "beginner"});
  Give(MyAccount(), foxTwoStars);
  MyAccount().FindItemByDataID(foxTwoStars)->mutable_option()->set_reroll_cnt(3);
  Pass(0.3);
  ASSERT_FALSE(MyPlayer::Get()->GetItemByDataID(ItemIDs::UTILITY_REROLL_SKIN_OPTION, {.checkSlot = false}));
  const int first = FirstOption(foxTwoStars);
  OpenOwned("Popup_SkinSubOptionChange:{}:0", foxTwoStars);
  TapOn("Popup_SkinSubOptionChange/AfterOption#2");
  TapOn("Popup_SkinSubOptionChange/ChooseChange");
  TapOn("Popup_Alert/Yes");
  WaitFor("the chosen option", [&] { return FirstOption(foxTwoStars) != first; });
}

TEST(Closet, AReviewThatCannotBeEndedIsLeftForLater) {
  Session game({.as = "veteran"});
  OpenOwned("Popup_SkinSubOptionChange:{}:0", foxTwoStars);
  TapOn("Popup_SkinSubOptionChange/Roll");
  TapOn("Popup_Alert/Yes");
  RefuseNext(network::UseCashItem());
  TapOn("Popup_SkinSubOptionChange/Take");
  TapOn("Popup_Alert/OK");
  TapOn("Popup_SkinSubOptionChange/Close");
  SeesNoMore("Popup_SkinSubOptionChange");
  OpenLink("Popup_Closet");
  Sees("Popup_SkinSubOptionChange/Take");
}

TEST(Closet, ARolledOptionStillWaitsAfterAPromotion) {
  Session game({.as = "veteran"});
  OpenOwned("Popup_SkinSubOptionChange:{}:0", frostOneStar);
  TapOn("Popup_SkinSubOptionChange/Roll");
  TapOn("Popup_Alert/Yes");
  Sees("Popup_SkinSubOptionChange/Keep");
  CloseScreens();
  OpenOwned("Popup_PromoteSkin:{}", frostOneStar);
  TapOn("Popup_PromoteSkin/OK");
  WaitFor("the next tier", [] { return bool(GetOwnedLook(frostOneStar + 1)); });
  EXPECT_EQ(GetOwnedLook(frostOneStar + 1)->option().reroll_cnt(), 1);
  CloseScreens();
  OpenLink("Popup_Closet");
  Sees("Popup_SkinSubOptionChange/Take");
}

TEST(Closet, AMasterChangesTheClansEmblem) {
  constexpr int fox = 180107;
  Session game({.as = "veteran+clanMaster"});
  WaitFor("the clan", [] { return bool(MyPlayer::Get()->TClan()); });
  OpenLink("Popup_Clan");
  OpenLink("Popup_SetEmblem:CLAN_EMBLEM");
  TapOn("Popup_SetEmblem/Cell#7");
  TapOn("Popup_SetEmblem/OK");
  Pass(0.5);
  Clan::GetClan();
  WaitFor("the emblem", [] { return MyPlayer::Get()->TClan()->emblem_id() == fox; });
}

TEST(Closet, LeadsToTheCollectionOfSkins) {
  Session game({.as = "veteran"});
  OpenLink("Popup_Closet:0");
  TapOn("Popup_Closet/SkinCollectionStats");
  Sees("Popup_CollectionStats");
}

TEST(Closet, SampleNumbersEndWithTheirScreen) {
  Session game({.as = "veteran"});
  OpenLink("Popup_Closet_DamageSkin:2300401");
  TapOn("Popup_Closet_DamageSkin/CriticalHit");
  const size_t shown = Scene()->AllInChildren<DamageSkin>().size();
  PressBack();
  Pass(0.5);
  EXPECT_GE(shown, 2u);
  EXPECT_TRUE(Scene()->AllInChildren<DamageSkin>().empty());
}

TEST(Closet, ChoosersHandTheChoiceToTheirCaller) {
  Session game({.as = "beginner"});
  int emblem = 0, asked = 0;
  ShowEmblemChooser(ItemType::CLAN_EMBLEM, 0, {nullptr, [&](int id) { emblem = id; }});
  TapOn("Popup_SetEmblem/OK");
  EXPECT_EQ(emblem, 180101);
  ShowColorPicker("Popup_ChangeColor", [&](Color) { return ++asked == 2; });
  TapOn("Popup_ChangeColor/OK");
  TapOn("Popup_ChangeColor/OK");
  SeesNoMore("Popup_ChangeColor");
}

}  // namespace

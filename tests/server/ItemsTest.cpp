// The item model, and the requests that many subjects share.
#include <set>

#include "WorldFixture.h"
#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "net/messages/field.pb.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/progress.pb.h"
#include "net/messages/social.pb.h"
#include "server/Words.h"
#include "server/edge/Stats.h"
#include "server/model/Goals.h"
#include "server/model/Levels.h"
#include "server/model/Mail.h"
#include "server/world/items/Requests.h"

using namespace network;
using ItemIDs::COIN, ItemIDs::RUBY;

namespace {

using Items = WorldFixture;
using Status = StatusCode;

// A bag with two slots for equipment, a robe, and a stone
const std::string basics = R"(
  <Item ID="-6" Param1="9" Param2="2"/>
  <Item ID="1" Type="BODY" Tags="INVENTORY_ITEM,UNSTACKABLE_ITEM" InventoryIndex="2" ParentID="1" MaxLevel="3"
      MaxDurability="20" LevelUpPrice="10" LevelUpProbPercent="100,0" LevelUpProbFailLimit="2"
      LevelUpDurabilityPenalty="1" LevelUpProbBonusItemID="2" LevelUpProbBonusPercent="50">
    <DecomposeAddItemGroup> <AddItem ID="2" Count="4"/> </DecomposeAddItemGroup>
    <MailDecomposeAddItemGroup> <AddItem ID="2" Count="3"/> </MailDecomposeAddItemGroup>
  </Item>
  <Item ID="2" Type="MATERIAL" Tags="INVENTORY_ITEM"/>)";
// These name two rows of basics, and a test without basics must bring its own row for them. Row -6
// sets the room in the bag: Param1 is for stones, and Param2 is for robes, whose InventoryIndex is
// 2.
constexpr int robe = 1, stone = 2;

TEST_F(Items, PiecesAreRolledEachForItself) {
  constexpr int coat = 1600001, deprecated = 7;
  StartWithContent();
  std::set<int64_t> ids, slots;
  std::set<std::string> options;
  for (const TItem& piece : Give(Me(), coat, 40)) {
    ids.insert(piece.id());
    slots.insert(piece.slot());
    options.insert(piece.option().SerializeAsString());
    std::set<int> subs;
    for (auto& sub : piece.option().weapon_options())
      EXPECT_TRUE(sub.id() != deprecated && subs.insert(sub.id()).second);
    EXPECT_TRUE(subs.size() == 2 || subs.size() == 3);
    EXPECT_EQ(std::tuple(piece.level(), piece.option().durability(), piece.option().tamas(0).id()),
              std::tuple(1, 250, -1));
  }
  // The sets drop duplicates, so 40 entries mean that no two pieces share an id or a slot.
  EXPECT_EQ(std::pair(ids.size(), slots.size()), std::pair(size_t(40), size_t(40)));
  // Two pieces may happen to roll alike, so this asks for variety and not for 40 different
  // results.
  EXPECT_GT(options.size(), 20u);
}

TEST_F(Items, WhatIsWornCountsAndFollowsItsRecord) {
  constexpr int lamplightersRobe = 31001;
  StartWithContent();
  const float bare = PowerOf(Me());
  const int64_t id = GivePiece(lamplightersRobe);
  Give(Me(), ItemIDs::UPSTONE);
  EXPECT_EQ(Ask<UseCashItem>("item_id: {} param1: 1", id).status(), Status::SUCCESS);
  const float dressed = PowerOf(Me());
  EXPECT_GT(dressed, bare);
  EXPECT_EQ(Ask<LevelUpItem>("item_id: {}", id).status(), Status::SUCCESS);
  // What is worn is read here from the clothes, not from the bag, so it must have followed the
  // raised record.
  EXPECT_EQ(Me().Player().clothes().equipments(0).level(), 2);
  EXPECT_GT(PowerOf(Me()), dressed);
  // This changes the record without a request, so Tell has to be called by hand. A piece with no
  // durability left adds nothing, and the power falls back exactly to that of the bare player.
  Me().FindItem(id)->mutable_option()->set_durability(0);
  Me().Tell();
  EXPECT_EQ(PowerOf(Me()), bare);
}

TEST_F(Items, LevelsBringPointsAndEndAtTheLast) {
  StartWithContent();
  RaiseTo(Me(), 4);
  // Rising from level 1 to 4 brings one point for each of the three levels.
  EXPECT_EQ(Count(ItemIDs::LEVEL_POINT), 3);
  // The largest possible gift must neither overflow nor lead past level 100.
  Give(Me(), ItemIDs::BIG_EXP, INT64_MAX);
  EXPECT_EQ(Me().Player().public_().level(), 100);
  Give(Me(), ItemIDs::BIG_COIN, 25);
  // The 25 big coins are worth 100,000,000 each and join the first 1000. The sum is beyond what 32
  // bits can hold.
  EXPECT_EQ(Count(COIN), 2'500'001'000);
}

TEST_F(Items, ABillIsPaidWholeOrNotAtAll) {
  StartWith(basics + R"(<Item ID="3" Type="TICKET" MaxCount="2"/>)");
  Give(Me(), stone, 5);
  Give(Me(), robe);
  // The first bill names stones twice: each line asks for 3 of the 5, but together they ask for 6.
  // The second asks for a robe, which is a single piece and is not paid by count. Both begin with
  // a coin, which must not be gone after the refusal.
  for (const Bill& bill : {Bill{{COIN, 1}, {stone, 3}, {stone, 3}}, Bill{{COIN, 1}, {robe, 1}}}) {
    EXPECT_THROW(Pay(Me(), bill), Refusal);
  }
  // INT64_MAX / 2 + 1 is 2 to the power of 62, and four times that is 2 to the power of 64.
  // Wrapped to 64 bits the price would be 0, so the overflow has to be refused.
  EXPECT_THROW(Pay(Me(), {{COIN, INT64_MAX / 2 + 1}}, 4), Refusal);
  // Taking away a negative amount would add coins.
  EXPECT_THROW(Pay(Me(), COIN, -5), Refusal);
  EXPECT_EQ(std::pair(Count(COIN), Count(stone)), std::pair(1000L, 5L));
  Pay(Me(), stone, 5);
  // The record of a used up stack stays, but it gives back its slot.
  EXPECT_EQ(RecordOf(Me(), stone).slot(), -1);

  // With a MaxCount of 2, five tickets are kept as 2 in count and 3 in param3. Paying 3 empties
  // count first and takes only the last one from param3, which leaves 0 and 2.
  Give(Me(), 3, 5);
  Pay(Me(), 3, 3);
  EXPECT_EQ(std::pair(RecordOf(Me(), 3).count(), RecordOf(Me(), 3).param3()), std::pair(0, 2)) << "extra tickets last";
}

TEST_F(Items, LinesAreDrawnByWeightChanceCountAndLevel) {
  StartWith(R"(<Item ID="9">
    <AddItem ID="1" Group="1" Weight="3"/> <AddItem ID="2" Group="1" Weight="1"/>
    <AddItem ID="3" Group="1" Weight="99" MinLevel="5"/> <AddItem ID="4" ProbPercent="10" Count="2"/>
    <AddItem ID="5" MinCount="1" MaxCount="3"/> <AddItem ID="6" UntilAt="2020-01-01"/> </Item>)");
  // Of group 1 exactly one line comes per draw, with weights 3 to 1, so about 3000 of 4000. The
  // line with weight 99 asks for level 5 and must not take part. Ten percent of the draws bring
  // two of item 4, about 800. Item 5 brings 1 to 3, on average 2, so about 8000.
  Give(Me(), RowOf(9).addItems, 4000);
  EXPECT_EQ(Count(1) + Count(2), 4000);
  EXPECT_NEAR(Count(1), 3000, 100);
  EXPECT_NEAR(Count(4), 800, 120);
  EXPECT_NEAR(Count(5), 8000, 200);
  EXPECT_EQ(Count(3) + Count(6), 0);
}

TEST_F(Items, WhatLastsSomeDaysEnds) {
  StartWith(basics);
  const int64_t id = Give(Me(), Make<TItem>("data_id: 1 count: 1 days: 1"))[0].id();
  // Two gifts of one day each make the stones last two days. For item 3 below, one gift with a
  // count of 2 is to do the same.
  for (int i = 0; i < 2; i++) Give(Me(), Make<TItem>("data_id: 2 count: 1 days: 1"));
  Give(Me(), Make<TItem>("data_id: 3 count: 2 days: 1"));
  Ask<UseCashItem>("item_id: {} param1: 1", id);
  // A day and a half lies past the end of the robe, which has one day, but before the end of the
  // other two.
  StopClock(wednesday + 1.5 * day);
  Restart();
  EXPECT_FALSE(Me().FindItem(id));
  // The robe was worn when it ended, so its place in the clothes has to be cleared as well.
  EXPECT_EQ(login.player().clothes().equipments(0).id(), 0);
  EXPECT_EQ(std::pair(Count(stone), Count(3)), std::pair(2L, 2L)) << "the days add up";
}

TEST_F(Items, AFullBagSendsTheRestByMail) {
  StartWith(basics);
  const int64_t first = GivePiece(robe);
  Give(Me(), robe, 4);
  // Five robes were given and two fit, so three wait in the mail.
  EXPECT_EQ(Count(robe), 2);
  EXPECT_EQ(Ask<ReadMail>("mail_id: -1").status(), Status::INVENTORY_FULL);
  Ask<DecomposeItem>("item_id: {}", first);
  // Taking one robe apart made room for one. The request brings that one and still reports a full
  // bag, and the mail goes on holding the other two.
  auto partly = Ask<ReadMail>("mail_id: -1");
  EXPECT_EQ(std::pair(partly.status(), partly.add_items_size()), std::pair(int(Status::INVENTORY_FULL), 1));
  EXPECT_EQ(Ask<GetMailbox>("").mails(0).item().count(), 2);
  // Taken apart straight from the mail, the two robes give 3 stones each by
  // MailDecomposeAddItemGroup, not the 4 of the usual group. They need no equipment slot for that.
  EXPECT_EQ(Ask<ReadMail>("mail_id: -1 decompose: true").add_items(0).count(), 6);
  EXPECT_EQ(Ask<GetMailbox>("").mails_size(), 0);
}

TEST_F(Items, AMailOfSeveralPiecesBringsNoMoreThanThose) {
  StartWith(basics);
  SendMail(Me(), {.gifts = {GiftOf(robe, 2)}});
  // A gift with a count of 2 becomes two single pieces. Each must stand for one robe and not bring
  // the whole count again.
  EXPECT_EQ(Ask<ReadMail>("mail_id: -1").add_items_size(), 2);
  EXPECT_EQ(std::pair(Count(robe), Ask<GetMailbox>("").mails_size()), std::pair(int64_t(2), 0));
}

TEST_F(Items, APurseThatIsFullStaysFull) {
  StartWith(basics);
  // With the 1000 coins of the start, the first gift already goes over the limit, and the second
  // meets a full purse. Both are cut instead of refused.
  for (int i = 0; i < 2; i++) Give(Me(), COIN, Constants::MAX_GAME_MONEY - 1);
  EXPECT_EQ(Count(COIN), Constants::MAX_GAME_MONEY);
}

TEST_F(Items, AMailWaitsForRoomUntilItExpires) {
  constexpr int paper = 3;
  StartWith(R"(<Item ID="-6" Param1="1"/> <Item ID="2" Type="MATERIAL" Tags="INVENTORY_ITEM"/>
    <Item ID="3" Type="MATERIAL" Tags="INVENTORY_ITEM"/>)");
  Give(Me(), stone);
  // The number of days is also the number of papers, so the count at the end tells which of the
  // mails was read.
  for (int days : {1, 3}) SendMail(Me(), {.gifts = {GiftOf(paper, days)}, .days = days});
  EXPECT_EQ(Ask<ReadMail>("mail_id: -1").status(), Status::INVENTORY_FULL);
  // The stone held the only slot for materials, and paying it away frees that slot.
  Pay(Me(), stone, 1);
  StopClock(wednesday + 2 * day);
  EXPECT_EQ(Ask<ReadMail>("mail_id: -1").status(), Status::SUCCESS);
  // After two days the mail with one paper has expired and the one with three has not. Reading
  // both would give 4.
  EXPECT_EQ(Count(paper), 3);
}

TEST_F(Items, MailIsReadInTheLanguageThatItsReaderHasNow) {
  StartWithContent();
  // The text is stored as a key and its values, parted by tabs, and is put into words when the
  // mailbox is read. An item's name has to go in through NameForLater so that it can be translated
  // later too, while a clan's name stays as it is.
  SendMail(Me(), {.text = "Clan_Admitted_F\tLamplighters"});
  SendMail(Me(), {.text = "Mail_Ended\t" + NameForLater(RowOf(10201))});
  Restart("Korean");
  auto mails = Ask<GetMailbox>("").mails();
  // The mail sent last comes first.
  EXPECT_EQ(mails[0].text(), "종이 바람개비: 사용 기간이 끝났습니다");
  EXPECT_TRUE(mails[1].text().starts_with("Lamplighters")) << mails[1].text();
}

TEST_F(Items, WelcomeGiftsAreTakenOnceAndSomeExpire) {
  StartWithContent();
  EXPECT_TRUE(login.badge_new_mails());
  auto mails = Ask<GetMailbox>("").mails();
  EXPECT_EQ(mails[0].text(), "Welcome to Lantern Town!");
  EXPECT_EQ(Ask<ReadMail>("mail_id: {}", mails[0].id()).add_items(0).data_id(), RUBY);
  // The same id is asked for again, and the count of rubies below shows that the gift came once.
  EXPECT_EQ(Ask<ReadMail>("mail_id: {}", mails[0].id()).message(), "That mail is gone.");
  EXPECT_EQ(Count(RUBY), 300);
  Ask<UseCashItem>("item_data_id: {}", ItemIDs::BADGE_MAILS);
  EXPECT_EQ(RecordOf(Me(), ItemIDs::BADGE_MAILS).param1(), 0);

  StopClock(wednesday + 8 * day);
  Restart("Korean");
  auto later = Ask<GetMailbox>("").mails();
  // One mail fewer is the one that was taken, and the other has expired within the eight days. The
  // restarts must not send the welcome again either, or the number would not fit.
  EXPECT_EQ(later.size(), mails.size() - 2);
  EXPECT_EQ(later[0].text(), "등불 장인이 보낸 두루마기");
}

TEST_F(Items, ARefusalInWordsOfAnotherLanguageGivesWayToThatOfItsStatus) {
  StartWithContent();
  const Refusal named{Status::NOT_BUYABLE, "Not while you have Long Focus"};
  const Refusal unfinished{Status::NOT_BUYABLE, "Item_DisableIfOwned"};  // as a program without texts has it
  // A text that is already a sentence is shown to an English reader as it stands. One that is
  // still a bare key is no use to a reader, so the words for the status take its place.
  EXPECT_EQ(WordsFor(&Me(), named), named.textKey);
  EXPECT_EQ(WordsFor(&Me(), unfinished), "That isn't for sale.");
  Restart("Korean");
  // For a Korean reader even the finished English sentence gives way, so both refusals end in the
  // same words.
  for (const Refusal& refusal : {named, unfinished}) EXPECT_EQ(WordsFor(&Me(), refusal), "지금은 살 수 없습니다.");
  EXPECT_EQ(NameFor(&Me(), *ResourceItem::Get(RUBY)), "루비");
}

TEST_F(Items, NothingIsLostToAnUnknownUseOrWhileItIsLockedOrWorn) {
  StartWith(basics);
  const int64_t id = GivePiece(robe);
  Give(Me(), stone);
  EXPECT_EQ(Ask<UseCashItem>("item_data_id: 2").status(), Status::CANNOT_DO_NOW);
  EXPECT_EQ(Ask<UseCashItem>("item_id: {} param1: 99", id).status(), Status::CANNOT_DO_NOW);
  // A param1 of 3 locks the piece and 2 unlocks it, while 1 puts it on and 0 takes it off. Each
  // case is undone before the next, or the first reason would hide the second.
  for (auto [on, off, status] : {std::tuple(3, 2, Status::FORBIDDEN), {1, 0, Status::FAILED_EQUIPPED}}) {
    Ask<UseCashItem>("item_id: {} param1: {}", id, on);
    EXPECT_EQ(Ask<DecomposeItem>("item_ids: {}", id).status(), status);
    Ask<UseCashItem>("item_id: {} param1: {}", id, off);
  }
  // Naming one piece twice refuses the whole request, so it cannot be paid for twice.
  EXPECT_EQ(Ask<DecomposeItem>("item_ids: [{0}, {0}]", id).status(), Status::NOT_FOUND_ITEM);
  EXPECT_EQ(std::pair(Count(robe), Count(stone)), std::pair(1L, 1L));

  // This is sent without Ask because the messages beside the result matter too. A count of 0 tells
  // the client that the piece is gone, and the player's bag must no longer list it.
  world->Send(Make<DecomposeItem>(fmt::format("item_id: {}", id)));
  EXPECT_EQ(world->Await<CashItemUpdated>().items(0).count(), 0);
  EXPECT_EQ(std::ranges::count(world->Await<PlayerUpdated>().player().private_bag().items(), id, &TItem::id), 0);
  EXPECT_EQ(world->Await<DecomposeItem::Result>().add_items(0).count(), 4);
}

TEST_F(Items, GoalsAskForTheirMapAndTimeAndKeepTheBest) {
  StartWith(basics, R"(<Achievement ID="1" Tags="ACH_WIN" CurrentMapID="7" CompleteParam1="9"/>
                       <Achievement ID="2" Tags="ACH_WIN" CompleteParam1="9"/>)");
  auto progress = [&] { return std::pair(AchievementOf(Me(), 1).param1(), AchievementOf(Me(), 2).param1()); };
  // Goal 1 asks for map 7 and counts one of the two wins, goal 2 has no map and counts both.
  for (int mapID : {7, 8}) CountDeed(Me(), {Tag::ACH_WIN, 0, 1, mapID});
  EXPECT_EQ(progress(), std::pair(1, 2));
  // A value that is reached replaces a smaller one and is not added. Goal 2 goes from 2 to 5, and
  // the 3 that follows does not lower it. Map 8 leaves goal 1 alone.
  for (int reached : {5, 3}) ReachInDeed(Me(), {Tag::ACH_WIN, 0, reached, 8});
  EXPECT_EQ(progress(), std::pair(1, 5));
  AchievementOf(Me(), 2).set_until_at(uint32_t(wednesday) - 1);
  CountDeed(Me(), {Tag::ACH_WIN, 0, 1, 8});
  EXPECT_EQ(progress(), std::pair(1, 5)) << "it is too late";
}

// Each handler leaves its own word in the result, so a test can see which rule was chosen.
void Say(Using& use, const char* word) { use.result.set_message(word); }
void ByType(Using& use) { Say(use, "type"); }
void ByAction(Using& use) { Say(use, "action"); }
void ByTag(Using& use) { Say(use, "tag"); }
// This leaves traces in several places before it refuses: coins, the bag and, since three robes do
// not fit into two slots, the mailbox. All of them have to be undone.
void TakeAndRefuse(Using& use) {
  Pay(use.me, COIN, 100);
  Give(use.me, robe, 3);
  throw Refusal{Status::FORBIDDEN};
}
// Building this object is what makes the rules count, as nothing here hands it on. They hold for
// the whole test program, not for one test.
const RulesByKind rules{
    {ItemType::CARD, ByType}, {ItemType::CARD, ByAction, {4}}, {Tag::BETA, ByTag}, {999'999, TakeAndRefuse}};

TEST_F(Items, TheClosestRuleCountsAndARefusalUndoesIt) {
  StartWith(basics +
            R"(<Item ID="3" Type="CARD"/> <Item ID="4" Type="CARD" Tags="BETA"/> <Item ID="999999" Tags="BETA"/>)");
  // Each request also matches the rules tried before it. The action is closer than the type alone,
  // the tag is closer than both, and the rule for the one item 999999 wins over its tag.
  EXPECT_EQ(Ask<UseCashItem>("item_data_id: 3").message(), "type");
  EXPECT_EQ(Ask<UseCashItem>("item_data_id: 3 param1: 4").message(), "action");
  EXPECT_EQ(Ask<UseCashItem>("item_data_id: 4 param1: 4").message(), "tag");
  const std::string before = Me().Player().SerializeAsString();
  EXPECT_NE(Ask<UseCashItem>("item_data_id: 999999").message(), "");
  EXPECT_EQ(Me().Player().SerializeAsString(), before);
  // The third robe would have gone by mail, so an empty mailbox shows that this was undone too.
  EXPECT_EQ(Ask<GetMailbox>("").mails_size(), 0);
}

TEST_F(Items, OffersKeepTheirTerms) {
  StartWith(basics + R"(
    <Item ID="10" Buyable="true" Price="1" DailyLimit="2" WeeklyLimit="3" MonthlyLimit="4"> <AddItem ID="2"/> </Item>
    <Item ID="11" Buyable="true" Price="1" CashPrice="60" Tags="SELECTION_SET"> <AddItem ID="2"/> <AddItem ID="1"/> </Item>
    <Item ID="12" Buyable="true" Price="0" Tags="ONLY_ONCE"> <AddItem ID="2"/> </Item>
    <Item ID="13" Buyable="true" Price="0" MinLevel="2"/> <Item ID="14" Buyable="true" Price="0" UntilAt="2020-01-01"/>
    <Item ID="15" Buyable="true" RealPrice="10"/> <Item ID="16" Buyable="true" ClanPrice="1"/>
    <Item ID="17" Buyable="true" Price="0" MaxCount="3"> <AddItem ID="2"/> </Item>
    <Item ID="18" Buyable="true" Price="0" Tags="ONCE_PER_DAYS" Param1="3"> <AddItem ID="2"/> </Item>)");
  // The days are counted from Wednesday, 18 June 2025. Offer 10 allows 2 a day, 3 a week and 4 a
  // month. On day 1 two more would make 4 in the week, while one still fits. On day 7 the week is
  // new, but two more would make 5 in June. Day 14 is 2 July, where all three counts begin anew.
  const struct {
    int days;
    const char* request;
    int status;
  } steps[] = {
      {0, "item_id: 10 cnt: 3", Status::NOT_TODAY_ANYMORE},
      {0, "item_id: 10 cnt: 2", Status::SUCCESS},
      {0, "item_id: 10", Status::NOT_TODAY_ANYMORE},
      {1, "item_id: 10 cnt: 2", Status::NOT_TODAY_ANYMORE},
      {1, "item_id: 10", Status::SUCCESS},
      {7, "item_id: 10 cnt: 2", Status::NOT_TODAY_ANYMORE},
      {14, "item_id: 10 cnt: 2", Status::SUCCESS},
      {14, "item_id: 10 cnt: -1", Status::BAD_REQUEST},
      {14, "item_id: 11 param1: 2", Status::BAD_REQUEST},
      {14, "item_id: 11 param1: 1", Status::SUCCESS},
      {14, "item_id: 11", Status::NOT_ENOUGH_CASH_MONEY},
      {14, "item_id: 12", Status::SUCCESS},
      {14, "item_id: 12", Status::NOT_BUYABLE},
      {14, "item_id: 13", Status::NOT_ENOUGH_LEVEL},
      {14, "item_id: 14", Status::NOT_BUYABLE},
      {14, "item_id: 15 receipt: 'forged'", Status::NOT_BUYABLE},
      {14, "item_id: 16", Status::NOT_ENOUGH_CLAN_MONEY},
      {14, "item_id: 2", Status::NOT_BUYABLE},
      {14, "item_id: 17 cnt: 2", Status::SUCCESS},
      {14, "item_id: 17 cnt: 2", Status::NOT_BUYABLE},
      {14, "item_id: 18", Status::SUCCESS},
      {16, "item_id: 18", Status::NOT_BUYABLE},
      {18, "item_id: 18", Status::SUCCESS},
  };
  for (auto& step : steps) {
    StopClock(wednesday + step.days * day);
    // The steps share one account, so their order matters: later ones meet the counts and the
    // money that earlier ones left. For the selection set, param1 counts from 0, so 1 picks the
    // robe and 2 is out of range.
    EXPECT_EQ(Ask<BuyCashItem>("{}", step.request).status(), step.status) << step.days << " " << step.request;
  }
  // Offer 10 was bought five times for a coin each, and the set took 60 rubies and no coin. The
  // stones are 5 from offer 10, 1 from 12, 2 from 17 and 2 from 18.
  EXPECT_EQ(std::tuple(Count(COIN), Count(RUBY), Count(stone), Count(robe)), std::tuple(995, 40, 10, 1));
  // Purchases are kept in a record per offer, whose id is a base plus that of the offer. Here
  // param1 holds the date of the last purchase and param2 the number bought on that day.
  const TItem& counter = RecordOf(Me(), ItemIDs::DAILY_BUY_LIMIT_0 + 10);
  EXPECT_EQ(std::pair(counter.param1(), counter.param2()), std::pair(20250702, 2));
}

TEST_F(Items, RecipesTakeWhatWasChosen) {
  StartWith(basics + R"(<Item ID="3" MaterialParentID="4"/>
    <Item ID="10" Type="RECIPE" Price="100" Tags="INHERIT_OPTION">
      <MaterialItem ID="1" Level="2"/> <MaterialItem ID="2" Count="3"/> <AddItem ID="1"/> </Item>
    <Item ID="11" Type="RECIPE"> <MaterialItem ID="4" Count="2"/> <AddItem ID="2"/> </Item>
    <Item ID="12" Type="RECIPE" Price="50"> <MaterialItem ID="3"/> <AddItem ID="2" Count="2"/> </Item>)");
  const int64_t low = GivePiece(robe);
  const int64_t high =
      Give(Me(), Make<TItem>("data_id: 1 count: 1 level: 2 option { weapon_options { id: 5 } }"))[0].id();
  // The same piece is both used up as material and named as the one whose options pass to the new
  // robe.
  auto craft = [&](int64_t id) {
    return Ask<CreateItem>("item_data_id: 10 selected_item_ids: {0} inherit_option_item_id: {0}", id);
  };
  EXPECT_EQ(craft(high).status(), Status::NOT_ENOUGH_ITEM) << "no stones";
  Give(Me(), stone, 3);
  // The stones are there now, but the recipe asks for a robe of level 2 and this one has level 1.
  EXPECT_EQ(craft(low).status(), Status::NOT_ENOUGH_ITEM);
  EXPECT_EQ(craft(high).add_items(0).option().weapon_options(0).id(), 5);
  EXPECT_FALSE(Me().FindItem(high));
  // The refused tries cost nothing. The two robes are the low one and the new one, which takes the
  // place of the high one.
  EXPECT_EQ(std::tuple(Count(COIN), Count(stone), Count(robe)), std::tuple(900, 0, 2));

  Give(Me(), 3, 3);
  const int64_t stack = RecordOf(Me(), 3).id();
  // Item 3 serves as material 4 through its MaterialParentID. Each mention of the stack stands for
  // one item out of it, and four mentions are more than the three it holds.
  EXPECT_EQ(Ask<CreateItem>("item_data_id: 11 cnt: 2 selected_item_ids: [{0}, {0}, {0}, {0}]", stack).status(),
            Status::NOT_ENOUGH_ITEM);
  EXPECT_EQ(Ask<CreateItem>("item_data_id: 11 selected_item_ids: [{0}, {0}]", stack).status(), Status::SUCCESS);
  EXPECT_EQ(Count(3), 1);

  Give(Me(), 3, 2);
  // A recipe made three times takes its price and material three times and gives three times the
  // result. Its material is named outright, so nothing has to be selected.
  Ask<CreateItem>("item_data_id: 12 cnt: 3");
  EXPECT_EQ(std::tuple(Count(COIN), Count(3), Count(stone)), std::tuple(900 - 3 * 50, 0, 1 + 3 * 2));
}

TEST_F(Items, TakingApartPaysForEachAndForItsPrefix) {
  StartWith(basics + R"(<Item ID="3" Tags="INVENTORY_ITEM">
      <DecomposeAddItemGroup> <AddItem ID="2" Count="2"/> </DecomposeAddItemGroup> </Item>
    <Item ID="4" Tags="UNSTACKABLE_ITEM,INVENTORY_ITEM">
      <DecomposeAddItemGroup> <AddItem ID="2"/> </DecomposeAddItemGroup>
      <WeaponPrefixOptionGroup ID="9"> <DecomposeAddItem ID="2" Count="5"/> </WeaponPrefixOptionGroup> </Item>)");
  Give(Me(), 3, 5);
  // Four of the five are taken apart for 2 stones each, and the fifth stays in the stack.
  EXPECT_EQ(Ask<DecomposeItem>("item_id: {} cnt: 4", RecordOf(Me(), 3).id()).status(), Status::SUCCESS);
  EXPECT_EQ(std::pair(Count(3), Count(stone)), std::pair(1L, 8L));
  // The prefix is written into the gift, so the test does not hang on a roll. Its 5 stones come on
  // top of the 1 for the piece itself.
  const TItem piece = Make<TItem>("data_id: 4 count: 1 option { weapon_prefix_option_id: 9 }");
  Ask<DecomposeItem>("item_id: {}", Give(Me(), piece)[0].id());
  EXPECT_EQ(Count(stone), 8 + 1 + 5);
}

TEST_F(Items, LevelsCostAndMayFail) {
  StartWith(
      basics +
      R"(<Item ID="3" Type="STAT" MaxLevel="9" LevelUpPrice="300"/> <Item ID="4" Type="WEAPON" MaxLevel="9" LevelUpCount="2"/>)");
  const int64_t id = GivePiece(robe), other = GivePiece(robe);
  // The first try is certain. From level 2 the chance is 0, so two tries fail, and then
  // LevelUpProbFailLimit makes the next one succeed.
  for (bool fails : {false, true, true, false}) EXPECT_EQ(Ask<LevelUpItem>("item_id: {}", id).prob_failed(), fails);
  EXPECT_EQ(Ask<LevelUpItem>("item_id: {}", id).status(), Status::CANNOT_DO_NOW);
  const TItem& piece = *Me().FindItem(id);
  // All four tries cost 10 coins and 1 durability, failed or not. The request at the highest level
  // cost nothing.
  EXPECT_EQ(std::tuple(piece.level(), piece.option().durability(), Count(COIN)), std::tuple(3, 16, 960));
  EXPECT_EQ(piece.option().prob_failed_cnt(), 0) << "the next guarantee begins anew";

  Give(Me(), stone, 2);
  Ask<LevelUpItem>("item_id: {}", other);
  // An item that is not the row's bonus item is refused, and the stones stay for the next request.
  EXPECT_EQ(Ask<LevelUpItem>("item_id: {} selected_prob_bonus_item {{ data_id: -1 count: 2 }}", other).status(),
            Status::BAD_REQUEST);
  // Two stones at 50 percent each lift the chance from 0 to 100.
  Ask<LevelUpItem>("item_id: {} selected_prob_bonus_item {{ data_id: 2 count: 2 }}", other);
  EXPECT_EQ(std::pair(Me().FindItem(other)->level(), Count(stone)), std::pair(3, 0L));

  // Of the 940 coins left, four levels at 300 would take 1200, so none is bought. Three take 900
  // and leave 40. A stat that was never raised starts at level 0.
  EXPECT_EQ(Ask<LevelUpItem>("item_data_id: 3 cnt: 4").status(), Status::NOT_ENOUGH_GAME_MONEY);
  Ask<LevelUpItem>("item_data_id: 3 cnt: 3");
  EXPECT_EQ(std::pair(RecordOf(Me(), 3).level(), Count(COIN)), std::pair(3, 40L));

  EXPECT_EQ(Ask<LevelUpItem>("item_data_id: 4").status(), Status::NOT_FOUND_ITEM);
  Give(Me(), 4, 2);
  Ask<LevelUpItem>("item_data_id: 4");
  // LevelUpCount takes both copies, yet the record stays and carries the level.
  EXPECT_EQ(std::pair(RecordOf(Me(), 4).level(), Count(4)), std::pair(2, 0L)) << "paid in copies";
}

TEST_F(Items, GoalsCountRepeatAndBeginAnew) {
  StartWith(basics, R"(
    <Achievement ID="1" Type="NORMAL" Tags="ACH_GOT_ITEM,REPEAT" Param1="2" CompleteParam1="2"> <AddItem ID="-2"/> </Achievement>
    <Achievement ID="2" Type="DAILY" Tags="ACH_WIN" CompleteParam1="5" CashPrice="10"/>
    <Achievement ID="3" Type="WEEKLY" Tags="ACH_DAILY_REWARD" CompleteParam1="9"/>
    <Achievement ID="4" Type="SYSTEM"/>
    <Achievement ID="5" Type="MISSION_DAILY" SubIDs="6"/> <Achievement ID="6" Type="MISSION_SUB" MainID="5" Tags="ACH_WIN"/>)");
  auto claim = [&](const char* request) {
    return Ask<GetAchievementReward>("{}", request).status() == Status::SUCCESS;
  };
  Give(Me(), stone, 5);
  // Five stones are enough for two rewards at 2 each, and the one left over counts towards the
  // next. Item -2 is a ruby, so 100 become 102.
  for (bool isDue : {true, true, false}) EXPECT_EQ(claim("id: 1"), isDue);
  EXPECT_EQ(std::pair(AchievementOf(Me(), 1).param1(), Count(RUBY)), std::pair(1, 102L));

  // The client reports progress on both goals itself. This is accepted for the SYSTEM goal and
  // ignored for the one that counts wins.
  for (const char* id : {"2", "4"})
    world->Send(Make<AchievementUpdated>(fmt::format("achievement {{ id: {} param1: 9 }}", id)));
  EXPECT_TRUE(claim("id: 4"));
  EXPECT_EQ(AchievementOf(Me(), 2).param1(), 0) << "wins are for the servers to count";
  // Goal 2 has no progress, so its reward is bought for the CashPrice of 10.
  EXPECT_TRUE(claim("id: 2 buy: true"));
  EXPECT_EQ(Count(RUBY), 92);

  CountDeed(Me(), {Tag::ACH_WIN});
  // A win before the mission was started does not count for it.
  EXPECT_FALSE(claim("id: 5"));
  AchievementOf(Me(), 5).set_state(GoalState::READY);
  Ask<StartAchievement>("id: 5");
  CountDeed(Me(), {Tag::ACH_WIN});
  EXPECT_TRUE(claim("id: 5"));
  EXPECT_NE(Ask<StartAchievement>("id: 5").status(), Status::SUCCESS);

  // Goal 3 counts daily rewards that were claimed. A day later it still holds them, while the
  // daily goal 2 is open again. Day 5 is a Monday, and with the new week the count returns to 0.
  for (auto [days, weekly] : {std::pair(1, 2), {5, 0}}) {  // a goal and a mission
    StopClock(wednesday + days * day);
    Restart();
    EXPECT_EQ(std::pair(StateOfGoal(Me(), 2), AchievementOf(Me(), 3).param1()), std::pair(GoalState::DOING, weekly));
  }
}

}  // namespace

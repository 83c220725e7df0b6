#include "features/clan/Clan.h"

#include <fmt/format.h>

#include "core/ItemIDs.h"
#include "core/RankingIDs.h"
#include "core/RoomMode.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "engine/input/PushInput.h"
#include "engine/storage/PreferenceStore.h"
#include "features/clan/ClanRules.h"
#include "game/autoplay/Company.h"
#include "game/autoplay/Samples.h"
#include "game/autoplay/SocialSteps.h"
#include "net/messages/account.pb.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/notices.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/units.pb.h"
#include "server/Players.h"
#include "server/accounts.pb.h"
#include "server/edge/Stats.h"
#include "server/model/Scores.h"
#include "server/model/model.pb.h"
#include "server/world/clan/Clans.h"
#include "shell/Ask.h"
#include "shell/BadgeSource.h"
#include "tests/Playing.h"
#include "tests/data/Rows.h"
#include "world/Room.h"

using namespace network;

namespace {

constexpr int embers = 2700001, longTable = 2700102, oneBlade = 2700108, resetOffer = 2700191, rubyOffer = 2700207,
              candle = 2700011;
constexpr int warHorn = 2700022, keep = 2700015, raids = 2700020, raidEasy = 2700021, foxHunt = 2700030, tree = 2700050;
const Outset asMaster{.as = "veteran+clanMaster"};

KeptClan& Mine() { return MyClan(MyAccount()); }
KeptClan& OfResidents(int index) { return AllClans(MyAccount().accounts)[index]; }
bool HasBadge() { return BadgeSource::HasNews("Clan"); }

JoinClan Joining(const KeptClan& clan) {
  JoinClan request;
  request.set_id(clan.record().id());
  return request;
}

LevelUpItem Raising(int statID) {
  LevelUpItem request;
  request.set_item_data_id(statID);
  return request;
}

template <class Request>
Request OnMap(int mapID) {
  Request request;
  request.set_map_id(mapID);
  return request;
}

void TypeMinimum(const std::string& selector, const std::string& number) {
  TapOn(selector);
  TapOn(selector + "/List/~Type a number");
  TypeInto("Popup_Input/Input", number);
  TapOn("Popup_Input/OK");
}

}  // namespace

TEST(Clan, HearsOfItsNewWishLevel) {
  Session game(asMaster);
  Give(ItemIDs::CLAN_WISH, 500);
  Sees("Popup_CenterToast/~wish level 3");
}

TEST(Clan, OpensWhileItsItemsAreThrottledAndAfterALostReply) {
  Session game(asMaster);
  for (int times = 0; times < 2; times++) {
    OpenLink("Popup_Clan");
    Sees("Popup_Clan/~Lamplighters");
    CloseScreens();
  }
  EXPECT_EQ(CountSent(GetClanItems()), 1);
  Pass(5);
  LoseNextReply(GetClanItems());
  GameManager::Get().ShowPopup("Popup_Clan");
  Pass(replyTimeOut);
  OpenLink("Popup_Clan");
  Sees("Popup_Clan/~Lamplighters");
}

TEST(Clan, ACandleCountsAsSoonAsTheShopIsLeft) {
  Session game(asMaster);
  OpenLink("Popup_Clan");
  TapOn("Popup_Clan/Ways/Shop");
  const float before = GetWishBonusPercent(*MyPlayer::Get()->TClan());
  Give(candle, 1);
  TapOn("Popup_Shop/Close");
  Sees("Popup_Clan/~" + L("Popup_Clan_WishPremiumBonus", before + 10));
}

TEST(Clan, ItsShopkeeperHasAnotherGreetingForWhoTapsHer) {
  Session game(asMaster);
  OpenLink("Popup_Clan");
  TapOn("Popup_Clan/Exchange");
  const std::string greeting = TextOf("TabExchange/Talk");
  TapOn("TabExchange/Keeper");
  EXPECT_NE(TextOf("TabExchange/Talk"), greeting);
}

TEST(Clan, BadgesGoOutAndAllIsForgottenAtALogin) {
  Session game(asMaster);
  OpenLink("Popup_Clan");
  TapOn("Popup_Clan/Members");
  TapOn("BarMembers/Requests");
  EXPECT_EQ(Preferences().GetText("Clan_CheckedRequestPlayers"),
            fmt::format("{} {}", Mine().requests(0).player_id(), Mine().requests(1).player_id()));
  PressBack();
  EXPECT_TRUE(HasBadge());
  TapOn("Popup_Clan/Attendance");
  EXPECT_FALSE(HasBadge());
  EXPECT_EQ(Ask(ClanAttendance()).status(), StatusCode::CLAN_ATTENDANCE_ALREADY_DONE);
  SkipTime(oneDay);
  WaitFor("the dot of who may check in again", HasBadge);

  CloseScreens();
  ASSERT_GT(Clan::GetStatLevel(longTable), 1);
  LoginResult login;
  login.mutable_player()->set_id(MyPlayer::Get()->ID() + 1);
  MyPlayer::Create(login);
  EXPECT_TRUE(Clan::RequestPlayers().empty());
  EXPECT_TRUE(Clan::IsAttendance(false));
  EXPECT_EQ(Clan::GetStatLevel(longTable), 1) << "without a record it is not learnt";
}

TEST(Clan, ARefusedResetIsToldOnceAndCanBeRepeated) {
  Session game(asMaster);
  OpenLink("Popup_Clan");
  TapOn("Popup_Clan/Stats");
  RefuseNext(BuyCashItem());
  for (bool isRefused : {true, false}) {
    TapOn("Popup_Clan/StatReset");
    TapOn("Popup_Alert/YesBuy");
    Pass(0.5);  // until the question has left
    EXPECT_EQ(CountShown("Popup_Alert"), isRefused ? 1 : 0);
    if (isRefused) TapOn("Popup_Alert/OK");
  }
  EXPECT_EQ(Clan::GetStatLevel(longTable), 1);
}

TEST(Clan, FoundingAndEditingKeepTheSameLimits) {
  Session game;
  const int64_t gold = Owned(ItemIDs::COIN);
  OpenLink("Popup_CreateClan");
  TypeInto("InputName", "Owls");
  TypeMinimum("SelectorMinLevel", "500");
  TapOn("Popup_CreateClan/Create");
  EXPECT_EQ(Mine().record().min_level(), 50);
  EXPECT_EQ(Owned(ItemIDs::COIN), gold - 10'000);

  WaitFor("the clan", [] { return bool(MyPlayer::Get()->TClan()); });
  OpenLink("Popup_CreateClan");
  TapOn("Popup_CreateClan/Change");
  EXPECT_EQ(CountSent(EditClan()), 0) << "nothing was changed";
  OpenLink("Popup_CreateClan");
  TypeMinimum("SelectorMinLevel", "-3");
  TapOn("Popup_CreateClan/Change");
  EXPECT_EQ(Mine().record().min_level(), 1);
}

TEST(Clan, TheScreenFollowsAnAdmissionAndAnExpulsion) {
  Session game;
  OpenLink("Popup_Clan");
  Sees("Clans/Cell_Clan~Moon Ferry/~Clan level " + std::to_string(LevelOf(OfResidents(1))));
  EXPECT_EQ(Ask(Joining(OfResidents(1))).status(), StatusCode::SUCCESS);
  EXPECT_FALSE(ClanOf(MyAccount()));
  SkipTime(90);
  TapOn("Popup_Clan/Members");
  PressBack();
  Dismiss(MyAccount());
  Sees("Popup_Clan/Create");
  EXPECT_FALSE(MyPlayer::Get()->TClan());
}

TEST(Clan, WhoIsLetInAtOnceIsNotToldToWait) {
  Session game;
  KeptClan& clan = OfResidents(1);
  OpenLink("Popup_ClanInfo:" + std::to_string(clan.record().id()));
  TapOn("Popup_ClanInfo/Join");
  clan.mutable_record()->set_join_type(ClanJoinType::IMMEDIATE);  // which the open card doesn't know
  TapOn("Popup_Alert/Yes");
  WaitFor("the clan", [] { return bool(MyPlayer::Get()->TClan()); });
  EXPECT_EQ(CountShown("Popup_Alert") + CountShown("Popup_ClanInfo"), 0);
}

TEST(Clan, TheButtonToJoinSaysWhyItIsOff) {
  Session game;
  KeptClan& clan = OfResidents(1);
  clan.mutable_record()->set_min_level(1000);
  OpenLink("Popup_ClanInfo:" + std::to_string(clan.record().id()));
  TapOn("Popup_ClanInfo/Join");
  Sees("Popup_Toast/~Your level is too low.");
  SeesNoMore("Popup_Toast");
  Enrol(MyAccount(), OfResidents(0));
  WaitFor("the clan", [] { return bool(MyPlayer::Get()->TClan()); });
  TapOn("Popup_ClanInfo/Join");
  Sees("Popup_Toast/~You are in a clan already.");
}

TEST(Clan, WhoIsSentAwayKeepsNoScreenOfIt) {
  Session game;
  const std::set<std::string> ofAnyClan{"Popup_Clan", "Popup_ClanFilter", "Popup_ClanInfo", "Popup_ClanMembers",
                                        "Popup_ClanRequestList"};
  for (const std::string& screen : AllScreens()) {
    const bool isOfClan = screen.find("Clan") != screen.npos || screen == "Popup_Mihuking";
    if (!isOfClan || ofAnyClan.contains(screen)) continue;
    Enrol(MyAccount(), OfResidents(0));
    WaitFor("the clan", [] { return bool(MyPlayer::Get()->TClan()); });
    OpenSample(screen);
    Dismiss(MyAccount());
    EXPECT_NO_THROW(SeesNoMore(screen)) << screen;
    CloseScreens();
    WaitFor("no clan", [] { return !MyPlayer::Get()->TClan(); });
  }
}

TEST(Clan, TheMasterSeesWhoAsksAndMembersWhoJoins) {
  Session game(asMaster);
  Company mina("Mina"), noor("Noor"), liv("Liv");
  auto members = [] { return MyPlayer::Get()->TClan()->players_size(); };
  const int before = members();
  OpenLink("Popup_Clan");
  Sees("Popup_Clan/Members");
  EXPECT_EQ(mina.world.Ask(Joining(Mine())).status(), StatusCode::SUCCESS);
  TapOn("Popup_Clan/Members");
  WaitFor("the badge", Clan::HasNewRequestPlayers);
  TapOn("TabMembers/Requests");
  PressBack();
  EXPECT_EQ(liv.world.Ask(Joining(Mine())).status(), StatusCode::SUCCESS);
  TapOn("Popup_Clan/Members");
  Sees("TableRequest/~Liv");
  EXPECT_FALSE(Clan::HasNewRequestPlayers()) << "she is being looked at";
  Mine().mutable_record()->set_join_type(ClanJoinType::IMMEDIATE);
  EXPECT_EQ(noor.world.Ask(Joining(Mine())).status(), StatusCode::SUCCESS);
  PressBack();
  TapOn("Popup_Clan/Members");
  WaitFor("the new member", [&] { return members() == before + 1; });
}

TEST(Clan, WhoAskedOrLedHearsWhatWasDecided) {
  Session game(asMaster);
  Company mina("Mina"), noor("Noor");
  for (Company* one : {&mina, &noor}) {
    one->world.Ask(Joining(Mine()));
    auto answer = About<AllowJoinRequest>(one->ID());
    answer.set_allow(one == &mina);
    EXPECT_EQ(Ask(answer).status(), StatusCode::SUCCESS);
  }
  const std::string name = Mine().record().name();
  auto letterTo = [](Company& one) { return one.account.Kept<TMailbox>().mails().rbegin()->text(); };
  EXPECT_EQ(letterTo(mina), "Clan_Admitted_F\t" + name);
  EXPECT_EQ(letterTo(noor), "Clan_Declined_F\t" + name);

  std::vector<std::string> notices;
  auto role = About<SetClanRole>(mina.ID());
  for (int next : {ClanRole::SUB_MASTER, ClanRole::NORMAL}) {
    role.set_role(next);
    Ask(role);
  }
  for (const char* text : {"Lanterns at dusk", "Lanterns at dusk"}) {
    ChangeClanNotice notice;
    notice.set_text(text);
    Ask(notice);
  }
  JoinChat join;
  join.set_clan_id(Mine().record().id());
  const JoinChat::Result joined = mina.world.Ask(join);
  for (const TChatMessage& line : joined.messages()) notices.push_back(line.text());
  notices.erase(notices.begin(), notices.end() - 3);
  EXPECT_EQ(notices,
            (std::vector{L("Clan_Promoted_F", "Mina"), L("Clan_Demoted_F", "Mina"), L("Clan_Wrote_F", "Wick")}));
}

TEST(Clan, NoticesNameMembersLiterally) {
  Session game(asMaster);
  MyAccount().Player().mutable_public_()->set_name("<size=99>Z");
  Announce(MyAccount(), "Clan_Joined_F");
  TapOn("Chat/Closed");
  TapOn("Chat/TabClan");
  Sees("Lines/~>size=99>Z has joined the clan.");  // no tag begins there
}

TEST(Clan, TheServerChecksRoles) {
  Session game(asMaster);
  Company mina("Mina"), noor("Noor");
  JoinOneClan(mina);
  JoinOneClan(noor);
  auto kicks = [&](int64_t id) { return mina.world.Ask(About<KickClanPlayer>(id)).status(); };
  EXPECT_EQ(kicks(noor.ID()), StatusCode::FORBIDDEN);
  EXPECT_EQ(mina.world.Ask(GetClan()).join_requests_size(), 0);

  auto promotion = About<SetClanRole>(mina.ID());
  promotion.set_role(ClanRole::SUB_MASTER);
  EXPECT_EQ(noor.world.Ask(promotion).status(), StatusCode::FORBIDDEN);
  Ask(promotion);
  EXPECT_EQ(mina.world.Ask(GetClan()).join_requests_size(), 2);
  EXPECT_EQ(kicks(noor.ID()), StatusCode::FORBIDDEN);
  EXPECT_EQ(mina.world.Ask(ChangeClanNotice()).status(), StatusCode::FORBIDDEN);
  EXPECT_EQ(mina.world.Ask(Raising(longTable)).status(), StatusCode::FORBIDDEN);
  Mine().mutable_record()->set_sub_master_permission(ClanSubMasterPermissionFlag::KICK_CLAN_PLAYER);
  EXPECT_EQ(kicks(MyPlayer::Get()->ID()), StatusCode::FORBIDDEN);
  EXPECT_EQ(kicks(noor.ID()), StatusCode::SUCCESS);

  EXPECT_EQ(Ask(DestroyClan()).status(), StatusCode::CANNOT_DESTROY_CLAN_WITH_MEMBERS);
  EXPECT_EQ(Ask(LeaveClan()).status(), StatusCode::CANNOT_DO_NOW);
  EXPECT_EQ(mina.world.Ask(LeaveClan()).status(), StatusCode::SUCCESS);
  EXPECT_EQ(mina.world.Ask(Joining(OfResidents(0))).status(), StatusCode::CLAN_24H_RESTRICTION);
  SkipTime(oneDay + 1);
  EXPECT_EQ(mina.world.Ask(Joining(OfResidents(0))).status(), StatusCode::SUCCESS);
}

TEST(Clan, ThePlayersMenuExpelsAndHandsOver) {
  Session game(asMaster);
  Company mina("Aa Mina"), noor("Ab Noor");
  JoinOneClan(mina);
  JoinOneClan(noor);
  OpenLink("Popup_Clan");
  TapOn("Popup_Clan/Members");
  TapOn("TableMembers/Member~Noor");
  TapOn("Popup_PlayerMenu/KickClan");
  TapOn("Popup_Alert/Yes");
  SeesNoMore("TableMembers/Member~Noor");
  EXPECT_EQ(noor.world.Heard<ShowToast>().back().text(), "Wick has sent you away from the clan.");
  TapOn("TableMembers/Member~Mina");
  TapOn("Popup_PlayerMenu/SetClanRole");
  Pass(0.5);
  TapOn("TableMembers/Member~Mina");
  TapOn("Popup_PlayerMenu/GiveClan");
  TapOn("Popup_Alert/Yes");
  WaitFor("the new role", [] { return MyPlayer::Get()->ClanRole() == ClanRole::SUB_MASTER; });
  EXPECT_EQ(RoleOf(mina.account), ClanRole::MASTER);
}

TEST(Clan, WhoLeavesFromItsListSeesThoseThatHeCouldJoin) {
  Session game;
  Enrol(MyAccount(), OfResidents(0));
  OpenLink("Popup_Clan");
  TapOn("Popup_Clan/Members");
  TapOn("TableMembers/Member~Wick");
  TapOn("Popup_PlayerMenu/LeaveClan");
  TapOn("Popup_Alert/Yes");
  Sees("Clans/Cell_Clan");
}

TEST(Clan, WhoIsAdmittedAndThenGivenTheLeadKnowsItAtOnce) {
  Session game;
  Company mina("Mina");
  Enrol(MyAccount(), FoundClan(mina.account, {}), ClanRole::SUB_MASTER);
  WaitFor("the clan", [] { return bool(MyPlayer::Get()->TClan()); });
  OpenLink("Popup_JoinClanBossRaidRoom:" + std::to_string(raids));
  EXPECT_TRUE(IsSwitchedOff("Popup_JoinClanBossRaidRoom/Play"));
  EXPECT_EQ(mina.world.Ask(GiveClan()).status(), StatusCode::SUCCESS);
  WaitFor("the master's button", [] { return !IsSwitchedOff("Popup_JoinClanBossRaidRoom/Play"); });
}

TEST(Clan, StatsArePaidFromTheStockAndServeAllMembers) {
  Session game(asMaster);
  Company mina("Mina");
  JoinOneClan(mina);
  auto health = [&] { return StatsOf(mina.account)[size_t(UnitStat::HP)]; };
  auto inField = [&] { return TheServers().rooms.FindPlayer(mina.ID())->unit->record->max_hp(); };
  const float before = health();
  EXPECT_EQ(Ask(Raising(oneBlade)).message(), L("Tab_Clan_Stat_NotEnoughParentStat", 8));
  const int stock = StockOf(Mine(), embers).count();
  const int64_t beforeInField = inField();
  Ask(Raising(longTable));
  EXPECT_EQ(health(), before + 50);
  EXPECT_GT(inField(), beforeInField);
  EXPECT_EQ(StockOf(Mine(), embers).count(), stock - 50);

  BuyCashItem reset;
  reset.set_item_id(resetOffer);
  reset.set_cnt(1);
  EXPECT_EQ(Ask(reset).status(), StatusCode::SUCCESS);
  EXPECT_EQ(health(), before - 150);
  EXPECT_GT(Clan::GetClanItemCount(embers), stock);
  EXPECT_NE(Ask(reset).status(), StatusCode::SUCCESS);

  CreateItem exchange;
  exchange.set_item_data_id(rubyOffer);
  exchange.set_cnt(1);
  Mine().mutable_record()->set_exp(0);
  EXPECT_EQ(Ask(exchange).status(), StatusCode::NOT_ENOUGH_CLAN_LEVEL);
}

TEST(Clan, ARaidIsOpenedByTheMasterForTheOwnClan) {
  Session game(asMaster);
  Company mina("Mina"), rival("Rival");
  JoinOneClan(mina);
  Enrol(rival.account, OfResidents(0));
  EXPECT_EQ(mina.edge.Ask(OnMap<JoinRoom>(raidEasy)).status(), StatusCode::CLAN_MODE_ROOM_NOT_FOUND);
  EXPECT_EQ(mina.edge.Ask(OnMap<JoinRoom>(keep)).message(), L("Refusal_MapLocked"));

  OpenLink("Popup_JoinClanBossRaidRoom:" + std::to_string(raids));
  TapOn("Popup_JoinClanBossRaidRoom/Play");
  TapOn("Popup_Alert/Yes");
  ArrivesIn(raidEasy);
  EXPECT_EQ(rival.edge.Ask(OnMap<GetRooms>(raids)).rooms_size(), 0);
  const auto rooms = mina.edge.Ask(OnMap<GetRooms>(raids));
  ASSERT_EQ(rooms.rooms_size(), 1);
  JoinRoom byID;
  byID.set_id(rooms.rooms(0).id());
  EXPECT_EQ(rival.edge.Ask(byID).status(), StatusCode::NOT_JOINED_CLAN);
  EXPECT_EQ(mina.edge.Ask(OnMap<JoinRoom>(raidEasy)).room().id(), byID.id());
  EXPECT_EQ(Owned(warHorn), 3);  // who loses the connection now has lost nothing else
  TapOn("Panel_ModeManagerCommon/StartGame");
  WaitFor("the raid", [] { return ::Room::Get()->State() == RoomState::PLAYING; }, 10);
  EXPECT_EQ(Owned(warHorn), 2);
}

TEST(Clan, MembersJoinTheRoomThatTheMasterHasOpened) {
  Session game;
  Company mina("Mina");
  Enrol(MyAccount(), FoundClan(mina.account, {}));
  Pass(0.5);
  OpenLink("Popup_JoinClanBossRaidRoom:" + std::to_string(raids));
  EXPECT_TRUE(IsSwitchedOff("Popup_JoinClanBossRaidRoom/Play"));
  CloseScreens();
  JoinRoom::Result opened;
  mina.edge.Ask(OnMap<CreateRoom>(raidEasy), opened);
  EXPECT_EQ(opened.status(), StatusCode::SUCCESS);
  Sees("Popup_Toast/~Mina calls the clan to a raid!");
  OpenLink("Popup_JoinClanBossRaidRoom:" + std::to_string(raids));
  TapOn("Popup_JoinClanBossRaidRoom/Play");
  ArrivesIn(raidEasy);
}

TEST(Clan, AHuntClosesForTheLastHourOfTheWeekAlsoOnAnOpenScreen) {
  Session game({.at = "2026-06-21T22:50"});  // a Sunday
  Enrol(MyAccount(), OfResidents(0));
  Pass(0.5);
  OpenLink("Popup_JoinClanBossRaidRoom_SingleMap:" + std::to_string(foxHunt));
  EXPECT_EQ(CountShown("Popup_JoinClanBossRaidRoom_SingleMap/Blocked"), 0);
  SkipTime(10 * 60);
  Sees("Popup_JoinClanBossRaidRoom_SingleMap/Blocked");
}

TEST(Clan, WhoLeavesTakesNoScoresAlongAndRaidsAgainNextWeek) {
  Session game({.at = "2026-06-16T12:00"});  // a Tuesday
  Enrol(MyAccount(), OfResidents(0));
  Give(ItemIDs::CLAN_RAID_SCORE, 500);
  Ask(LeaveClan());
  Enrol(MyAccount(), OfResidents(1));
  EXPECT_EQ(ScoreOf(MyAccount(), RankingIDs::CLAN_PLAYER_RAID_ITEM, Period::WEEK).value_or(0), 0);
  Pass(0.5);
  OpenLink("Popup_JoinClanBossRaidRoom_SingleMap:" + std::to_string(foxHunt));
  TapOn("Popup_JoinClanBossRaidRoom_SingleMap/Create");
  Sees("~" + L("Popup_JoinClanBossRaidRoom_AlertWeeklyLimit"));
  CloseScreens();
  SkipTime(6 * oneDay);
  OpenLink("Popup_JoinClanBossRaidRoom_SingleMap:" + std::to_string(foxHunt));
  TapOn("Popup_JoinClanBossRaidRoom_SingleMap/Create");
  ArrivesIn(foxHunt);
}

TEST(Clan, WhoHasLeftOneFoundsAnotherADayLater) {
  Session game;
  Enrol(MyAccount(), OfResidents(0));
  Ask(LeaveClan());
  for (const char* seen : {"Popup_Alert", "Popup_CreateClan"}) {
    OpenLink("Popup_Clan");
    TapOn("Popup_Clan/Create");
    Sees(seen);
    CloseScreens();
    SkipTime(oneDay + 1);
    Pass(2);  // the servers tell what has run out
  }
}

TEST(Clan, BothRaidsAreClosedLateOnSunday) {
  Session game({.as = asMaster.as, .at = "2026-06-21T23:10"});
  OpenLink("Popup_JoinClanBossRaidRoom:" + std::to_string(raids));
  Sees("~" + L("Popup_JoinClanBossRaidRoom_SundayLimit"));
  CloseScreens();
  OpenLink("Popup_JoinClanBossRaidRoom_SingleMap:" + std::to_string(foxHunt));
  Sees("~" + L("Popup_JoinClanBossRaidRoom_TimeLimit"));
  TapOn("Popup_JoinClanBossRaidRoom_SingleMap/Create");
  Sees("~" + L("Popup_JoinClanBossRaidRoom_NoEntry"));
  TapOn("Popup_Alert/OK");
  SkipTime(oneHour);
  Sees("~The week ends in 6d");
}

TEST(Clan, ATapBesideTheTreesScreensClosesThemOneByOne) {
  Session game(asMaster);
  OpenLink("Popup_JoinClanChristmas:" + std::to_string(tree));
  TapOn("Deco1");
  for (std::string screen : {"Popup_JoinClanChristmas_Info", "Popup_JoinClanChristmas"}) {
    Pass(0.5);
    const Rect all = Sees(screen).GlobalRect(), frame = Sees(screen + "/Frame").GlobalRect();
    PushTap(frame.Center());
    Pass(0.5);
    EXPECT_EQ(CountShown(screen), 1);
    PushTap(all.Center() - Vec2{0, 940});
    SeesNoMore(screen);
  }
}

TEST(ClanRules, MembersAreSortedAsCopies) {
  TClan clan;
  for (auto [name, role, power] :
       {std::tuple{"cy", 0, 5}, {"Zed", 1000, 1}, {"al", 0, 2}, {"Bo", 0, 9}, {"Odd", 7, 1}}) {
    TPlayer& member = *clan.add_players();
    member.set_id(clan.players_size());
    member.mutable_public_()->set_name(name);
    member.mutable_clan()->set_role(role);
    member.mutable_details()->set_power(float(power));
  }
  auto names = [](const Members& members) {
    std::string all;
    for (const TPlayer* member : members) all += member->public_().name() + " ";
    return all;
  };
  EXPECT_EQ(names(SortMembers(clan, MemberSortType::NAME)), "Zed al Bo cy ");
  EXPECT_EQ(names(SortMembers(clan, MemberSortType::POWER)), "Zed Bo cy al ");
  EXPECT_EQ(names(SortMembers(clan, MemberSortType::DECONTRIBUTION)), "Zed cy al Bo ");
  EXPECT_EQ(names(RankMembers(clan, [](auto& one) { return one.id() == 1; })), "cy Odd Bo al Zed ");
  EXPECT_EQ(NextSortType(MemberSortType::DECONTRIBUTION), MemberSortType::NAME);
}

TEST(ClanRules, ClansAreSortedBothWays) {
  std::vector<TClanStub> clans(3);
  for (auto [index, name, level] : {std::tuple(0, "cy", 2), {1, "Al", 9}, {2, "bo", 5}}) {
    clans[size_t(index)].set_name(name);
    clans[size_t(index)].set_level(level);
  }
  for (auto [type, first] : {std::pair(ClanSortType::NAME, "Al"),
                             {ClanSortType::DENAME, "cy"},
                             {ClanSortType::LEVEL, "cy"},
                             {ClanSortType::DELEVEL, "Al"}}) {
    SortClans(clans, type);
    EXPECT_EQ(clans[0].name(), first) << int(type);
  }
}

TEST(ClanRules, ABarShowsTheWayFromThisLevelToTheNext) {
  Session game;
  TClan clan;
  clan.set_level(3);
  clan.set_exp(GameData::Get().GetClanBaseEXP(3) + 25);
  clan.set_max_exp(100);
  EXPECT_EQ(GetClanProgress(clan).share, 0.25f);
}

TEST(ClanRules, OnlyTheMasterReadsOfTicketsThatOnlyTheMasterSpends) {
  for (const char* as : {"veteran", "veteran+clanMaster"}) {
    Session game({.as = as});
    WaitFor("the clan", [=] { return bool(MyPlayer::Get()->TClan()) == MyPlayer::Get()->IsClanMaster(); });
    EXPECT_EQ(GetTicketLabel(*ResourceMap::Get(raidEasy)) != "", MyPlayer::Get()->IsClanMaster()) << as;
  }
}

TEST(ClanRules, OffersStatsAndMapsStandInTheirOrder) {
  LoadTables({{"Items", R"(
      <Item ID="1" Tags="CLAN_SHOP" Buyable="true" Order="1" MinClanLevel="5"><MaterialItem ID="90"/></Item>
      <Item ID="2" Tags="CLAN_SHOP" Buyable="true" Order="3"><MaterialItem ID="90"/></Item>
      <Item ID="3" Tags="CLAN_DAILY_SHOP" Buyable="true" Order="2" MinClanLevel="2"><MaterialItem ID="90"/></Item>
      <Item ID="4" Tags="CLAN_DAILY_SHOP" Buyable="true" MinClanLevel="5"><MaterialItem ID="90"/></Item>
      <Item ID="5" Tags="CLAN_SHOP" Buyable="true" MaxClanLevel="2"><MaterialItem ID="90"/></Item>
      <Item ID="6" Tags="CLAN_SHOP"><MaterialItem ID="90"/></Item>
      <Item ID="11" Type="CLAN_MASTER_STAT" Tags="CLIENT_STAT_NORMAL"/>
      <Item ID="12" Type="CLAN_MASTER_STAT" Tags="CLIENT_STAT_NORMAL" ParentStats="11" AvailableParentStatLevel="5"/>
      <Item ID="13" Type="CLAN_MASTER_STAT" Tags="CLIENT_STAT_NORMAL" ParentStats="12,11" AvailableParentStatLevel="3"/>
      <Item ID="14" Type="CLAN_MASTER_STAT" Tags="CLIENT_STAT_SPECIAL"/>)"},
              {"Maps", R"(<Map ID="21" Order="1"/> <Map ID="22" ParentMapID="21" Order="3"/>
                          <Map ID="23" ParentMapID="22" Order="2"/> <Map ID="24"/>)"}});
  EXPECT_EQ(IDsOf(GetClanOffers(3)[90]), (std::vector{3, 2, 1}));  // what the clan cannot buy yet comes last
  std::vector<std::pair<int, int>> tiers;
  for (const StatTier& tier : GetNormalStatTiers()) tiers.emplace_back(tier.key, tier.stats[0]->id);
  EXPECT_EQ(tiers, (std::vector<std::pair<int, int>>{{8, 13}, {5, 12}, {0, 11}}));
  EXPECT_EQ(IDsOf(GetSpecialStats()), std::vector{14});
  EXPECT_EQ(IDsOf(GetConquestChain(*ResourceMap::Get(21))), (std::vector{21, 23, 22}));
}

TEST(ClanRules, TicketsAreLabelledByTheirPeriodAndThoseOfTheMasterOnlyForHim) {
  auto label = [](int mapID, int tickets) {
    const ResourceMap& map = *ResourceMap::Get(mapID);
    const int ticket = map.clanTicket > 0 ? map.clanTicket : map.ticket;
    Give(ticket, tickets - Owned(ticket));
    return GetTicketLabel(map);
  };
  {
    Session game(asMaster);
    EXPECT_EQ(label(keep, 4), "Today: 4/5");
    EXPECT_EQ(label(keep, 0), "Today: <color=#FF8888>0</color>/5");
    EXPECT_EQ(label(raidEasy, 2), "This week: 2/3");
  }
  Session game;
  EXPECT_EQ(label(raidEasy, 2), "");
}

TEST(ClanRules, TheWeekClosesOnSundayAtEleven) {
  using namespace std::chrono;
  const DateTime sunday = sys_days(2026y / June / 21);
  EXPECT_TRUE(IsSunday(sunday));
  EXPECT_FALSE(IsLastHourOfWeek(sunday + 22h + 59min));
  EXPECT_TRUE(IsLastHourOfWeek(sunday + 23h));
  EXPECT_FALSE(IsLastHourOfWeek(sunday + 24h));
}

// What players may do for each other in a day.
#include <unistd.h>

#include "WorldFixture.h"
#include "core/ItemIDs.h"
#include "core/RankingIDs.h"
#include "net/messages/clans.pb.h"
#include "net/messages/field.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/rankings.pb.h"
#include "net/messages/social.pb.h"
#include "server/accounts.pb.h"
#include "server/model/Periods.h"
#include "server/model/model.pb.h"
#include "server/world/clan/Clans.h"
#include "server/world/social/Social.h"
#include "server/world/social/acquaintances.pb.h"

using namespace network;

namespace {

struct SocialServer : WorldFixture {
  Account& Add(const char* name) { return servers->accounts.Create(name, 1); }
  int64_t IDOf(Account& one) { return one.Player().id(); }
  void Befriend(Account& other) {
    AskToBeFriends(other, Me());
    AskToBeFriends(Me(), other);
  }
};

TEST_F(SocialServer, HonourAndFriendsHaveTheirLimits) {
  StartWithTables({{"GameData", R"(<Int Key="MaxFriends">1</Int> <Int Key="HonorVotesPerDay">1</Int>)"}});
  for (auto [name, status] : {std::pair("a", StatusCode::SUCCESS), {"b", StatusCode::HONOR_DAILY_LIMIT}})
    EXPECT_EQ(Ask<GiveHonor>("player_id: {} increase: true", IDOf(Add(name))).status(), status);
  Account &popular = Add("c"), &lonely = Add("d");
  AskToBeFriends(popular, lonely);
  AskToBeFriends(lonely, popular);
  EXPECT_EQ(Ask<AddFriend>("player_id: {}", IDOf(popular)).status(), StatusCode::CANNOT_DO_NOW);
  Befriend(Add("e"));
  EXPECT_EQ(Ask<AddFriend>("player_id: {}", IDOf(Add("f"))).status(), StatusCode::CANNOT_DO_NOW);
  StopClock(wednesday + day);
  Restart();
  EXPECT_EQ(Ask<GiveHonor>("player_id: {} increase: true", IDOf(Add("g"))).status(), StatusCode::SUCCESS);
}

TEST_F(SocialServer, FriendsAreSeenToComeTravelAndGo) {
  StartWith("");
  Account& friendly = Add("a");
  Befriend(friendly);
  for (auto [isOnline, mapID] : {std::pair(true, 1), {true, 2}, {false, 2}}) {
    Ask<GetFriends>("");
    friendly.Player().mutable_public_()->set_online(isOnline);
    friendly.Player().mutable_public_()->set_current_map_id(mapID);
    const TPlayerPublic seen = world->Await<GetFriends::Result>().friends(0).public_();
    EXPECT_EQ(std::pair(seen.online(), seen.current_map_id()), std::pair(isOnline, mapID));
  }
}

TEST_F(SocialServer, ResidentsSpeakTheLanguageOfWhoeverReads) {
  StartWithContent();
  for (bool isKorean : {false, true}) {
    if (isKorean) Restart("Korean");
    std::vector<std::string> said;
    const auto board = Ask<GetRankings>("type: {}", RankingIDs::PLAYER_POWER);
    for (const TRanking& row : board.rankings()) {
      if (row.player().id() == Me().Player().id()) continue;
      said.push_back(row.player().details().introduction());
      said.push_back(Ask<GetPlayerInfo>("player_id: {}", row.player().id()).player().details().introduction());
    }
    const TClan clan = Ask<GetClan>("clan_id: {}", Ask<SearchClans>("keyword: 'paper cranes'").clans(0).id()).clan();
    said.push_back(clan.desc());
    EXPECT_GT(said.size(), 20u);
    auto isBeyondLatin = [](char byte) { return byte < 0; };
    for (const std::string& words : said) EXPECT_EQ(std::ranges::any_of(words, isBeyondLatin), isKorean) << words;
  }
}

TEST_F(SocialServer, AFriendGetsOneGiftADayFromEachAndNotTooMany) {
  StartWith(R"(<Item ID="2"/> <Item ID="7" Tags="GIFT_HISTORY" GiftItemID="2" Param3="5" Param4="3"/>)");
  Account &friendly = Add("a"), &popular = Add("b"), &popularYesterday = Add("c"), &stranger = Add("d");
  for (Account* one : {&friendly, &popular, &popularYesterday}) Befriend(*one);
  for (auto [one, today] :
       {std::pair(&popular, NumberOf(Period::DAY)), {&popularYesterday, NumberOf(Period::DAY) - 1}}) {
    one->Kept<TAcquaintances>().set_gifts_received(3);
    one->Kept<TAcquaintances>().set_gifts_date(today);
  }
  for (auto [target, status] : {std::pair(&friendly, StatusCode::SUCCESS),
                                {&popularYesterday, StatusCode::SUCCESS},
                                {&stranger, StatusCode::NOT_FRIEND},
                                {&friendly, StatusCode::SEND_ITEM_PLAYER_DUPLICATED},
                                {&popular, StatusCode::TARGET_RECEIVED_TOO_MANY_ITEMS}})
    EXPECT_EQ(Ask<SendItem>("item_data_id: 2 target_player_id: {}", IDOf(*target)).status(), status);
  for (Account* one : {&friendly, &popularYesterday}) EXPECT_EQ(one->Kept<TAcquaintances>().gifts_received(), 1);
}

TEST_F(SocialServer, AClanMateGetsAllThatWasPaid) {
  StartWith(R"(<Item ID="8" Sendable="true" SendUnitCount="3"/>)");
  Account& mate = Add("a");
  Enrol(mate, FoundClan(Me(), {}));
  Give(Me(), 8, 11);
  auto send = [&] { Ask<SendItem>("item_data_id: 8 target_player_id: {}", IDOf(mate)); };
  auto& mails = *mate.Kept<TMailbox>().mutable_mails();
  send();
  const int64_t shown = mails.at(0).id();
  send();
  EXPECT_EQ(mails.at(0).id(), shown) << "the mailbox may be open";
  EXPECT_EQ(Count(8), 5);
  EXPECT_EQ(GetItemCount(mails.at(0).item()), 6);
  mails.at(0).set_sender_id(IDOf(mate));
  send();
  EXPECT_EQ(mails.size(), 2) << "only what one has sent comes as one";
}

TEST_F(SocialServer, WhoHasBlockedOrLeftHearsNothingMore) {
  StartWithTables({{"Maps", R"(<Map ID="10000" Mode="1" Type="LOBBY"/>)"}});
  Visitor other(*servers, servers->options.worldPort);
  Account& mate = *servers->accounts.Find(other.Ask<LoginResult>(Make<Login>("sns_id: 'other'")).player().id());
  KeptClan& clan = FoundClan(Me(), {});
  Enrol(mate, clan);
  Befriend(mate);
  const auto join = Make<JoinChat>(fmt::format("clan_id: {}", clan.record().id()));
  const int64_t chat = world->Ask<JoinChat::Result>(join).chat().id();
  other.Ask<JoinChat::Result>(join);
  auto hears = [&] {
    world->Send(Make<WriteChat>(fmt::format("chat_id: {} text: 'Hello'", chat)));
    return other.Next([](auto& one) { return one.type() == Packet::WriteChat; }, 1).type() != 0;
  };
  const auto here = EnterTown(), beside = EnterTown("other");
  auto sees = [&] {
    here->Send(Make<Say>("text: '/emotion 1'"));
    return beside->Next([](auto& one) { return one.type() == Packet::Say; }, 1).type() != 0;
  };
  EXPECT_TRUE(hears() && sees());
  for (bool isFree : {false, true}) {
    other.Ask<BanPlayer::Result>(Make<BanPlayer>(fmt::format("player_id: {} unban: {}", IDOf(Me()), isFree)));
    EXPECT_EQ(hears(), isFree);
    EXPECT_EQ(sees(), isFree);
    EXPECT_FALSE(AreFriends(Me(), mate)) << "a block ends it for good";
  }
  Dismiss(mate);
  EXPECT_FALSE(hears());
}

TEST_F(SocialServer, WhoWasAwayHearsWhatAFriendHasWrittenOnce) {
  StartWith("");
  const int64_t friendID = IDOf(Add("a"));
  Befriend(*servers->accounts.Find(friendID));
  auto comesBack = [&] {
    world.emplace(*servers, servers->options.worldPort);
    world->Ask<LoginResult>(Make<Login>(fmt::format("sns_id: '{}'", login.sns_id())));
  };
  auto hears = [&] {
    const Packet packet = world->Next([](auto& one) { return one.type() == Packet::WriteChat; }, 2);
    return packet.type() == 0 ? "" : Utility::Get<WriteChat>(packet).message().text();
  };
  world.reset();
  for (int i = 0; i < 1000 && Me().client; i++) usleep(1000), servers->Turn();
  for (const char* text : {"Psst", "Are you there?"}) WriteDirectly(*servers->accounts.Find(friendID), Me(), text);
  comesBack();
  EXPECT_EQ(hears(), "Psst");
  EXPECT_EQ(hears(), "Are you there?");
  comesBack();
  EXPECT_EQ(hears(), "");
}

TEST_F(SocialServer, ALineStaysUnreadUntilItsChatIsOpened) {
  StartWith("");
  Account& mate = Add("a");
  Befriend(mate);
  WriteDirectly(mate, Me(), "Psst");
  const int64_t chat = world->Await<WriteChat>().chat_id();
  for (int i = 0; i < 2; i++)
    EXPECT_EQ(Ask<JoinChat>("chat_id: {}", chat).chat().read_id(), 0) << "as after each lost line";
  for (int read : {0, 1}) EXPECT_EQ(Ask<JoinChat>("target_id: {}", IDOf(mate)).chat().read_id(), read);
}

TEST_F(SocialServer, OnlyThoseOfTheOwnServerAreFound) {
  StartWith("");
  for (int chain : {1, 2}) servers->accounts.Create("Mina", chain).Player().mutable_public_()->set_name("Mina");
  for (Account& one : servers->accounts.All()) one.Player().mutable_public_()->set_chain_id(one.Record().chain_id());
  EXPECT_EQ(Ask<SearchPlayer>("keyword: 'mina'").players_size(), 1);
}

TEST_F(SocialServer, ANameIsFreeOnEachServer) {
  StartWith("");
  network::TPlayerPublic& other = *servers->accounts.Create("Mina", 2).Player().mutable_public_();
  other.set_name("Mina");
  other.set_chain_id(2);
  EXPECT_EQ(Ask<Signup>("name: 'Mina'").status(), StatusCode::SUCCESS);
}

TEST_F(SocialServer, ATokenBalanceLeavesWholeForTheWalletOfWhoIsOldEnough) {
  StartWithTables({{"Items", R"(<Item ID="-24"/>)"}, {"GameData", R"(<Int Key="SetEthAddressMinLevel">2</Int>)"}});
  const std::string address = "0x" + std::string(40, 'a');
  EXPECT_EQ(Ask<SetEthAddress>("address: '{}'", address).status(), StatusCode::LOW_LEVEL);
  Me().Player().mutable_public_()->set_level(2);
  EXPECT_EQ(Ask<SetEthAddress>("address: '{}'", address).status(), StatusCode::SUCCESS);
  Give(Me(), ItemIDs::ROZUR, 5);
  EXPECT_EQ(Ask<WithdrawRozur>("").status(), StatusCode::SUCCESS);
  EXPECT_EQ(Count(ItemIDs::ROZUR), 0);
}

}  // namespace

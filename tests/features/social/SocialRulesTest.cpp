#include <gmock/gmock.h>

#include "core/Constants.h"
#include "data/ResourceItem.h"
#include "engine/text/Markup.h"
#include "features/social/chat/ChatRules.h"
#include "features/social/gifts/GiftHistory.h"
#include "features/social/players/MenuRules.h"
#include "net/messages/social.pb.h"
#include "rules/Clans.h"
#include "tests/Changed.h"
#include "tests/Playing.h"
#include "tests/SampleWorld.h"

using namespace SampleWorld;
using testing::ElementsAre;

namespace {

std::string Names(const std::vector<ChatChannel>& channels) {
  std::string names;
  for (const ChatChannel& channel : channels) names += channel.name + " ";
  return names;
}

// As a player reads it
std::string Read(const std::string& text) {
  MarkupText read;
  ReadMarkup(text, {}, read);
  std::string letters;
  for (const TextLetter& letter : read.letters) letters += char(letter.code);
  return letters;
}

network::TChatMessage Line(int64_t id, const std::string& text, uint32_t at) {
  network::TChatMessage line;
  line.set_id(id);
  line.set_sender_id(7);
  line.set_text(text);
  line.set_created_at(at);
  return line;
}

std::string Rows(const ShownLines& shown) {
  std::string all;
  for (auto& row : shown.rows) all += (row.line->type == ChatMessageType::DATE ? "date" : row.line->text) + " ";
  return all;
}

std::string Buttons(const MenuFacts& facts) {
  const MenuButtons on = MenuButtons::Of(facts);
  const std::pair<bool, const char*> all[] = {
      {on.block, "block "},     {on.unblock, "unblock "}, {on.inviteMakgora, "duel "}, {on.kickRoomPlayer, "away "},
      {on.addFriend, "add "},   {on.message, "write "},   {on.playWith, "follow "},    {on.removeFriend, "remove "},
      {on.invite, "invite "},   {on.leaveClan, "leave "}, {on.kickClan, "expel "},     {on.setClanRole, "role "},
      {on.giveClan, "master "}, {on.sendGift, "gift "}};
  std::string names;
  for (auto [isOn, name] : all) names += isOn ? name : "";
  return names;
}

}  // namespace

TEST(ChatRules, ChannelsGoByLanguageAndLevel) {
  const int supported[] = {10, 10, 23};
  EXPECT_EQ(Names(GetChatChannels(supported, "English", 7, false)),
            "[7]_Channel_English_1 [7]_Channel_English_2 [7]_Channel_World ");
  EXPECT_EQ(Names(GetChatChannels(supported, "Korean", 7, true)),
            "[7]_Channel_Korean_1 [7]_Channel_World [7]_Channel_Korean_Newbie ");
  EXPECT_EQ(Names(GetChatChannels(supported, "Thai", 1, true)),
            "[1]_Channel_English_1 [1]_Channel_English_2 [1]_Channel_World [1]_Channel_English_Newbie ");
  EXPECT_EQ(Names(GetChatChannels({}, "English", 1, true)), "");
}

TEST(ChatRules, WhatPlayersWriteIsLiteralAndNobodyPassesForStaff) {
  Session game({.as = "beginner"});
  ChatMessage line{.senderID = 7, .senderName = "<b>Mina", .text = "<size=99>hi"};
  EXPECT_EQ(Read(GetSummary(line, false)), "<b>Mina : <size=99>hi");
  EXPECT_EQ(Read(GetDirectSummary(line)), "<b>Mina: <size=99>hi");
  for (int type : {ChatMessageType::PARTY_PROMOTION, ChatMessageType::ITEM_REQUEST, ChatMessageType::NOTICE}) {
    line.type = type;
    EXPECT_THAT(Read(GetLineText(line)), testing::EndsWith("<size=99>hi"));
  }
  EXPECT_EQ(Read(GetSummary({.senderID = 7, .senderName = "GM", .text = "hi"}, false)), "GM : hi");
  EXPECT_EQ(Read(GetSummary({.senderName = "GM", .text = "hi"}, false)), "[GM] hi");
  const ChatMessage ranked{.senderID = 7, .senderName = "Mina", .senderRank = 7, .senderGrade = 2};
  EXPECT_EQ(Read(GetNameHeader(ranked, false)), "Mina [Candle] [Top 10] ");
  ChatOptions::rankInfo.Set(false);
  EXPECT_EQ(Read(GetSummary(ranked, false)), "Mina [Candle] [Top 10] : ");
  EXPECT_EQ(Read(GetNameHeader(ranked, false)), "Mina [Candle] ");

  EXPECT_EQ(Read(GetRankLabel(10) + GetRankLabel(101) + GetRankLabel(0)), "[Top 10]");
  EXPECT_TRUE(GetFlag("KR"));
  for (const char* country : {"", "XX", "../KR", "KR:red"}) EXPECT_FALSE(GetFlag(country)) << country;
}

TEST(ChatRules, SystemLinesAndDatesStandBetweenTheLines) {
  constexpr uint32_t noon = 1'781'697'600, day = 86400;
  Chat chat;
  chat.AddMessage(Line(1, "a", noon));
  chat.AddMessage(Line(2, "b", noon + 20));
  chat.AddMessage(Line(3, "c", noon + day));
  ShownLines shown;
  shown.AddSystemLine(ChatMessage::OfClient(ChatMessageType::NOTICE, "", "notice", noon + 10));
  shown.AddSystemLine(ChatMessage::OfClient(ChatMessageType::WORLD_CHAT_ONLY, "", "world", noon + 2 * day));
  struct {
    ChatType type;
    bool withSystemLines;
    const char* rows;
  } const cases[] = {{ChatType::Custom, true, "a notice b c world "},
                     {ChatType::Room, true, "a notice b c "},
                     {ChatType::Custom, false, "a b c "},
                     {ChatType::Clan, true, "date a notice b date c "}};
  for (auto [type, withSystemLines, rows] : cases) {
    chat.type = type;
    shown.Rebuild(chat, withSystemLines);
    EXPECT_EQ(Rows(shown), rows);
  }
  for (int sender : {0, 7}) {  // the clan itself tells something in the night, then a member
    network::TChatMessage late = Line(4 + sender, "d", noon + (2 + sender) * day);
    late.set_sender_id(sender);
    shown.Append(ChatMessage::Of(late));
  }
  EXPECT_EQ(Rows(shown), "date a notice b date c d date d ");
}

TEST(ChatRules, ADayEndsAtThePlayersOwnMidnight) {
  constexpr uint32_t midnightInSeoul = 1'781'708'400;
  setenv("TZ", "KST-9", 1);
  tzset();
  Chat chat;
  for (int second : {-2, -1, 1}) chat.AddMessage(Line(second + 3, std::to_string(second), midnightInSeoul + second));
  chat.type = ChatType::Clan;
  ShownLines shown;
  shown.Rebuild(chat, false);
  EXPECT_EQ(Rows(shown), "date -2 -1 date 1 ");
  unsetenv("TZ");
  tzset();
}

TEST(ChatRules, TheFourthQuickLineIsFollowedByAPause) {
  using enum SendThrottle::Verdict;
  SendThrottle throttle;
  std::vector<SendThrottle::Verdict> verdicts;
  for (double at : {1.0, 1.1, 1.5, 2.0, 2.5, 3.0, 12.4, 12.6}) verdicts.push_back(throttle.Ask(at, at));
  EXPECT_THAT(verdicts, ElementsAre(Send, Drop, Send, Send, Send, Wait, Wait, Send));
}

TEST(MenuRules, ButtonsGoByPlaceRelationAndRole) {
  using enum PlayerMenuType;
  using namespace ClanRole;
  auto inClan = [](int myRole, int targetRole, bool maySubMasterKick = false) {
    return MenuFacts{.type = CLAN,
                     .relation = {.isFollowing = true},
                     .isRoomIdle = false,
                     .isClanMate = true,
                     .maySubMasterKick = maySubMasterKick,
                     .myRole = myRole,
                     .targetRole = targetRole};
  };
  const std::pair<MenuFacts, const char*> cases[] = {
      {{.type = FIELD}, "block add "},
      {{.type = FIELD, .relation = {.isBanned = true}, .isDuelMap = true}, "unblock duel add "},
      {{.type = FIELD, .isRoomIdle = false, .isDuelMap = true}, "block add "},
      {{.type = INFO, .relation = {.isMe = true}, .isRoomMaster = true}, ""},
      {{.type = INFO, .relation = {.isFriend = true}}, ""},
      {{.type = FIELD, .isRoomMaster = true}, "block add "},
      {{.type = INFO, .isRoomIdle = false, .isRoomMaster = true}, "block away "},
      {{.type = PARTY, .isRoomMaster = true}, "away add "},
      {{.type = FRIENDS, .relation = {.isFriend = true}, .hasRoom = true}, "write follow remove invite "},
      {{.type = FRIENDS, .relation = {.isFriend = true}, .hasRoom = true, .isRoomIdle = false, .isRoomStarted = true},
       "write remove "},
      {{.type = CLAN, .relation = {.isMe = true}, .isClanMate = true}, "leave "},
      {{.type = CLAN, .relation = {.isMe = true}, .isClanMate = true, .isClanMaster = true, .myRole = MASTER}, ""},
      {inClan(MASTER, NORMAL), "expel role gift "},
      {inClan(MASTER, SUB_MASTER), "expel role master gift "},
      {inClan(SUB_MASTER, NORMAL, true), "expel gift "},
      {inClan(SUB_MASTER, NORMAL), "gift "},
      {inClan(SUB_MASTER, MASTER, true), "gift "},
      {inClan(NORMAL, NORMAL, true), "gift "},
  };
  for (int i = 0; auto& [facts, buttons] : cases) EXPECT_EQ(Buttons(facts), buttons) << i++;
}

TEST(FriendRules, OrdersKeepEqualsAsTheyAre) {
  auto make = [](const char* name, int level, int worldLevel, bool isOnline, uint32_t seenAt) {
    auto player = std::make_shared<network::TPlayer>();
    auto& known = *player->mutable_public_();
    known.set_name(name);
    known.set_level(level);
    known.set_world_level(worldLevel);
    known.set_online(isOnline);
    known.set_last_connected_at(seenAt);
    return player;
  };
  auto sorted = [&](PlayerOrder order, bool isReversed = false) {
    PlayerList players{make("C", 5, 0, false, 0), make("a", 5, 9, false, 100), make("D", 9, 0, true, 1),
                       make("b", 1, 0, false, 200)};
    SortPlayers(players, order, isReversed);
    std::string names;
    for (const PlayerPtr& player : players) names += player->public_().name();
    return names;
  };
  EXPECT_EQ(sorted(PlayerOrder::Online), "DbaC");
  EXPECT_EQ(sorted(PlayerOrder::Name), "abCD");
  EXPECT_EQ(sorted(PlayerOrder::AnyLevel, true), "aDCb");
  EXPECT_EQ(sorted(PlayerOrder::Level), "bCaD");
}

TEST(FriendRules, ButtonsGoByListAndRelation) {
  using enum FriendsTab;
  const Relation stranger, friendly{.isFriend = true}, asked{.isFollowing = true}, banned{.isBanned = true};
  const struct {
    FriendsTab tab;
    Relation relation;
    const char* buttons;
  } cases[] = {{FIND, stranger, "add more "},
               {FIND, asked, "more "},
               {FIND, friendly, "write more "},
               {FIND, banned, "more "},
               {REQUESTED, stranger, "add remove "},
               {REQUESTED, friendly, ""},
               {LIST, friendly, "more "}};
  for (int i = 0; auto& [tab, relation, buttons] : cases) {
    const FriendRowButtons on = FriendRowButtons::Of(tab, relation);
    EXPECT_EQ(std::string(on.add ? "add " : "") + (on.chat ? "write " : "") + (on.more ? "more " : "") +
                  (on.remove ? "remove " : ""),
              buttons)
        << i++;
  }
}

TEST(GiftRules, AmountsAreWholeStepsWithinTheDaysLimit) {
  Session game({.as = "beginner"});
  const ResourceItem &tonic = *ResourceItem::Get(heartTonic),
                     &stone = *ResourceItem::Get(polishingStone);  // 5 and any; 10 and 30
  EXPECT_EQ(GiftAmounts::Of(tonic, 13, 500).Top(), 10);
  EXPECT_EQ(GiftAmounts::Of(tonic, 4, 0).Fitted(5), 0);
  EXPECT_EQ(GiftAmounts::Of(tonic, 5000, 0).Top(), 500);
  {
    Changed<int> generous(tonic.sendDailyLimit, 5000);
    EXPECT_EQ(GiftAmounts::Of(tonic, 5000, 0).Top(), 500) << "each step is a request";
  }
  EXPECT_EQ(GiftAmounts::Of(stone, 100, 5).Top(), 20);
  EXPECT_EQ(GiftAmounts::Of(stone, 100, 25).Top(), 0);
  EXPECT_EQ(GiftAmounts::Of(stone, 100, 0).Fitted(-3), 10);
  EXPECT_EQ(GiftAmounts::Of(stone, 100, 0).Fitted(29), 20);
}

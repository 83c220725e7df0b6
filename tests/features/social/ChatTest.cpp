/*
 * Plays chat through a running game: taps, typed words and pushed messages go in, and the tests
 * then check what is shown, what was sent and what ChatManager holds. A Session is made first in
 * each test, because the player, the scene and the managers are reached through it. A Company is
 * another player with a connection of its own, who can write, ask the server and hear what
 * arrives. Answers take time, so steps are parted by Pass or WaitFor. Settings and hooks changed
 * here are global and have to be put back.
 */
#include "core/Constants.h"
#include "engine/controls/Slider.h"
#include "engine/figures/FollowCamera.h"
#include "engine/input/PushInput.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/Stage.h"
#include "features/social/chat/ChatManager.h"
#include "features/social/chat/ChatRules.h"
#include "features/social/players/Players.h"
#include "game/autoplay/Elements.h"
#include "game/autoplay/SocialSteps.h"
#include "game/tour/Maps.h"
#include "net/messages/field.pb.h"
#include "net/messages/notices.pb.h"
#include "net/messages/progress.pb.h"
#include "net/messages/social.pb.h"
#include "prefs/GameSettings.h"
#include "server/world/social/Social.h"
#include "shell/Ask.h"
#include "shell/BadgeSource.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/Connections.h"
#include "tests/LostLine.h"
#include "tests/Playing.h"
#include "units/controls/DpadController.h"
#include "world/CoversField.h"
#include "world/GameContainer.h"
#include "world/Popup_UnitDialog.h"

namespace {

// Plays the server's part: the message goes out over the account's connection, and the short pass
// lets the game act on it before the caller looks.
void Push(const google::protobuf::Message& message) {
  MyAccount().client->Send(message);
  Pass(0.1);
}

bool HasFriendsBadge() { return BadgeSource::HasNews("Friends"); }

}  // namespace

TEST(Chat, LinesAreCutFilteredAndThrottled) {
  Session game;
  Company mina("Mina");
  JoinChannel(mina);
  TapOn("Chat/Closed");
  TapOn("Chat/Input");
  // 80 letters go in and 50 stay, so the cut happens while typing and not only on sending.
  PushWords(std::string(80, 'a'));
  Pass(0.1);
  EXPECT_EQ(TextOf("Chat/Typed"), std::string(50, 'a'));  // one sees where the line ends
  // std::exchange puts in a hook that takes only "/mine" and hands back the old one for later.
  auto before = std::exchange(takeChatCommand, [](const std::string& line) { return line == "/mine"; });
  // The empty first entry adds nothing, so Enter sends the 50 letters already in the field.
  // "/mine" goes to the hook and is not sent. That makes "four" the fourth line to reach Mina and
  // "five" the fifth, which is held back for coming too soon.
  for (std::string line : {std::string(), {"/mine"}, {"you bastard"}, {"/ bastard"}, {"four"}, {"five"}}) {
    PushWords(line);
    PushKeyStroke(Key::Enter);
    Pass(0.4);
  }
  // The hook is global and would otherwise take "/mine" in later tests too.
  takeChatCommand = before;
  std::vector<std::string> heard;
  for (auto& push : mina.world.Heard<network::WriteChat>()) heard.push_back(push.message().text());
  EXPECT_EQ(heard, (std::vector<std::string>{std::string(50, 'a'), "you *******", "/ bastard", "four"}));
  Sees("~Catch your breath");

  PressBack();  // the keyboard goes
  PressBack();  // closes the field, and does not ask whether to quit
  TapOn("Chat/Input");
  PushWords("half a line");
  Pass(0.1);
  // Touching the lines with words half written must leave the field open.
  TapOn("Chat/Lines");
  Sees("Chat/Input");
  EXPECT_EQ(CountShown("Popup_Alert"), 0);
}

TEST(Chat, ShowsThroughAsThePlayerWantsIt) {
  Session game;
  TapOn("Chat/Closed");
  TapOn("Chat/Settings");
  Sees("Popup_LobbyChat_Menu/Opacity").Get<Slider>()->SetSilently(0.5f);
  PressBack();
  // Folding and opening again shows that the chosen opacity is used on a fresh opening, after half
  // a second to settle.
  TapOn("Chat/Fold");
  TapOn("Chat/Closed");
  Pass(0.5);
  EXPECT_FLOAT_EQ(Sees("Chat/Open").opacity, 0.5f);
  // The option outlives the session, so full opacity is set again for the tests that follow.
  ChatOptions::opacity.Set(1);
}

TEST(Chat, AnEmotionIsOneTap) {
  Session game;
  OpenLink("Popup_SayEmotion");
  TapOn("Popup_SayEmotion/Emotion#2");
  SeesNoMore("Popup_SayEmotion");
  // The empty message only tells which type to count.
  EXPECT_EQ(CountSent(network::Say()), 1);
  Sees("Emotion/Icon");  // over the player's head
}

TEST(Chat, NothingIsWrittenToAChatThatIsNotJoined) {
  Session game;
  TapOn("Chat/Closed");
  // This player is in no clan, so the tab shows an invitation in place of lines, and what is said
  // there must not be sent.
  TapOn("TabClan");
  Sees("Lines/~Join a clan");
  Say("Hello?");
  EXPECT_EQ(CountSent(network::WriteChat()), 0);
}

TEST(Chat, TheRoomsChatFollowsThePlayerAndShowsLiteralBubbles) {
  Session game;
  Company mina("Mina");
  const int64_t inTown = JoinRoomChat(mina);
  Write(mina, inTown, "<b>Boo");
  auto bubble = Scene()->Find("SpeechBubble");
  // "<b>Boo" has six characters. Were the tag read as markup, only the three of "Boo" would be
  // left.
  EXPECT_EQ(bubble->Find<Label>("Text")->Words().LetterCount(), 6);
  Pass(6);
  EXPECT_FALSE(bubble->IsActive());

  // Mina stays in town while the player moves on, so her line belongs to a room chat he has left.
  // It must not be counted as a message from an unknown chat either.
  GoTo(reedBank);
  Write(mina, inTown, "Gone?");
  EXPECT_NE(ChatManager::Get().GetRoomChat()->id, inTown);
  EXPECT_EQ(ChatManager::Get().newUnknownMessages, 0);

  // Knowing the id of a room's chat is not enough: Mina is elsewhere and is refused.
  network::JoinChat elsewhere;
  elsewhere.set_chat_id(ChatManager::Get().GetRoomChat()->id);
  EXPECT_EQ(mina.world.Ask(elsewhere).status(), StatusCode::NOT_EXIST_ROOM);
}

TEST(Chat, WhatSomebodySaysStandsBesideTheDisplay) {
  Session game;
  Company mina("Mina");
  Write(mina, JoinRoomChat(mina), "Over here, behind your buttons!");
  Pass(1);
  const Node& bubble = Sees("SpeechBubble");
  // Measured anew at each call, since the bubble moves. Both corners are turned into canvas
  // coordinates so that they compare with the button's.
  auto seen = [&] {
    const Rect area = bubble.GlobalRect();
    return Rect::Between(ToCanvas(area.Min()), ToCanvas(area.Max()));
  };
  // The button is put right on the bubble's centre, so they overlap until the bubble gives way.
  Node* button = SceneCanvas()->Add("Button");
  button->SetSize({200, 200});
  button->SetGlobalPosition(seen().Center());
  button->Add<CoversField>();
  Pass(0.1);
  EXPECT_FALSE(seen().Overlaps(button->GlobalRect()));
  button->SetActive(false);

  FollowCamera& camera = *GameContainer::Get()->camera;
  // Without a target the camera stays where the loop puts it, 6 to the left and then 6 to the
  // right of Mina.
  camera.target = nullptr;
  for (float side : {-1.0f, 1.0f}) {
    camera.SetPosition(GameContainer::Get()->GetUnitByPlayerID(mina.ID())->position + Vec2{side * 6, 0});
    Pass(0.1);
    // If the part inside the safe area is as wide as the bubble itself, within 1, neither side is
    // cut off.
    EXPECT_NEAR(seen().CommonPart(TheScreen().SafeArea()).width, seen().width, 1) << "cut";
  }
}

TEST(Chat, WhatSomebodySaysLeavesWithHim) {
  Session game;
  {
    // Mina leaves at the end of this block, while her bubble is still up.
    Company mina("Mina");
    Write(mina, JoinRoomChat(mina), "Bye!");
    Sees("SpeechBubble");
  }
  Pass(1);
  Company noor("Noor");
  Pass(1);
  // Noor's unit has to be there first, or the missing bubble would not show that a newcomer is
  // free of Mina's words.
  ASSERT_TRUE(GameContainer::Get()->GetUnitByPlayerID(noor.ID()));
  EXPECT_FALSE(Scene()->Find("SpeechBubble"));
}

TEST(Chat, ADirectLineIsNewUntilItIsRead) {
  Session game;
  Company mina("Mina");
  Befriend(mina);
  // The friendship's own toast must be gone, or the next check would read its text instead of
  // Mina's.
  SeesNoMore("Popup_Toast");  // about the friendship
  const int64_t direct = JoinDirectChat(mina);
  Write(mina, direct, "<b>Psst");
  // "Mina: " is 6 characters and "<b>Psst" is 7, so 13 are expected. A tag taken as markup would
  // leave 10.
  EXPECT_EQ(Sees("Popup_Toast/Text").Get<Label>()->Words().LetterCount(), std::string("Mina: <b>Psst").size());
  Sees("Chat/NewBadge");
  EXPECT_TRUE(HasFriendsBadge());
  EXPECT_EQ(ChatManager::Get().GetChatByTargetID(mina.ID())->NewCount(), 1);

  // The popup shows a different chat for a while, and closing it must bring back the one selected
  // before.
  const int64_t shownBefore = ChatManager::Get().selectedChatID;
  ShowFriendChat(mina.account.AsSeenByOthers());
  Sees("Popup_FriendChat/~Psst");
  Write(mina, direct, "Are you there?");
  Sees("Popup_FriendChat/~Are you there?");
  PressBack();
  EXPECT_FALSE(HasFriendsBadge());
  EXPECT_EQ(ChatManager::Get().selectedChatID, shownBefore);
}

TEST(Chat, AFriendsLineIsReadOnceItIsSeen) {
  Session game;
  Company mina("Mina");
  Befriend(mina);
  const int64_t direct = JoinDirectChat(mina);
  Write(mina, direct, "Psst");
  // Kept for the whole test, so that the same chat can be asked again after its lines are read.
  const ChatPtr chat = ChatManager::Get().GetChatByTargetID(mina.ID());
  EXPECT_TRUE(chat->IsNew());
  TapOn("Chat/Closed");
  TapOn("Chat/TabFriend");
  TapOn("FriendChat/Name~Mina");
  Sees("Lines/~Psst");
  Write(mina, direct, "Are you there?");
  EXPECT_FALSE(chat->IsNew()) << "while it is open";
  // The chat is still open beneath this window, but a line that cannot be seen has to count as
  // new.
  OpenLink("Popup_Inventory");
  Write(mina, direct, "Behind a window");
  EXPECT_TRUE(HasFriendsBadge()) << "while it is covered";
  PressBack();
  Sees("Lines/~Behind a window");
  EXPECT_FALSE(HasFriendsBadge());
  TapOn("Chat/Fold");
  Write(mina, direct, "Folded");
  EXPECT_TRUE(HasFriendsBadge()) << "while it is folded";
  Sees("Chat/NewBadge");
  TapOn("Chat/Closed");
  Sees("Lines/~Folded");
  // Opening the chat again clears the mark on the friend's entry, the friends badge and, once
  // folded, the badge on the closed chat.
  SeesNoMore("FriendChat/New");
  EXPECT_FALSE(HasFriendsBadge());
  TapOn("Chat/Fold");
  SeesNoMore("Chat/NewBadge");
}

TEST(Chat, StaysWhenAnotherFriendsEntryIsClosed) {
  Session game;
  Company mina("Mina"), noor("Noor");
  for (Company* one : {&mina, &noor}) {
    Befriend(*one);
    Write(*one, JoinDirectChat(*one), "Psst");
  }
  TapOn("Chat/Closed");
  TapOn("Chat/TabFriend");
  TapOn("FriendChat/Name~Mina");
  Sees("Lines/~Psst");
  // Noor's entry is closed while Mina's chat is the open one. The next words must still go to
  // Mina's.
  TapOn("Friends/Surface~Noor/Close");
  SeesNoMore("FriendChat/Name~Noor");
  Say("Still there?");
  Sees("Lines/~Still there?");
}

TEST(Chat, OfManyFriendsOnlyWhoHasWrittenIsAskedAfterALostLine) {
  Session game;
  Company mina("Mina"), noor("Noor"), pebble("Pebble");
  for (Company* friendly : {&mina, &noor, &pebble}) {
    // All three chats are joined, so the manager knows three that it could ask about after the
    // loss.
    Befriend(*friendly);
    ChatManager::Get().RequestJoinTargetChat(friendly->ID());
  }
  const int64_t direct = JoinDirectChat(mina);
  Pass(1);
  const int before = CountSent(network::JoinChat());
  {
    // Mina writes while the line is down, so her words can only arrive by being fetched once it is
    // back.
    LostLine line;
    Write(mina, direct, "Psst");
  }
  WaitFor("her line", [&] { return ChatManager::Get().GetChat(direct)->NewCount() == 1; });
  // Further requests get time to go out, so that late ones are counted too.
  Pass(3);
  // One join for Mina's chat leaves three for the places. Asking for Noor's and Pebble's as well
  // would add two.
  EXPECT_LE(CountSent(network::JoinChat()) - before, 4) << "hers, and those of the places";
}

TEST(Chat, WhoAskedWhileTheLineWasLostIsKnownAfterwards) {
  Session game;
  Company noor("Noor");
  {
    LostLine line;
    // The request is made while the player cannot be told, so he has to learn of it after the line
    // returns.
    noor.world.Ask(About<network::AddFriend>(MyPlayer::Get()->ID()));
  }
  WaitFor("the request", [&] { return FriendManager::Get().IsFollower(noor.ID()); });
  WaitFor("its badge", HasFriendsBadge);
}

TEST(Chat, WithAFriendEndsWithTheFriendship) {
  Session game;
  Company mina("Mina");
  Befriend(mina);
  Write(mina, JoinDirectChat(mina), "Psst.");
  TapOn("Chat/Closed");
  TapOn("Chat/TabFriend");
  TapOn("FriendChat/Name~Mina");
  Sees("Lines/~Psst.");
  // Mina ends it from her side, and both the entry and the lines the player has open must go.
  mina.world.Ask(About<network::RemoveFriend>(MyPlayer::Get()->ID()));
  SeesNoMore("FriendChat/Name~Mina");
  SeesNoMore("Lines/~Psst.");
}

TEST(Chat, WritingToAStrangerOffersFriendship) {
  Session game;
  Company mina("Mina");
  ShowFriendChat(mina.account.AsSeenByOthers());
  TapOn("Popup_Alert/Yes");
  // Yes sends a friend request, and the chat window itself does not open.
  WaitFor("the request", [&] { return FriendManager::Get().IsFollowing(mina.ID()); });
  EXPECT_EQ(CountShown("Popup_FriendChat"), 0);
}

TEST(Chat, OthersCannotReadOrWriteWhatIsNotTheirs) {
  Session game;
  Company mina("Mina"), spy("Spy");
  Befriend(mina);
  JoinOneClan(mina);
  network::JoinChat byID, byClan;
  byID.set_chat_id(JoinDirectChat(mina));
  byClan.set_clan_id(MyPlayer::Get()->Public().clan_id());
  // A status below zero is a refusal. The spy is neither in the friendship nor in the clan.
  EXPECT_LT(spy.world.Ask(byID).status(), 0);
  EXPECT_LT(spy.world.Ask(byClan).status(), 0);
  Write(spy, byID.chat_id(), "Let me in");
  EXPECT_TRUE(mina.world.Heard<network::WriteChat>().empty());

  AnnounceInClan(TheServers().accounts, byClan.clan_id(), "Clan_Joined_F", "<b>Mina");
  // The answer to a join carries the chat's messages. The name is escaped when put into the
  // sentence, so its "<b>" shows as letters.
  EXPECT_EQ(mina.world.Ask(byClan).messages(0).text(), EscapeTags("<b>Mina") + " has joined the clan.");
}

TEST(Chat, TheChannelGoesOnAfterTheServersWereAway) {
  Session game;
  // The servers start again under a running session, and the channel has to be joined anew without
  // the player doing anything.
  game.StartServers();
  WaitFor("the channel", [] { return CountSent(network::JoinChat()) >= 2; }, 60);
  Pass(5);
  Company mina("Mina");
  Write(mina, JoinChannel(mina), "Back again");
  Sees("Chat/Closed/~Back again");
}

TEST(Chat, ATappedLineOpensTheMenuAndBlockingSilencesItsWriter) {
  Session game;
  Company mina("Mina");
  const int64_t channel = JoinChannel(mina);
  Write(mina, channel, "Buy gold");
  TapOn("Chat/Closed");
  TapOn("Lines/Line~Buy gold");
  TapOn("Popup_PlayerMenu/BlockPlayer");
  EXPECT_TRUE(FriendManager::Get().IsBanned(mina.ID()));
  Write(mina, channel, "Cheap");
  EXPECT_EQ(CountShown("Lines/~Cheap"), 0);
  // Blocking oneself is refused by the server.
  EXPECT_LT(Ask(About<network::BanPlayer>(MyPlayer::Get()->ID())).status(), 0);
}

TEST(Chat, AnnouncementsAndFindsShow) {
  Session game;
  network::SendCenterLabel label;
  label.set_text("The festival begins");
  label.set_type(CenterLabelType::CHAT_ONLY);
  Push(label);
  Sees("Chat/Closed/~The festival begins");

  network::ShowGotItems got;
  got.set_show_log(true);
  got.set_show_popup(false);
  got.add_items()->set_data_id(50702);
  got.mutable_items(0)->set_count(3);
  got.set_inventory_full(true);
  // Twenty equal finds are pushed, each with a full inventory. The log shows eight lines of each
  // kind and not all twenty.
  for (int i = 0; i < 20; i++) Push(got);
  EXPECT_EQ(CountShown("ItemLog/~+3 Drop of Ink"), 8);
  EXPECT_EQ(CountShown("ItemLog/~" + L("ShowLog_InventoryFull")), 8);
}

TEST(Chat, FindsStandBesideTheTasksOnAPhonesSide) {
  Session game({.map = reedBank});
  Resize(1560, 720);
  network::ShowGotItems got;
  got.set_show_log(true);
  got.add_items()->set_data_id(50702);
  for (int i = 0; i < 16; i++) Push(got);
  Pass(0.1);
  const std::vector<Drawable*> lines = Sees("ItemLog").AllInChildren<Drawable>();
  // Makes sure there are lines to compare, since an empty log would cover nothing and pass.
  EXPECT_GE(lines.size(), 16u);
  for (Drawable* task : Sees("Hud/Tasks").AllInChildren<Drawable>()) {
    const Rect place = task->node->GlobalRect();
    auto covers = [&](Drawable* line) { return line->node->GlobalRect().Overlaps(place); };
    // Tasks that are not active take no room on the screen and may be overlapped.
    EXPECT_FALSE(task->node->IsActive() && std::ranges::any_of(lines, covers)) << PathOf(*task->node);
  }
}

TEST(Chat, TheManagerKeepsEachKindInItsPlace) {
  Session game({.as = "beginner"});
  ChatManager& chats = ChatManager::Get();
  network::TChat record;
  record.set_id(900);
  record.set_sender_id(MyPlayer::Get()->ID());
  record.set_target_id(77);
  record.set_target_name("Mina");
  record.set_read_id(5);
  ChatPtr direct = chats.GetOrUpdateChat(record);
  // The second record has the same id but no name and a lower read id, 0 after 5. The same chat
  // must come back with "Mina" and 5 kept.
  record.clear_target_name();
  record.set_read_id(0);
  EXPECT_EQ(chats.GetOrUpdateChat(record), direct);
  EXPECT_EQ(std::pair(direct->name, direct->readID), std::pair(std::string("Mina"), int64_t(5)));

  network::WriteChat unknown;
  unknown.set_chat_id(901);
  unknown.set_chat_type(network::TChat::Clan);
  Push(unknown);
  // A line for a chat the manager does not know creates none. It only raises the count of unknown
  // messages.
  EXPECT_FALSE(chats.GetChat(901));
  EXPECT_EQ(chats.newUnknownMessages, 1);

  ChatPtr ofServer;
  // The callback fills ofServer by reference when the answer comes, so the test waits for it
  // before looking inside.
  chats.RequestJoinEdgeServerChat(Connections::Get().edgeServerID,
                                  {nullptr, [&](const ChatPtr& one) { ofServer = one; }});
  WaitFor("the chat", [&] { return bool(ofServer); });
  EXPECT_EQ(chats.GetEdgeChat(), ofServer);
  EXPECT_EQ(ofServer->messages[0]->senderName, "GM");
  chats.CloseChat(ofServer->id);
  WaitFor("its end", [&] { return !chats.GetEdgeChat(); });
  chats.RequestLeaveChats(true);
  Pass(0.5);
  // Leaving drops the direct chat without sending the game into loading, and there is a room chat
  // afterwards.
  EXPECT_FALSE(chats.GetChat(900) || GameManager::Get().IsLoading());
  EXPECT_TRUE(chats.GetRoomChat());
}

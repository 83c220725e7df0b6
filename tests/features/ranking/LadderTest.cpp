#include "core/ItemIDs.h"
#include "core/RoomMode.h"
#include "data/GameData.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceManager.h"
#include "engine/stage/Stage.h"
#include "features/ranking/RankingRules.h"
#include "features/ranking/ladder/LadderParts.h"
#include "features/ranking/teams/TeamRules.h"
#include "game/tour/LadderSteps.h"
#include "net/PushHandlers.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/packet.pb.h"
#include "net/messages/progress.pb.h"
#include "net/messages/rankings.pb.h"
#include "net/messages/rooms.pb.h"
#include "server/LocalServers.h"
#include "server/edge/RoomRun.h"
#include "server/model/Levels.h"
#include "server/world/ranking/Ladder.h"
#include "shell/Ask.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "tests/Playing.h"
#include "units/controls/FieldButtons.h"
#include "world/GameContainer.h"

namespace {

constexpr const char* duelist = "veteran+duelist";
constexpr int duelistPoints = 1094;

std::vector<int64_t> Entries(const TeamList& list) { return {list.begin(), list.end()}; }

network::TMatch LatestMatchOf(int64_t playerID) {
  network::GetMatches request;
  request.set_mode(RoomMode::RANK_HONOR);
  request.set_player_id(playerID);
  return Ask(request).matches().at(0);
}

TEST(LadderRules, TeamsArePaddedAndHoldNothingTwice) {
  Team team;
  team.add_avatar_item_ids(7);
  team = Padded(team);
  TeamList& list = *team.mutable_avatar_item_ids();
  EXPECT_FALSE(HasAllCharacters(team));
  PlaceInSlot(list, FirstEmptySlot(list), 8);
  PlaceInSlot(list, FirstEmptySlot(list), 9);
  EXPECT_TRUE(HasAllCharacters(team));
  PlaceInSlot(list, 0, 9);
  EXPECT_EQ(Entries(list), (std::vector<int64_t>{9, 8, 7}));
  ToggleInSlot(list, 1, 8);
  EXPECT_EQ(Entries(list), (std::vector<int64_t>{9, 0, 7}));

  team.mutable_weapons(1)->set_weapon_item_ids(2, 20);
  team.set_combat_pet_weapon_item_id(21);
  EXPECT_EQ(WhyNotCarried(team, 1, 20), "");
  EXPECT_EQ(WhyNotCarried(team, 0, 20), "Popup_RankHonor_Pet_Content_Failed_AlreadyEquipped");
  EXPECT_EQ(WhyNotCarried(team, 0, 21), "Popup_RankHonor_Weapon_Content_Failed_AlreadyEquipped");
}

TEST(LadderRules, EditorsListWhatIsOwnedFirst) {
  Session game({.as = "beginner"});
  const std::vector<const ResourceItem*> before = ListCharacters();
  const int last = before.back()->id;
  EXPECT_EQ(ResourceItem::Get(last)->parentID, last) << "looks are no characters";
  EXPECT_FALSE(MyPlayer::Get()->GetItemByDataID(last));
  Give(last, 1);
  Pass(0.2);
  EXPECT_EQ(ListCharacters()[0]->id, last);
  for (bool isUltimate : {false, true}) {
    for (const ResourceItem* weapon : ListWeapons(isUltimate)) EXPECT_EQ(weapon->grade == 7, isUltimate) << weapon->id;
  }
  const ResourceItem* weapon = ListWeapons(false).back();
  const auto usual = std::exchange(const_cast<ResourceItem*>(weapon)->order, 1);
  EXPECT_EQ(ListWeapons(false)[0], weapon);
  const_cast<ResourceItem*>(weapon)->order = usual;
}

TEST(LadderRules, ADotTellsOfAnotherTierOnly) {
  Session game({.as = duelist});
  for (auto [seen, isOther] : {std::pair(0, false), {duelistPoints + 1, false}, {2500, true}}) {
    Ladder::LastCheckRankPoint.Set(seen);
    EXPECT_EQ(Ladder::CheckTierChange(), isOther) << seen;
  }
  EXPECT_TRUE(IsOtherTier(duelistPoints, 2500));
  EXPECT_FALSE(RequestFor(*Ladder::Board()).day()) << "which asks for a season that is over";
}

TEST(LadderRules, SearchesGetDearerUpToTheirCapAndThenFree) {
  Session game({.as = duelist});
  for (int price : {0, 10, 20, 30, 40, 50, 50}) {
    EXPECT_EQ(Ladder::SearchPrice(), price);
    const int64_t before = Owned(ItemIDs::RUBY);
    Ask(network::GetRankHonorOpponent());
    EXPECT_EQ(before - Owned(ItemIDs::RUBY), price);
  }
  Pass(21);
  EXPECT_EQ(Ladder::SearchPrice(), 0);
}

TEST(LadderRules, PointsAreNewOnceAndStreaksHaveTheirColours) {
  Session game({.as = duelist});
  const int season = DuelLadder::Season().number;
  const struct {
    int seen, ofSeason, now;
    PointNews news;
    int seenAfter;
  } cases[] = {{0, 1, 1094, PointNews::PLACEMENT, 1094},              // the first look
               {1500, season - 1, 1094, PointNews::PLACEMENT, 1094},  // a new season
               {1094, season, 1094, PointNews::NONE, 1094},
               {1064, season, 1094, PointNews::COUNT, 1064},  // whoever counts notes them
               {1064, season, 0, PointNews::NONE, 0}};
  for (auto& one : cases) {
    Ladder::LastCheckRankPoint.Set(one.seen);
    Ladder::LastCheckRankSeason.Set(one.ofSeason);
    MyAccount().Player().mutable_public_()->set_rank_point(one.now);
    Pass(0.2);
    EXPECT_EQ(TakePointNews(), one.news) << one.seen;
    EXPECT_EQ(Ladder::LastCheckRankPoint.Get(), one.seenAfter) << one.seen;
  }
  for (auto [streak, bottom] :
       {std::pair(10, "#FFC312"), {9, "#FF0008"}, {6, "#FF0008"}, {4, "#A61B6E"}, {2, "#2396FF"}, {1, "#000000"}}) {
    Color wanted;
    ReadText(bottom, wanted);
    EXPECT_EQ(GetWinStreaksColor(streak).bottom, wanted) << streak;
  }
}

TEST(Ladder, LetsInWhoHasAWholeTeamAndMeetsOnlySuch) {
  Session game({.as = "beginner"});
  EXPECT_EQ(GameData::Get().GetInt("Popup_RankHonor_Requirement_MinAvatar", 0), teamSize);
  constexpr int moss = 2300200, firstLevel = 20;
  auto isRefused = [] {
    OpenLink("Popup_RankHonor");
    Pass(0.2);
    const bool isSo = CountShown("Popup_Alert/~with 3 characters") > 0;
    CloseScreens();
    return isSo;
  };
  RaiseTo(MyAccount(), firstLevel);
  EXPECT_TRUE(isRefused());
  Give(moss, 1);
  EXPECT_FALSE(isRefused());
  for (const ResourceItem* weapon : ListWeapons(false) | std::views::take(9)) Give(weapon->id, 1);
  MakeDuelist(MyAccount());
  for (int i = 0; i < 5; i++) EXPECT_GE(Ask(network::GetRankHonorOpponent()).opponent().public_().level(), firstLevel);
}

TEST(Ladder, KeepsTeamsThatAreOwnedAndNothingOnAnEmptyRequest) {
  Session game({.as = duelist});
  const std::string before = TeamOf(MyAccount(), defenseTeam).SerializeAsString();
  network::SetRankHonorPreset request;
  EXPECT_TRUE(StatusCode::IsSuccess(Ask(request).status()));
  Team& team = *request.mutable_preset() = Ladder::MyTeam(defenseTeam);
  for (int64_t id : {team.avatar_item_ids(1), team.weapons(0).weapon_item_ids(0), int64_t(987654321)}) {
    team.set_avatar_item_ids(0, id);
    EXPECT_FALSE(StatusCode::IsSuccess(Ask(request).status()));
  }
  EXPECT_EQ(TeamOf(MyAccount(), defenseTeam).SerializeAsString(), before);

  Team& saved = *MyAccount().Player().mutable_private_()->mutable_rank_honor_presets(1);
  saved.set_clothes_item_ids(0, 987654321);
  network::TItem& givenUp = *MyAccount().FindItem(saved.weapons(0).weapon_item_ids(0));
  givenUp.clear_count();
  givenUp.clear_level();
  Pass(0.2);
  request.set_idx(1);
  team = Ladder::MyTeam(1);  // without what is gone
  EXPECT_TRUE(StatusCode::IsSuccess(Ask(request).status()));

  request.set_idx(2);
  request.mutable_preset()->Clear();
  Ask(request);
  EXPECT_TRUE(Ladder::ShowGuide().offence);  // one of the three is enough
}

TEST(Ladder, ATeamThatIsSavedAsItWasMakesNobodyWaitLong) {
  Session game({.as = duelist});
  network::SetRankHonorPreset request;
  request.set_idx(1);
  *request.mutable_preset() = Ladder::MyTeam(1);
  int saved = 0;
  for (int i = 1; i <= 2; i++) {
    Load(nullptr, request, [&](auto&) { saved++; });
    Pass(0.7);
    EXPECT_EQ(saved, i);
  }
}

TEST(Ladder, KeepsAnEditedTeamAlsoWhenAllScreensClose) {
  Session game({.as = duelist});
  OpenLink("Popup_RankHonor");
  TapOn("Popup_RankTierResult/OK");
  TapOn("Pages/~Attack");
  TapOn("Member1/Character/Cell_Item");
  GameManager::Get().HideAllPopups();  // as when a duel begins
  Pass(0.5);
  EXPECT_EQ(CountSent(network::SetRankHonorPreset()), 1);
}

// Also beside servers that tell only later what was saved
TEST(Ladder, WhoGoesOnEditingAtOnceLosesNoChange) {
  Session game({.as = duelist, .line = {.isPlain = true}});
  OpenLink("Popup_RankHonor");
  TapOn("Popup_RankTierResult/OK");
  TapOn("Pages/~Attack");
  for (const char* reset : {"ResetEquipment", "ResetPet"}) {
    TapOn(reset);
    TapOn("Popup_Alert/Yes");
  }
  Pass(2);
  const Team team = Ladder::MyTeam(1);
  EXPECT_EQ(team.clothes_item_ids(0), 0);
  EXPECT_EQ(team.pet_item_id(), 0);
}

TEST(Ladder, GuideGoesOnOnlyAfterASave) {
  Session game;
  OpenLink("Popup_RankHonor");
  EndTalk();
  TapOn("GuideConfirm");
  EndTalk();
  FillTeam();
  EXPECT_EQ(CountSent(network::SetRankHonorPreset()), 0);
  TapOn("GuideConfirm");
  EndTalk();
  EXPECT_EQ(CountSent(network::SetRankHonorPreset()), 3);
  TapOn("CopyOffence");
  TapOn("Popup_Alert/Yes");
  RefuseNext(network::SetRankHonorPreset());
  TapOn("GuideConfirm");
  TapOn("Popup_Alert/~OK");
  EXPECT_EQ(CountShown("Popup_Dialog2"), 0);
  TapOn("GuideConfirm");
  EndTalk();
  Sees("Popup_RankTierResult/~Taper (1000)");
}

TEST(Ladder, AGuideThatIsDueAsksWhoLeaves) {
  Session game;
  OpenLink("Popup_RankHonor");
  EndTalk();
  PressBack();
  Sees("Popup_Alert/~Leave now?");
  TapOn("Popup_Alert/Yes");
  SeesNoMore("Popup_RankHonor");
}

TEST(Ladder, ShowsARefusedPurchaseAndSellsAMissingCharacter) {
  Session game({.as = "beginner"});
  Give(ItemIDs::RUBY, 5000);
  OpenLink("Popup_RankHonor");
  TapOn("Popup_Alert/~OK");  // too early
  OpenLink("Popup_RankHonor_Character");
  RefuseNext(network::BuyCashItem());
  for (int i = 0; i < 2; i++) {
    TapOn("Characters/Row~Moss/Shop");
    TapOn("Popup_BuyItem_Avatar/OK");
    if (i == 0) TapOn("Popup_Alert/~OK");
  }
  EXPECT_EQ(Owned(2300200), 1);
}

TEST(Ladder, RefusedRoomWakesTheButtons) {
  Session game({.as = duelist});
  OpenLadder();
  TapOn("Popup_RankHonor/Match");
  RefuseNext(network::CreateRoom());
  TapOn("Popup_RankHonor_Matching/Battle");
  Pass(0.5);
  EXPECT_EQ(CountShown("Popup_Alert"), 0);
  TapOn("Popup_RankHonor_Matching/Reroll");
  TapOn("Popup_RankHonor_Matching/Battle");
  Sees("SelectSkill/Begin");
}

TEST(Ladder, WhoPaysForAnotherOpponentGetsAnother) {
  Session game({.as = duelist});
  OpenLadder();
  TapOn("Popup_RankHonor/Match");
  for (int i = 0; i < 6; i++) {
    const std::string before = TextOf("Popup_RankHonor_Matching/Player");
    TapOn("Popup_RankHonor_Matching/Reroll");
    Pass(0.5);
    EXPECT_NE(TextOf("Popup_RankHonor_Matching/Player"), before);
  }
}

TEST(Ladder, AMatchGoesOnWhenReplyAndLineAreLostOnTheWayToTheCourt) {
  constexpr int leaving = 1, loading = 4, arriving = 20;
  for (int frames : {leaving, loading, arriving}) {
    Session game({.as = duelist});
    OpenLadder();
    TapOn("Popup_RankHonor/Match");
    LoseNextReply(network::CreateRoom());
    Sees("Popup_RankHonor_Matching/Battle").Get<Button>()->onClick();
    for (int i = 0; i < frames; i++) game.Frame();
    EdgeClient::Get().Close();
    WaitForState(RoomState::PLAYING, 40);
    EXPECT_EQ(CountShown("Popup_Loading"), 0) << frames;
    EXPECT_EQ(CountShown("Popup_RoomMode_RankHonor"), 1) << frames;
  }
}

TEST(Ladder, MatchIsDecidedByTheFightAndMovesBothPlayers) {
  Session game({.as = duelist});
  const int64_t tickets = Owned(courtTicket), drums = Owned(warDrum);
  OpenLadder();
  EnterMatch();
  Sees("Popup_RoomMode_RankHonor/Timer~1:00");
  TapOn("SelectSkill/Skill#1");
  TapOn("SelectSkill/Begin");
  WaitForState(RoomState::PLAYING);
  TapOn("ShotSkill");
  Pass(0.5);
  MyServerRoom().run->SetTimer(75);
  Pass(0.2);
  EXPECT_EQ(TextOf("Popup_RoomMode_RankHonor/Timer"), "1:15");
  WaitForState(RoomState::ENDED, 90);
  const network::TRoom& room = *MyServerRoom().record;
  EXPECT_EQ(room.mode_variables().score(), 100);  // a veteran against beginners
  const network::TMatch match = LatestMatchOf(room.opponent_player_id());
  EXPECT_EQ(match.away_player_rank_point(), duelistPoints + 30);
  EXPECT_LT(match.home_player_rank_point(), match.home_player_prev_rank_point());
  EXPECT_EQ(Owned(courtTicket), tickets - 1);
  EXPECT_EQ(Owned(warDrum), drums - 1);
  EXPECT_EQ(CountSent(network::StartGame()), 1);
  EXPECT_TRUE(Ladder::CheckRewardAvailable());
  for (auto* goal : ResourceManager::Get().GetAchievementsByEventID(DuelLadder::Season().row->eventID)) {
    network::GetAchievementReward claim;
    claim.set_id(goal->id);
    if (MyPlayer::Get()->IsAchievementCompleted(goal->id)) Ask(claim);
  }
  Pass(0.2);
  EXPECT_FALSE(Ladder::CheckRewardAvailable());
}

TEST(Ladder, TheMatchShowsItsScoreItsRageTimeAndWhoHoldsThePoint) {
  Session game({.as = duelist});
  const std::string overlay = "Popup_RoomMode_RankHonor/";
  OpenLadder();
  EnterMatch();
  TapOn("SelectSkill/Begin");
  WaitForState(RoomState::PLAYING);
  EXPECT_EQ(TextOf(overlay + "State"), "The point is free");
  EXPECT_EQ(Sees(overlay + "Rage").opacity, 0);
  for (MovableUnit* one : GameContainer::Get()->Units()) {
    EdgeUnit& unit = *MyServerRoom().Find(one->ID());
    if (unit.nature.team == Constants::TeamTag::TEAM_HOME) unit.record->set_dead(true);
  }
  WaitFor("the point", [&] { return TextOf(overlay + "State") == "Your team holds the point"; }, 60);
  WaitFor("a lead", [] { return MyServerRoom().record->mode_variables().score() >= 40; }, 60);
  Pass(1);
  const float handle = Sees(overlay + "Handle").AnchorMin().x;
  EXPECT_GT(handle, 0);
  EXPECT_LT(handle, 0.35f);  // towards the opponent
  MyServerRoom().run->SetTimer(2);
  Pass(0.5);
  EXPECT_GT(Sees(overlay + "Rage").opacity, 0);
  WaitForState(RoomState::WILL_ENDED);
  EXPECT_EQ(TextOf(overlay + "Timer"), "00:00");
}

TEST(Ladder, TheStrongerDefenceWinsAndLeavingLoses) {
  Session game({.as = duelist});
  SetRankPoint(MyAccount(), 2500);
  MyAccount().Player().mutable_private_()->mutable_rank_honor_presets(1)->clear_weapons();  // whoever is drawn
  Pass(0.2);
  OpenLadder();
  EnterMatch();
  WaitForState(RoomState::ENDED, 90);
  const int64_t myID = MyPlayer::Get()->ID();
  EXPECT_EQ(LatestMatchOf(myID).away_player_rank_point(), 2480);
  Sees("Popup_GameResult_Rank/Lose");
  Pass(5);
  TapOn("Popup_GameResult_Rank/Town");
  ArrivesIn(MapIDs::LOBBY);
  EnterMatch();
  WaitForState(RoomState::PLAYING);
  GoTo(MapIDs::LOBBY);
  EXPECT_EQ(LatestMatchOf(myID).away_player_rank_point(), 2460);
}

TEST(Ladder, AMatchThatGivesWayToAnotherIsLost) {
  Session game({.as = duelist});
  OpenLadder();
  EnterMatch();
  TapOn("SelectSkill/Begin");
  WaitForState(RoomState::PLAYING);
  const EdgeRoom* first = &MyServerRoom();
  network::CreateRoom again;
  again.set_map_id(MapIDs::RANK_HONOR);
  again.set_opponent_player_id(first->record->opponent_player_id());
  *again.mutable_my_preset_detail() = ItemsOf(MyAccount(), TeamOf(MyAccount(), 0));
  EdgeClient::Get().SendPacket(again);
  WaitFor("the other match", [&] { return &MyServerRoom() != first; });
  EdgeClient::Get().SendPacket(network::StartGame());
  WaitForState(RoomState::PLAYING);
  GoTo(MapIDs::LOBBY);
  EXPECT_EQ(LatestMatchOf(MyPlayer::Get()->ID()).away_player_rank_point(), duelistPoints - 20);
}

TEST(Ladder, AutomaticMatchesReturnOnceAndEndWithTheTickets) {
  Session game({.as = duelist});
  Give(courtTicket, 2 - Owned(courtTicket));
  OpenLadder();
  TapOn("Popup_RankHonor/AutoMode");
  TapOn("Popup_RankHonor/Match");
  const int joins = CountSent(network::JoinRoom());
  EndMatch(false);
  Pass(5.7);
  Sees("Popup_GameResult_Rank/Town").Get<Button>()->onClick();  // just before it goes by itself
  ArrivesIn(MapIDs::LOBBY);
  EXPECT_EQ(CountSent(network::JoinRoom()), joins + 1);
  EndMatch(false);
  TapOn("Popup_Alert/~OK");
  EXPECT_FALSE(Ladder::autoMode);
}

TEST(Ladder, AutomaticMatchWaitsForAnotherOpponentOnItsWay) {
  Session game({.as = duelist});
  OpenLadder();
  TapOn("Popup_RankHonor/AutoMode");
  TapOn("Popup_RankHonor/Match");
  LoseNextReply(network::GetRankHonorOpponent());
  TapOn("Popup_RankHonor_Matching/Reroll");
  Pass(6);
  EXPECT_EQ(CountSent(network::CreateRoom()), 0);
  Pass(replyTimeOut);
  Sees("SelectSkill/Begin");
}

TEST(Ladder, AutomaticMatchWaitsForWhoIsAboutToLeave) {
  Session game({.as = duelist});
  OpenLadder();
  TapOn("Popup_RankHonor/AutoMode");
  TapOn("Popup_RankHonor/Match");
  const int created = CountSent(network::CreateRoom());
  TapOn("Popup_RankHonor_Matching/Close");
  Pass(6);
  EXPECT_EQ(CountSent(network::CreateRoom()), created);
  TapOn("Popup_Alert/No");
  Sees("SelectSkill/Begin");
}

TEST(Ladder, WhoSignsInNextBeginsNoAutomaticMatch) {
  for (int player = 0; player < 2; player++) {
    Session game;
    EXPECT_FALSE(Ladder::autoMode);
    Ladder::autoMode = true;
  }
}

TEST(Ladder, DailyRewardIsTakenOnceADay) {
  Session game({.as = duelist});
  OpenLadder();
  TapOn("Popup_RankHonor/DailyReward");
  const int64_t before = Owned(ItemIDs::RANK_HONOR_TOKEN);
  *UseItemButton::CooldownAt = worldClock.ServerTime() + 2;
  TapOn("Popup_RankHonor_DailyReward/Yes");
  SeesNoMore("Popup_RankHonor_DailyReward");
  EXPECT_EQ(Owned(ItemIDs::RANK_HONOR_TOKEN), before) << "not now";
  Pass(2);
  TapOn("Popup_RankHonor/DailyReward");
  TapOn("Popup_RankHonor_DailyReward/Yes");
  EXPECT_EQ(Owned(ItemIDs::RANK_HONOR_TOKEN), before + 20);
  network::UseCashItem again;
  again.set_item_data_id(ItemIDs::RANK_HONOR_DAILY_REWARD);
  EXPECT_FALSE(StatusCode::IsSuccess(Ask(again).status()));
}

TEST(Ladder, ResidentsTryADefenceEachDay) {
  Session game({.as = duelist});
  SkipTime(oneDay);
  const int64_t myID = MyPlayer::Get()->ID();
  const network::TMatch match = LatestMatchOf(myID);
  EXPECT_EQ(match.home_player_id(), myID);
  EXPECT_NE(match.home_player_rank_point(), match.home_player_prev_rank_point());
  EXPECT_EQ(match.home_player_rank_point(), Ladder::RankPoint());
}

TEST(Ladder, AMatchIsSeenAlsoWhenThePhoneIsTurned) {
  constexpr float nearlyOut = 100;
  Session game({.as = duelist});
  OpenLadder();
  EnterMatch();
  for (auto [width, height] : {std::pair{720, 1280}, {1280, 720}}) {
    Resize(width, height);
    Pass(0.5);
    EXPECT_LT(Sees("HudFrame/Buttons").GlobalRect().Max().y, TheScreen().SafeArea().y + nearlyOut) << width;
  }
}

TEST(Ladder, SeasonEndsWithItsRewardsAndEveryTierScreenCloses) {
  Session game({.as = duelist});
  const int64_t before = Owned(ItemIDs::RANK_HONOR_TOKEN);
  SkipTime(14 * oneDay);
  Sees("Popup_RankTierResult/~Season 1 has ended");
  Sees("Popup_RankTierResult/~Taper (Rank");
  EXPECT_GT(Owned(ItemIDs::RANK_HONOR_TOKEN), before + 150);
  EXPECT_FALSE(GetCountdownTarget(*ResourceItem::Get(2600005))) << "the board has ended, too";
  CloseScreens();
  SkipTime(oneDay);
  OpenLink("Popup_RankHonor");
  Sees("Popup_RankTierResult/~Your tier in season 2");
  TapOn("Popup_RankTierResult/OK");

  network::ShowRankTierChanged change;
  change.set_new_tier_id(ItemIDs::RANK_TIER_0 + 1);
  PushHandlers::Handle(Utility::MakePacket(change));
  TapOn("Popup_RankTierResult/OK");
  SeesNoMore("Popup_RankTierResult");
}

}  // namespace

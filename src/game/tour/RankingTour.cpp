#include <fmt/format.h>

#include "core/ItemIDs.h"
#include "core/RoomMode.h"
#include "features/ranking/ladder/LadderParts.h"
#include "game/autoplay/SignInAtOnce.h"
#include "game/tour/LadderSteps.h"
#include "game/tour/Tour.h"
#include "net/Client.h"
#include "net/messages/account.pb.h"
#include "net/messages/rankings.pb.h"
#include "net/messages/rooms.pb.h"
#include "server/edge/RoomRun.h"
#include "server/world/ranking/Ladder.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/Connections.h"

SAMPLE(Popup_RankRewardInfo) { OpenLink("Popup_RankRewardInfo:2600003"); }

ROAD(Boards) {
  TapOn("Hud/~Ranking");
  Sees("Rows/Cell_Ranking");
  TakePicture("board-power");
  TapOn("Boards/~This week");
  TakePicture("board-week");
  TapOn("Popup_Ranking/RewardInfo");
  TakePicture("board-rewards");
  PressBack();
  TapOn("Boards/~Tower");
  TakePicture("board-tower");
  TapOn("Rows/Cell_Ranking");
  Sees("Popup_PlayerInfo");
  PressBack();
  TapOn("Boards/~Clans");
  TakePicture("board-clans");
  TapOn("Rows/Cell_Ranking");
  Sees("Popup_ClanInfo");
  for (auto [board, name] : {std::pair("2000001", "board-swiftest"),
                             {"104", "board-boss"},
                             {"402", "board-conquest"},
                             {"504", "board-event"}}) {
    CloseScreens();
    OpenLink(std::string("Popup_Ranking:") + board);
    TakePicture(name);
  }
}

// --- The ladder

void OpenLadder() {
  OpenLink("Popup_RankHonor");
  TapOn("Popup_RankTierResult/OK");
}

void EndTalk() {
  Sees("Popup_Dialog2");
  Pass(0.5);
  while (GameManager::Get().GetPopup("Popup_Dialog2")) {
    TapOn("Popup_Dialog2");
    Pass(0.5);
  }
}

void FillTeam() {
  TapOn("Member0/Character/Cell_Item");
  for (int i = 1; i <= 3; i++) TapOn(fmt::format("Characters/Row#{}/Pick", i));
  TapOn("Popup_RankHonor_Character/Done");
  TapOn("Member0/Weapon0/Cell_Card");
  for (int i = 1; i <= 9; i++) {
    TapOn(fmt::format("Weapons/Weapon#{}", i));
    TapOn("Guide/OK");
    if (i % 3 == 0) TapOn("Popup_RankHonor_Weapon/Next");
  }
  TapOn("Popup_RankHonor_Weapon/Done");
}

void EnterMatch() {
  TapOn("Popup_RankHonor/Match");
  TapOn("Popup_RankHonor_Matching/Battle");
  Sees("SelectSkill/Begin");
}

void AwaitResult() {
  WaitForState(RoomState::ENDED, 90);
  Pass(4);
}

void EndMatch(bool hasWon) {
  WaitForState(RoomState::PLAYING);
  MyServerRoom().run->End(hasWon ? Constants::TeamTag::TEAM_AWAY : Constants::TeamTag::TEAM_HOME);
  Sees("Popup_GameResult_Rank");
}

SAMPLE(Popup_RankTierResult) { ShowPlacement(1000, 1); }

static void MeetOpponent() {
  MakeDuelist(MyAccount());
  AwaitNews();
  Ask(network::GetRankHonorOpponent());
}

static void MeetOnCourt() {
  MeetOpponent();
  TapOn("Popup_RankHonor_Matching/Battle");
  Sees("SelectSkill/Begin");
}

SAMPLE(Popup_RankHonor_Matching) { MeetOpponent(); }
SAMPLE(Popup_RoomMode_RankHonor) { MeetOnCourt(); }
SAMPLE(Popup_GameResult_Rank) {
  MeetOnCourt();
  TapOn("SelectSkill/Begin");
  EndMatch(false);
}

ROAD(LadderTeams, .as = "veteran+smith") {
  TapOn("Hud/Menu");
  TapOn("Popup_LobbyMenu/RankHonor");
  EndTalk();
  TakePicture("ladder-guide");
  FillTeam();
  TapOn("GuideConfirm");
  EndTalk();
  TapOn("CopyOffence");
  TapOn("Popup_Alert/Yes");
  TakePicture("ladder-defence");
  TapOn("GuideConfirm");
  EndTalk();
  TakePicture("ladder-placement", 1.2);
  TapOn("Popup_RankTierResult/OK");

  TapOn("Pages/~Attack");
  TapOn("Member1/Character/Cell_Item");
  TakePicture("ladder-characters");
  PressBack();
  TapOn("Member1/Weapon0/Cell_Card");
  TakePicture("ladder-weapons");
  TapOn("Weapons/Weapon#11");
  TakePicture("ladder-weapon-placing");
  TapOn("Guide/OK");
  PressBack();
  TapOn("Member0/Gear/Cell_Equipment");
  TapOn("Pieces/Piece#12");
  TapOn("Guide/OK");
  TakePicture("ladder-gear");
  TapOn("Pieces/Piece#13");
  TapOn("Popup_RankHonor_Equipment/Slot0");
  TakePicture("ladder-gear-placing");
  TapOn("Guide/Cancel");
  PressBack();
  for (const char* pet : {"SupportPet", "CombatPet"}) {
    TapOn(fmt::format("Slots/{}/Cell_Pet", pet));
    TakePicture(fmt::format("ladder-{}", pet));
    TapOn("Popup_RankHonor_Pet/Spawn");
  }
  TakePicture("ladder-offence");
  const Team team = Ladder::MyTeam(1);
  Expect(team.clothes_item_ids(0) > 0 && team.pet_item_id() > 0 && team.combat_pet_item_id() > 0, "all of it is saved");
}

static void SpendFirstWin() {
  const int64_t medals = Owned(ItemIDs::RANK_HONOR_TOKEN), drums = Owned(warDrum);
  TapOn("Popup_RankHonor/Event");
  TakePicture("ladder-goals");
  TapOn("Popup_Board_F2/GoalRow#1");
  Expect(Owned(ItemIDs::RANK_HONOR_TOKEN) > medals, "the first win is rewarded");
  CloseScreens();
  OpenLink("Popup_RankHonor");
  TapOn("Popup_RankHonor/Shop");
  TakePicture("ladder-shop");
  TapOn("OfferCell~War drum");
  TapOn("Popup_BuyItem/OK");
  Expect(Owned(warDrum) == drums + 1, "medals buy a drum");
  CloseScreens();
  OpenLink("Popup_RankHonor");
}

ROAD(LadderMatch, .as = "veteran+duelist") {
  SkipTime(oneDay);                 // the log begins with how the defence has fared
  SetRankPoint(MyAccount(), 1590);  // where the opponents stand a while, and a win is a new tier
  AwaitNews();
  OpenLadder();
  TakePicture("ladder");
  TapOn("Popup_RankHonor/Match");
  TakePicture("ladder-opponent");
  TapOn("Sides/~My team");
  TakePicture("ladder-my-team");
  TapOn("Popup_RankHonor_Matching/Battle");
  TapOn("SelectSkill/Skill#1");
  TakePicture("match-skills");
  TapOn("SelectSkill/Begin");
  WaitForState(RoomState::PLAYING);
  Pass(2);
  TapOn("ShotSkill");
  TakePicture("match", 1.5);
  WaitFor("a lead", [] { return MyServerRoom().run->Variables().score() > 3; }, 60);
  TakePicture("match-held", 1);
  AwaitResult();
  TakePicture("match-tier");
  TapOn("Popup_RankTierResult/OK");
  TakePicture("match-result", 2);
  TapOn("Popup_GameResult_Rank/Town");
  ArrivesIn(MapIDs::LOBBY);
  TapOn("Popup_RankTierResult/OK");  // the lobby counts the points up as well
  Sees("Popup_RankHonor/Match");
  Pass(1);
  SetRankPoint(MyAccount(), Ladder::RankPoint() + 9);  // the defence has held
  TakePicture("ladder-counting", 1);

  for (const char* door : {"Logs", "Skill", "Ranking", "DetailInfo", "TierInfo"}) {
    TapOn(fmt::format("Popup_RankHonor/{}", door));
    TakePicture(fmt::format("ladder-{}", door));
    PressBack();
  }
  SpendFirstWin();
  OpenLink("Popup_RankHonor_TierInfo:1");
  TakePicture("ladder-tier-rewards");
  PressBack();
  OpenLink("Popup_RankHonor_TierInfo:2");
  TakePicture("ladder-place-rewards");
  PressBack();
  TapOn("Popup_RankHonor/DailyReward");
  TakePicture("ladder-daily");
  TapOn("Popup_RankHonor_DailyReward/Yes");
  CloseScreens();
  OpenLink("Popup_Matching");
  TakePicture("ladder-searching");
  CloseScreens();
  SkipTime(13 * oneDay);
  Sees("~Season 1 has ended");
  TakePicture("ladder-season-end", 1.2);
  Expect(!MyPlayer::Get()->IsAchievementGotReward(firstWin), "the goals begin anew");
}

// The line, a reply and the game itself are lost, one after the other. None of them loses a match.
ROAD(LadderLines, .as = "veteran+duelist") {
  const int64_t tickets = Owned(courtTicket);
  const int points = Ladder::RankPoint();
  OpenLadder();
  EnterMatch();
  TapOn("SelectSkill/Skill#1");
  TapOn("SelectSkill/Begin");
  WaitForState(RoomState::PLAYING);
  const EdgeRoom* match = &MyServerRoom();
  for (Client* line : {static_cast<Client*>(&WorldClient::Get()), static_cast<Client*>(&EdgeClient::Get())}) {
    const int logins = CountSent(network::LoginEdge());
    line->Close();
    WaitFor("the line to come back", [&] { return CountSent(network::LoginEdge()) > logins; });
    ArrivesIn(MapIDs::RANK_HONOR);
    Sees("Popup_RoomMode_RankHonor/ShotSkill");
    Expect(&MyServerRoom() == match, "the match has gone on");
  }
  TakePicture("back-in-the-match", 1);
  AwaitResult();
  Expect(Ladder::RankPoint() > points, "the match is won");
  CloseScreens();
  GoTo(MapIDs::LOBBY);

  OpenLink("Popup_RankHonor");
  TapOn("Popup_RankTierResult/OK");
  TapOn("Popup_RankHonor/Match");
  LoseNextReply(network::CreateRoom());
  TapOn("Popup_RankHonor_Matching/Battle");
  TapOn("SelectSkill/Begin");
  WaitForState(RoomState::PLAYING);

  const std::string login = Connections::Get().accountID;
  SignOutAtOnce();
  Pass(60);
  SignInAtOnce(login);
  Sees("Popup_GameResult_Rank");
  TakePicture("result-of-who-was-away", 5);
  Expect(Owned(courtTicket) == tickets - 2, "two matches were paid for");
}

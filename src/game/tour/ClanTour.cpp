// Clans: finding and founding one, leading it, and its dungeons.
#include "core/ItemIDs.h"
#include "data/Localizer.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "features/clan/Clan.h"
#include "game/autoplay/Company.h"
#include "game/autoplay/Samples.h"
#include "game/tour/Raids.h"
#include "game/tour/Tour.h"
#include "server/edge/RoomRun.h"
#include "server/world/clan/Clans.h"
#include "shell/player/MyPlayer.h"

namespace {

constexpr int embers = 2700001, firstCave = 2700012, raidEasy = 2700021, firstEventMap = 2700041, snowBell = 2700054;
constexpr int raids = 2700020, foxHunt = 2700030, festival = 2700040, tree = 2700050;
constexpr int wishCandle = 2700011, boardOfClans = 2700304;

KeptClan& ResidentsClan() { return AllClans(MyAccount().accounts)[0]; }

void OpenAsMember(const std::string& link) {
  if (!ClanOf(MyAccount())) Enrol(MyAccount(), ResidentsClan());
  Clan::GetClan();
  WaitFor("the clan", [] { return bool(MyPlayer::Get()->TClan()); });
  AwaitNews();
  OpenLink(link);
}

std::string ItemName(int dataID) { return ResourceItem::Get(dataID)->name; }

void OpenHome() { TapOn("Hud/~" + L("Lobby_Clan")); }

void OpenDungeon(int mapID) {
  OpenHome();
  TapOn("Popup_Clan/Dungeons");
  TapOn("Popup_ClanContent/Dungeon~" + std::string(ResourceMap::Get(mapID)->name));
}

// The player has opened the room, starts it, and wins.
void PlayOut(int mapID) {
  ArrivesIn(mapID);
  TapOn("Panel_ModeManagerCommon/StartGame");
  FightToEnd();
  Sees("Popup_GameResult_Coop");
}

int64_t VariableOf(int varID) { return VariablesOf(MyAccount().accounts, ClanIDOf(MyAccount()))(varID); }

}  // namespace

SAMPLE(Popup_ClanInfo) { OpenLink("Popup_ClanInfo:" + std::to_string(ResidentsClan().record().id())); }
SAMPLE(Popup_ClanMembers) {
  OpenSample("Popup_ClanInfo");
  TapOn("Popup_ClanInfo/Members");
}
SAMPLE(Popup_ClanPermission) { OpenAsMember("Popup_ClanPermission:1000"); }
SAMPLE(Popup_Mihuking) { OpenAsMember("Popup_Mihuking:2700015"); }
SAMPLE(Popup_JoinClanBossRaidRoom) { OpenAsMember("Popup_JoinClanBossRaidRoom:2700020"); }
SAMPLE(Popup_JoinClanBossRaidRoom_SingleMap) { OpenAsMember("Popup_JoinClanBossRaidRoom_SingleMap:2700030"); }
SAMPLE(Popup_JoinClan2ndEvent) { OpenAsMember("Popup_JoinClan2ndEvent:2700040"); }
SAMPLE(Popup_JoinClanChristmas) { OpenAsMember("Popup_JoinClanChristmas:2700050"); }
SAMPLE(Popup_JoinClanChristmas_Info) {
  OpenAsMember("Popup_JoinClanChristmas:2700050");
  TapOn("Deco1");
}
SAMPLE(Popup_ClanStatInfo) {
  OpenAsMember("Popup_Clan");
  TapOn("Popup_Clan/Stats");
  TapOn("Tiers/Cell#7");  // the long table
}

ROAD(ClanSearch) {
  OpenHome();
  TakePicture("recommendations");
  TapOn("Clans/Cell_Clan~Moon Ferry");
  TapOn("Popup_ClanInfo/Join");
  TapOn("Popup_Alert/Yes");
  TapOn("Popup_Alert/OK");
  TakePicture("info");
  TapOn("Popup_ClanInfo/Members");
  TakePicture("its-members");
  PressBack();
  PressBack();
  TapOn("Popup_Clan/SentRequests");
  TakePicture("sent-requests");
  TapOn("Popup_ClanRequestList/RequestCancel");
  SeesNoMore("Popup_ClanRequestList/RequestCancel");
  PressBack();
  TapOn("Popup_Clan/Filter");
  TapOn("Popup_ClanFilter/Joinable");
  TakePicture("filter");
  TapOn("Popup_ClanFilter/OK");
  Sees("Clans/Cell_Clan~Ink and Ash");
  TapOn("Clans/Cell_Clan~Paper Cranes");
  TapOn("Popup_ClanInfo/Join");
  TapOn("Popup_Alert/Yes");
  TapOn("Popup_Clan/Attendance");
  TakePicture("attendance");
  TapOn("Popup_ClanAttendance/OK");
  Expect(Owned(ItemIDs::CLAN_TOKEN) > 0 && IsSwitchedOff("Popup_Clan/Attendance"), "the day's attendance");
  TakePicture("home-of-a-member");
  TapOn("Popup_Clan/Members");
  TapOn("TableMembers/Member~Wick");
  TapOn("Popup_PlayerMenu/LeaveClan");
  TapOn("Popup_Alert/Yes");
  TapOn("Popup_Clan/Create");
  Sees("Popup_Alert/~" + L(std::to_string(StatusCode::CLAN_24H_RESTRICTION)));
}

ROAD(ClanFounding) {
  OpenHome();
  TapOn("Popup_Clan/Create");
  TypeInto("InputName", "Night Owls");
  TypeInto("InputDesc", "We hunt when the lamps are lit.");
  TakePicture("founding");
  TapOn("Popup_CreateClan/Create");
  Sees("Popup_Clan/~Night Owls");
  TapOn("Popup_Clan/NoticeEdit");
  TypeInto("InputNotice", "Tea   at nine.");
  TapOn("Popup_Clan/ClanCard");
  Expect(MyClan(MyAccount()).record().notice() == "Tea at nine.", "the notice");
  TakePicture("own-info");
  TapOn("Popup_ClanInfo/Edit");
  TapOn("Popup_CreateClan/Logo");
  TakePicture("emblems");
  PressBack();
  PressBack();
  TapOn("Popup_ClanInfo/Destroy");
  TapOn("Popup_Alert/Yes");
  Sees("Popup_Clan/Create");
}

ROAD(ClanMaster, .as = "veteran+clanMaster") {
  Company mina("Mina");
  network::JoinClan request;
  request.set_id(ClanIDOf(MyAccount()));
  mina.world.Ask(request);
  OpenHome();
  TakePicture("home");
  TapOn("Popup_Clan/Members");
  TakePicture("members");
  TapOn("BarMembers/Requests");
  TakePicture("requests");
  TapOn("TableRequest/Member~Mina/Allow");
  SeesNoMore("TableRequest/Member~Mina");
  TapOn("BarMembers/Contribution");
  TakePicture("contribution");
  TapOn("BarMembers/Scores");
  TapOn("BarScores/Weekly");
  TakePicture("raid-scores");

  TapOn("BarMembers/List");
  TapOn("TableMembers/Role~" + L("ClanRole_SubMaster") + "/Help");
  TapOn("Popup_ClanPermission/KickPlayer");
  TakePicture("permissions");
  TapOn("Popup_ClanPermission/OK");
  Expect(MyClan(MyAccount()).record().sub_master_permission() == 12, "the deputy's new right");
  TapOn("TableMembers/Member~Mina");
  TakePicture("menu");
  TapOn("Popup_PlayerMenu/SetClanRole");
  Expect(RoleOf(mina.account) == ClanRole::SUB_MASTER, "the promotion");
  Pass(1);  // the clan is asked for anew
  PressBack();

  TapOn("Popup_Clan/Stats");
  TakePicture("stats");
  const int stock = StockOf(MyClan(MyAccount()), embers).count();
  TapOn("Tiers/Cell#7");  // the long table
  TapOn("Popup_ClanStatInfo/LevelUp");
  Sees("Popup_ClanStatInfo/~+200");
  TakePicture("stat");
  Expect(StockOf(MyClan(MyAccount()), embers).count() < stock, "the price");
  PressBack();
  TapOn("Popup_Clan/Special");
  TapOn("Popup_Clan/LevelUp");
  TapOn("Popup_Alert/YesBuy");
  TakePicture("special-stats");
  PressBack();

  TapOn("Popup_Clan/Exchange");
  TakePicture("shop");
  const int64_t seals = Owned(ItemIDs::CLAN_TOKEN);
  TapOn("Offers/OfferCell#1");
  TakePicture("purchase");
  TapOn("Popup_BuyItem/OK");
  Expect(Owned(ItemIDs::CLAN_TOKEN) < seals, "the exchange");
  CloseScreens();
  OpenHome();
  TapOn("Popup_Clan/Shop");
  Sees("Popup_Shop/~" + ItemName(wishCandle));
  TakePicture("candles");
  PressBack();
  TapOn("Popup_Clan/Ranks");
  TakePicture("ranking");
  CloseScreens();
  OpenLink("Popup_Ranking");
  TapOn("Boards/~" + ItemName(boardOfClans));
  TakePicture("among-all-boards");
  TapOn("Rows/Cell_Ranking");
  Sees("Popup_ClanInfo");
}

ROAD(ClanConquest, .as = "veteran+clanMaster") {
  OpenHome();
  TapOn("Popup_Clan/Dungeons");
  TakePicture("dungeons");
  TapOn("Popup_ClanContent/Dungeon#1");
  TapOn("Popup_Mihuking/Map2");
  TakePicture("chain");
  TapOn("Popup_Mihuking/Create");
  PlayOut(firstCave);
  TakePicture("result", 1.5);
  Expect(VariableOf(firstCave) == 3, "the clan's step");
}

ROAD(ClanLantern, .as = "veteran+clanMaster") {
  constexpr int cellar = 2700011, hallOfLamps = 2700013;
  AdvanceClan(MyAccount(), cellar, 3);
  GoTo(hallOfLamps);
  TakePicture("waiting", 1);
  OpenLink("Popup_PartyInvite");
  Sees("Popup_PartyInvite");
  CloseScreens();
  TapOn("Panel_ModeManagerCommon/StartGame");
  Sees("ModeManagerMultiRaid/Guarded/~The Old Lantern");
  TakePicture("guarded", 4);
  WaitFor("the boss", [] { return MyServerRoom().run->bossID != 0; });
  TakePicture("boss", 0.5);
  FightToEnd();
  Sees("Popup_GameResult_Coop/Win");
  TakePicture("kept", 1.5);
}

ROAD(ClanRaids, .as = "veteran+clanMaster") {
  OpenDungeon(raids);
  TakePicture("raid");
  TapOn("Popup_JoinClanBossRaidRoom/Play");
  TapOn("Popup_Alert/Yes");
  PlayOut(raidEasy);
  GoTo(MapIDs::LOBBY);
  OpenDungeon(foxHunt);
  TakePicture("weekly-raid");
  TapOn("WeeklyGrade");
  Sees("~" + L("Popup_JoinClanBossRaidRoom_Rewards_Grade", 1));
  CloseScreens();
  OpenDungeon(festival);
  TakePicture("event");
  TapOn("Popup_JoinClan2ndEvent/Play");
  PlayOut(firstEventMap);
}

ROAD(ClanTree, .as = "veteran+clanMaster") {
  OpenDungeon(tree);
  TakePicture("tree");
  TapOn("UIHide");
  TakePicture("tree-alone");
  TapOn("UIHide");
  TapOn("Deco1");
  TakePicture("decoration");
  TapOn("GetReward");
  CloseScreens();
  OpenDungeon(tree);
  TapOn("Deco4");
  TapOn("QuickJoin");
  PlayOut(snowBell);
  Expect(VariableOf(snowBell) == 2, "the decoration's step");
}

/*
 * Plays through the screens on which an account grows: stats, missions and achievements. The roads
 * tap as a player would, but write into the server's account where honest play would take too
 * long, and then go on tapping. Results are checked against the account or the play state as well
 * as on the screen. Values to compare with are read before the taps that change them.
 */
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "game/tour/Maps.h"
#include "game/tour/Tour.h"
#include "net/messages/players.pb.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"
#include "server/model/Levels.h"
#include "shell/player/PlayState.h"

constexpr int steadyHand = 1001, thirdOfTheSun = 1804103, heronOfDawn = 1804107;

// Reads the account's record, not the number on the screen.
static int LevelOf(int statID) { return RecordOf(MyAccount(), statID).level(); }

// Waits until the popup has gone, so that the next tap of the road doesn't meet it.
static void TakeReceived() {
  TapOn("Popup_GotItems_Simple/OK");
  SeesNoMore("Popup_GotItems_Simple");
}

SAMPLE(Popup_PassiveStats) { OpenLink("Popup_PassiveStats:STAT"); }

ROAD(Stats) {
  const float power = playState.power;
  const int level = LevelOf(steadyHand);
  TapOn("Hud/~Growth");
  TakePicture("coins");
  // A single long press has to raise many levels. The check below wants more than five: from level
  // 1 it takes at least level 7. The power is waited for first, and the level is read after that.
  HoldOn("Popup_Stats_Cell~Attack/Upgrade", 1.5);
  WaitFor("more power", [=] { return playState.power > power; });
  Expect(LevelOf(steadyHand) > level + 5, "many levels for one long press");
  TakePicture("held");
  TapOn("ChangeStat");
  TapOn("Counts/~×10");
  TapOn("Popup_Stats_Cell~Mask of attack/Upgrade");
  TakePicture("gems");
  TapOn("TabPoints");
  TapOn("Counts/~Max");
  TapOn("Popup_Stats_Cell~Walking speed/Upgrade");
  TakePicture("points");

  TapOn("TabWorld");
  TapOn("WorldStats/LeftArrow");
  TapOn("Ring/SubStat~Lv.3");
  TakePicture("ring");
  while (LevelOf(thirdOfTheSun) < RowOf(thirdOfTheSun).maxLevel) TapOn("WorldStats/LevelUp");
  // By now the loop above has tapped the smaller stat up to the highest level in its table,
  // however low it began.
  TapOn("MainStat");
  TapOn("Choices/Choice#3");
  TakePicture("guardians");
  TapOn("WorldStats/LevelUp");
  // A single tap on LevelUp has to leave the chosen guardian at exactly 2.
  Expect(LevelOf(heronOfDawn) == 2, "the chosen guardian");
  TakePicture("guardian", 0.2);

  TapOn("TabSummary");
  TapOn("Popup_StatsInfo_Cell~Attack");
  TakePicture("summary");
  CloseScreens();
  OpenLink("Popup_PassiveStats:STAT");
  TakePicture("passive");
}

ROAD(Missions, .as = "beginner") {
  TakePicture("giver");
  TapOn("Hud/Menu");
  TapOn("Popup_LobbyMenu/~Missions");
  TakePicture("promotion-blocked");
  RecordOf(MyAccount(), ItemIDs::NORMAL_SHURIKEN_MASTER).set_level(1);  // spares the hours in between
  TapOn("TabSpecial");
  // The level was written straight into the account, so the news of it is awaited before the
  // promotion tab is opened again.
  AwaitNews();
  TapOn("TabPromote");
  TakePicture("promotion");
  TapOn("Accept");
  Sees("Card/~" + L("Popup_Mission_Title_Doing_F", ""));
  CloseScreens();
  constexpr int whiteSaddle = 2000122;
  GoTo(reedBank);
  TakePicture("pinned");
  // Credits thirty defeats at once, for a map named by its ID and not by where the player stands.
  // The wait below covers whatever the mission still asks for.
  CountDeed(MyAccount(), {.tag = Tag::ACH_DEFEAT_MONSTER, .count = 30, .mapID = whiteSaddle});
  // Is asked again and again during the wait, and does more than look: an open question is
  // answered first, and only then is the pinned mission checked.
  auto isDone = [] {
    const std::string later = "Popup_Dialog2/~Not yet";  // who finds the oil first is asked for it, and stands still
    if (CountShown(later) > 0) TapOn(later);
    return CountShown("PinnedAch/Completed") > 0;
  };
  WaitFor("the hunt", isDone, 300);
  GoTo(MapIDs::LOBBY);
  TakePicture("done");
  OpenLink("Popup_Mission:3");
  TapOn("Popup_Mission/Complete");
  TakeReceived();
  // The grade is read once the reward has been taken, not when the hunt is done.
  Expect(MyAccount().Player().public_().mission_grade() == 2, "the next grade");
  TapOn("TabDashboard");
  Sees("Dashboard/~Candle");
  TakePicture("standing", 0.25);
  TapOn("Dashboard/ExpBar");
  TakeReceived();
  TapOn("TabSpecial");
  TapOn("Selector/Next");
  TakePicture("special");
  TapOn("TabDaily");
  TakePicture("daily");
  TapOn("Accept");
  TakePicture("daily-running");
  TapOn("GiveUp");
  // Giving up is asked about once more, and only the Yes leads to the cooldown checked next.
  TapOn("Popup_Alert/Yes");
  Sees("Popup_Mission/Cooldown");
  TakePicture("daily-given-up");
}

ROAD(Achievements) {
  TapOn("Hud/Menu");
  TapOn("Popup_LobbyMenu/~Feats");
  TakePicture("summary");
  TapOn("TabList");
  TapOn("Category/~Growth");
  TapOn("Cell_Achievement~A brighter flame/Complete");
  TakeReceived();
  TapOn("Cell_Achievement~A lighthouse/Track");
  TakePicture("book");
  TapOn("TabSummary");
  TapOn("AchievementGet");
  Sees("Medal/~5");
  TakePicture("next-level", 0.2);
  CloseScreens();
  TapOn("Hud/Infos");
  Sees("BulletinBoard/~Reach level 70");
  TakePicture("board", 1.5);

  // One more than the present level, whatever that is, so the popup is due on any account. Nothing
  // taps it: it has to go by itself.
  RaiseTo(MyAccount(), MyAccount().Player().public_().level() + 1);
  Sees("Popup_PlayerLevelUp");
  TakePicture("level-up", 0.5);
  SeesNoMore("Popup_PlayerLevelUp");
}

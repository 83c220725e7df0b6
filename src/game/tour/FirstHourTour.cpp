// A new player's first hour and the day after. Nothing is granted, only the clock moves: quests and guides lead on.
#include "core/Constants.h"
#include "engine/frame/Time.h"
#include "engine/input/PushInput.h"
#include "features/equipment/EquipmentRules.h"
#include "features/progression/tutorial/Tutorial.h"
#include "game/autoplay/Elements.h"
#include "game/autoplay/SignInAtOnce.h"
#include "game/tour/BagSteps.h"
#include "game/tour/Maps.h"
#include "game/tour/Raids.h"
#include "game/tour/Tour.h"
#include "game/tour/TutorialSteps.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "server/model/Goals.h"
#include "shell/player/MyPlayer.h"

namespace {

constexpr double longHunt = 900, longestTalk = 120;
constexpr int warmEgg = 2200021;
constexpr int steadyHand = 3000021, redBlots = 3000022, levelSix = 3000023, wornGear = 3000025,
              petsFriend = 3000032;  // quests

// GoAlong walks down this list on each pass. A popup that may come up unasked has to be named
// here, or GoAlong leaves it standing.
const std::vector<std::string> allWays{"Popup_Dialog2/Next",  "Popup_GotItems_Simple/OK", "Popup_Attendance_7Days/OK",
                                       "Popup_Attendance/OK", "Popup_EventAttendance/OK", "Popup_Event/Close"};

// Hears whoever speaks and takes whatever is given, until there is nothing more.
void GoAlong() {
  constexpr double doubleTap = 0.6;                                   // a quicker one at the same place is not heard
  // With AnswerSeconds at 0.5 this is 1.2 + 2 * 0.5 = 2.2 quiet seconds.
  const double calm = 1.2 + 2 * Session::Get().line.AnswerSeconds();  // what an answer brings may ask once more
  const double end = Time().real + longestTalk;
  // Ends once nothing has spoken or been tapped for calm seconds, as each dialog on show and each
  // tap moves busy up to now.
  for (double busy = Time().real; Time().real < busy + calm; Pass(0.1)) {
    if (CountShown("Popup_Dialog2") > 0) busy = Time().real;
    // An open dialog keeps renewing busy, so without this limit one that taps cannot close would
    // hold the loop for ever.
    if (Time().real > end) SeesNoMore("Popup_Dialog2");  // it wants something else than a tap
    for (const std::string& way : allWays) {
      const std::vector<Node*> buttons = FindActive(way);
      // A button that is there but cannot be tapped does not count as busy, so it does not put off
      // the end.
      if (buttons.empty() || !IsTappable(*buttons[0])) continue;
      PushTap(buttons[0]->GlobalRect().Center());
      Pass(doubleTap);
      busy = Time().real;
    }
  }
}

// When all of it is done
void CollectChapter() {
  TapOn("Hud/QuestPanel");
  GoAlong();
  // Turns pages until one has something to collect or there is no further page to the right.
  while (!Finds("Steps/Completed") && !Finds("Main/Completed") && Finds("Popup_GuideQuest/Right"))
    TapOn("Popup_GuideQuest/Right");
  for (std::string next : {"Steps/Completed", "Main/Completed"}) {
    // The button is looked for anew after each tap, since several rewards may wait, and GoAlong
    // first clears away what the last one brought.
    for (; Finds(next); GoAlong()) TapOn(next);
  }
  TakePicture("next-chapter");
  CloseScreens();
}

void Visit(const std::string& screen) {
  OpenLink(screen);
  GoAlong();
}

// The first piece whose slot is still free, or an empty pointer. FirstHunt waits until there is
// one, and WearWhatDropped relies on that when it uses the piece unchecked.
ItemPtr FindPieceToWear() {
  for (auto& [slot, piece] : MyPlayer::Get()->GetItemsByInventory(InventoryType::EQUIPMENT)) {
    if (!GetWornInSlotOf(*GetData(*piece))) return piece;
  }
  return {};
}

// The tea keeper explains the quests and the lobby.
void OpenMenu() {
  Sees("Popup_GuideQuest");
  GoAlong();
  TakePicture("quests");
  PressBack();
  while (CountShown("Popup_Dialog2/~All the rest") == 0) TapOn("Popup_Dialog2/Next");
  TapOn("Hud/Menu");
  TakePicture("menu");
  PressBack();
}

void FirstHunt() {
  Visit("Popup_QuickMove:" + std::to_string(reedBank));
  TakePicture("travel");
  TapOn("Popup_QuickMove/QuickPlay");
  ArrivesIn(reedBank);
  WaitFor("the oil", [] { return CountShown("Hud/QuestPanel/Done") > 0; }, longHunt);
  Expect(CountShown("Popup_Event") == 0, "that nothing covers the first hunt");
  Sees("Popup_Dialog2/~Hand it over");
  TakePicture("oil");
  TapOn("Popup_Dialog2/~Hand it over");
  GoAlong();
  TakePicture("hunt");
  // The quest may be done before a fitting piece has dropped, so both are waited for.
  auto isDone = [] { return CountShown("Hud/QuestPanel/Done") > 0 && FindPieceToWear(); };
  WaitFor("a quiet bank and a piece to wear", isDone, longHunt);
  TakePicture("quest-done");
  CollectChapter();
}

void WearWhatDropped() {
  const ItemPtr piece = FindPieceToWear();
  TapOn("Hud/~Bag");
  GoAlong();
  TapOn("Popup_Inventory/~Gear");
  TakePicture("gear");
  // Slots count from 0 and the cells from 1: a piece in slot 4 is behind Slot#5.
  TapOn("Pieces/Slot#" + std::to_string(piece->slot() + 1));
  TakePicture("piece");
  TapOn("StatPage/Equip");
  WaitFor("a worn piece", [] { return HasAchieved(MyAccount(), wornGear); });
  CloseScreens();
}

// The account tells when to stop buying, so the number of taps follows the quest's goal and is not
// written down here.
void BuyStats() {
  Visit("Popup_Stats:0");
  TakePicture("growth");
  while (!HasAchieved(MyAccount(), steadyHand)) TapOn("Popup_Stats_Cell~Attack/Upgrade");
  TakePicture("stronger");
  CloseScreens();
}

void DoMission() {
  Visit("Popup_Mission:1");
  TakePicture("mission");
  TapOn("Popup_Mission/Accept");
  TapOn("Popup_Mission/Go");
  GoAlong();
  for (int i = 0; i < 3; i++) TapOn("Popup_Stats_Cell~Health/Upgrade");
  CloseScreens();
  // The mission is opened afresh to hand it in, after the three upgrades bought since Accept.
  Visit("Popup_Mission:1");
  TakePicture("mission-done");
  TapOn("Popup_Mission/Complete");
  GoAlong();
  CloseScreens();
}

void HatchEgg() {
  // Both quests have to be achieved before CollectChapter, whose prize is the egg that the rest of
  // this method opens.
  auto isDone = [] { return HasAchieved(MyAccount(), redBlots) && HasAchieved(MyAccount(), levelSix); };
  WaitFor("the end of the chapter", isDone, longHunt);
  CollectChapter();
  Expect(Owned(warmEgg) == 1, "the prize of the chapter");
  TapOn("Hud/~Bag");
  TapOn("MainTabs/~Items");
  TapOn(SlotOf(warmEgg));
  TakePicture("egg");
  TapOn("Popup_GachaItem/Open");
  Sees("Popup_GotItemsSpecial/OK");
  TakePicture("hatched");
  TapOn("Popup_GotItemsSpecial/OK");
  CloseScreens();
  // This quest is achieved by now, before Spawn is tapped: it asks for the hatching, not for
  // calling the pet.
  Expect(HasAchieved(MyAccount(), petsFriend), "a friend for the pet");
  TapOn("Hud/~Pets");
  GoAlong();
  TapOn("tabMain/~Support B");
  TapOn("Info/Spawn");
  Sees("Info/Spawn/~Dismiss");
  TakePicture("pets");
  CloseScreens();
}

void Draw() {
  TapOn("Hud/Menu");
  TapOn("Popup_LobbyMenu/~Draw");
  GoAlong();
  TakePicture("altar");
  TapOn("Spawns/Draw#2");  // one
  Sees("Popup_GachaResult/Exit");
  TakePicture("drawn");
  TapOn("Popup_GachaResult/Exit");
  CloseScreens();
}

// Ten more bring the sure reward.
void DrawTen() {
  constexpr int sureReward = 1700032;
  // Counted beforehand, so that one the player already has cannot pass for the reward.
  const int64_t before = Owned(sureReward);
  TapOn("Hud/Menu");
  TapOn("Popup_LobbyMenu/~Draw");
  TapOn("Spawns/Draw~Draw 10");
  Sees("Popup_GachaResult/Exit");
  TakePicture("drawn-ten");
  TapOn("Popup_GachaResult/Exit");
  TapOn("Popup_Gacha/Take");
  TakePicture("sure-reward", 1.5);
  GoAlong();
  CloseScreens();
  Expect(Owned(sureReward) > before, "the sure reward of the first ten draws");
}

void TakeInkBrush() {
  constexpr int inkBrush = 1700031, betterWeapon = 3000034;
  Visit("Popup_Weapon");
  TapOn("Cards/WeaponCard#8");
  TapOn("Popup_WeaponInfo/Wield");
  TakePicture("brush");
  TapOn("EquipFoot/Equip");
  const auto& weapons = MyAccount().Player().game().equip_items();
  // Looks in the account's equipped items rather than on the screen, and wants the brush there
  // exactly once.
  Expect(std::ranges::count(weapons, inkBrush, &network::TItem::data_id) == 1,
         "the prize of the first chapter in hand");
  Expect(HasAchieved(MyAccount(), betterWeapon), "that it makes stronger");
  CloseScreens();
}

void UseGuide() {
  Visit("Popup_ContentsGuide");
  TapOn("Goals/Complete");
  GoAlong();
  TakePicture("guide");
  CloseScreens();
}

// Plays one try and comes back to town without judging it. Whether it was won is for FirstHour to
// ask of the account.
void WinFirstRaid() {
  TapOn("Hud/Menu");
  TapOn("Popup_LobbyMenu/~Dungeons");
  GoAlong();
  TapOn("Popup_DungeonMove/Kinds/~Raid");
  TapOn("Popup_DungeonMove/Cell~Kiln Lord");
  TakePicture("raid");
  TapOn("Play");
  ArrivesIn(kilnLord);
  FightToEnd();
  Sees("Popup_GameResult_Coop/Town");
  TakePicture("result", 1.5);
  TapOn("Popup_GameResult_Coop/Town");
  ArrivesIn(MapIDs::LOBBY);
  TakePicture("after-raid");
  GoAlong();
  CloseScreens();
}

void JoinClan() {
  TapOn("Hud/~Clan");
  GoAlong();
  TapOn("Clans/Cell_Clan~Paper Cranes");
  TapOn("Popup_ClanInfo/Join");
  TapOn("Popup_Alert/Yes");
  GoAlong();
  TapOn("Popup_Clan/Attendance");
  TapOn("Popup_ClanAttendance/OK");
  TakePicture("clan");
  CloseScreens();
}

}  // namespace

ROAD(FirstHour, .as = "new") {
  PlayTutorial();
  WaitFor("the end of the ending", [] { return !Tutorial::PrepareEndingScene(); });
  OpenMenu();
  GoAlong();
  FirstHunt();
  WearWhatDropped();
  BuyStats();
  DoMission();
  HatchEgg();
  Draw();
  TakeInkBrush();
  WinFirstRaid();
  constexpr int tickets = 3;  // a day; it is a real fight, and may be lost
  // The first try is already over, so tries starts at 1: with 3 tickets the loop adds at most two
  // more, for tries 1 and 2.
  for (int tries = 1; !HasAchieved(MyAccount(), kilnLord) && tries < tickets; tries++) WinFirstRaid();
  Expect(HasAchieved(MyAccount(), kilnLord), "that the first raid can be won in a day");
  UseGuide();
  CollectChapter();
  DrawTen();
  JoinClan();
  // The clock moves before the restart, so that the new start falls on the next day and brings up
  // the event popup.
  SkipTime(oneDay);
  StartAgain();
  Sees("Popup_Event");
  TakePicture("next-day");
  GoAlong();
  constexpr int sevenEvenings = 8002;
  Expect(DaysAttended(*MyPlayer::Get()->GetOrCreateItem(sevenEvenings)) > 0, "a gift for coming");
  TakePicture("evening");
}

#pragma once
// For roads and tests of rooms in which a game is played.
#include "game/autoplay/Steps.h"

class EdgeRoom;

constexpr int kilnLord = 2001011, ridgeRunner = 2001031, stormDrummer = 2001041;  // at their easiest
constexpr int moonTower = 60000;
constexpr int raidTicket = 160003, partyTicket = 2000002, moonKey = 2000003, worldSeal = 2000004, moonPass = 2000005;

EdgeRoom& MyServerRoom();
void WaitForState(int roomState, double seconds = 30, Where where = Where::current());
// They wait for the play, and then for its end: by playing well, or by the server's word.
void FightToEnd(Where where = Where::current());
void WinRun(Where where = Where::current());
void LoseRun(Where where = Where::current());
void TrainFarBeyond();  // where the fight is not the point

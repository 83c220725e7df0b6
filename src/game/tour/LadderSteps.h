#pragma once
// For roads and tests of the duel ladder.
#include "game/tour/Raids.h"

constexpr int courtTicket = 2600010, warDrum = 2600011, firstWin = 2600001;

void OpenLadder();           // as who has teams, past the news of the tier
void EndTalk();              // of the guide
void FillTeam();             // the one that shows: characters and weapons, by taps
void EnterMatch();           // from the ladder's lobby to the choice of a skill
void AwaitResult();          // and for its count of the points, unless a new tier comes between
void EndMatch(bool hasWon);  // by the server's word

#pragma once
// The duel ladder of the world server, for the arena in which its matches are fought.
#include "data/ItemDisplay.h"
#include "rules/Ladder.h"
#include "server/model/Items.h"

// The account's items in the slots of a team.
TeamItems ItemsOf(Account& account, const Team& team);
Team TeamOf(Account& account, int index);
void CheckTeam(Account& account, const Team& team);  // throws a Refusal for what is not owned, misplaced or there twice

// One of the last two whom the attacker was offered. Throws a Refusal for any other, and between seasons.
Account& OfferedOpponent(Account& attacker, int64_t playerID);

// Moves the points of both and writes their logs. The result is what the attacker has got for it.
Gifts SettleMatch(Account& attacker, const TeamItems& offence, Account& defender, bool hasAttackerWon);

void MakeDuelist(Account& account);  // the prepared player: with all teams, and one win below the second tier

// --- Seasons

void EnterLadder(Account& account);  // unless it has points or may not, or no season runs
void SetRankPoint(Account& account, int points);
const ItemRank& TierOf(int points);  // throws a Refusal when the tables have none for so many

#pragma once
// What residents answer to players who ask them for something: yes or no, and why, after a moment's thought.
#include <cstdint>
#include <string>
#include <vector>

class Account;
class EdgePlayer;
class EdgeRoom;
class LocalServers;

// Whether a resident would come to that room: to look in, to help, to fight, and when a player asks. Else the kind of
// line that says why not.
std::string WhyNotThere(const Account& resident, const EdgeRoom& room);
// Those at home who would, the one whose level fits best first.
std::vector<Account*> WhoWouldCome(LocalServers& servers, const EdgeRoom& room, int level);

void AnswerInvitation(const EdgePlayer& host, Account& resident);
// Whom a friend follows who is at home; null for who sleeps, and for players.
EdgePlayer* MeetInTown(LocalServers& servers, int64_t residentID);
// Not from who sleeps
void AnswerSoon(LocalServers& servers, Account& resident, Account& player, const std::string& kind);

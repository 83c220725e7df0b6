#pragma once
// The people who live here without anybody playing them, so that lists, clans and duels have company: accounts like
// any other, of all levels, with gear and scores. The tunable "Residents" names them, the weakest first.
#include <string_view>
#include <vector>

#include "server/Subjects.h"

bool IsAnybodyHere(LocalServers& servers);               // who would notice what residents do
std::vector<Account*> Residents(LocalServers& servers);  // they move in when they are first asked for
bool IsResident(Account& account);
// At home, too, they are awake for some hours: friends see them online, write and call.
bool IsAwake(Account& account);
void GoHome(Account& resident);

// Whom a player finds by name, as a friend and on the ladder: those on the same chain, each of which has names of its
// own. The residents are at home on all.
bool IsNeighbour(const Account& me, Account& other);
Account* FindNeighbour(Account& me, std::string_view name);  // null when there is none

// For what a subject gives each of them beyond OnNewAccount. Name, level and gear are there.
using OnNewResident = SubjectHook<struct NewResidentOccasion, Account&>;

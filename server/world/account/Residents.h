#pragma once
// The people who live here without anybody playing them, so that lists, clans and duels have company: accounts like
// any other, of all levels, with gear and scores. The tunable "Residents" names them, the weakest first.
#include <vector>

#include "server/Subjects.h"

std::vector<Account*> Residents(LocalServers& servers);  // they move in when they are first asked for
bool IsResident(Account& account);

// For what a subject gives each of them beyond OnNewAccount. Name, level and gear are there.
using OnNewResident = SubjectHook<struct NewResidentOccasion, Account&>;

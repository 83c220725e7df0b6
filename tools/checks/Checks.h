#pragma once
// All that is checked, a function for each kind of fault. It adds a line for every one that it finds.
#include <map>

#include "checks/Source.h"

struct ResourceMap;
struct ResourceUnit;

using Code = std::map<std::string, std::string>;  // the files of src/ and server/, by path

// --- The loaded tables; Rows.h has more, and tells where each row stands

// Hunting has to lead on; docs/balance.md has what a minute on each field brings.
void CheckFields(Faults& faults);
// Nothing may pay for itself: whoever turns a good into others, and those into more of it, has no need of the game.
void CheckGains(Faults& faults);
// Nothing is sold for rubies at more than half too much: for the same goods elsewhere, as often as one likes or each
// day.
void CheckTraps(Faults& faults);
// What has neither a ticket nor a limit a day may not stand in for the rest of the game: an hour of it brings no more
// rubies than a raid. What can be turned into rubies counts as well.
void CheckHours(Faults& faults);
// The badge of an offer says how much more is in it than its price would buy singly.
void CheckBadges(Faults& faults);
// Everything has its place: what a screen asks for is found by whoever is of the level of a hunting field.
void CheckPlaces(Faults& faults);
// "Go" of a goal leads where the goal can be done.
void CheckWays(Faults& faults);
bool LivesOn(const ResourceUnit& monster, const ResourceMap& field);

// --- The files of content

// The numbers, switches and texts of content/tables/GameData, beside the code that asks for them.
void CheckTunables(const std::vector<Source>& tables, const Code& code, const std::vector<Source>& layouts,
                   Faults& faults);
// What a row says of others is so, in each language: what a thing is called, how many are wanted, and who gives it.
void CheckClaims(const std::vector<Source>& tables, Faults& faults);
// Tags.md says what each tag means, and in which table; and the parameters of items.
void CheckTags(const std::vector<Source>& tables, const std::string& tagsFile, const Code& code, Faults& faults);
// "Popup_JoinRaidGodRoom:2001030" leads nowhere when no table has that number.
void CheckLinks(const std::vector<Source>& tables, const std::vector<Source>& layouts, Faults& faults);
// An item that lacks what all others of its type say: forgotten, unless "<!-- Unlike ... -->" stands above it.
void CheckPeers(const std::vector<Source>& tables, Faults& faults);
// Screens, cells, kit, units, effects and maps: what the classes that they name make of them.
void CheckLayouts(const std::vector<Source>& layouts, const std::vector<Source>& additions, const Code& code,
                  Faults& faults);
// Whatever is played has a recipe, and whatever has a recipe or a row is played.
void CheckSounds(const std::vector<Source>& recipes, const std::vector<Source>& tables,
                 const std::vector<Source>& layouts, const Code& code, Faults& faults);

// --- The code

// What it may not say, because somebody would be wrong by it: one rule a line in CodeRules.cpp.
void CheckCode(const Code& code, Faults& faults);
std::string WithoutComments(std::string code);  // as long as before, so that lines stay where they are
// What a player's records hold is read by somebody. `others` is the code of tools and benchmarks, which may read what
// the game doesn't.
void CheckCalls(const Code& code, const Code& others, Faults& faults);

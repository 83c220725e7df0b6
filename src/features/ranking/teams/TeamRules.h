#pragma once
// How things are put into a team, which has an entry for each slot (see Padded). Nothing stands in it twice.
#include <google/protobuf/repeated_field.h>

#include <string>

#include "rules/Ladder.h"

using TeamList = google::protobuf::RepeatedField<int64_t>;

int FirstEmptySlot(const TeamList& list, int otherwise = 0);
void PlaceInSlot(TeamList& list, int slot, int64_t id);   // one that stands in another slot changes places
void ToggleInSlot(TeamList& list, int slot, int64_t id);  // the same, but what is there already is taken out

constexpr int nobody = -1;
int CarrierOf(const Team& team, int64_t weaponID);  // which of the characters
// The key of the reason against giving it to that character; "" when there is none.
std::string WhyNotCarried(const Team& team, int character, int64_t weaponID);

// --- What the editors list

std::vector<const ResourceItem*> ListCharacters();  // those that are owned first
std::vector<const ResourceItem*> ListWeapons(bool ultimate);
std::string GetRankStatText(const ResourceItem& character);  // what it brings to a match

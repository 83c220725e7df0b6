#pragma once
// How a dead player comes back: on the spot with a ticket, else in the town from which the road begins.
#include <string>

class EdgePlayer;

// For who has just died, and asks for nothing:
void AwaitRespawn(EdgePlayer& me);                   // wakes up in town after a while,
void AwaitRespawnHere(EdgePlayer& me, int seconds);  // at the entrance of the room,
void StayDown(EdgePlayer& me);                       // or not at all
bool IsDownForGood(const EdgePlayer* player);

void ReviveAtEntrance(EdgePlayer& me);                            // the living are only healed
void SendToTown(EdgePlayer& me, const std::string& whyKey = "");  // and tells the player why
void TellWhy(EdgePlayer& me, const std::string& key);             // who is in town without having wished to
void TellWhatWasMissed(EdgePlayer& me);                           // likewise, once introduced to the room

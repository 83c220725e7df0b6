#pragma once
// What the roads and tests of chats, friends and duels have in common.
#include <string>

#include "game/autoplay/Company.h"
#include "net/messages/Names.h"

void Befriend(Company& other);        // with the player
void JoinOneClan(Company& other);     // the player's, which is founded if need be
int64_t JoinChannel(Company& other);  // the first one; these give the chat's id
int64_t JoinRoomChat(Company& other);
int64_t JoinDirectChat(Company& other);  // with the player
void Write(Company& other, int64_t chatID, const std::string& text);

void Say(const std::string& text);   // in the open chat of the lobby
void TapOnPlayer(int64_t playerID);  // in the field
void StandBesideMe(Company& other, float away = 2.5f);

constexpr int duelYard = 2400001;
void Challenge(Company& challenger, int64_t rivalID);  // with a ticket that it is given
network::AcceptInviteMakgora_Result AcceptChallenge(Company& rival, int64_t challengerID);
void Strike(Company& attacker, int64_t playerID);

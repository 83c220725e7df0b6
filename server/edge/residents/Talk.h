#pragma once
// What residents say: seldom, about what happens there, and no line again before all others of its kind were said. The
// texts "Resident_Town_1", "Resident_Town_2" ... are as many as there are.
#include <string>

class Account;
class EdgePlayer;
class EdgeRoom;
class LocalServers;
class Resident;

namespace Emotions {
constexpr int glad = 11001, hello = 2400101, wellDone = 2400102;
}

void SayLine(Resident& speaker, const std::string& kind, const std::string& name = "");
// To one player: aloud beside him, as a friend, in the clan's chat, or else in passing.
void SayLineTo(LocalServers& servers, Account& speaker, Account& listener, const std::string& kind);

void TalkNowAndThen(EdgeRoom& room);       // once a second, also in the channels
void GreetBack(const EdgePlayer& player);  // who has waved or said something there

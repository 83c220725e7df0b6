#pragma once
// What residents say: seldom, about what happens there, and no line again before all others of its kind were said. The
// texts "Resident_Town_1", "Resident_Town_2" ... are as many as there are.
#include <string>

class EdgePlayer;
class EdgeRoom;
class Resident;

namespace Emotions {
constexpr int glad = 11001, hello = 2400101, wellDone = 2400102, oh = 2400103;
}

void SayLine(Resident& speaker, const std::string& kind, const std::string& name = "");

void TalkNowAndThen(EdgeRoom& room);       // once a second, also in the channels
void GreetBack(const EdgePlayer& player);  // who has waved or said something there

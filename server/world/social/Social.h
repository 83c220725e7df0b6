#pragma once
// What players are to each other, for the other subjects. Clan mates are known by `clan_id` in their public records:
// whoever has one may use that clan's chat and give items to the others who have it.
#include <cstdint>
#include <functional>
#include <string>

class Account;
class Accounts;

Account& OtherPlayer(Account& me, int64_t playerID);  // throws a Refusal for nobody and for oneself

bool AreFriends(Account& one, Account& other);
bool AreClanMates(Account& one, Account& other);
bool HasBlocked(Account& one, int64_t playerID);

// In passing, if the reader is there; the text has room for a name.
void Tell(Account& reader, const char* textKey, const std::string& name);
void TellOf(Account& other, Account& reader, const char* textKey);

void AskToBeFriends(Account& asker, Account& other);  // they are when the other has asked too
void WriteDirectly(Account& sender, Account& target, const std::string& text);
// To whoever is in that room. The text has room for the name of whom it is about.
void SayInRoom(Account& resident, int64_t roomID, const std::string& textKey, const std::string& name);
void SayInClan(Account& resident, const std::string& textKey, const std::string& name);
// To whoever reads a channel in which nobody has written for some minutes
void SayInSilentChannels(Account& resident, const std::function<std::string()>& nextTextKey);
// A line of the system about somebody, whose name stands in the text
void AnnounceInClan(Accounts& accounts, int64_t clanID, const std::string& textKey, const std::string& name);

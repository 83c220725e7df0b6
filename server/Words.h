#pragma once
// What the servers say to a player, in the language of the player's last sign-in. Their texts are among the game's.
#include <string>

class Account;
struct Refusal;

// The text of a key; what is no key stays as it is. Without an account it is in the language for all.
std::string WordsFor(Account* account, const std::string& key);
// Its own message, else the text that has the number of its status as key. Never empty.
std::string WordsFor(Account* account, const Refusal& refusal);

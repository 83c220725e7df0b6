#pragma once
// What the servers say to a player, in the language of the player's last sign-in. Their texts are among the game's.
#include <string>
#include <string_view>

class Account;
struct ResourceItem;
struct Verdict;

// Whether names may be like that: well-formed, and without what steers or breaks a line.
bool IsOneLine(std::string_view text);

// The text of a key; what is no key stays as it is. Without an account it is in the language for all.
std::string WordsFor(Account* account, const std::string& key);
// What residents say is kept as the key of its text, with a name after a tab, and read in the reader's language.
// Players' words stay.
void Translate(Account& reader, std::string& words);
// What an item is called there.
std::string NameFor(Account* account, const ResourceItem& row);
// Why not: as TextOf says it to a player of that language. Never empty.
std::string WordsFor(Account* account, const Verdict& refusal);

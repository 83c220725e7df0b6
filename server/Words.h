#pragma once
// What the servers say to a player, in the language of the player's last sign-in. Their texts are among the game's.
#include <string>
#include <string_view>

namespace network {
class ShowToast;
}
class Account;
struct ResourceItem;
struct Verdict;

// Whether names may be like that: well-formed, and without what steers or breaks a line.
bool IsOneLine(std::string_view text);
bool IsName(std::string_view text);  // such a one, of which something can be seen

// The text of a key; what is no key stays as it is. Without an account it is in the language for all.
std::string WordsFor(Account* account, const std::string& key);
// What is kept to be read later is the key of its text and, each after a tab, which no player can write, what stands in
// it. So it is read in the language that the reader has then. Players' words stay.
void Translate(Account& reader, std::string& words);
std::string NameForLater(const ResourceItem& row);  // for such a place
// What an item is called there.
std::string NameFor(Account* account, const ResourceItem& row);
// Why not: as TextOf says it to a player of that language. Never empty.
std::string WordsFor(Account* account, const Verdict& refusal);
// A line that passes by on the screen.
network::ShowToast ToastOf(const std::string& text, float seconds = 3);

#pragma once
// The links that the settings hand to other programs: a mail to the support, a payment to a wallet.
#include <cstdint>
#include <string>
#include <string_view>

std::string EscapeURL(std::string_view text);  // a blank becomes "%20"
std::string SupportMailLink(int64_t playerID);

// A request by EIP-681 for so many whole tokens, on the network of the game's chain. "" when the amount is anything but
// digits. Contracts and the receiver are tunables.
std::string DepositDeeplink(std::string_view amount, int gameChainID);
std::string ShortAddress(std::string_view address);  // "0x12345...abcde"

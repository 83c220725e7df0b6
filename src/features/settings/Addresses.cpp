/*
 * Builds the texts that leave the game for a mail program or a wallet, and shortens addresses for
 * display. The links are put together as plain strings, with EscapeURL guarding the free text in
 * the mail.
 */
#include "features/settings/Addresses.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/Config.h"
#include "core/Letters.h"
#include "core/Localization.h"
#include "data/GameData.h"
#include "engine/text/Utf8.h"
#include "platform/PlatformManager.h"

static bool IsDigit(char c) { return c >= '0' && c <= '9'; }

std::string EscapeURL(std::string_view text) {
  std::string escaped;
  for (char c : text) {
    const char small = Utility::ToLowerFast(c);
    const bool isPlain = IsDigit(c) || (small >= 'a' && small <= 'z') || c == '-' || c == '_' || c == '.';
    // Works byte by byte, so "ü" in UTF-8 becomes "%C3%BC". The cast keeps bytes above 127 from
    // being negative.
    escaped += isPlain ? std::string(1, c) : fmt::format("%{:02X}", uint8_t(c));
  }
  return escaped;
}

std::string SupportMailLink(int64_t playerID) {
  using namespace PlatformManager;
  // The id is written with its bits inverted, so 5 appears as -6; inverting again restores it.
  const std::string body =
      fmt::format("{}\n\n------\ndevice = {} / deviceOS = {} / deviceID = {} / id = {} / Veraveda {}", L("EmailBody"),
                  GetDeviceModel(), GetSystemName(), GetDeviceID(), ~playerID, CurrentBundleVersion::version);
  return "mailto:" + L("SupportEmail") + "?subject=" + EscapeURL(L("EmailSubject")) + "&body=" + EscapeURL(body);
}

std::string DepositDeeplink(std::string_view amount, int gameChainID) {
  if (amount.empty() || !std::ranges::all_of(amount, IsDigit)) return "";
  const int network = gameChainID == 2 ? 37 : 56;
  const GameData& data = GameData::Get();
  // The exponent is appended as text, so "12" becomes "12e18" and no large number can overflow.
  return fmt::format("ethereum:{}@{}/transfer?address={}&uint256={}e18",
                     data.GetString(fmt::format("TokenContract_{}", network), ""), network,
                     data.GetString("DepositAddress", ""), amount);
}

std::string ShortAddress(std::string_view address) {
  constexpr size_t head = 7, tail = 5;
  const size_t length = CountCodePoints(address);
  // Eleven characters stay whole; twelve become 7 + "..." + 5.
  if (length < head + tail) return std::string(address);
  return fmt::format("{}...{}", CutCodePoints(address, 0, head), CutCodePoints(address, length - tail));
}

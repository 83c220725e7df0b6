// The address of a player's wallet, and tokens that leave for it. No network is behind these servers: what is withdrawn
// only leaves the balance.
#include "core/ItemIDs.h"
#include "core/Letters.h"
#include "core/RankingIDs.h"
#include "data/GameData.h"
#include "net/messages/account.pb.h"
#include "server/Players.h"
#include "server/model/Items.h"
#include "server/model/Scores.h"

// Takes "0x" with a small x and then exactly 40 hex digits in either case. Only the form is
// checked, so a mixed-case checksum is not compared.
static bool IsAddress(std::string_view text) {
  constexpr size_t length = 42;
  return text.size() == length && text.starts_with("0x") &&
         text.find_first_not_of("0123456789abcdefABCDEF", 2) == text.npos;
}

static network::SetEthAddress::Result SetEthAddress(WorldPlayer& me, const network::SetEthAddress& request) {
  network::TPlayer& player = me.Me().Player();
  // An address can be set once. After that each further request is refused, even with the same
  // address.
  if (!player.private_().eth_address().empty()) throw Refusal{StatusCode::CANNOT_DO_NOW};
  if (player.public_().level() < GameData::Get().GetInt("SetEthAddressMinLevel", 0))
    throw Refusal{StatusCode::LOW_LEVEL};
  // Stands before the search below, which relies on the address not being empty: accounts without
  // a wallet have an empty one, and would all match.
  if (!IsAddress(request.address())) throw Refusal{StatusCode::BAD_REQUEST, "Wallet_NoAddress"};
  for (Account& other : me.Me().accounts.All()) {
    // Compared in lower case, because the same address may be written with capitals or without.
    // The asker is in this list too, but has no address yet and cannot match.
    if (Utility::ToLowerFast(other.Player().private_().eth_address()) == Utility::ToLowerFast(request.address()))
      throw Refusal{StatusCode::CANNOT_DO_NOW, "Wallet_AddressTaken"};
  }
  // Kept as it was typed, capitals included, which is why the comparison has to lower both sides.
  player.mutable_private_()->set_eth_address(request.address());
  return {};
}

static network::WithdrawRozur::Result WithdrawRozur(WorldPlayer& player, const network::WithdrawRozur&) {
  Account& me = player.Me();
  if (me.Player().private_().eth_address().empty())
    throw Refusal{StatusCode::CANNOT_DO_NOW, "Popup_Menu_Wallet_NoAddress"};
  // Always the whole balance, as the request names no amount. It is read once, so that what is
  // paid and what is scored are the same number.
  const int64_t balance = CountOf(me, ItemIDs::ROZUR);
  if (balance < 1) throw Refusal{StatusCode::NOT_ENOUGH_ITEM, "Wallet_Empty"};
  Pay(me, ItemIDs::ROZUR, balance);
  // Follows the payment, so a payment that is refused with an exception adds nothing to the score.
  AddScore(me, RankingIDs::ETH_TOKEN_LIQUIDITY_VOLUME, balance);
  return {};
}

const Handlers handlers{SetEthAddress, WithdrawRozur};

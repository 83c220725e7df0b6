/*
 * Brings a player record up to date from the partial ones that servers send.
 */
#include "net/records/Players.h"

#include "net/messages/players.pb.h"

// Fills the gaps of the new record from the older one, so `player` is the one to keep afterwards.
// Presence decides, not content: a part that was sent empty still counts as sent and isn't
// replaced.
void KeepMissingParts(network::TPlayer& player, const network::TPlayer& before) {
  if (!player.has_public_() && before.has_public_()) *player.mutable_public_() = before.public_();
  if (!player.has_private_() && before.has_private_()) *player.mutable_private_() = before.private_();
  if (!player.has_game() && before.has_game()) *player.mutable_game() = before.game();
  if (!player.has_private_bag() && before.has_private_bag()) *player.mutable_private_bag() = before.private_bag();
  if (!player.has_clan() && before.has_clan()) *player.mutable_clan() = before.clan();
}

void ApplyPart(network::TPlayerPrivate& player, const network::TPlayerPrivatePart& part) {
  player.set_game_money(part.game_money());
  player.set_cash_money(part.cash_money());
  player.set_exp(part.exp());
  player.set_world_exp(part.world_exp());
  player.set_realm_exp(part.realm_exp());
}

#include "rules/Clans.h"

#include "core/ItemIDs.h"
#include "core/Parse.h"
#include "net/messages/clans.pb.h"
#include "net/messages/players.pb.h"
#include "rules/Owner.h"

Verdict MayJoinAClan(const Owner& player) {
  if (player.PlayerRecord().public_().clan_id() != 0) return {StatusCode::ALREADY_JOINED_CLAN};
  return {AmountOf(player, ItemIDs::CLAN_CONST) > 0 ? StatusCode::CLAN_24H_RESTRICTION : StatusCode::SUCCESS};
}

Verdict CheckClanJoinable(const network::TClan& clan, const Owner& player, float power) {
  if (clan.players_size() >= clan.max_players()) return {StatusCode::CLAN_FULL};
  if (player.PlayerRecord().public_().level() < clan.min_level()) return {StatusCode::NOT_ENOUGH_LEVEL};
  return {power < float(clan.min_power()) ? StatusCode::NOT_ENOUGH_POWER : StatusCode::SUCCESS};
}

int RoleIn(const network::TClan& clan, int64_t playerID) {
  for (auto& player : clan.players()) {
    if (player.id() == playerID) return player.clan().role();
  }
  return ClanRole::NORMAL;
}

bool IsAllowed(const network::TClan& clan, int role, int flag) {
  if (role == ClanRole::SUB_MASTER) return clan.sub_master_permission() & flag;
  return role == ClanRole::MASTER;
}

std::string ToNotice(std::string_view text) {
  std::string notice;
  for (size_t i = 0; i < text.size(); i++) {
    if (text.substr(i, 2) == "  ") {
      i++;
    } else {
      notice += text[i];
    }
  }
  return std::string(Utility::Trim(notice));
}

network::TClan ToClan(const network::TClanStub& stub) {
  network::TClan clan;
  clan.set_id(stub.id());
  clan.set_name(stub.name());
  clan.set_emblem_id(stub.emblem_id());
  clan.set_master(stub.master_player_name());
  clan.set_level(stub.level());
  clan.set_max_players(stub.max_players());
  clan.set_min_level(stub.min_level());
  clan.set_min_power(stub.min_power());
  clan.set_total_power(stub.total_power());
  return clan;
}

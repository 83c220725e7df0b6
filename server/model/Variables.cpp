/*
 * Keeps shared numbers in one list, each entry found by clan id and number id together, and
 * answers clients that ask for them. Reading, setting and adding go through the same search, so an
 * entry comes into being with its first set.
 */
#include "server/model/Variables.h"

#include <algorithm>

#include "net/messages/clans.pb.h"
#include "net/messages/notices.pb.h"
#include "server/Accounts.h"
#include "server/Handlers.h"
#include "server/Players.h"
#include "server/model/model.pb.h"

using network::TVariables;

// Searches the list from the start; null means that nobody has set this number yet.
static TVariables::Variable* Find(Accounts& accounts, int64_t clanID, int id) {
  for (TVariables::Variable& one : *accounts.Shared<TVariables>().mutable_variables()) {
    if (one.clan_id() == clanID && one.id() == id) return &one;
  }
  return nullptr;
}

static network::GetGlobvars::Result GetGlobvars(WorldPlayer& player, const network::GetGlobvars& request) {
  network::GetGlobvars::Result result;
  for (int id : request.ids()) {
    network::TGlobvar& variable = *result.add_values();
    variable.set_id(id);
    variable.set_value_long(GetVariable(player.Me().accounts, ofAllPlayers, id));
  }
  return result;
}

static network::GetClanvars::Result GetClanvars(WorldPlayer& player, const network::GetClanvars& request) {
  const int64_t clanID = player.Me().Player().public_().clan_id();
  // Clan id 0 stands for all players, so somebody without a clan is turned away before it is used
  // as a key.
  if (clanID == 0 || clanID != request.clan_id()) throw Refusal{StatusCode::NOT_JOINED_CLAN};
  network::GetClanvars::Result result;
  for (int id : request.var_ids()) {
    network::TClanvar& variable = *result.add_values();
    variable.set_clan_id(clanID);
    variable.set_var_id(id);
    // The reply holds 32 bits, the store 64: 3000000000 is sent as 2147483647.
    variable.set_value_int(
        int(std::clamp<int64_t>(GetVariable(player.Me().accounts, clanID, id), INT32_MIN, INT32_MAX)));
  }
  return result;
}

const Handlers handlers{GetGlobvars, GetClanvars};

int64_t GetVariable(Accounts& accounts, int64_t clanID, int id) {
  const TVariables::Variable* variable = Find(accounts, clanID, id);
  return variable ? variable->value() : 0;
}

void SetVariable(Accounts& accounts, int64_t clanID, int id, int64_t value) {
  TVariables::Variable* variable = Find(accounts, clanID, id);
  // A new entry has no key yet, so both ids are written below, which changes nothing for an old
  // one.
  if (!variable) variable = accounts.Shared<TVariables>().add_variables();
  variable->set_clan_id(clanID);
  variable->set_id(id);
  variable->set_value(value);
}

void AddToVariable(Accounts& accounts, int64_t clanID, int id, int64_t more) {
  SetVariable(accounts, clanID, id, GetVariable(accounts, clanID, id) + more);
}

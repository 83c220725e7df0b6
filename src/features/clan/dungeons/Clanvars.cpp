/*
 * Fetches the clan variables whose ids are already keys of `values` and writes the answers over
 * them; an id that the answer leaves out keeps its value.
 */
#include "features/clan/dungeons/Clanvars.h"

#include "net/messages/clans.pb.h"
#include "net/messages/players.pb.h"

void Clanvars::Renew(UIPopup* owner, std::function<void()> worked, AskOptions options) {
  network::GetClanvars request;
  request.set_clan_id(MyPlayer::Get()->Public().clan_id());
  for (auto& [id, value] : values) request.add_var_ids(id);
  auto answered = [this, worked](const network::GetClanvars::Result& result) {
    for (const network::TClanvar& one : result.values()) values[one.var_id()] = one.value_int();
    // Called without a test, so a caller must not pass an empty function.
    worked();
  };
  ::Load(owner, request, answered, std::move(options));
}

#include "features/clan/dungeons/Clanvars.h"

#include "net/messages/clans.pb.h"
#include "net/messages/players.pb.h"

void Clanvars::Load(UIPopup* owner, const MapRows& maps, std::function<void()> loaded) {
  network::GetClanvars request;
  request.set_clan_id(MyPlayer::Get()->Public().clan_id());
  for (const ResourceMap* map : maps) values.try_emplace(map->clanvarID > 0 ? map->clanvarID : int(map->id));
  for (auto& [id, value] : values) request.add_var_ids(id);
  auto worked = [this, owner, loaded](const network::GetClanvars::Result& result) {
    for (const network::TClanvar& one : result.values()) values[one.var_id()] = one.value_int();
    owner->SetContentActive(true);
    loaded();
  };
  owner->SetContentActive(false);
  ::Load(owner, request, worked, {.failed = [owner] { owner->Hide(); }});
}

bool TellsOfLeavingClan(const GameEvent& event) {
  const bool isAboutClan = event.type == GameEventType::UPDATE_MY_CLAN || event.type == GameEventType::MY_CLAN_UPDATED;
  return isAboutClan && MyPlayer::Get()->Public().clan_id() == 0;
}

#include "features/clan/dungeons/Clanvars.h"

#include "net/messages/clans.pb.h"
#include "net/messages/players.pb.h"

void Clanvars::Load(UIPopup* owner, const MapRows& maps, std::function<void()> loaded) {
  for (const ResourceMap* map : maps) values.try_emplace(map->clanvarID > 0 ? map->clanvarID : int(map->id));
  owner->SetContentActive(false);
  auto worked = [owner, loaded] {
    owner->SetContentActive(true);
    loaded();
  };
  Renew(owner, worked, [owner] { owner->Hide(); });
}

void Clanvars::Renew(UIPopup* owner, std::function<void()> worked, std::function<void()> failed) {
  network::GetClanvars request;
  request.set_clan_id(MyPlayer::Get()->Public().clan_id());
  for (auto& [id, value] : values) request.add_var_ids(id);
  auto answered = [this, worked](const network::GetClanvars::Result& result) {
    for (const network::TClanvar& one : result.values()) values[one.var_id()] = one.value_int();
    worked();
  };
  ::Load(owner, request, answered, {.failed = std::move(failed)});
}

bool TellsOfLeavingClan(const GameEvent& event) {
  const bool isAboutClan = event.type == GameEventType::UPDATE_MY_CLAN || event.type == GameEventType::MY_CLAN_UPDATED;
  return isAboutClan && MyPlayer::Get()->Public().clan_id() == 0;
}

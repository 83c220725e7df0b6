#include "shell/player/TemporaryGotItems.h"

#include <algorithm>

#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "engine/base/Guard.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "net/messages/progress.pb.h"
#include "rules/Items.h"
#include "shell/items/ItemRules.h"

void TemporaryGotItems::Clear(const network::TPlayerPrivate& player) {
  *this = {};
  SetCurrentExps(player);
}

void TemporaryGotItems::Add(const network::ShowGotItems& got) {
  std::vector<network::TItem> items{got.items().begin(), got.items().end()};
  Utility::UpdateAddItems(items);
  for (const network::TItem& item : items) {
    const ResourceItem* data = GetData(item);
    if (!data) continue;
    const int64_t count = item.int64_count();  // without the extra ones of a ticket
    if (data->id == ItemIDs::COIN) gold += std::min(count, Constants::MAX_GAME_MONEY - gold);
    if (data->id == ItemIDs::ONI_GEM) oniGem += count;
    bool isCounted =
        data->type == ItemType::MATERIAL || data->type == ItemType::GACHA || data->type == ItemType::TICKET;
    if (isCounted) gacha[data->id] += count;
  }
  bounty += std::max<int64_t>(0, got.bounty());
}

void TemporaryGotItems::SetCurrentExps(const network::TPlayerPrivate& player) {
  exp.SetCurrent(player.exp());
  worldExp.SetCurrent(player.world_exp());
  realmExp.SetCurrent(player.realm_exp());
}

void TemporaryGotItems::SetCurrentLevels(const network::TPlayerPublic& before, const network::TPlayerPublic& now) {
  auto rise = [](int& gained, GainedExp& exp, int before, int now, const char* expCurve) {
    gained = Saturate<int>(int64_t(gained) + now - before);
    exp.SetLevels(gained, now, GameData::Get().GetLongArray(expCurve));
  };
  rise(level, exp, before.level(), now.level(), "EXPs");
  rise(worldLevel, worldExp, before.world_level(), now.world_level(), "WorldEXPs");
  rise(realmLevel, realmExp, before.realm_level(), now.realm_level(), "RealmEXPs");
}

TemporaryGotItems::GainedExp::operator double() const {
  return ofLevels + double((long double)current - initial.value_or(current));
}

void TemporaryGotItems::GainedExp::SetCurrent(int64_t exp) {
  if (!initial) initial = exp;
  current = exp;
}

void TemporaryGotItems::GainedExp::SetLevels(int gained, int now, const std::vector<int64_t>& expCurve) {
  ofLevels = 0;
  for (int64_t passed = std::max<int64_t>(1, int64_t(now) - gained); passed < now && passed <= std::ssize(expCurve);
       passed++) {
    ofLevels += double(expCurve[passed - 1]);
  }
}

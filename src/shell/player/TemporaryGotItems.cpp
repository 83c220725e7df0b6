#include "shell/player/TemporaryGotItems.h"

#include <algorithm>

#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "engine/base/Guard.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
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
    int64_t count = GetItemCount(item);
    if (data->id == ItemIDs::COIN) gold += std::min(count, Constants::MAX_GAME_MONEY - gold);
    if (data->id == ItemIDs::ONI_GEM) oniGem += count;
    bool isCounted =
        data->type == ItemType::MATERIAL || data->type == ItemType::GACHA || data->type == ItemType::TICKET;
    if (isCounted) gacha[data->id] += count;
  }
  bounty += std::max<int64_t>(0, got.bounty());
}

void TemporaryGotItems::SetCurrentExps(const network::TPlayerPrivate& player) {
  own.SetExp(player.exp());
  world.SetExp(player.world_exp());
  realm.SetExp(player.realm_exp());
}

void TemporaryGotItems::SetCurrentLevels(const network::TPlayerPublic& before, const network::TPlayerPublic& now) {
  const GameData& data = GameData::Get();
  own.SetLevel(before.level(), now.level(), data.GetLongArray("EXPs"));
  world.SetLevel(before.world_level(), now.world_level(), data.GetLongArray("WorldEXPs"));
  realm.SetLevel(before.realm_level(), now.realm_level(), data.GetLongArray("RealmEXPs"));
}

double TemporaryGotItems::Progress::Exp() const { return ofLevels + double(current - initial.value_or(current)); }

void TemporaryGotItems::Progress::SetExp(int64_t exp) {
  if (!initial) initial = exp;
  current = exp;
}

void TemporaryGotItems::Progress::SetLevel(int before, int now, const std::vector<int64_t>& expCurve) {
  level = Saturate<int>(int64_t(level) + now - before);
  ofLevels = 0;
  for (int64_t passed = std::max<int64_t>(1, int64_t(now) - level); passed < now && passed <= std::ssize(expCurve);
       passed++) {
    ofLevels += double(expCurve[passed - 1]);
  }
}

/*
 * Puts states with a time limit on the units of a room and counts them into stats. AddBuff writes
 * the state into the unit's record and leaves its end to the room's After; both beginning and end
 * have the unit take its stats again and the room update it. AddBuffs adds what the states in a
 * record are worth.
 */
#include "server/edge/Buffs.h"

#include <algorithm>
#include <cstdlib>

#include "core/Clock.h"
#include "core/UnitStat.h"
#include "data/GameData.h"
#include "data/ResourceBuff.h"
#include "engine/base/Guard.h"
#include "net/messages/units.pb.h"
#include "server/edge/EdgeRoom.h"

static void Show(EdgeRoom& room, EdgeUnit& unit) {
  unit.TakeStats();
  room.UpdateUnit(unit);
}

// Unless it has begun anew meanwhile.
static void End(EdgeRoom& room, int64_t unitID, const network::TBuff& one) {
  // Looked up by id, since the unit may be gone when the time is over.
  EdgeUnit* unit = room.Find(unitID);
  if (!unit) return;
  auto& buffs = *unit->record->mutable_buffs()->mutable_buffs();
  auto over = std::ranges::find_if(
      buffs, [&](auto& buff) { return buff.id() == one.id() && buff.until_at() == one.until_at(); });
  if (over == buffs.end()) return;
  buffs.erase(over);
  Show(room, *unit);
}

void AddBuff(EdgeRoom& room, EdgeUnit& unit, int buffID, double seconds) {
  const ResourceBuff* known = ResourceBuff::Get(buffID);
  if (!known || unit.record->dead()) return;
  static uint32_t lastID = 0;
  auto& buffs = *unit.record->mutable_buffs()->mutable_buffs();
  auto before = std::ranges::find_if(buffs, [&](auto& buff) { return buff.data_id() == buffID; });
  network::TBuff& buff = before == buffs.end() ? *buffs.Add() : *before;
  if (!buff.has_id()) buff.set_id(++lastID);
  buff.set_data_id(buffID);
  // With a limit of 3 the stack goes 1, 2, 3, 3; a limit of 0 counts as 1.
  buff.set_stack(std::min(buff.stack() + 1, std::max(known->clientMaxStack, 1)));
  if (seconds <= 0) seconds = known->time.Get({1, 1}, 1, 1);
  buff.set_until_at(uint32_t(Utility::GetSystemTime() + seconds));
  // The copy keeps the until_at of this beginning. After a later one End finds another time in the
  // record and leaves the state alone.
  room.After(seconds, [&room, unitID = unit.ID(), buff = buff] { End(room, unitID, buff); });
  Show(room, unit);
}

void AddBuffs(const network::TUnit& unit, std::vector<float>& stats) {
  for (const network::TBuff& buff : unit.buffs().buffs()) {
    for (auto& [name, each] : GameData::Get().GetDict("BuffStats_" + std::to_string(buff.data_id()))) {
      // Names that are no stat are passed over. A value of 5 at stack 3 adds 15.
      auto stat = ParseEnum<UnitStat>(name);
      if (stat) At(stats, int(*stat)) += std::strtof(each.c_str(), nullptr) * float(std::max(buff.stack(), 1));
    }
  }
}

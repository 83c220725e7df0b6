// What townspeople and bosses say. The lines are keys of texts, so every player reads them in the own language.
#include <map>
#include <string>
#include <vector>

#include "net/messages/units.pb.h"
#include "server/Handlers.h"
#include "server/Players.h"
#include "server/edge/EdgeRoom.h"
#include "server/edge/Habits.h"

namespace {

const std::map<int, std::vector<std::string>> linesByUnit = {
    {1001, {"Speech_TeaKeeper_1", "Speech_TeaKeeper_2"}},
    {1002, {"Speech_LampMaker_1", "Speech_LampMaker_2"}},
    {2003, {"Speech_Lampback_1", "Speech_Lampback_2"}},
};

// One after the other; null for who has none.
const std::string* NextLine(EdgeUnit& unit) {
  auto found = linesByUnit.find(unit.record->data_id());
  return found == linesByUnit.end() ? nullptr : &found->second[unit.linesSaid++ % found->second.size()];
}

// Only who has asked hears the answer.
void Answer(EdgePlayer& me, const network::UnitTriggered& request) {
  EdgeUnit* unit = me.Room().Find(request.unit_id());
  const std::string* line = unit && !unit->IsMonster() ? NextLine(*unit) : nullptr;
  if (!line) return;
  network::Say said;
  said.set_unit_id(unit->ID());
  said.set_text("/dialog " + *line);
  me.Send(said);
}

const Handlers handlers{Answer};

}  // namespace

void HuntAloud(EdgeRoom& room, EdgeUnit& unit) {
  constexpr double pause = 45;  // seconds
  constexpr float duration = 3;
  Hunt(room, unit);
  const EdgeUnit* prey = room.time >= unit.silentUntil ? room.Find(unit.preyID) : nullptr;
  const std::string* line = prey && prey->player && prey->player->isWelcomed ? NextLine(unit) : nullptr;
  if (!line) return;
  unit.silentUntil = room.time + pause;
  network::Say said;
  said.set_unit_data_id(unit.record->data_id());
  said.set_text(*line);
  said.set_duration(duration);
  room.Tell(said);
}

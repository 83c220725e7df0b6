// What townspeople and bosses say. The lines are keys of texts, so every player reads them in the own language.
#include <string>

#include "data/GameData.h"
#include "net/messages/field.pb.h"
#include "net/messages/units.pb.h"
#include "server/Handlers.h"
#include "server/Players.h"
#include "server/edge/EdgeRoom.h"
#include "server/edge/Habits.h"
#include "server/edge/RoomRun.h"
#include "server/edge/games.pb.h"

// One after the other; null for who has none.
static const std::string* NextLine(EdgeUnit& unit) {
  auto& lines = GameData::Get().GetStringArray("Speech_" + std::to_string(unit.record->data_id()));
  return lines.empty() ? nullptr : &lines[unit.linesSaid++ % lines.size()];
}

// Who has fallen to a field's boss tries again.
static void Challenge(EdgePlayer& me, EdgeUnit& boss) {
  me.Me().Kept<network::TDefeat>().Clear();
  me.Unit().record->set_team_tag(Constants::TeamTag::PLAYER);
  me.Room().UpdateUnit(me.Unit());
  boss.preyID = me.Unit().ID();
}

// Only who has asked hears the answer.
static void Answer(EdgePlayer& me, const network::UnitTriggered& request) {
  if (!request.variable_key().empty()) return me.Room().run->Triggered(request);
  EdgeUnit* unit = me.Room().Find(request.unit_id());
  if (unit && unit->nature.roams && !unit->record->dead()) return Challenge(me, *unit);
  const std::string* line = unit && !unit->IsMonster() ? NextLine(*unit) : nullptr;
  if (!line) return;
  network::Say said;
  said.set_unit_id(unit->ID());
  said.set_text("/dialog " + *line);
  me.Send(said);
}

const Handlers handlers{Answer};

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

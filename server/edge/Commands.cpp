/*
 * Carries out what game masters type: a word and perhaps a number. ObeyCommand lets only them
 * pass, finds the word in a table and hands the number to its function, which acts on the player's
 * room, unit, run or belongings. The prepared account at the end is one that may do so.
 */
#include "server/edge/Commands.h"

#include "core/Parse.h"
#include "data/ResourceBuff.h"
#include "data/ResourceItem.h"
#include "data/ResourceUnit.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/units.pb.h"
#include "server/Players.h"
#include "server/Prepared.h"
#include "server/edge/Buffs.h"
#include "server/edge/Fight.h"
#include "server/edge/RoomRun.h"

namespace {

RoomRun& RunOf(EdgePlayer& me) { return *me.Room().run; }

// Makes a table entry of a rule that needs a running game; elsewhere the command does nothing. The
// rule is a template argument, so the result is still a plain function, as the table asks.
template <auto rule>
void InGame(EdgePlayer& me, int value) {
  if (RunOf(me).isGame) rule(RunOf(me), value);
}

void Buff(EdgePlayer& me, int buffID) {
  if (ResourceBuff::Get(buffID)) AddBuff(me.Room(), me.Unit(), buffID);
}

void Spawn(EdgePlayer& me, int unitID) {
  constexpr Vec2 aside{3, 0};
  // A few steps beside the player, not on the same spot. Unknown ids spawn nothing.
  if (ResourceUnit::Get(unitID)) RunOf(me).Spawn(unitID, me.Unit().position + aside);
}

void Attack(EdgePlayer& me, int unitID) {
  if (EdgeUnit* target = me.Room().Find(unitID)) StrikeDown(me.Room(), me.Unit(), *target);
}

void Clear(EdgePlayer& me, int) {
  for (EdgeUnit* monster : me.Room().Monsters()) StrikeDown(me.Room(), me.Unit(), *monster);
}

void SetMana(EdgePlayer& me, int mana) {
  network::TUnit& unit = *me.Unit().record;
  // Never above the unit's maximum; ObeyCommand has already raised negative numbers to 0.
  unit.set_mp(std::min<int64_t>(mana, unit.max_mp()));
  me.Room().UpdateUnit(me.Unit());
}

void GiveItem(EdgePlayer& me, int dataID) {
  if (ResourceItem::Get(dataID)) Give(me.Me(), dataID);
}

// Each hears the number behind it, or 0.
const std::map<std::string, void (*)(EdgePlayer&, int)> commands{
    {"/buff", Buff},
    {"/wave", [](EdgePlayer& me, int wave) { RunOf(me).record.set_wave(wave); }},
    {"/end", InGame<[](RoomRun& run, int) { run.TimeUp(); }>},
    {"/reload", [](EdgePlayer& me, int) { me.Room().Refresh(me); }},
    {"/attackunit", Attack},
    {"/card", GiveItem},
    {"/mp", SetMana},
    {"/setdead", [](EdgePlayer& me, int) { StrikeDown(me.Room(), me.Unit(), me.Unit()); }},
    {"/spawn", Spawn},
    {"/timer", InGame<[](RoomRun& run, int seconds) { run.SetTimer(seconds); }>},
    {"/clear", Clear},
    {"/win", InGame<[](RoomRun& run, int) { run.Win(); }>},
    {"/lose", InGame<[](RoomRun& run, int) { run.Lose(); }>},
};

const Prepared master("master", [](Account& account) { account.Player().mutable_public_()->set_is_gm(true); });

}  // namespace

void ObeyCommand(EdgePlayer& me, const std::string& line) {
  // The one check of who is asking. The functions in the table rely on it, so call them only from
  // here.
  if (!me.Me().Player().public_().is_gm()) return;
  // Without a space, find gives npos and the whole line is the name, which leaves no number behind
  // it.
  const std::string name = line.substr(0, line.find(' '));
  auto command = commands.find(name);
  if (command == commands.end()) return;
  // What is no number counts as 0, and so does a negative one: "/mp -5" sets mana to 0.
  command->second(me, std::max(Utility::TryParse<int>(line.substr(name.size())).value_or(0), 0));
}

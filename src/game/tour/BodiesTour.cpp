#include "core/Clock.h"
#include "core/Localization.h"
#include "game/tour/Maps.h"
#include "game/tour/Tour.h"
#include "net/Envelope.h"
#include "net/messages/field.pb.h"
#include "net/messages/packet.pb.h"
#include "net/messages/players.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/units.pb.h"
#include "server/Accounts.h"
#include "units/MyPlayerUnit.h"
#include "units/body/UnitStarter.h"
#include "world/GameContainer.h"

// What floats above units, what they carry, and how they fall. The guests are made up here, as allies, since the local
// servers have neither clans nor teams.

namespace {

constexpr int64_t firstGuest = 1'000'000;  // ids beyond those of the servers

struct Guest {
  int dataID;
  Vec2 place;  // seen from the player's unit
  const char* name = "";
  const char* clan = "";
  int title = 0, gear = 0, gearLevel = 1;
};

void Tell(const google::protobuf::Message& message) {
  edgeEvents.DispatchEvent(GameEventType::SOCKET_GOT_PACKET, Utility::MakePacket(message));
}

void IntroducePlayer(int64_t id, const Guest& guest) {
  network::PlayerJoined joined;
  joined.mutable_player()->set_id(id);
  network::TPlayerPublic& known = *joined.mutable_player()->mutable_public_();
  known.set_name(guest.name);
  known.set_level(48);
  known.set_clan_name(guest.clan);
  known.set_clan_emblem_id(180101);
  known.set_title_data_id(guest.title);
  Tell(joined);
}

Ref<MovableUnit> Invite(int64_t id, const Guest& guest) {
  const MovableUnit& me = *MyPlayerUnit::Get();
  const bool isPlayer = *guest.name;
  network::TUnit record;
  record.set_id(id);
  record.set_type(isPlayer ? MovableUnit::Type::PLAYER : MovableUnit::Type::PET);
  record.set_data_id(guest.dataID);
  record.set_name(guest.name);
  record.set_player_id(isPlayer ? id : 0);
  record.set_team_tag(me.TUnit().team_tag());
  record.set_pos_x(me.position.x + guest.place.x);
  record.set_pos_y(me.position.y + guest.place.y);
  record.set_dir_x(-guest.place.x);
  record.set_hp(7800);
  record.set_max_hp(7800);
  for (int slot = 0; slot < EquipSlot::GEAR; slot++) record.mutable_clothes()->add_equipments();
  network::TItem& gear = *record.mutable_clothes()->add_equipments();
  gear.set_data_id(guest.gear);
  gear.set_level(guest.gearLevel);
  MovableUnit* unit = GameContainer::Get()->CreateUnit(record, false);
  if (isPlayer) IntroducePlayer(id, guest);
  return unit;
}

void Change(MovableUnit& unit, void (*change)(network::TUnit&)) {
  network::TUnit record = unit.TUnit();
  change(record);
  unit.HandleTUnit(record, false);
}

void Fell(network::TUnit& record) {
  record.set_dead(true);
  record.set_hp(0);
}

void Hurt(MovableUnit& unit, int64_t shield) {
  network::UnitAttacked hit;
  hit.set_damage(2600);
  hit.set_hp(unit.TUnit().hp() - hit.damage());
  hit.set_extra_hp(unit.TUnit().extra_hp());
  hit.set_shield(shield);
  unit.HandleAttacked(hit);
  unit.starter->UpdateDamageStatistics(hit.damage());
}

}  // namespace

ROAD(Bodies, .as = "beginner", .map = reedBank) {
  enum { Mina, Tallow, Boss, Dummy, Pet };
  constexpr Guest guests[] = {{101, {-4, -2.8f}, "Mina", "Night Ferry", 140001, 31008, 12},
                              {201, {4.2f, 0.2f}, "Tallow", "", 0, 31009},
                              {2003, {1, 4.8f}},
                              {2009, {5.4f, -4}},
                              {3001, {4.6f, 4}}};
  Await(GameContainer::Get()->Restrict({.blockPlayerMovement = true, .blockPlayerSkill = true}));
  std::vector<Ref<MovableUnit>> units;
  for (const Guest& guest : guests) units.push_back(Invite(firstGuest + int64_t(units.size()), guest));
  Change(*units[Boss], [](network::TUnit& boss) { boss.set_extra_hp(2); });
  Change(*units[Pet], [](network::TUnit& pet) { pet.set_parent_player_id(firstGuest + Tallow); });
  TakePicture("plates", 1);

  for (Ref<MovableUnit> unit : units) Hurt(*unit, unit == units[Mina] ? 1500 : 0);
  TakePicture("hurt", 0.08);

  Change(*units[Tallow], [](network::TUnit& player) { player.set_respawn_at(uint32_t(edgeClock.ServerTime()) + 20); });
  for (size_t fallen : {Tallow, Boss}) Change(*units[fallen], Fell);
  TakePicture("fallen", 1.85);
  Pass(0.1);

  MyPlayerUnit::Get()->ClearState(units[Tallow]->position - Vec2{1.4f, 0.2f}, {1, 0});
  Sees("RescuePlayerArea/Progress");
  TakePicture("rescue", 0.5);
}

// Ten others around the player, and a boss in front. All have the longest names.
ROAD(Crowd, .as = "beginner", .map = reedBank) {
  constexpr const char* names[] = {"Mina",  "Tallow", "Foxglove",   "OldWren", "달빛등불지기님",
                                   "Ember", "Sorrel", "Moonwalker", "Juniper", "Ash"};
  MyAccount().Player().mutable_public_()->set_name(IsKorean() ? "달빛등불지기님들이여" : "Moonwalker");
  MyAccount().Tell();
  Await(GameContainer::Get()->Restrict({.blockPlayerMovement = true, .blockPlayerSkill = true}));
  for (int i = 0; i < int(std::size(names)); i++) {
    const Vec2 place{-4.6f + float(i % 4) * 3 + float(i / 4 % 2), 4.5f - float(i / 4) * 3.2f};
    Invite(firstGuest + i, {101, place, names[i], i % 3 ? "Night Ferry" : "", i % 2 ? 140001 : 0, 31008, 12});
    Ref<MovableUnit> pet = Invite(firstGuest + 100 + i, {3001, place + Vec2{1, 0.4f}});
    Change(*pet, [](network::TUnit& one) { one.set_parent_player_id(firstGuest + one.id() % 100); });
  }
  TakePicture("crowd", 1);
  Invite(firstGuest + 50, {2003, {0.3f, -0.6f}});
  TakePicture("behind-boss", 1);
}

// Sixty monsters around the player, all of whom are hit within half a second: it can still be read.
ROAD(Swarm, .as = "beginner", .map = reedBank) {
  constexpr int count = 60, boss = 2003;
  Await(GameContainer::Get()->Restrict({.blockPlayerMovement = true, .blockPlayerSkill = true}));
  std::vector<Ref<MovableUnit>> monsters;
  for (int i = 0; i < count; i++) {
    const float angle = 2.4f * float(i), distance = 1.6f + 0.85f * std::sqrt(float(i));
    const Vec2 place{distance * std::cos(angle), 1.2f * distance * std::sin(angle)};
    monsters.push_back(Invite(firstGuest + i, {i == 0 ? boss : 2001 + i % 2, place}));
    Change(*monsters.back(), [](network::TUnit& one) { one.set_team_tag(Constants::TeamTag::ENEMY); });
  }
  TakePicture("swarm", 1);
  for (int i = 0; i < count; i++) {
    MovableUnit& monster = *monsters[size_t(i * 7 % count)];
    network::UnitAttacked hit;
    hit.set_attacker_id(MyPlayerUnit::Get()->ID());
    hit.set_damage(1200 + i * 97);
    hit.set_critical(i % 5 == 0);
    hit.set_hp(monster.TUnit().hp() - hit.damage());
    monster.HandleAttacked(hit);
    if (i % 6 == 0) Pass(0.05);
  }
  TakePicture("swarm-hit", 0);
}

// Whoever stands behind a boss is seen all the same.
ROAD(BehindBosses, .as = "beginner", .map = reedBank) {
  Await(GameContainer::Get()->Restrict({.blockPlayerMovement = true, .blockPlayerSkill = true}));
  TakePicture("alone", 1);
  int64_t id = firstGuest;
  for (int boss : {2003, 2100006, 2700001, 2700101, 2700102, 2700103, 2700104, 2700105, 2700106}) {
    Ref<MovableUnit> unit = Invite(id++, {boss, {0.3f, -1.2f}});
    TakePicture("behind", 1);
    GameContainer::Get()->DestroyUnit(*unit);
  }
}

#pragma once
// Runs in which monsters keep coming until enough of them have fallen, and then the boss.
#include "net/messages/progress.pb.h"
#include "net/messages/rooms.pb.h"
#include "server/Players.h"
#include "server/edge/RoomRun.h"
#include "server/model/Maps.h"

class HuntingRun : public RoomRun {
 protected:
  using RoomRun::RoomRun;

  virtual int MonsterLevel() { return map.fieldLevel; }
  void Begin() override { Cleared(); }
  void Cleared() override { SpawnMonsters(atOnce + int(room.Players().size()), MonsterLevel()); }

  // Counts a kill towards that step of the map's `RequiredScore`. When it is full the score begins anew.
  bool FillsStep(int step) {
    const int score = Variables().score() + 1;
    const bool isFull = score >= map.requiredScore.Get(step);
    Variables().set_score(isFull ? 0 : score);
    return isFull;
  }

  // The map's rewards at once, where no result screen will list them
  void PayOut(int times = 1) {
    for (EdgePlayer* player : room.Players()) {
      network::ShowGotItems got;
      *got.mutable_items() = GiveMapRewards(player->Me(), map, 1, times);
      got.set_show_log(true);
      got.set_show_popup(false);
      got.set_unit_id(bossID ? bossID : player->Unit().ID());
      player->Send(got);
    }
  }

  void DismissBoss() {
    EdgeUnit* boss = room.Find(std::exchange(bossID, 0));
    if (boss && !boss->record->dead()) room.Remove(*boss);
    SetTimer(0);
    if (room.Monsters().empty()) Cleared();
  }

  static constexpr int atOnce = 2;  // monsters, and one more for each player: all of them come at once
};

// Stage after stage of the map's `RequiredScore`, each with stronger monsters, and then the boss. What was cleared
// pays.
class StagedRun : public HuntingRun {
 protected:
  using HuntingRun::HuntingRun;

  virtual int Stage() = 0;  // from 1, and one more for the boss
  virtual void SetStage(int stage) = 0;

  void Begin() override {
    SetStage(1);
    Cleared();
  }

  int Result() override { return 100 * (Stage() - 1 + HasWon()) / (map.requiredScore.Count() + 1); }

 private:
  int MonsterLevel() override { return map.fieldLevel + Stage() - 1; }

  void Defeated(EdgeUnit& dead, EdgePlayer*) override {
    if (dead.ID() == bossID) return Win();
    if (!dead.IsMonster() || bossID || !FillsStep(Stage())) return;
    SetStage(Stage() + 1);
    if (Stage() > map.requiredScore.Count()) SpawnBoss(MonsterLevel());
  }
};

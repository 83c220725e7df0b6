// The abyss of chaos: stage after stage of monsters, then the boss. Each stage that was cleared pays.
#include "server/edge/modes/Hunting.h"

namespace {

class Chaos final : public HuntingRun {
 public:
  explicit Chaos(EdgeRoom& room) : HuntingRun(room) { playsAgain = false; }

 private:
  int MonsterLevel() override { return map.fieldLevel + Variables().level() - 1; }

  void Begin() override {
    Variables().set_level(1);
    Cleared();
  }

  void Defeated(EdgeUnit& dead, EdgePlayer*) override {
    if (dead.ID() == bossID) return Win();
    if (!dead.IsMonster() || bossID || !FillsStep(Variables().level())) return;
    Variables().set_level(Variables().level() + 1);
    if (Variables().level() > map.requiredScore.Count()) SpawnBoss(MonsterLevel());
  }

  int Result() override { return Variables().level() - 1 + HasWon(); }
};

const ModeOf<Chaos> chaos{MapType::CHAOS};

}  // namespace

// The abyss of chaos, in which every stage that was cleared pays. Residents fight along when a player asks them to.
#include "data/MapType.h"
#include "server/edge/modes/Hunting.h"
#include "server/edge/residents/RaidCompany.h"

namespace {

class Chaos final : public StagedRun {
 public:
  explicit Chaos(EdgeRoom& room) : StagedRun(room) {
    readsResult = 15;  // after the camera has shown how the boss fell
    admitsResidents = true;
  }

 private:
  std::unique_ptr<Resident> Welcome(LocalServers& servers, Account& one, Vec2) override {
    return company.MakeMate(servers, one);
  }
  void Begin() override {
    company.Begin();
    StagedRun::Begin();
  }
  void Damaged(EdgeUnit& target, EdgePlayer* by, int64_t damage) override { company.HandleHit(target, by, damage); }

  int Stage() override { return Variables().level(); }
  void SetStage(int stage) override { Variables().set_level(stage); }

  RaidCompany company{room};
};

const ModeOf<Chaos> chaos{MapType::CHAOS};

}  // namespace

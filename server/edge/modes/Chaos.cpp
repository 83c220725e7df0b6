// The abyss of chaos, in which every stage that was cleared pays
#include "data/MapType.h"
#include "server/edge/modes/Hunting.h"

namespace {

class Chaos final : public StagedRun {
 public:
  explicit Chaos(EdgeRoom& room) : StagedRun(room) { playsAgain = false; }

 private:
  int Stage() override { return Variables().level(); }
  void SetStage(int stage) override { Variables().set_level(stage); }
};

const ModeOf<Chaos> chaos{MapType::CHAOS};

}  // namespace

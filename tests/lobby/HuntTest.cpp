// From the first hit to the boss, played by the automatic mode with what a new player is given.
#include "WholeGame.h"
#include "net/messages/players.pb.h"
#include "net/messages/units.pb.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"

namespace {

constexpr int reedBank = 10101, blossomPath = 10102, borrowedLamp = 50704;
constexpr double minutes = 60;

struct Hunting : WholeGame {
  void GoTo(int mapID) {
    game.JoinField(mapID, "");
    ASSERT_TRUE(Until([&] {
      GameContainer* field = GameContainer::Get();
      return field && field->resMap && field->resMap->id == mapID && !field->IsLoadingMap() && MyPlayerUnit::Get();
    }));
  }
  template <class Condition>
  bool Survives(double seconds, Condition until) {
    return FastForward(seconds, [&] { return until() || IsDead(); }) && !IsDead();
  }
  void HandleEvent(const GameEvent& event) override {
    auto* packet = event.args[0].As<network::Packet>();
    if (!packet || packet->type() != network::Packet::DropItemAdded) return;
    const network::TDropItem drop = Utility::Get<network::DropItemAdded>(*packet).drop_item();
    if (drop.item().data_id() == borrowedLamp) lampDropID = drop.id();
  }
  static bool IsDead() { return MyPlayerUnit::Get()->IsDead(); }
  static MyPlayer& Me() { return *MyPlayer::Get(); }

  int64_t lampDropID = 0;
};

}  // namespace

TEST_F(Hunting, FromTheFirstHitToWhatTheBossLeaves) {
  Arrive();
  GoTo(reedBank);
  const int64_t coins = Me().Private().game_money();
  ASSERT_TRUE(Survives(1.5 * minutes, [] { return Me().Level() >= 2; }));
  EXPECT_GT(Me().Private().game_money(), coins);

  int level = ResourceMap::Get(blossomPath)->recommendedLevel;
  servers->accounts.Find(Me().ID())->RaiseTo(level);  // ten minutes more of the same
  GoTo(blossomPath);
  ASSERT_TRUE(Survives(10 * minutes, [this] { return lampDropID != 0; }));
  EXPECT_TRUE(GameContainer::Get()->GetDropItemByID(lampDropID));
  EXPECT_TRUE(FastForward(1, [] { return Me().GetOrCreateItem(borrowedLamp)->count() == 1; }));
  EXPECT_TRUE(FastForward(10, [this] { return !GameContainer::Get()->GetDropItemByID(lampDropID); }));
}

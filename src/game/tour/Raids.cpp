#include "game/tour/Raids.h"

#include "game/autoplay/Fighter.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/edge/RoomRun.h"
#include "server/model/Items.h"
#include "shell/player/MyPlayer.h"
#include "world/GameContainer.h"
#include "world/Room.h"

EdgeRoom& MyServerRoom() {
  EdgePlayer* player = TheServers().rooms.FindPlayer(MyPlayer::Get()->ID());
  Expect(player, "the player to be in a room");
  return player->Room();
}

void WaitForState(int roomState, double seconds, Where where) {
  auto isThere = [roomState] { return Room::Get() && Room::Get()->State() == roomState; };
  WaitFor("the room's state " + std::to_string(roomState), isThere, seconds, where);
}

void FightToEnd(Where where) {
  WaitFor("the play", [] { return Room::Get() && Room::Get()->State() >= RoomState::PLAYING; }, 30, where);
  if (!GameContainer::Get()->goAutoModeIndicator->IsActiveSelf()) GameContainer::Get()->ToggleAutoMode();
  auto isOver = [] { return !Room::Get() || Room::Get()->State() == RoomState::ENDED; };
  Fight("the end of the fight", isOver, 130, Fighter::PlaysWell, where);
}

static void EndRun(void (RoomRun::*end)(), Where where) {
  WaitForState(RoomState::PLAYING, 30, where);
  (MyServerRoom().run.get()->*end)();
  WaitForState(RoomState::ENDED, 30, where);
}

void WinRun(Where where) { EndRun(&RoomRun::Win, where); }
void LoseRun(Where where) { EndRun(&RoomRun::Lose, where); }

void TrainFarBeyond() {
  constexpr int attack = 1001, health = 1002, level = 2000;
  for (int stat : {attack, health}) RecordOf(MyAccount(), stat).set_level(level);
  MyAccount().Tell();
  AwaitNews();
}

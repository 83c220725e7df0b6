#include "server/edge/residents/RaidCompany.h"

#include <algorithm>

#include "core/RoomMode.h"
#include "data/GameData.h"
#include "net/messages/players.pb.h"
#include "net/messages/rooms.pb.h"
#include "server/LocalServers.h"
#include "server/edge/RoomRun.h"
#include "server/edge/residents/Answers.h"
#include "server/edge/residents/Locals.h"
#include "server/edge/residents/Talk.h"

namespace {

constexpr double firstAfter = 8;  // seconds of waiting alone

class RaidMate final : public Resident {
 public:
  using Resident::Resident;

 private:
  void Live() override {
    RoomRun& run = *room->run;
    if (std::exchange(lastState, run.record.state()) != run.record.state()) Remark(run);
    if (!run.IsPlaying() || unit->record->dead() || HoldsBack(run)) return;
    EdgeUnit* foe = room->Find(run.bossID);
    if (!foe && !room->Monsters().empty()) foe = room->Monsters()[0];
    if (foe) Fight(*foe);
  }

  // The fight is the players': each does a part of what they do.
  bool HoldsBack(const RoomRun& run) const {
    const float share = GameData::Get().GetFloat("RaidCompanyPercent", 0) / 100;
    int64_t theirs = 0;
    for (const Participant& one : run.participants) theirs += one.IsPlayed() ? room->GameOf(one.ID()).damage() : 0;
    return double(room->GameOf(*this).damage()) >= double(share) * double(theirs);
  }

  // One of them speaks for all.
  void Remark(const RoomRun& run) {
    const bool isFirst = run.locals->all.front().get() == this;
    if (lastState != RoomState::WILL_ENDED) return;
    if (run.HasWon()) Show(Emotions::glad);
    if (isFirst) SayLine(*this, run.HasWon() ? "RaidWon" : "RaidLost");
  }

  int lastState = RoomState::IDLE;
};

}  // namespace

void RaidCompany::Receive(EdgePlayer& player) {
  if (!player.IsPlayed() || player.servers.options.residentsOut == 0 || std::exchange(isOn, true)) return;
  nextAt = room.time + firstAfter;
  SeeToIt(player.servers);
}

bool RaidCompany::IsWished() const {
  return !isUnwelcome && !room.record->is_private() && room.HasPlayers() && room.record->state() == RoomState::IDLE;
}

void RaidCompany::SeeToIt(LocalServers& servers) {
  constexpr double next = 2.5;  // seconds
  constexpr int above = 10;     // levels: rather somebody who can help
  RoomRun& run = *room.run;
  auto& all = run.locals->all;
  isUnwelcome |=
      std::ranges::any_of(all, [&](auto& one) { return one->room != &room; });  // the master has sent it away
  const bool isOver = room.record->state() == RoomState::IDLE;
  std::erase_if(all,
                [&](auto& one) { return one->room != &room || (isOver && room.GameOf(*one).end_game_state() != 0); });
  if (!IsWished()) {
    nextAt = room.time + firstAfter;
  } else if (room.time >= nextAt && int(run.participants.size()) < room.place.maxPlayers) {
    nextAt = room.time + next;
    const int level = std::max({run.map.recommendedLevel, run.map.fieldLevel, run.map.level}) + above;
    const std::vector<Account*> fitting = WhoWouldCome(servers, room, level);
    if (!fitting.empty()) run.locals->Receive(servers, *fitting[0], {});
    if (all.size() == 1) SayLine(*all[0], "RaidHello");
  }
  isOn = std::ranges::any_of(run.participants, &Participant::IsPlayed);
  if (isOn) room.After(1, [this, &servers] { SeeToIt(servers); });
}

std::unique_ptr<Resident> MakeRaidMate(LocalServers& servers, EdgeRoom& room, Account& one) {
  return std::make_unique<RaidMate>(servers, room, one, room.place.entrance);
}

#include "server/edge/residents/RaidCompany.h"

#include <algorithm>

#include "core/RoomMode.h"
#include "data/GameData.h"
#include "data/ResourceMap.h"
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
  RaidMate(LocalServers& servers, EdgeRoom& room, Account& one, const RaidCompany& company)
      : Resident(servers, room, one, room.place.entrance), company(company) {}

 private:
  void Live() override {
    RoomRun& run = *room->run;
    if (std::exchange(lastState, run.record.state()) != run.record.state()) Remark(run);
    if (!run.IsPlaying() || unit->record->dead() || HasDoneItsPart()) return;
    EdgeUnit* foe = room->Find(run.bossID);
    if (!foe && !room->Monsters().empty()) foe = room->Monsters()[0];
    if (foe) Fight(*foe);
  }

  bool HasDoneItsPart() const { return double(room->GameOf(*this).damage()) >= company.Part(); }

  // One of them speaks for all.
  void Remark(const RoomRun& run) {
    const bool isFirst = run.locals->all.front().get() == this;
    if (lastState != RoomState::WILL_ENDED) return;
    if (run.HasWon()) Show(Emotions::glad);
    if (isFirst) SayLine(*this, run.HasWon() ? "RaidWon" : "RaidLost");
  }

  const RaidCompany& company;
  int lastState = RoomState::IDLE;
};

}  // namespace

void RaidCompany::Receive(EdgePlayer& player) {
  if (!player.IsPlayed() || player.servers.options.residentsOut == 0 || std::exchange(isOn, true)) return;
  nextAt = room.time + firstAfter;
  SeeToIt(player.servers);
}

void RaidCompany::Begin() {
  shakenAt.clear();
  example = 0;
}

// They follow who keeps out of the worst blows.
void RaidCompany::HandleHit(const EdgeUnit& target, const EdgePlayer* by, int64_t damage) {
  constexpr double hard = 0.05;  // of one's health: what strikes marked ground
  constexpr double shakenFor = 2;
  if (target.player && double(damage) > hard * double(target.record->max_hp())) {
    shakenAt[target.player->Me().Player().id()] = room.time;
  }
  if (!by || !by->IsPlayed() || (room.run->bossID != 0 && target.ID() != room.run->bossID)) return;
  const auto shaken = shakenAt.find(by->Me().Player().id());
  if (shaken == shakenAt.end() || room.time > shaken->second + shakenFor) example += double(damage);
}

double RaidCompany::Part() const { return example * double(GameData::Get().GetFloat("RaidCompanyPercent", 0)) / 100; }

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
  std::erase_if(all, [&](auto& one) {
    const Participant* mate = run.Find(one->Me().Player().id());
    return one->room != &room || (isOver && mate && mate->hasEnded);
  });
  if (!IsWished()) {
    nextAt = room.time + firstAfter;
  } else if (room.time >= nextAt && int(run.participants.size()) < room.place.maxPlayers) {
    nextAt = room.time + next;
    const int level = std::max({run.map.recommendedLevel, run.map.fieldLevel, run.map.level}) + above;
    const std::vector<Account*> fitting = WhoWouldCome(servers, room, level);
    const bool isFirst = all.empty();
    if (!fitting.empty()) run.locals->Receive(servers, *fitting[0], {});
    if (isFirst && !all.empty()) SayLine(*all[0], "RaidHello");
  }
  isOn = std::ranges::any_of(run.participants, &Participant::IsPlayed);
  if (isOn) room.After(1, [this, &servers] { SeeToIt(servers); });
}

std::unique_ptr<Resident> RaidCompany::MakeMate(LocalServers& servers, Account& one) const {
  return std::make_unique<RaidMate>(servers, room, one, *this);
}

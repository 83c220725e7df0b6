// The altar of a world fills with what all players defeat there. Then its raid opens for the map's `Timer`, and those
// who take part are ranked by their damage.
#include "data/AddItems.h"
#include "data/MapType.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "net/messages/notices.pb.h"
#include "net/messages/rooms.pb.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/Words.h"
#include "server/edge/RoomRun.h"
#include "server/model/Goals.h"
#include "server/model/Maps.h"
#include "server/model/Periods.h"
#include "server/model/Variables.h"
#include "server/world/travel/MapInfo.h"

namespace {

constexpr int opensAfter = 30;  // seconds

// What all players share of it: variables that are counted on from the map's id
struct Altar {
  enum Number { score, startAt, wasAnnounced };

  int64_t Get(Number number) const { return GetVariable(accounts, ofAllPlayers, map.id + number); }
  void Set(Number number, int64_t value) const { SetVariable(accounts, ofAllPlayers, map.id + number, value); }
  bool IsOpen() const { return Get(startAt) != 0 && ServerSeconds() >= Get(startAt); }

  void Announce(int type, const char* key) const {
    for (Account& account : accounts.All()) {
      if (!account.client) continue;
      network::SendCenterLabel label;
      label.set_type(type);
      label.set_text(WordsFor(&account, key));
      account.client->Send(label);
    }
  }

  void Close() const {
    if (!IsOpen()) return;
    for (Number number : {score, startAt, wasAnnounced}) Set(number, 0);
    Announce(CenterLabelType::FALLEN_ENDED, "Fallen_Ended");
  }

  Accounts& accounts;
  const ResourceMap& map;
};

auto& FallenMaps() { return ResourceManager::Get().GetMapsByType(MapType::FALLEN); }

void Feed(Account& account, const Deed& deed) {
  if (deed.isShared) return;
  const ResourceMap* field = ResourceMap::Get(deed.mapID);
  for (const ResourceMap* map : FallenMaps()) {
    const Altar altar{account.accounts, *map};
    if (!field || !field->IsHuntable() || field->world != map->world || altar.Get(Altar::startAt) != 0) continue;
    altar.Set(Altar::score, std::min<int64_t>(altar.Get(Altar::score) + deed.count, map->scoreThreshold));
    if (altar.Get(Altar::score) < map->scoreThreshold) continue;
    altar.Set(Altar::startAt, ServerSeconds() + opensAfter);
    altar.Announce(CenterLabelType::FALLEN_READY, "Fallen_Ready");
  }
}

void Watch(LocalServers& servers) {
  for (const ResourceMap* map : FallenMaps()) {
    const Altar altar{servers.accounts, *map};
    if (altar.Get(Altar::startAt) > ServerSeconds() + opensAfter) altar.Set(Altar::startAt, 0);  // a clock was set back
    if (!altar.IsOpen()) continue;
    if (ServerSeconds() > altar.Get(Altar::startAt) + map->timer) {
      altar.Close();
    } else if (!altar.Get(Altar::wasAnnounced)) {
      altar.Set(Altar::wasAnnounced, 1);
      altar.Announce(CenterLabelType::FALLEN_START, "Fallen_Start");
    }
  }
}

void Describe(Account& account, const ResourceMap& map, network::TMapStub& info) {
  if (map.type != MapType::FALLEN) return;
  const Altar altar{account.accounts, map};
  info.set_score(int(altar.Get(Altar::score)));
  info.set_required_score(map.scoreThreshold);
  info.set_start_at(uint32_t(altar.Get(Altar::startAt)));
}

class Fallen final : public RoomRun {
 public:
  explicit Fallen(EdgeRoom& room) : RoomRun(room) {
    startsByItself = admitsLate = goesOnAlone = outlastsPlayers = true;
    playsAgain = isWorthHalfway = false;
  }

 private:
  // Who has left may come back to the damage that was done, and is ranked by it either way.
  struct Leaver {
    Account* account;
    std::shared_ptr<void> use;
    network::TPlayerGame game;
  };

  void Admit(EdgePlayer& player) override {
    if (!Altar{player.Me().accounts, map}.IsOpen()) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_AltarClosed"};
    RoomRun::Admit(player);
  }

  void AllFell() override {}  // others are still on their way
  void Damaged(EdgeUnit& target, EdgePlayer* by, int64_t damage) override {
    if (by && target.ID() == bossID) AddScore(*by, Saturate<int>(double(damage)));
  }

  void GiveUp(Account& me, network::TPlayerGame& game) override { leavers[me.Player().id()] = {&me, me.use, game}; }
  void Entered(EdgePlayer& player) override {
    accounts = &player.Me().accounts;
    auto before = leavers.extract(player.Me().Player().id());
    if (before) room.GameOf(player) = before.mapped().game;
  }

  void Decided() override {
    scores.clear();
    for (const Participant& one : participants) scores.push_back(room.GameOf(one.ID()).score());
    for (auto& [id, one] : leavers) scores.push_back(one.game.score());
    for (auto& [id, one] : leavers) Settle(*one.account, room.GameOf(id) = one.game);
    Altar{*accounts, map}.Close();
  }

  // `kills` carries the rank. Groups with a `Rank` are for that one, the others for everybody who has dealt damage.
  void Settle(Account& me, network::TPlayerGame& game) override {
    const int score = game.score();
    const int rank = 1 + int(std::ranges::count_if(scores, [=](int other) { return other > score; }));
    game.set_kills(uint32_t(rank));
    for (const AddItemGroup& group : map.addItemGroups) {
      const bool fits = group.win == HasWon() && (group.rank < 1 || group.rank == rank);
      if (fits && score > 0 && score >= group.score) Reward(me, Draw(me, group.addItems.Values()));
    }
    if (HasWon()) CountWins(me, map);
  }

  Accounts* accounts = nullptr;
  std::map<int64_t, Leaver> leavers;
  std::vector<int> scores;  // of all who have taken part
};

const ModeOf<Fallen> fallen{MapType::FALLEN};
const DeedListeners listeners{{Tag::ACH_DEFEAT_MONSTER, Feed}};
const OnServersSecond onServersSecond{Watch};
const MapInfoSource altars{Describe};

}  // namespace

// Decorations of maps that go by the edge server's clock.
#include "core/YearlyDates.h"
#include "data/TableElement.h"
#include "engine/figures/Clips.h"
#include "engine/figures/SkeletonPlayer.h"
#include "engine/figures/Sprite.h"
#include "shell/scenes/Connections.h"

// Nothing on other servers, and for what is no date
static std::optional<double> MomentHere(const std::vector<int>& serverID, const std::string& utc) {
  DateTime date;
  if (std::ranges::count(serverID, Connections::Get().edgeServerID) == 0 || !ReadTableText(utc, date)) return {};
  return Utility::ToSeconds(Utility::NextOf(date, edgeClock.ServerDateTime()));
}

// Switches things on as their moment passes. Who comes later finds them as the file has them.
class EnableAtServerTime : public Component {
  FIELDS(Component, objects)

 public:
  // <objects serverID="1 2" enableAt="2027-01-01 00:00:00" target="Fireworks"/>; "--01-01" comes every year
  struct ServerTimeObject {
    RECORD(serverID, enableAt, target)
    std::vector<int> serverID;
    std::string enableAt;
    Maybe<Node> target;
  };

  void Created() override {
    prevUpdate = edgeClock.ServerTime();
    for (const ServerTimeObject& one : objects) {
      if (auto moment = MomentHere(one.serverID, one.enableAt)) due.emplace_back(*moment, one.target);
    }
  }

  void Update() override {
    const double now = edgeClock.ServerTime(), before = std::exchange(prevUpdate, now);
    for (auto& [moment, target] : due) {
      if (before < moment && moment <= now) target->SetActive(true);
    }
  }

 private:
  std::vector<ServerTimeObject> objects;
  std::vector<std::pair<double, Maybe<Node>>> due;
  double prevUpdate = 0;
};
REGISTER(EnableAtServerTime)

// Six digits count down. The highlight's clips "5" to "0" play in the last seconds, and then "HappyNewYear".
class NewYear : public Component {
  FIELDS(Component, objects, goNumbers, digits, spriteNumbers, sprite2Numbers, highlight)

 public:
  struct ServerTimeObject {
    RECORD(serverID, targetTime)
    std::vector<int> serverID;
    std::string targetTime;
  };

  void Started() override {
    std::optional<double> target;
    for (const ServerTimeObject& one : objects) {
      if (auto moment = MomentHere(one.serverID, one.targetTime)) target = moment;
    }
    target ? void(Run(CountDown(*target))) : node->SetActive(false);
  }

 private:
  Routine CountDown(double target) {
    for (;; co_await Seconds(1)) {
      const double left = target - edgeClock.ServerTime();
      goNumbers->SetActive(left >= 6 && left < 100 * 86400);  // two digits count no more days
      highlight->node->SetActive(left < 6);
      if (left < 0) co_return void(highlight->Play("HappyNewYear"));
      const int seconds = Saturate<int>(left);
      if (left < 6)
        highlight->Play(std::to_string(seconds));
      else if (left > 86400)
        ShowPairs({seconds / 86400, seconds / 3600 % 24, seconds / 60 % 60}, spriteNumbers);
      else
        ShowPairs({seconds / 3600, seconds / 60 % 60, seconds % 60}, sprite2Numbers);
    }
  }

  void ShowPairs(std::array<int, 3> pairs, const std::vector<const Picture*>& pictures) {
    int place = 0;
    for (int pair : pairs) {
      At(digits, place++)->picture = At(pictures, std::min(pair, 99) / 10);
      At(digits, place++)->picture = At(pictures, std::min(pair, 99) % 10);
    }
  }

  std::vector<ServerTimeObject> objects;
  Ref<Node> goNumbers;
  std::vector<Ref<Sprite>> digits;
  std::vector<const Picture*> spriteNumbers, sprite2Numbers;  // 0 to 9: while days are counted, and afterwards
  Ref<Clips> highlight;
};
REGISTER(NewYear)

// Decorations of maps that go by the edge server's clock.
#include "core/Clock.h"
#include "data/TableElement.h"
#include "engine/elements/Label.h"
#include "engine/figures/Clips.h"
#include "engine/figures/SkeletonPlayer.h"
#include "engine/figures/Sprite.h"
#include "shell/scenes/Connections.h"

namespace {

// <objects serverID="1 2" at="2027-01-01 00:00:00" yearly="true" target="Fireworks"/>
struct ServerTimeObject {
  RECORD(serverID, at, yearly, target)
  std::vector<int> serverID;
  std::string at;       // UTC
  bool yearly = false;  // then it is the next time that matters
  Maybe<Node> target;

  // Nothing on other servers, and for what is no date
  std::optional<double> MomentHere() const {
    DateTime date;
    if (std::ranges::count(serverID, Connections::Get().edgeServerID) == 0 || !ReadTableText(at, date)) return {};
    while (yearly && Utility::ToSeconds(date) < edgeClock.ServerTime()) date = AYearAfter(date);
    return Utility::ToSeconds(date);
  }

  static DateTime AYearAfter(DateTime date) {
    using namespace std::chrono;
    const auto day = floor<days>(date);
    return sys_days(year_month_day(day) + years(1)) + (date - day);
  }
};

}  // namespace

// Switches things on as their moment passes. Who comes later finds them as the file has them.
class EnableAtServerTime : public Component {
  FIELDS(Component, objects)

 public:
  void Created() override {
    prevUpdate = edgeClock.ServerTime();
    for (const ServerTimeObject& one : objects) {
      if (auto moment = one.MomentHere()) due.emplace_back(*moment, one.target);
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
  FIELDS(Component, objects, goNumbers, digits, txtUnits, spriteNumbers, sprite2Numbers, highlight)

 public:
  void Started() override {
    std::optional<double> target;
    for (const ServerTimeObject& one : objects) {
      if (auto moment = one.MomentHere()) target = moment;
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
      txtUnits->SetText(L(left > 86400 ? "NewYearClock_Days" : "NewYearClock_Hours"));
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
  Ref<Label> txtUnits;
  std::vector<const Picture*> spriteNumbers, sprite2Numbers;  // 0 to 9: while days are counted, and afterwards
  Ref<Clips> highlight;
};
REGISTER(NewYear)

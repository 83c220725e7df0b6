#include "core/TimedCalls.h"

#include <map>
#include <vector>

#include "core/Clock.h"
#include "engine/base/Guard.h"
#include "engine/object/Object.h"

namespace {

struct TimedCall {
  int64_t at;
  Keep owner;
  std::function<void()> call;
};
auto& untilAtCallbacks = *new std::map<std::string, TimedCall>;  // outlives their owners

}  // namespace

void CallAt(Object* owner, const std::string& name, int64_t at, std::function<void()> call) {
  untilAtCallbacks[name] = {at, Keep(owner), std::move(call)};
}

void RunUntilAtCallbacks() {
  std::vector<TimedCall> due;
  auto now = int64_t(worldClock.Time());
  std::erase_if(untilAtCallbacks, [&](auto& entry) {
    bool isDue = entry.second.at < now;
    if (isDue) due.push_back(std::move(entry.second));
    return isDue;
  });
  for (TimedCall& one : due) Guard("CallAt", "a call at a time", one.call);
}

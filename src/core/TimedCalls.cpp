#include "core/TimedCalls.h"

#include <vector>

#include "core/Clock.h"
#include "engine/base/Guard.h"

void RunUntilAtCallbacks() {
  std::vector<std::function<void()>> due;
  auto now = int64_t(worldClock.ServerTime());
  std::erase_if(untilAtCallbacks, [&](auto& entry) {
    auto& [at, call] = entry.second;
    if (at < now) due.push_back(std::move(call));
    return at < now;
  });
  for (auto& call : due) Guard("untilAtCallbacks", "a call", call);
}

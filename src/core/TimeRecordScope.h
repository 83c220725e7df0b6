#pragma once
#include <chrono>
#include <string>

#include "engine/base/Log.h"

namespace Core {

// Logs how long the block took in which it stands.
class TimeRecordScope {
 public:
  explicit TimeRecordScope(std::string name) : name(std::move(name)) {}
  ~TimeRecordScope() {
    auto taken = std::chrono::steady_clock::now() - start;
    LogInfo("{} Time: {}ms", name, std::chrono::duration_cast<std::chrono::milliseconds>(taken).count());
  }

 private:
  const std::string name;
  const std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
};

}  // namespace Core

#pragma once
#include <chrono>
#include <future>

// Runs `work` on a thread of its own, or at once where none is left. Whoever destroys the result waits for its end.
template <class Work>
auto OnOwnThread(const Work& work) {  // not moved from: where no thread is left, the library copies it once more
  auto result = std::async(work);
  if (result.wait_for(std::chrono::seconds(0)) == std::future_status::deferred) result.wait();
  return result;
}

#include "engine/files/Threads.h"

#include <SDL_thread.h>

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

namespace {

std::atomic<int> unfinished = 0;

struct Posted {
  uint64_t turn;
  std::function<void()> work;
};

struct Queue {
  std::mutex mutex;
  std::vector<Posted> works;
};

Queue& MainQueue() {
  static auto& queue = *new Queue;  // never freed: threads may post until the process is gone
  return queue;
}

class Background {
 public:
  Background() {
    unsigned count = std::clamp(std::thread::hardware_concurrency(), 2u, 5u) - 1;
    while (threads.size() < count) threads.emplace_back([this](std::stop_token stop) { Run(stop); });
  }

  void Add(std::function<void()> work) {
    {
      std::lock_guard lock(mutex);
      works.push_back(std::move(work));
    }
    added.notify_one();
  }

 private:
  void Run(std::stop_token stop) {
    std::unique_lock lock(mutex);
    while (added.wait(lock, stop, [this] { return !works.empty(); }) && !stop.stop_requested()) {
      auto work = std::move(works.front());
      works.pop_front();
      lock.unlock();
      std::exchange(work, nullptr)();  // what it holds is freed by now, too
      unfinished--;
      lock.lock();
    }
    SDL_TLSCleanup();  // what SDL keeps for a thread that called it
  }

  std::mutex mutex;
  std::condition_variable_any added;
  std::deque<std::function<void()>> works;
  std::vector<std::jthread> threads;  // last: they end before what they use
};

}  // namespace

void PostToMain(std::function<void()> work, uint64_t turn) {
  std::lock_guard lock(MainQueue().mutex);
  MainQueue().works.push_back({turn, std::move(work)});
}

uint64_t TakeTurn() {
  static std::atomic<uint64_t> last = 0;
  return ++last;
}

void RunPosted() {
  std::vector<Posted> works;
  {
    std::lock_guard lock(MainQueue().mutex);
    works.swap(MainQueue().works);
  }
  std::ranges::stable_sort(works, {}, &Posted::turn);
  for (auto& [turn, work] : works) Guard("main thread", "posted work", work);
}

void AddBackgroundWork(std::function<void()> work) {
  if (!hasThreads) return work();
  static Background background;
  unfinished++;
  background.Add(std::move(work));
}

bool HasBackgroundWork() { return unfinished > 0; }

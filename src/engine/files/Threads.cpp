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
  std::mutex mutex;
  std::vector<std::function<void()>> works;
};

Posted& MainQueue() {
  static auto& queue = *new Posted;  // never freed: threads may post until the process is gone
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
      work();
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

void PostToMain(std::function<void()> work) {
  std::lock_guard lock(MainQueue().mutex);
  MainQueue().works.push_back(std::move(work));
}

void RunPosted() {
  std::vector<std::function<void()>> works;
  {
    std::lock_guard lock(MainQueue().mutex);
    works.swap(MainQueue().works);
  }
  for (auto& work : works) Guard("main thread", "posted work", work);
}

void AddBackgroundWork(std::function<void()> work) {
  static Background background;
  unfinished++;
  background.Add(std::move(work));
}

bool HasBackgroundWork() { return unfinished > 0; }

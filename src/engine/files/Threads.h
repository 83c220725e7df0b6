#pragma once
// The game runs on the main thread. What blocks or takes long runs in the background and hands back its result.
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>

#include "engine/base/Guard.h"
#include "engine/object/Object.h"

// From any thread: `work` runs on the main thread when the frame loop next calls RunPosted. Of what is there by then,
// that with the lowest turn runs first: results of one frame come in the order in which they were asked for.
void PostToMain(std::function<void()> work, uint64_t turn = 0);
uint64_t TakeTurn();  // one higher each time
// Once a frame. What is posted meanwhile waits for the next one.
void RunPosted();

// False in a copy of the process, which has only the main thread: it does the work of all.
inline bool hasThreads = true;
void AddBackgroundWork(std::function<void()> work);
bool HasBackgroundWork();  // that waits or runs

// Runs `work` on another thread, then `done` with its result on the main thread: with an empty one when `work` threw.
// Only `done` may use the owner, which may be destroyed by then; it may be nullptr.
template <class Work, class Done>
void RunInBackground(Object* owner, Work work, Done done) {
  struct Task {
    Keep owner;
    Work work;
    Done done;
    std::invoke_result_t<Work> result{};
  };
  auto task = std::make_shared<Task>(Keep(owner), std::move(work), std::move(done));
  AddBackgroundWork([task = std::move(task), turn = TakeTurn()]() mutable {
    Guard("background", "work", [&] { task->result = task->work(); });
    // Moved, so that whatever `done` holds is released on the main thread.
    PostToMain([task = std::move(task)] { task->done(std::move(task->result)); }, turn);
  });
}

// For routines: the result stands there once `work` is done.
//   auto size = InBackground([path] { return file_size(path); });
//   co_await Until([size] { return size->has_value(); });
template <class Work>
auto InBackground(Work work) {
  auto result = std::make_shared<std::optional<std::invoke_result_t<Work>>>();
  RunInBackground(nullptr, std::move(work), [result](auto value) { *result = std::move(value); });
  return result;
}

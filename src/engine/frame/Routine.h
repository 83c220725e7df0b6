#pragma once
// Work over several frames:
//
//   Routine Popup_Box::Open(int count) {            // a function with value parameters, never a capturing lambda
//     co_await Seconds(0.5f);
//     co_await MoveTo(lid, {0, 40}, 0.2f);          // a tween
//     for (int i = 0; i < count; i++) co_await ShowItem(i);   // another routine; its failure throws here
//   }
//   Run(Open(3));                                   // in a component, which owns it
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>

#include "engine/object/Component.h"

class Tween;

// What a routine can wait for.
struct Frames {
  int count;  // 0 or less does not wait
};
struct Seconds {
  double seconds;  // of game time; 0 goes on in the next frame. Repeated waits count from when the last one was due.
  bool isReal = false;
};
inline Seconds RealSeconds(double seconds) { return {seconds, true}; }
struct Until {
  std::function<bool()> condition;  // asked at once, then every frame
};
struct EndOfFrame {};  // after drawing
struct NextPhysicsStep {};

struct RoutineState;

// A running routine, for who wants to stop it or wait for it.
class RoutineHandle {
 public:
  RoutineHandle() = default;
  explicit RoutineHandle(std::weak_ptr<RoutineState> state) : state(std::move(state)) {}
  bool IsRunning() const;
  // One that is running right now goes on to its next wait and ends there.
  void Stop();

 private:
  std::weak_ptr<RoutineState> state;
};

class Routine {
 public:
  struct promise_type;

  Routine(Routine&&) = default;
  ~Routine();  // one that was never run is dropped

 private:
  friend class Component;
  friend struct RoutineState;
  explicit Routine(std::shared_ptr<RoutineState> state) : state(std::move(state)) {}
  std::shared_ptr<RoutineState> state;
};

// Calls `call` later, unless the owner is destroyed or deactivated by then. On an inactive owner nothing happens.
RoutineHandle After(Component* owner, double seconds, std::function<void()> call);
RoutineHandle AfterFrames(Component* owner, int frames, std::function<void()> call);  // 0 or less: at once

enum class RoutinePhase { Frame, EndOfFrame, PhysicsStep };
// The frame loop calls this.
void ResumeRoutines(RoutinePhase phase);

// --- how it works

struct RoutineState : std::enable_shared_from_this<RoutineState> {
  std::coroutine_handle<> code;
  Component* owner = nullptr;
  std::weak_ptr<RoutineState> waiter;   // the routine that waits for this one
  std::shared_ptr<RoutineState> child;  // the routine that this one waits for; ends with it
  std::exception_ptr failure;

  enum class Wait { None, Frames, Seconds, RealSeconds, Condition, EndOfFrame, PhysicsStep, Child } wait = Wait::None;
  uint64_t begunFrame = 0, dueFrame = 0;
  double begun = 0, due = 0;  // on the clock of the wait
  std::function<bool()>* condition = nullptr;
  bool running = false, stopping = false, done = false;

  void Begin(Component* owner);
  void Resume();
  void Stop();
  bool IsDue() const;
  void WaitSeconds(Seconds wait);

 private:
  void Finish();
};

struct Routine::promise_type {
  std::shared_ptr<RoutineState> state = std::make_shared<RoutineState>();

  Routine get_return_object() {
    state->code = std::coroutine_handle<promise_type>::from_promise(*this);
    return Routine(state);
  }
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept {
    state->done = true;
    return {};
  }
  void return_void() {}
  void unhandled_exception() { state->failure = std::current_exception(); }

  struct Waiting {
    bool ready;
    bool await_ready() const { return ready; }
    void await_suspend(std::coroutine_handle<>) const {}
    void await_resume() const {}
  };
  struct WaitingUntil {
    RoutineState& state;
    std::function<bool()> condition;
    bool await_ready() { return condition(); }
    void await_suspend(std::coroutine_handle<>) {
      state.condition = &condition;
      state.wait = RoutineState::Wait::Condition;
    }
    void await_resume() const {}
  };
  struct WaitingChild {
    RoutineState& state;
    std::shared_ptr<RoutineState> child;
    bool await_ready();
    void await_suspend(std::coroutine_handle<>) { state.wait = RoutineState::Wait::Child; }
    void await_resume();
  };

  Waiting await_transform(Frames frames);
  Waiting await_transform(Seconds seconds);
  Waiting await_transform(EndOfFrame);
  Waiting await_transform(NextPhysicsStep);
  WaitingUntil await_transform(Until until) { return {*state, std::move(until.condition)}; }
  WaitingUntil await_transform(const Tween& tween);
  WaitingUntil await_transform(RoutineHandle handle);
  WaitingChild await_transform(Routine routine) { return {*state, std::exchange(routine.state, nullptr)}; }
};

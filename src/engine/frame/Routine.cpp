#include "engine/frame/Routine.h"

#include <algorithm>
#include <vector>

#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/frame/Tween.h"

namespace {

// After a long pause, repeated waits catch up by this much and forget the rest.
constexpr double longestCatchUp = 1;

auto& routines = *new std::vector<std::shared_ptr<RoutineState>>;

}  // namespace

// --- what a routine may wait for

Routine::promise_type::Waiting Routine::promise_type::await_transform(Frames frames) {
  state->wait = RoutineState::Wait::Frames;
  state->dueFrame = Time().frame + uint64_t(std::max(frames.count, 0));
  return {frames.count <= 0};
}

Routine::promise_type::Waiting Routine::promise_type::await_transform(Seconds seconds) {
  state->WaitSeconds(seconds);
  return {false};
}

Routine::promise_type::Waiting Routine::promise_type::await_transform(EndOfFrame) {
  state->wait = RoutineState::Wait::EndOfFrame;
  return {false};
}

Routine::promise_type::Waiting Routine::promise_type::await_transform(NextPhysicsStep) {
  state->wait = RoutineState::Wait::PhysicsStep;
  return {false};
}

Routine::promise_type::WaitingUntil Routine::promise_type::await_transform(const Tween& tween) {
  return {*state, [tween] { return !tween.IsRunning(); }};
}

Routine::promise_type::WaitingUntil Routine::promise_type::await_transform(RoutineHandle handle) {
  return {*state, [handle] { return !handle.IsRunning(); }};
}

bool Routine::promise_type::WaitingChild::await_ready() {
  child->waiter = state.weak_from_this();
  state.child = child;
  child->Begin(state.owner);
  return !child->code;
}

void Routine::promise_type::WaitingChild::await_resume() {
  state.child = nullptr;
  if (child->failure) std::rethrow_exception(std::exchange(child->failure, nullptr));
}

void RoutineState::WaitSeconds(Seconds wait) {
  Wait clock = wait.isReal ? Wait::RealSeconds : Wait::Seconds;
  double now = wait.isReal ? Time().real : Time().game;
  // A wait that follows another one on the same clock counts from when that was due.
  bool follows = this->wait == clock && wait.seconds > 0;
  begun = follows ? std::max(due, now - longestCatchUp) : now;
  due = begun + std::max(wait.seconds, 0.0);
  begunFrame = Time().frame;
  this->wait = clock;
}

// --- running

void RoutineState::Begin(Component* newOwner) {
  owner = newOwner;
  routines.push_back(shared_from_this());
  Resume();
}

void RoutineState::Resume() {
  auto self = shared_from_this();
  running = true;
  code.resume();
  running = false;
  if (done || stopping) Finish();
}

void RoutineState::Stop() {
  if (!code) return;
  stopping = true;
  if (!running) Finish();
}

void RoutineState::Finish() {
  if (!code) return;
  auto self = shared_from_this();
  std::exchange(code, nullptr).destroy();
  if (auto ending = std::exchange(child, nullptr)) ending->Stop();
  if (auto parent = waiter.lock()) {
    if (parent->wait == Wait::Child && !parent->running && !parent->stopping && parent->code) parent->Resume();
  } else if (failure) {
    Guard(owner->TypeName(), "a routine", [&] { std::rethrow_exception(failure); });
  }
}

bool RoutineState::IsDue() const {
  switch (wait) {
    case Wait::Frames:
      return Time().frame >= dueFrame;
    case Wait::Seconds:
      return due <= Time().game && (due > begun || Time().frame > begunFrame);
    case Wait::RealSeconds:
      return due <= Time().real && (due > begun || Time().frame > begunFrame);
    default:
      return false;
  }
}

// The condition belongs to the code, which therefore has to wait with its end. One that fails ends it, too.
static void AskCondition(RoutineState& routine) {
  bool isMet = false;
  routine.running = true;
  const bool hasWorked = Guard(routine.owner->TypeName(), "a condition", [&] { isMet = (*routine.condition)(); });
  routine.running = false;
  if (!hasWorked || routine.stopping) return routine.Stop();
  if (isMet) routine.Resume();
}

void ResumeRoutines(RoutinePhase phase) {
  using Wait = RoutineState::Wait;
  std::erase_if(routines, [](auto& routine) { return !routine->code; });
  for (size_t i = 0, count = routines.size(); i < count; i++) {
    auto routine = routines[i];
    if (!routine->code || routine->running) continue;
    if (phase == RoutinePhase::EndOfFrame || phase == RoutinePhase::PhysicsStep) {
      if (routine->wait == (phase == RoutinePhase::EndOfFrame ? Wait::EndOfFrame : Wait::PhysicsStep))
        routine->Resume();
    } else if (routine->wait == Wait::Condition) {
      AskCondition(*routine);
    } else {
      while (routine->code && routine->IsDue()) routine->Resume();
    }
  }
}

// --- owners and handles

RoutineHandle Component::Run(Routine routine) {
  if (!active) return {};
  auto state = std::exchange(routine.state, nullptr);
  hasRoutines = true;
  state->Begin(this);
  return RoutineHandle(state);
}

void Component::StopRoutines() {
  if (!std::exchange(hasRoutines, false)) return;
  std::vector<std::shared_ptr<RoutineState>> own;
  std::ranges::copy_if(routines, std::back_inserter(own), [&](auto& routine) { return routine->owner == this; });
  for (auto& routine : own) routine->stopping = true;  // all of them first: none goes on because another one has ended
  for (auto& routine : own) routine->Stop();
}

Routine::~Routine() {
  if (state && state->code) std::exchange(state->code, nullptr).destroy();
}

bool RoutineHandle::IsRunning() const {
  auto routine = state.lock();
  return routine && routine->code && !routine->stopping;
}

void RoutineHandle::Stop() {
  if (auto routine = state.lock()) routine->Stop();
}

static Routine CallAfterSeconds(double seconds, std::function<void()> call) {
  co_await Seconds(seconds);
  call();
}

static Routine CallAfterFrames(int frames, std::function<void()> call) {
  co_await Frames(frames);
  call();
}

RoutineHandle After(Component* owner, double seconds, std::function<void()> call) {
  return owner->Run(CallAfterSeconds(seconds, std::move(call)));
}

RoutineHandle AfterFrames(Component* owner, int frames, std::function<void()> call) {
  return owner->Run(CallAfterFrames(frames, std::move(call)));
}

#include "engine/frame/Frame.h"

#include <array>
#include <vector>

#include "engine/base/Guard.h"
#include "engine/frame/Routine.h"
#include "engine/frame/Time.h"
#include "engine/frame/Tween.h"
#include "engine/object/Hooks.h"
#include "engine/object/Layout.h"
#include "engine/object/Node.h"

namespace {

constexpr int mostPhysicsSteps = 5;  // a long frame must not cause an even longer one
constexpr int mostLayoutRounds = 8;

std::array<std::vector<std::function<void()>>, size_t(Moment::Count)> calls;
double pendingPhysics = 0;

void Run(Moment moment) {
  auto& list = calls[size_t(moment)];
  for (size_t i = 0, count = list.size(); i < count; i++) {
    Guard("the frame", "a step", [&, call = list[i]] { call(); });
  }
}

void StepPhysics() {
  double step = Time().step;
  pendingPhysics = std::min(pendingPhysics + Time().delta, step * mostPhysicsSteps);
  while (pendingPhysics >= step) {
    pendingPhysics -= step;
    Hooks::RunPhysicsStep();
    Run(Moment::Physics);
    ResumeRoutines(RoutinePhase::PhysicsStep);
  }
  Run(Moment::Settle);
}

// What was made in this frame starts and is laid out before anybody sees it.
void LayOut() {
  for (int round = 0; round < mostLayoutRounds; round++) {
    bool started = Hooks::RunStarts();
    bool laidOut = Layout::BringUpToDate(*Scene());
    laidOut |= Layout::BringUpToDate(*Always());
    Layout::TellResized();
    if (!started && !laidOut) break;
  }
}

}  // namespace

float PhysicsShare() { return float(pendingPhysics / Time().step); }
void BeginPhysicsStep() { pendingPhysics = 0; }

void Every(Moment moment, std::function<void()> call) { calls[size_t(moment)].push_back(std::move(call)); }

void RunFrame() {
  Run(Moment::Input);
  SampleClock();
  Run(Moment::Clocks);
  Hooks::RunStarts();
  StepPhysics();
  Hooks::RunUpdate();
  ResumeRoutines(RoutinePhase::Frame);
  Tween::Update();
  Run(Moment::Animate);
  Hooks::RunLateUpdate();
  Run(Moment::Redraw);
  Run(Moment::Badges);
  LayOut();
  Hooks::RunFollow();
  LayOut();
  Run(Moment::Draw);
  ResumeRoutines(RoutinePhase::EndOfFrame);
  FreeDestroyed();
}

#pragma once
// Work that begins when a button is pressed, and ends when it is let go:
//
//   RunWhileHeld(this, *btMore, counting, [this] { return Count(1); });
//
// `running` is a field of the owner. Buttons that share one end each other's work.
#include <functional>

#include "engine/controls/TouchArea.h"
#include "engine/frame/Routine.h"
#include "ui/PopupHost.h"
#include "ui/controls/AnimatedButton.h"

inline void RunWhileHeld(Component* owner, const AnimatedButton& button, RoutineHandle& running,
                         std::function<Routine()> work) {
  auto* area = button.node->GetOrAdd<TouchArea>();
  area->pressed.Set(owner, [owner, work = std::move(work), running = &running] {
    PopupHost::Get().PlayClick();
    running->Stop();
    *running = owner->Run(work());
  });
  area->released.Set(owner, [running = &running](bool) { running->Stop(); });
}

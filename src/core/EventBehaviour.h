#pragma once
#include "core/EventBus.h"
#include "engine/object/Component.h"

// A component that hears what happens in the game, from its start until it is destroyed, even while it is inactive.
class EventBehaviour : public Component, public EventListener {
 public:
  void HandleEvent(const GameEvent& event) override {}
  virtual void Refresh() {}  // shows the current state; called at the start

  virtual bool ListenEdgeEvents() const { return true; }
  virtual bool ListenWorldEvents() const { return true; }

  void Started() override;
  bool IsListening() const override { return Alive(); }
};

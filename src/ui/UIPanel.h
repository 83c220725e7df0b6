#pragma once
#include "core/EventBus.h"
#include "engine/object/Node.h"

// Shows something of the game and keeps it up to date: a scene or, as a UIPopup, a screen.
class UIPanel : public Component {
  FIELDS(Component)
 public:
  virtual void Refresh() {}  // shows the current state; called at the start
  // What the game and both servers tell, from creation to destruction.
  virtual void HandleEvent(const GameEvent& event) {}

  virtual bool ListenEdgeEvents() const { return true; }
  virtual bool ListenWorldEvents() const { return true; }

  // One of the fingers on the screen, or the one with this number, touches an element and not the field.
  static bool IsPointerOnUI(int finger = -1);

  void Created() override;
  void Started() override { Refresh(); }

 protected:
  virtual void Hear(const GameEvent& event) { HandleEvent(event); }

 private:
  struct Ear final : EventListener {
    explicit Ear(UIPanel& panel) : panel(panel) {}
    void HandleEvent(const GameEvent& event) override { panel.Hear(event); }
    bool IsListening() const override { return panel.Alive(); }
    UIPanel& panel;
  } ear{*this};
};

#pragma once
// The ground around a fallen player. While the player's own unit stands on it, the edge server is asked once a second
// to help that ally up. Its node needs a Body of its own.
#include "engine/elements/Plain.h"
#include "engine/physics/Body.h"

class RescuePlayerArea : public Component, public ContactHooks {
  FIELDS(Component, disabled, enabled, progress)
 public:
  Maybe<Node> disabled, enabled;  // its looks: while it waits, and while the player helps
  Maybe<Arc> progress;            // closes until the next request

  void Activated() override { Show(false); }
  void ContactBegan(const Contact& contact) override;
  void ContactLasts(const Contact& contact) override;
  void ContactEnded(const Contact& contact) override;

 private:
  void Show(bool isHelped);

  float timeStack = 0;  // seconds of help since the last request
};

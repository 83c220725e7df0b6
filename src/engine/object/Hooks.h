#pragma once
// Which components hear each frame, in update order. The frame loop runs them.
#include "engine/object/ComponentType.h"

class Hooks {
 public:
  static void Add(Component* component);
  static void Remove(Component* component);

  static void RunUpdate();
  static void RunLateUpdate();
  static void RunPhysicsStep();
  static void RunFollow();

  // Started of all that became active since; false when there was none.
  static bool RunStarts();
  static void AddStart(Component* component);

 private:
  static void Run(int hook, const char* name, void (Component::*call)());
};

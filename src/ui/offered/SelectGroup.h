#pragma once
#include "engine/object/Node.h"

// What can be switched on and off together with others.
class ISelectGroup {
 public:
  virtual bool IsEnabled() const = 0;
  virtual void SetEnabled(bool on) = 0;

 protected:
  ~ISelectGroup() = default;
};

class SelectGroup : public Component, public ISelectGroup {
 public:
  bool IsEnabled() const override { return Component::IsEnabled(); }
  void SetEnabled(bool on) override { Component::SetEnabled(on); }
};

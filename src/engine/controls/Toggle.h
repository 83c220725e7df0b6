#pragma once
#include "engine/controls/Control.h"

class ToggleGroup;

// Is on or off; a click turns it over.
class Toggle : public ValueControl<bool> {
  FIELDS(ValueControl<bool>, onObjects, offObjects, group)
 public:
  std::vector<Ref<Node>> onObjects, offObjects;  // shown only while it is on, or off
  Maybe<ToggleGroup> group;                      // else the nearest above

  void Activated() override;
  void Deactivated() override;
  void Destroyed() override;
  void OnClick(const Touch& touch) override;

 protected:
  void Assign(bool to, bool tells) override;
  void Refresh() override;
  std::string_view State() const override;
  void Submit() override { Set(!value); }
};

// Of its active toggles at most one is on, and exactly one when switching off is not allowed.
class ToggleGroup : public Component {
  FIELDS(Component, allowSwitchOff)
 public:
  bool allowSwitchOff = false;

  const std::vector<Ref<Toggle>>& Toggles() const { return toggles; }  // as they stand among their siblings
  Toggle* First() const;                                               // that is on
  void SwitchAllOff(bool tells);
  // Chooses one when none is on, and keeps the first when several are.
  void Validate();

  void Activated() override { Validate(); }
  void Started() override { Validate(); }

 private:
  friend class Toggle;
  void Add(Toggle* toggle);
  void Remove(Toggle* toggle);
  void SwitchOffOthers(Toggle* than, bool tells);

  std::vector<Ref<Toggle>> toggles;
};

#pragma once
#include "engine/controls/Control.h"

class CustomToggleGroup;

// Shows on the toggle's node whether it is on. Those that there are stand in ui/offered/Transitions.h.
class IToggleTransition {
 public:
  virtual void SetVisibility(bool visible, bool instantly) = 0;
  void DoTransitionOn() { SetVisibility(true, false); }
  void DoTransitionOff() { SetVisibility(false, false); }
  void DoTransitionInstantlyOn() { SetVisibility(true, true); }
  void DoTransitionInstantlyOff() { SetVisibility(false, true); }

 protected:
  ~IToggleTransition() = default;
};

// Is on or off; a click turns it over.
class CustomToggle : public ValueControl<bool> {
  FIELDS(ValueControl<bool>, onObjects, offObjects, group, isSilent)
 public:
  std::vector<Ref<Node>> onObjects, offObjects;  // shown only while it is on, or off

  bool isSilent = false;  // no sound when a finger turns it

  bool IsOn() const { return value; }
  void Set(bool on, bool sendCallback = true) { Assign(on, sendCallback); }
  void SetIsOnWithoutNotify(bool on) { Assign(on, false); }
  void InternalToggle();  // what a click does
  std::vector<IToggleTransition*> ToggleTransitions() const;
  void DoTransition(bool instantly);  // to all of these; it comes by itself with each change

  // A file may name it; else it is the nearest above. One belongs to its group while it is active.
  CustomToggleGroup* Group() const { return group ? group.Get() : nullptr; }
  void SetGroup(CustomToggleGroup* to) {
    SetToggleGroup(to, true);
    DoTransition(true);
  }
  // Without `store` it comes back to its own group when it shows again.
  void SetToggleGroup(CustomToggleGroup* newGroup, bool store);

  void Activated() override;
  void Deactivated() override { SetToggleGroup(nullptr, false); }
  void Destroyed() override;
  void OnClick(const Touch& touch) override;

 protected:
  void Assign(bool to, bool sendCallback) override;
  void Refresh() override;
  std::string_view State() const override;
  void Submit() override { InternalToggle(); }

 private:
  using ValueControl<bool>::SetSilently;
  using ValueControl<bool>::Value;

  Maybe<CustomToggleGroup> group;
};

// Of its active toggles at most one is on, and exactly one when switching off is not allowed.
class CustomToggleGroup : public Component {
  FIELDS(Component, allowSwitchOff)
 public:
  bool allowSwitchOff = false;

  // All that follows goes by the toggles' places among their siblings.
  void RegisterToggle(CustomToggle* toggle);
  void UnregisterToggle(CustomToggle* toggle);
  // Switches the others off. Throws for one that is no member.
  void NotifyToggleOn(CustomToggle* toggle, bool sendCallback);

  bool AnyTogglesOn() const { return GetFirstActiveToggle(); }
  std::vector<CustomToggle*> ActiveToggles() const;  // that are on
  CustomToggle* GetFirstActiveToggle() const;
  CustomToggle* GetFirstInteractableToggle() const;
  void SetAllTogglesOff(bool sendCallback = true);
  // Chooses one when none is on, and keeps the first when several are.
  void EnsureValidState();

  void Activated() override { EnsureValidState(); }
  void Started() override { EnsureValidState(); }

 private:
  void SortToggles();
  void SwitchOffAllBut(const CustomToggle* toggle, bool sendCallback);

  std::vector<Ref<CustomToggle>> toggles;
};

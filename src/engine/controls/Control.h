#pragma once
#include "engine/input/TouchHandler.h"
#include "engine/object/Event.h"
#include "engine/object/Node.h"

// What players press. How a state looks is up to the file: it names the nodes that are shown in it.
class Control : public Component, public TouchHandler {
  FIELDS(Component, interactable, enabledObject, disabledObject)
 public:
  // It reacts, and so may all above it. A file says interactable="false" on the control's own tag.
  bool IsInteractable() const { return interactable && ::IsInteractable(*node); }
  void SetInteractable(bool on);  // off ends a press

  void Created() override;
  bool TakesPress() const override { return true; }

 protected:
  // Makes the look fit the state.
  virtual void Refresh();
  virtual std::string_view State() const { return interactable ? "" : "off"; }
  virtual bool IsLocked() const { return false; }  // then it shows neither of its objects
  virtual void Submit() {}                         // a key does what a tap would, see CustomSelectable

  Maybe<Node> enabledObject, disabledObject;  // each is shown only in its state

 private:
  friend class CustomSelectable;
  void TakeOverFlag();

  bool interactable = true;
};

// A control with a value. Setting it raises `onValueChanged`, also from code; SetSilently does not.
template <class T>
class ValueControl : public Control {
  FIELDS(Control, value, onValueChanged)
 public:
  const T& Value() const { return value; }
  void Set(T to) { Assign(std::move(to), true); }
  void SetSilently(T to) { Assign(std::move(to), false); }

  Event<T> onValueChanged;

 protected:
  virtual T Fitting(T wanted) const { return wanted; }  // the nearest possible value
  virtual void Assign(T to, bool tells) {
    to = Fitting(std::move(to));
    if (to == value) return;
    value = std::move(to);
    Refresh();
    if (tells) onValueChanged(value);
  }

  T value{};
};

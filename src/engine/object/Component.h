#pragma once
#include <string>
#include <string_view>

#include "engine/object/Fields.h"
#include "engine/object/Object.h"

class ComponentType;
class Drawable;
class LayoutPart;
class Node;
class Routine;
class RoutineHandle;

// When a type's Update runs among those of the others: its class says `static constexpr UpdateOrder updateOrder = ...`.
enum class UpdateOrder { Scene, Container, Unit, Rest, Count };

// What does the work on a node. Overrides of the hooks are public; each is called through a guard.
class Component : public Object {
  bool enabled = true, active = false, created = false, started = false, hasRoutines = false;  // first: often read
  // It hears of its own life right now. Its hooks may do anything to it: what they put to sleep or destroy hears so at
  // once, what they wake when they have returned.
  bool isHearing = false;
  bool owesDeactivated = false;

 public:
  Node* const node;

  // The hooks, in the order of a life. Children hear them before their parents.
  virtual void Created() {}      // once, inside the call that first makes the object active
  virtual void Activated() {}    // at each activation
  virtual void Started() {}      // once, before the first picture that would show it
  virtual void PhysicsStep() {}  // every Time().step seconds of game time
  virtual void Update() {}
  virtual void LateUpdate() {}
  virtual void Resized() {}  // the layout gave the node another size
  virtual void Follow() {}   // after the layout, before drawing: for what follows other elements
  virtual void Deactivated() {}
  virtual void Destroyed() {}  // never without Created

  // Switched on, on an active node, and not destroyed.
  bool IsActive() const { return active; }
  bool IsEnabled() const { return enabled; }
  bool HasStarted() const { return started; }
  void SetEnabled(bool on);
  void Destroy();  // this component alone; see Node::Destroy

  // Begins work over several frames; its first stretch runs inside this call. It ends with this component, or when that
  // is deactivated. On an inactive component nothing runs.
  RoutineHandle Run(Routine routine);
  void StopRoutines();
  // Gives up the fingers and the keyboard that it holds, and hears so; see TouchHandler. Deactivation does it too.
  void LetGo();

  const ComponentType& Type() const { return *type; }
  const char* TypeName() const;

  virtual void VisitFields(FieldVisitor&) {}
  // Calls the handler that ACTIONS lists under this name; false when there is none.
  virtual bool Act(std::string_view action, const ActionArgument& argument) { return false; }
  virtual bool HasAction(std::string_view action) const { return false; }

  virtual LayoutPart* AsLayoutPart() { return nullptr; }
  virtual Drawable* AsDrawable() { return nullptr; }

  static constexpr UpdateOrder updateOrder = UpdateOrder::Rest;

 protected:
  Component();

 private:
  friend class Node;
  friend class Hooks;
  friend class Layout;
  friend class ComponentType;

  void Create();
  void Activate();
  void Deactivate();
  void TellDeactivated();  // once for each time that it falls asleep
  void End();
  void Release() override;
  friend void FreeDestroyed();

  const ComponentType* const type;
  int hookPlaces[4] = {-1, -1, -1, -1};  // where Hooks lists it
  Keep nodeOfLoneGrave;                  // set when this component was destroyed without its node
};

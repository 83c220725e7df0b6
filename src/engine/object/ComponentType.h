#pragma once
// Component classes by name. REGISTER(Popup_Clan) in the .cpp file is all that a new class needs to be found by files.
#include <span>
#include <string>
#include <vector>

#include "engine/object/Component.h"

enum Hook : uint8_t { HookUpdate, HookLateUpdate, HookPhysicsStep, HookFollow, HookCount };

class ComponentType {
 public:
  struct Field {
    std::string name;
    size_t offset;
    const FieldType* type;
    void* In(Component& component) const { return reinterpret_cast<char*>(&component) + offset; }
  };

  template <class T>
  static const ComponentType& Of();
  // nullptr when no such class is registered.
  static const ComponentType* Find(std::string_view name);
  static std::vector<const ComponentType*> All();  // by name
  static bool Register(const ComponentType& type);

  Component* Make(Node* node) const;
  std::span<const Field> Fields() const { return fields; }  // known once one has been made
  const Field* FindField(std::string_view name) const;      // ignoring case

  std::string name;
  uint8_t hooks = 0;  // a bit for each Hook that the class overrides
  bool hearsResized = false;
  UpdateOrder order = UpdateOrder::Rest;

 private:
  Component* (*make)() = nullptr;
  mutable std::vector<Field> fields;
  mutable bool knowsFields = false;
};

#define REGISTER(Class) \
  [[maybe_unused]] static const bool registered##Class = ComponentType::Register(ComponentType::Of<Class>());

// A hook that the class overrides has another type than Component's; one that is overloaded or private counts too.
#define OVERRIDES(T, hook)                                               \
  [] {                                                                   \
    if constexpr (requires { &T::hook; }) {                              \
      return !std::is_same_v<decltype(&T::hook), void (Component::*)()>; \
    } else {                                                             \
      return true;                                                       \
    }                                                                    \
  }()

std::string PlainTypeName(const char* prettyFunction);
template <class T>
std::string TypeNameOf() {
  return PlainTypeName(__PRETTY_FUNCTION__);
}

template <class T>
const ComponentType& ComponentType::Of() {
  static const ComponentType type = [] {
    ComponentType made;
    made.name = TypeNameOf<T>();
    made.make = []() -> Component* { return new T; };
    made.order = T::updateOrder;
    made.hooks = uint8_t(OVERRIDES(T, Update) << HookUpdate | OVERRIDES(T, LateUpdate) << HookLateUpdate |
                         OVERRIDES(T, PhysicsStep) << HookPhysicsStep | OVERRIDES(T, Follow) << HookFollow);
    made.hearsResized = OVERRIDES(T, Resized);
    return made;
  }();
  return type;
}
#undef OVERRIDES

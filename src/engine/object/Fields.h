#pragma once
// A class lists its fields once, and loading from a file, binding elements by name and cloning all walk that list:
//
//   class UIPopup : public UIPanel {
//     FIELDS(UIPanel, title, cancelable, btClose)
//     ACTIONS(OnOK, OnCount)          // handlers that a file may name: onClick="OnCount(-1)"
//
// FIELDS begins the public part of the class. A plain record inside a field or a list says RECORD(amount, picture)
// instead.
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Enum.h"
#include "engine/base/Math.h"
#include "engine/object/Object.h"

class FieldVisitor;
struct Picture;
class Node;
class Component;

// What the engine needs to know of a field's type.
class FieldType {
 public:
  enum class Kind { Value, Reference, List, Record, Event };

  explicit FieldType(Kind kind) : kind(kind) {}
  virtual ~FieldType() = default;
  const Kind kind;

  // Value and Event: takes the text of an attribute; false when it does not fit.
  virtual bool Read(void* field, std::string_view text) const { return false; }
  virtual void Copy(void* to, const void* from) const = 0;
  // Reference: points the field at `node` itself or at a component on it; false when it has none of that type.
  virtual bool Bind(void* field, Node& node) const { return false; }
  virtual bool CanBind(Node& node) const { return false; }
  virtual bool IsBound(const void* field) const { return true; }
  virtual bool MayBeMissing() const { return false; }
  // List: the type of its entries, and room for one more.
  virtual const FieldType* Entry() const { return nullptr; }
  virtual void* AddEntry(void* list) const { return nullptr; }
  // Record.
  virtual void VisitRecord(void* record, FieldVisitor& visitor) const {}
  // After cloning: what pointed into the original subtree points into the copy.
  virtual void Remap(void* field) const {}
};

class FieldVisitor {
 public:
  virtual ~FieldVisitor() = default;
  virtual void Field(const char* name, void* field, const FieldType& type) = 0;
};

template <class T>
const FieldType& FieldTypeOf();

#define FIELDS(BaseClass, ...)                       \
 public:                                             \
  using Inherited = BaseClass;                       \
  void VisitFields(FieldVisitor& visitor) override { \
    BaseClass::VisitFields(visitor);                 \
    __VA_OPT__(EACH(FIELD_ENTRY, __VA_ARGS__))       \
  }
#define RECORD(...) \
  void VisitFields(FieldVisitor& visitor) { EACH(FIELD_ENTRY, __VA_ARGS__) }
#define FIELD_ENTRY(field) visitor.Field(#field, &field, FieldTypeOf<decltype(field)>());

// What a listener bound in a file passes to its handler: the constant in its brackets, else what the event says.
struct ActionArgument {
  std::string text;
  double number = 0;
  bool isNumber = false;

  ActionArgument() = default;
  ActionArgument(std::string_view text);
  template <class T>
    requires std::is_arithmetic_v<T>
  ActionArgument(T value) : number(double(value)), isNumber(true) {}

  template <class T>
  T As() const {
    using Plain = std::remove_cvref_t<T>;
    if constexpr (std::is_same_v<Plain, bool>) {
      return isNumber ? number != 0 : text == "true";
    } else if constexpr (NamedEnum<Plain>) {
      return isNumber ? Plain(number) : ParseEnum<Plain>(text).value_or(Plain{});
    } else if constexpr (std::is_arithmetic_v<Plain> || std::is_enum_v<Plain>) {
      return Plain(number);
    } else {
      return Plain(text);
    }
  }
};

// Needs FIELDS in the same class (without fields: FIELDS(UIPopup)).
#define ACTIONS(...)                                                           \
  bool Act(std::string_view action, const ActionArgument& argument) override { \
    using Self = std::remove_reference_t<decltype(*this)>;                     \
    EACH(ACTION_ENTRY, __VA_ARGS__) return Inherited::Act(action, argument);   \
  }                                                                            \
  bool HasAction(std::string_view action) const override {                     \
    return EACH(ACTION_NAME, __VA_ARGS__) Inherited::HasAction(action);        \
  }
#define ACTION_ENTRY(handler) \
  if (action == #handler) return CallAction(this, &Self::handler, argument), true;
#define ACTION_NAME(handler) action == #handler ||

template <class T, class Base, class R>
void CallAction(T* object, R (Base::*handler)(), const ActionArgument&) {
  (object->*handler)();
}
template <class T, class Base, class R, class A>
void CallAction(T* object, R (Base::*handler)(A), const ActionArgument& argument) {
  (object->*handler)(argument.As<A>());
}

// EACH(m, a, b, c) gives m(a) m(b) m(c), for up to 342 entries.
#define EACH(m, ...) __VA_OPT__(EACH_EXPAND(EACH_STEP(m, __VA_ARGS__)))
#define EACH_STEP(m, first, ...) m(first) __VA_OPT__(EACH_AGAIN EACH_PARENS(m, __VA_ARGS__))
#define EACH_AGAIN() EACH_STEP
#define EACH_PARENS ()
#define EACH_EXPAND(...) EACH_EXPAND4(EACH_EXPAND4(EACH_EXPAND4(EACH_EXPAND4(__VA_ARGS__))))
#define EACH_EXPAND4(...) EACH_EXPAND3(EACH_EXPAND3(EACH_EXPAND3(EACH_EXPAND3(__VA_ARGS__))))
#define EACH_EXPAND3(...) EACH_EXPAND2(EACH_EXPAND2(EACH_EXPAND2(EACH_EXPAND2(__VA_ARGS__))))
#define EACH_EXPAND2(...) EACH_EXPAND1(EACH_EXPAND1(EACH_EXPAND1(EACH_EXPAND1(__VA_ARGS__))))
#define EACH_EXPAND1(...) __VA_ARGS__

#include "engine/object/FieldTypes.h"

/*
 * Implements FieldType for values, references, lists and records, and picks the right one at
 * compile time: FieldTypeOf goes through FieldTypeFor, where a plain value is the fallback.
 * Callers hold just a void* and a FieldType, and each class casts back to its own T, so a field
 * must be passed with the type that was made for it. Lists and records hand Remap on to the types
 * of their parts, which reaches nested references.
 */
#pragma once
// The field types that files can fill. To add one: ReadText for a value, or a FieldType of its own.
#include "engine/draw/Picture.h"
#include "engine/object/Fields.h"

bool ReadText(std::string_view text, bool& value);  // "true" or "false"
bool ReadText(std::string_view text, int& value);
bool ReadText(std::string_view text, int64_t& value);
bool ReadText(std::string_view text, uint32_t& value);
bool ReadText(std::string_view text, float& value);
bool ReadText(std::string_view text, double& value);
bool ReadText(std::string_view text, std::string& value);
bool ReadText(std::string_view text, Vec2& value);  // "3 4", or one number for both
bool ReadText(std::string_view text, Rect& value);  // "x y width height"
bool ReadText(std::string_view text, Color& value);
bool ReadText(std::string_view text, const Picture*& value);
bool ReadText(std::string_view text, Borders& value);  // "left top right bottom", or one number for all
template <NamedEnum E>
bool ReadText(std::string_view text, E& value) {
  auto parsed = ParseEnum<E>(text);
  // An unknown name leaves value as it was.
  if (parsed) value = *parsed;
  return parsed.has_value();
}

template <class T>
class ValueType final : public FieldType {
 public:
  ValueType() : FieldType(Kind::Value) {}
  bool Read(void* field, std::string_view text) const override { return ReadText(text, *static_cast<T*>(field)); }
  void Copy(void* to, const void* from) const override { *static_cast<T*>(to) = *static_cast<const T*>(from); }
};

// During a clone: the copy of `original`; nullptr when it lies outside the cloned subtree.
Object* CopyOf(Object* original);
// The component of type T on the node, or the node itself.
template <class T>
T* PartOf(Node& node);

// Serves both Ref<T> and Maybe<T>, given as Pointer. `optional` changes nothing but the answer of
// MayBeMissing.
template <class T, class Pointer, bool optional>
class ReferenceType final : public FieldType {
 public:
  ReferenceType() : FieldType(Kind::Reference) {}
  void Copy(void* to, const void* from) const override {
    *static_cast<Pointer*>(to) = *static_cast<const Pointer*>(from);
  }
  bool Bind(void* field, Node& node) const override {
    T* part = PartOf<T>(node);
    // When the node has no such part, the field keeps what it had.
    if (part) *static_cast<Pointer*>(field) = Pointer(part);
    return part;
  }
  bool CanBind(Node& node) const override { return PartOf<T>(node); }
  bool IsBound(const void* field) const override { return bool(*static_cast<const Pointer*>(field)); }
  bool MayBeMissing() const override { return optional; }
  void Remap(void* field) const override {
    auto& reference = *static_cast<Pointer*>(field);
    T* original = reference.Get();
    if (!original) return;
    // The field was copied as it stood and may still point into the original subtree. dynamic_cast
    // also reaches a T that is not itself an Object, such as an interface that a component
    // inherits besides.
    Object* copy = CopyOf(dynamic_cast<Object*>(original));
    // What lies outside the cloned subtree has no copy, so original and clone go on sharing it.
    if (copy) reference = Pointer(dynamic_cast<T*>(copy));
  }
};

template <class T>
class ListType final : public FieldType {
 public:
  ListType() : FieldType(Kind::List) {}
  // References among the entries point where the original's do until Remap has run.
  void Copy(void* to, const void* from) const override { List(to) = *static_cast<const std::vector<T>*>(from); }
  const FieldType* Entry() const override { return &FieldTypeOf<T>(); }
  // The pointer holds until the list grows again, since the next entry may move all the others.
  // Fill one entry before adding another.
  void* AddEntry(void* list) const override { return &List(list).emplace_back(); }
  void Remap(void* list) const override {
    // Does something for references and for records or lists that hold them; the Remap of a plain
    // value is empty.
    for (T& entry : List(list)) FieldTypeOf<T>().Remap(&entry);
  }

 private:
  static std::vector<T>& List(void* list) { return *static_cast<std::vector<T>*>(list); }
};

template <class T>
class RecordType final : public FieldType {
 public:
  RecordType() : FieldType(Kind::Record) {}
  void Copy(void* to, const void* from) const override { *static_cast<T*>(to) = *static_cast<const T*>(from); }
  void VisitRecord(void* record, FieldVisitor& visitor) const override {
    static_cast<T*>(record)->VisitFields(visitor);
  }
  void Remap(void* record) const override {
    // Walks the same list of fields that loading uses, so a reference missing from RECORD would
    // keep pointing into the original.
    struct Remapper final : FieldVisitor {
      void Field(const char*, void* field, const FieldType& type) override { type.Remap(field); }
    } remapper;
    VisitRecord(record, remapper);
  }
};

template <class T>
class Maybe;

template <class T>
struct FieldTypeFor {
  using Type = ValueType<T>;
};
template <class T>
struct FieldTypeFor<Ref<T>> {
  using Type = ReferenceType<T, Ref<T>, false>;
};
template <class T>
struct FieldTypeFor<Maybe<T>> {
  using Type = ReferenceType<T, Maybe<T>, true>;
};
template <class T>
struct FieldTypeFor<std::vector<T>> {
  using Type = ListType<T>;
};
template <class T>
  requires requires(T record, FieldVisitor& visitor) { record.VisitFields(visitor); }
// The constraint makes this win over the fallback, so a record needs no specialization of its own.
// A type without VisitFields stays a plain value.
struct FieldTypeFor<T> {
  using Type = RecordType<T>;
};

template <class T>
const FieldType& FieldTypeOf() {
  // One instance for each T, which lives as long as the program runs. That is why
  // ComponentType::Field can keep a bare pointer to it.
  static const typename FieldTypeFor<T>::Type type;
  return type;
}

/*
 * Keeps the component classes by name and builds components from them. REGISTER fills the map that
 * Find and All read. Make constructs a component and, for the first one of a class, walks its
 * fields and notes their names, offsets and types, which FindField then searches.
 */
#include "engine/object/ComponentType.h"

#include <algorithm>
#include <map>

#include "engine/base/Log.h"
#include "engine/object/Making.h"

static auto& Registered() {
  // Inside the function because REGISTER runs during static initialization, when a map at file
  // scope here might not exist yet.
  static std::map<std::string, const ComponentType*, std::less<>> types;
  return types;
}

bool ComponentType::Register(const ComponentType& type) {
  // For a name that is taken, emplace keeps the class that came first.
  bool isNew = Registered().emplace(type.name, &type).second;
  if (!isNew) LogError("two component classes are called {}", type.name);
  return isNew;
}

const ComponentType* ComponentType::Find(std::string_view name) {
  auto found = Registered().find(name);
  return found == Registered().end() ? nullptr : found->second;
}

std::vector<const ComponentType*> ComponentType::All() {
  std::vector<const ComponentType*> all;
  for (auto& [name, type] : Registered()) all.push_back(type);
  return all;
}

Component* ComponentType::Make(Node* node) const {
  // The Component constructor takes its node and type from here. The outer value returns
  // afterwards, so makings can nest.
  Making outer = std::exchange(making, {node, this});
  Component* component = make();
  making = outer;
  if (!knowsFields) {
    struct Lister final : FieldVisitor {
      char* start;
      std::vector<ComponentType::Field>& fields;
      Lister(Component* component, std::vector<ComponentType::Field>& fields)
          : start(reinterpret_cast<char*>(component)), fields(fields) {}
      void Field(const char* name, void* field, const FieldType& type) override {
        // Measured from the Component part, because Field::In adds it to a Component&. It fits
        // every later instance of the class.
        fields.push_back({name, size_t(static_cast<char*>(field) - start), &type});
      }
    } lister(component, fields);
    component->VisitFields(lister);
    knowsFields = true;
  }
  return component;
}

bool SameName(std::string_view a, std::string_view b) {
  auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
  return std::ranges::equal(a, b, {}, lower, lower);
}

const ComponentType::Field* ComponentType::FindField(std::string_view name) const {
  for (const Field& field : fields) {
    if (SameName(field.name, name)) return &field;
  }
  return nullptr;
}

std::string PlainTypeName(const char* prettyFunction) {
  std::string_view text = prettyFunction;  // "... [T = (anonymous namespace)::Cell]"
  text = text.substr(text.find("T = ") + 4);
  // The example is now "(anonymous namespace)::Cell]". The bracket goes next, then the qualifier,
  // which leaves "Cell".
  text = text.substr(0, text.rfind(']'));
  size_t colons = text.rfind("::");
  return std::string(colons == text.npos ? text : text.substr(colons + 2));
}

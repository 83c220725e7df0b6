#include "engine/template/Binding.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/object/Node.h"

namespace {

// Type words with which a field's name may begin.
constexpr std::string_view typeWords[] = {"txt",        "text", "bt",       "btn",  "img",  "image", "go",     "obj",
                                          "gameObject", "cell", "element",  "tr",   "rt",   "panel", "slider", "toggle",
                                          "cg",         "ps",   "particle", "anim", "list", "icon",  "table",  "tab"};

std::string Lower(std::string_view text) {
  std::string lower(text);
  for (char& c : lower) {
    if (c >= 'A' && c <= 'Z') c = char(c + 32);
  }
  return lower;
}

// The names under which a field looks for its element: whole, then without the type word.
std::vector<std::string> NamesOf(std::string_view field) {
  std::vector<std::string> names{Lower(field)};
  std::string_view longest;
  for (std::string_view word : typeWords) {
    bool fits =
        field.size() > word.size() && field.starts_with(word) && field[word.size()] >= 'A' && field[word.size()] <= 'Z';
    if (fits && word.size() > longest.size()) longest = word;
  }
  if (!longest.empty()) names.push_back(Lower(field.substr(longest.size())));
  return names;
}

bool IsCalled(const Node& node, const std::string& name) {
  constexpr std::string_view prefix = "text_";
  const size_t size = node.name.size();
  return (size == name.size() && Lower(node.name) == name) ||
         (size == prefix.size() + name.size() && Lower(node.name) == fmt::format("{}{}", prefix, name));
}

// The element itself, or the label of a button that bears the name.
bool BindTo(void* field, const FieldType& type, Node& node) {
  if (type.Bind(field, node)) return true;
  Node* label = node.Find("Label");
  return label && type.Bind(field, *label);
}

}  // namespace

void BindByName(Component& component, const Scope& scope, std::vector<std::string>& problems) {
  for (const ComponentType::Field& field : component.Type().Fields()) {
    void* place = field.In(component);
    if (field.type->kind != FieldType::Kind::Reference || field.type->IsBound(place)) continue;
    int candidates = 0;
    for (const std::string& name : NamesOf(field.name)) {
      for (Node* node : scope) {
        if (!IsCalled(*node, name) || (node != component.node && !node->IsBelow(component.node))) continue;
        if (candidates == 0 ? BindTo(place, *field.type, *node) : field.type->CanBind(*node)) candidates++;
      }
      if (candidates > 0) break;
    }
    if (candidates > 1)
      problems.push_back(fmt::format("{}.{} has {} elements", component.TypeName(), field.name, candidates));
    if (candidates == 0 && !field.type->MayBeMissing()) {
      problems.push_back(fmt::format("{}.{} has no element", component.TypeName(), field.name));
    }
  }
}

Node* NodeAt(Node& root, std::string_view path) {
  Node* node = &root;
  while (!path.empty() && node) {
    size_t end = std::min(path.find('/'), path.size());
    std::string_view name = path.substr(0, end);
    path.remove_prefix(std::min(end + 1, path.size()));
    if (name == ".") continue;
    auto children = node->Children();
    auto found = std::ranges::find_if(children, [&](Node* child) { return child->name == name; });
    node = found == children.end() ? nullptr : *found;
  }
  return node;
}

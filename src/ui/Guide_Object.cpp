#include "ui/Guide_Object.h"

#include "core/Parse.h"

REGISTER(Guide_Object)

static bool Matches(std::string_view mark, std::string_view wanted) {
  return wanted.empty() || Utility::Trim(mark) == Utility::Trim(wanted);
}

Node* Guide_Object::Find(const Node& root, std::string_view param1, std::string_view param2) {
  for (Guide_Object* marked : root.AllInChildren<Guide_Object>()) {
    bool isWanted = Matches(marked->param1, param1) && Matches(marked->param2, param2);
    if (isWanted && marked->node->IsActive()) return marked->node;
  }
  return nullptr;
}

#pragma once
#include <string>
#include <string_view>

#include "engine/object/Node.h"

// Marks an element that a guide points at: <Button Guide_Object.param1="Equip"/>. Cells set theirs when they are
// filled.
class Guide_Object : public Component {
  FIELDS(Component, param1, param2)
 public:
  std::string param1, param2;

  // The first active element at or below `root` with these marks; an empty one matches any. Null when there is none.
  static Node* Find(const Node& root, std::string_view param1, std::string_view param2 = {});
};

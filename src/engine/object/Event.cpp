/*
 * Turns the text of a listener into a call. Read splits it, Bind finds the target and Call runs
 * the action, in this order, as each uses what the ones before have stored.
 */
#include "engine/object/Event.h"

#include "engine/object/Node.h"

bool FileListener::Read(std::string_view text) {
  size_t bracket = text.find('(');
  action = text.substr(0, bracket);
  hasConstant = bracket != text.npos;
  if (hasConstant) {
    if (text.back() != ')') return false;
    // In "OnCount(-1)" the bracket is at 7 of 11 characters, so 11 - 7 - 2 = 2 remain: "-1". Empty
    // brackets give an empty constant, which still replaces what the event says.
    constant = text.substr(bracket + 1, text.size() - bracket - 2);
  }
  return !action.empty();
}

bool FileListener::Bind(Node& node) {
  for (Node* above = &node; above; above = above->Parent()) {
    for (Component* component : above->Components()) {
      if (!component->HasAction(action)) continue;
      target = component;
      return true;
    }
  }
  return false;
}

void FileListener::Call(ActionArgument argument) const {
  Guard(target->TypeName(), action.c_str(),
        [&] { target->Act(action, hasConstant ? ActionArgument(std::string_view(constant)) : argument); });
}

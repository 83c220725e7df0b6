/*
 * Gathers the text of the active labels under a node, each with a line break.
 */
#include "engine/controls/WordsOn.h"

#include "engine/controls/Contents.h"
#include "engine/object/Node.h"

std::string WordsOn(const Node& node) {
  std::string words;
  for (TextHolder* label : node.AllInChildren<TextHolder>()) {
    if (label->IsActive()) words += label->Text() + '\n';
  }
  return words;
}

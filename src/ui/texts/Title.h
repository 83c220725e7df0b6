#pragma once
// A title that a player wears. Each title's item names a template with this class, which says how it looks.
#include "engine/elements/Label.h"

struct ResourceItem;

class Title : public Component {
  FIELDS(Component, txtWords)
 public:
  Maybe<Label> txtWords;

  void Initialize(const ResourceItem& title);
};

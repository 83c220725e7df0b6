#include "engine/object/Node.h"

// Marks an object as one that stands for a deck.
class DeckInfo : public Component {
  FIELDS(Component)
};
REGISTER(DeckInfo)

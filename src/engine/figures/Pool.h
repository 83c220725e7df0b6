#pragma once
// Copies of templates that are used again instead of made anew: projectiles, hits, numbers, drops.
#include <string_view>

#include "engine/object/Node.h"

// A copy of the template, standing at `position` in `parent`: nullptr when `most` of them are in use already. One that
// was used before has the scale and opacity of the template again; what was changed below it stays, so whoever takes it
// sets that.
Node* TakePooled(std::string_view name, Node* parent, Vec2 position = {}, float rotation = 0, int most = 1 << 20);

// Takes it out of the tree until it is needed again. What did not come from TakePooled is destroyed.
void GiveBack(Node* node);

// Frees those that nobody uses, e.g. when memory is short.
void EmptyPools();

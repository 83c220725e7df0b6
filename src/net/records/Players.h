#pragma once
#include "net/messages/Names.h"

// Servers send players in parts: what the new record lacks stays as it was, but for details and clothes.
void KeepMissingParts(network::TPlayer& player, const network::TPlayer& before);

// Money and experience of PlayerPartUpdated; what it doesn't set is 0 now.
void ApplyPart(network::TPlayerPrivate& player, const network::TPlayerPrivatePart& part);

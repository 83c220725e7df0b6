#pragma once
// Gear hands its level and options down to another piece, which loses its own for them. The source begins anew.
#include "net/messages/Names.h"

bool CanHandDownTo(const network::TItem& source, const network::TItem& target);

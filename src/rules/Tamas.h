#pragma once
// Equipment has places for tamas. Each is opened, holds a tama, and is opened again for the next one.
#include "net/messages/Names.h"
#include "rules/Bill.h"
#include "rules/GearUse.h"

struct ResourceItem;

enum class TamaStep { SET = 0, OPEN = GearUse::OPEN_TAMA_SLOT, FREE = GearUse::FREE_TAMA };

Bill TamaBill(const ResourceItem& piece, TamaStep step);
// Each side knows in its own way whether the tama is in use elsewhere. Only SET asks for one.
Verdict MayChangeTama(const Owner& owner, const network::TItem& piece, int place, TamaStep step,
                      const network::TItem* tama = nullptr);

// What buffs do to a unit.
#include "data/ResourceBuff.h"
#include "net/messages/units.pb.h"
#include "units/MovableUnit.h"

bool MovableUnit::HasBuffByTag(Tag tag) const {
  return std::ranges::any_of(tunit->buffs().buffs(), [&](const network::TBuff& buff) {
    const ResourceBuff* data = ResourceBuff::Get(buff.data_id());
    return data && data->ContainsTag(tag);
  });
}

bool MovableUnit::HasBuffByDataID(int dataID) const {
  return std::ranges::any_of(tunit->buffs().buffs(),
                             [&](const network::TBuff& buff) { return buff.data_id() == dataID; });
}

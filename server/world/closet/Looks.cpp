// Which character, title, damage numbers and trail a player shows.
#include "core/ItemIDs.h"
#include "server/world/items/Requests.h"

using network::TPlayerPublic;

namespace {

void WearAvatar(Using& use) { *use.me.Player().mutable_public_()->mutable_avatar() = use.Owned(); }

template <auto Set, int otherwise>
void WearOrTakeOff(Using& use) {
  (use.me.Player().mutable_public_()->*Set)(use.request.param1() ? use.Owned().data_id() : otherwise);
}

const RulesByKind rules{
    {ItemType::AVATAR, WearAvatar},
    {ItemType::TITLE, WearOrTakeOff<&TPlayerPublic::set_title_data_id, 0>},
    {ItemType::DAMAGE_SKIN, WearOrTakeOff<&TPlayerPublic::set_damage_skin_data_id, ItemIDs::DEFAULT_DAMAGE_SKIN>},
    {ItemType::SHURIKEN_TRAIL,
     WearOrTakeOff<&TPlayerPublic::set_shuriken_trail_data_id, ItemIDs::DEFAULT_SHURIKEN_TRAIL>}};

}  // namespace

// Which character, title, emblem, damage numbers and trail a player shows.
#include "core/ItemIDs.h"
#include "server/world/items/Requests.h"

using network::TPlayerPublic;

namespace {

void WearAvatar(Using& use) {
  if (use.row.parentID > 0 && CountOf(use.me, use.row.parentID) < 1) throw Refusal{StatusCode::NOT_FOUND_ITEM};
  *use.me.Player().mutable_public_()->mutable_avatar() = use.Owned();
}

template <auto Set, int otherwise>
void WearOrTakeOff(Using& use) {
  (use.me.Player().mutable_public_()->*Set)(use.request.param1() ? use.Owned().data_id() : otherwise);
}

void WearEmblem(Using& use) { use.me.Player().mutable_public_()->set_emblem_data_id(use.Owned().data_id()); }

// The wardrobe reads from a record of its own which ones are worn.
void WearDamageSkin(Using& use) {
  WearOrTakeOff<&TPlayerPublic::set_damage_skin_data_id, ItemIDs::DEFAULT_DAMAGE_SKIN>(use);
  network::TItem& worn = RecordOf(use.me, ItemIDs::DAMAGE_SKIN_0);
  worn.set_count(1);
  worn.set_param1(use.me.Player().public_().damage_skin_data_id());
}

const RulesByKind rules{{ItemType::AVATAR, WearAvatar},
                        {ItemType::TITLE, WearOrTakeOff<&TPlayerPublic::set_title_data_id, 0>},
                        {ItemType::EMBLEM, WearEmblem},
                        {ItemType::DAMAGE_SKIN, WearDamageSkin},
                        {ItemType::SHURIKEN_TRAIL,
                         WearOrTakeOff<&TPlayerPublic::set_shuriken_trail_data_id, ItemIDs::DEFAULT_SHURIKEN_TRAIL>}};

}  // namespace

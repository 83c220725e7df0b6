// Which character, title, emblem, damage numbers and trail a player shows.
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "net/records/Parameters.h"
#include "server/Subjects.h"
#include "server/world/items/Requests.h"

using network::TItem;
using network::TPlayerPublic;

namespace {

// A record that was promoted away or has ended keeps its level.
const TItem& OwnedLook(const Using& use) {
  if (GetItemCount(use.Owned()) < 1) throw Refusal{StatusCode::NOT_FOUND_ITEM};
  return use.Owned();
}

void WearAvatar(Using& use) {
  if (use.row.parentID > 0 && CountOf(use.me, use.row.parentID) < 1) throw Refusal{StatusCode::NOT_FOUND_ITEM};
  *use.me.Player().mutable_public_()->mutable_avatar() = OwnedLook(use);
}

template <auto Set, int otherwise>
void WearOrTakeOff(Using& use) {
  (use.me.Player().mutable_public_()->*Set)(use.request.param1() ? OwnedLook(use).data_id() : otherwise);
}

void WearEmblem(Using& use) { use.me.Player().mutable_public_()->set_emblem_data_id(OwnedLook(use).data_id()); }

// The wardrobe reads from a record of its own which ones are worn.
void ShowNumbers(Account& account, int dataID) {
  account.Player().mutable_public_()->set_damage_skin_data_id(dataID);
  TItem& worn = RecordOf(account, ItemIDs::DAMAGE_SKIN_0);
  worn.set_count(1);
  ChosenLook.Set(worn, dataID);
}

void WearDamageSkin(Using& use) {
  ShowNumbers(use.me, use.request.param1() ? OwnedLook(use).data_id() : ItemIDs::DEFAULT_DAMAGE_SKIN);
}

// Whoever wears it goes back to the character below a skin, else to what everybody begins with.
void TakeOffLook(Account& account, const TItem& ended) {
  const int id = ended.data_id();
  TPlayerPublic& shown = *account.Player().mutable_public_();
  if (shown.avatar().data_id() == id) {
    const int character = RowOf(id).parentID;
    const bool isThere = character != id && character > 0 && CountOf(account, character) > 0;
    *shown.mutable_avatar() = RecordOf(account, isThere ? character : ItemIDs::DEFAULT_AVATAR1);
  }
  if (shown.title_data_id() == id) shown.set_title_data_id(0);
  if (shown.emblem_data_id() == id) shown.set_emblem_data_id(ItemIDs::EMBLEM_1);
  if (shown.damage_skin_data_id() == id) ShowNumbers(account, ItemIDs::DEFAULT_DAMAGE_SKIN);
  if (shown.shuriken_trail_data_id() == id) shown.set_shuriken_trail_data_id(ItemIDs::DEFAULT_SHURIKEN_TRAIL);
}

const RulesByKind rules{{ItemType::AVATAR, WearAvatar},
                        {ItemType::TITLE, WearOrTakeOff<&TPlayerPublic::set_title_data_id, 0>},
                        {ItemType::EMBLEM, WearEmblem},
                        {ItemType::DAMAGE_SKIN, WearDamageSkin},
                        {ItemType::SHURIKEN_TRAIL,
                         WearOrTakeOff<&TPlayerPublic::set_shuriken_trail_data_id, ItemIDs::DEFAULT_SHURIKEN_TRAIL>}};
const OnExpired onExpired{TakeOffLook};

}  // namespace

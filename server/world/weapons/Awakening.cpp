// Weapons of the highest grade: their awakenings, ultimate levels and option points, and the ways back.
#include "core/ItemIDs.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "net/messages/items/growth.pb.h"
#include "rules/WeaponGrowth.h"
#include "server/Players.h"
#include "server/model/Goals.h"
#include "server/model/Slots.h"
#include "server/world/items/Requests.h"
#include "server/world/weapons/Weapons.h"

using namespace network;

namespace {

void GainUltimateLevel(TItem& weapon) {
  TItemUltimateShurikenOption& option = *weapon.mutable_option()->mutable_ultimate_shuriken_option();
  option.set_level(option.level() + 1);
  option.set_option_point(option.option_point() + GameData::Get().GetInt("UltimateLevel_OptionPoints", 1));
}

Gifts GiveAll(Account& account, const ItemAmounts& amounts) {
  Gifts given;
  for (auto [dataID, count] : amounts) {
    if (count > 0) given.MergeFrom(Give(account, dataID, count));
  }
  return given;
}

// --- Awakening. A step that is done again keeps only its new materials.

AwakenItem::Result Awaken(WorldPlayer& player, const AwakenItem& request) {
  Account& me = player.Me();
  TItem& weapon = OwnedWeapon(me, request.item_data_id());
  const ResourceItem& row = RowOf(weapon.data_id());
  const int step = request.awaken_level();
  ItemAmounts materials;
  for (const TItem& material : request.selected_material_items()) {
    int64_t& count = materials.Of(material.data_id());
    count += material.count();
    if (material.count() < 1 || count > mostAtOnce) throw Refusal{StatusCode::BAD_REQUEST};
  }
  Demand(MayAwaken(me, weapon, step, materials));
  Pay(me, AwakenBill(row, materials));

  AwakenTo(weapon, step);
  auto& used = *weapon.mutable_option()->mutable_shuriken_option()->mutable_awaken_options(step - 1);
  used.Clear();
  for (auto [dataID, count] : materials) *used.add_material_items() = GiftOf(dataID, count);
  return {};
}

UltimateLevelUpItem::Result RaiseUltimate(WorldPlayer& player, const UltimateLevelUpItem& request) {
  TItem& weapon = OwnedWeapon(player.Me(), OwnedItem(player.Me(), request.item_id()).data_id());
  const ResourceItem& row = RowOf(weapon.data_id());
  for (int left = std::max(request.cnt(), 1); left > 0; left--) {
    if (!HasNextUltimateLevel(weapon, row)) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_HighestLevel"};
    const int level = weapon.option().ultimate_shuriken_option().level();
    Pay(player.Me(), {{row.levelUpUltimateItemID.Get(level), row.levelUpUltimateCount.Get(level)}});
    GainUltimateLevel(weapon);
    CountDeed(player.Me(), {Tag::ACH_LEVEL_UP_ITEM, weapon.data_id()});
  }
  return {};
}

// --- Option points. The client sends the whole record as it wants it.

int BudgetOf(const TItemShurikenOption& option, const ResourceItem&) { return Utility::GetOptionPointSum(option); }
int BudgetOf(const TItemUltimateShurikenOption& option, const ResourceItem& row) {
  return Utility::GetOptionPointCostSum(option, row);
}

// To take a point back from anywhere has the price of a reset.
template <class Record>
void CheckOptions(Account& account, const Record& stored, const Record& wanted, const ResourceItem& row,
                  int resetPrice) {
  const auto before = GetOptionLines(stored, row);
  bool takesBack = false;
  for (const WeaponOptionLine& line : GetOptionLines(wanted, row)) {
    if (line.level < 0 || line.level > std::max(line.max, 0)) throw Refusal{StatusCode::BAD_REQUEST};
    takesBack |= line.level < before[size_t(line.index)].level;
  }
  if (wanted.option_point() < 0 || BudgetOf(wanted, row) != BudgetOf(stored, row)) {
    throw Refusal{StatusCode::BAD_REQUEST, "Popup_WeaponInfo_NoOptionPoint"};
  }
  if (takesBack) Pay(account, {{ItemIDs::RUBY, resetPrice}});
}

SetShurikenOption::Result SetOptions(WorldPlayer& player, const SetShurikenOption& request) {
  TItem& weapon = OwnedWeapon(player.Me(), request.item_data_id());
  const ResourceItem& row = RowOf(weapon.data_id());
  if (request.has_ultimate_option() && IsUltimate(weapon)) {
    TItemUltimateShurikenOption& stored = *weapon.mutable_option()->mutable_ultimate_shuriken_option();
    TItemUltimateShurikenOption wanted = Utility::Clone(request.ultimate_option());
    wanted.set_level(stored.level());
    CheckOptions(player.Me(), stored, wanted, row, row.resetUltimateCashPrice);
    stored = wanted;
  } else if (request.has_option() && row.shurikenOptionEnabled) {
    TItemShurikenOption& stored = *weapon.mutable_option()->mutable_shuriken_option();
    CheckOptions(player.Me(), stored, request.option(), row, row.resetCashPrice);
    stored.MergeFrom(Utility::Clone(request.option()));
  } else {
    throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_NoUse"};
  }
  return {};
}

// --- The ways back

bool ResetsAwakening(const ResourceItem& recipe) {
  return std::ranges::count(GetVisibleWeapons(awakenGrade, awakenGrade), recipe.id, &ResourceItem::recipeID) > 0;
}

// The weapon keeps its level, and has a point for each.
void ResetAwakening(Crafting& craft) {
  TItem& weapon = OwnedWeapon(craft.me, OwnedItem(craft.me, craft.request.target_item_id()).data_id());
  const ResourceItem& row = RowOf(weapon.data_id());
  const bool isAvailable = GameData::Get().GetBool("Popup_Awaken_AwakenResetAvailable", false);
  if (!isAvailable || row.recipeID != craft.row.id || CountAwakenings(weapon) == 0 || craft.request.cnt() != 1) {
    throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_NoUse"};
  }
  PayForCraft(craft);
  ItemAmounts returns;
  AddAwakenReturns(returns, weapon, row);
  weapon.clear_option();
  weapon.mutable_option()->mutable_shuriken_option()->set_option_point(weapon.level());
  craft.Show(GiveAll(craft.me, returns));
}

void ResetWeapons(Using& use) {
  auto isOwned = [&](const ResourceItem* row) {
    const TItem* weapon = use.me.FindItemByDataID(row->id);
    return weapon && weapon->level() > 0;
  };
  if (std::ranges::none_of(GetVisibleWeapons(awakenGrade, awakenGrade), isOwned)) {
    throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_NothingToPartWith"};
  }
  const ItemAmounts returns = GetResetReturns(use.row, [&](int dataID) -> const TItem& {
    const TItem* weapon = use.me.FindItemByDataID(dataID);
    return weapon ? *weapon : TItem::default_instance();
  });
  Remove(use.me, use.Owned());
  for (const ResourceItem* row : GetVisibleWeapons(awakenGrade, awakenGrade)) {
    TItem* weapon = use.me.FindItemByDataID(row->id);
    if (!weapon) continue;
    TakeOff(use.me, *weapon);
    weapon->clear_count();  // the next one comes as the first did
    weapon->clear_level();
    weapon->clear_option();
    for (TItem& pet : *use.me.Player().mutable_private_bag()->mutable_items()) {
      if (pet.option().pet_option().equip_item_data_id() == row->id)
        pet.mutable_option()->mutable_pet_option()->clear_equip_item_data_id();
    }
  }
  use.Show(GiveAll(use.me, returns));
}

const RulesByKind rules{{ResetsAwakening, ResetAwakening}, {Tag::UTILITY_RESET_WEAPONS, ResetWeapons}};
const Handlers handlers{Awaken, RaiseUltimate, SetOptions};

}  // namespace

void AwakenTo(TItem& weapon, int step) {
  const ResourceItem& row = RowOf(weapon.data_id());
  TItemShurikenOption& option = *weapon.mutable_option()->mutable_shuriken_option();
  while (option.awaken_options_size() < step) option.add_awaken_options();
  if (!row.ultimateShurikenOptionEnabled || IsUltimate(weapon) || step < row.requiredAwakenEXP.Count()) return;
  // Its screen shows only the ultimate options from now on, so unspent points go there.
  weapon.mutable_option()->mutable_ultimate_shuriken_option()->set_option_point(option.option_point());
  option.set_option_point(0);
  GainUltimateLevel(weapon);
}

// Copies of a weapon raise its level, and then become weapons of the next grade.
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/messages/items/growth.pb.h"
#include "rules/Dice.h"
#include "rules/LevelUp.h"
#include "rules/WeaponGrowth.h"
#include "server/Players.h"
#include "server/Subjects.h"
#include "server/model/Goals.h"
#include "server/world/items/Requests.h"
#include "server/world/weapons/Weapons.h"

using network::TItem;
using network::UpgradeItem;

namespace {

bool IsAtHighestLevel(Account& account, const ResourceItem& row) {
  const TItem* weapon = account.FindItemByDataID(row.id);
  return weapon && weapon->level() >= row.maxLevel;
}

// Master of a grade is who has brought all its weapons to their highest level. It is for good. Goals about the title
// count the weapons.
void NameMasters(Account& account) {
  for (const ResourceItem* master : ResourceManager::Get().GetItemsByTag(Tag::WEAPON_MASTER)) {
    const auto weapons = GetVisibleWeapons(master->grade, master->grade);
    const auto done = std::ranges::count_if(weapons, [&](auto* row) { return IsAtHighestLevel(account, *row); });
    TItem& title = RecordOf(account, master->id);
    title.set_count(1);
    if (done == std::ssize(weapons)) title.set_level(1);
    ReachInDeed(account, {Tag::ACH_LEVEL_UP_ITEM_CONDITION, master->id, done});
  }
}

void GiveOptionPoint(TItem& weapon, const ResourceItem& row) {
  if (!row.shurikenOptionEnabled) return;
  auto& option = *weapon.mutable_option()->mutable_shuriken_option();
  option.set_option_point(option.option_point() + 1);
}

void Begin(NewItem& making) { GiveOptionPoint(making.item, making.row); }

void Raise(Raising& raise) {
  TItem& weapon = OwnedWeapon(raise.me, raise.row.id);
  for (int left = std::max(raise.request.cnt(), 1); left > 0; left--) {
    Demand(MayRaiseWeapon(raise.me, weapon));
    Pay(raise.me, LevelUpBill(raise.row, weapon.level()));
    GainWeaponLevel(raise.me, weapon);
  }
}

void Decompose(Decomposing& decomposition) {
  auto isNamed = [&](const ResourceItem* master) {
    return master->grade > decomposeGrade || RecordOf(decomposition.me, master->id).level() > 0;
  };
  if (decomposition.row.grade == decomposeGrade &&
      !std::ranges::all_of(ResourceManager::Get().GetItemsByTag(Tag::WEAPON_MASTER), isNamed)) {
    throw Refusal{StatusCode::CANNOT_DO_NOW, "Popup_WeaponInfo_DivineDecomposeBlocked"};
  }
  DecomposeByTable(decomposition);
}

// --- Promotion

void Promote(Account& account, const ResourceItem& row, int times, UpgradeItem::Result& result) {
  const auto better = GetVisibleWeapons(row.grade + 1, row.grade + 1);
  if (better.empty()) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_NoUse"};
  Pay(account, {{row.id, row.upgradeCount}}, times);
  ItemAmounts drawn;
  while (times-- > 0) drawn.Of(better[size_t(Dice::Between(0, int(better.size()) - 1))]->id)++;
  for (auto [dataID, count] : drawn) result.mutable_add_items()->MergeFrom(Give(account, dataID, count));
}

// From the lowest grade upwards, so that what comes out may go on. The result has what there is more of in the end.
void PromoteAll(Account& account, int maxGrade, UpgradeItem::Result& result) {
  const int highest = std::min(maxGrade, awakenGrade);
  auto rows = GetVisibleWeapons(0, highest);
  std::ranges::stable_sort(rows, {}, &ResourceItem::grade);
  ItemAmounts before;
  for (const ResourceItem* row : rows) before.Of(row->id) = CountOf(account, row->id);
  for (const ResourceItem* row : rows) {
    const TItem* weapon = account.FindItemByDataID(row->id);
    const bool may = row->grade < highest && weapon && MayPromote(account, *weapon);
    const int64_t times = may ? CountOf(account, row->id) / row->upgradeCount : 0;
    UpgradeItem::Result step;
    if (times > 0) Promote(account, *row, int(std::min<int64_t>(times, mostAtOnce)), step);
  }
  for (auto [dataID, count] : before) {
    const int64_t more = CountOf(account, dataID) - count;
    if (more > 0) *result.add_add_items() = GiftOf(dataID, more);
  }
  if (result.add_items().empty()) throw Refusal{StatusCode::NOT_ENOUGH_ITEM, "Refusal_NothingToPromote"};
}

UpgradeItem::Result Upgrade(WorldPlayer& player, const UpgradeItem& request) {
  constexpr int allWeapons = -1;
  UpgradeItem::Result result;
  if (request.item_data_id() == allWeapons) {
    PromoteAll(player.Me(), std::max(request.max_grade(), 0), result);
    return result;
  }
  const TItem& weapon = OwnedWeapon(player.Me(), request.item_data_id());
  if (request.count() < 1) throw Refusal{StatusCode::BAD_REQUEST};
  Demand(MayPromote(player.Me(), weapon, request.count()));
  Promote(player.Me(), RowOf(weapon.data_id()), std::min(request.count(), mostAtOnce), result);  // each is drawn
  return result;
}

void AddOwnedWeapons(Account& account, std::vector<float>& stats) {
  for (const TItem& weapon : account.Player().private_bag().items()) {
    const ResourceItem* row = weapon.level() > 0 ? ResourceItem::Get(weapon.data_id()) : nullptr;
    if (!row || row->type != ItemType::WEAPON) continue;
    row->addStats.ApplyMultiply(stats, weapon.level(), 1, 1 + GetAwakenBonuses(weapon).stats / 100);
  }
}

const RulesByKind rules{{ItemType::WEAPON, Begin}, {ItemType::WEAPON, Raise}, {ItemType::WEAPON, Decompose}};
const Handlers handlers{Upgrade};
const OnSignIn onSignIn{NameMasters};
const StatSource statSource{AddOwnedWeapons};

}  // namespace

TItem& OwnedWeapon(Account& account, int dataID) {
  TItem* weapon = RowOf(dataID).type == ItemType::WEAPON ? account.FindItemByDataID(dataID) : nullptr;
  if (!weapon || weapon->level() < 1) throw Refusal{StatusCode::NOT_FOUND_ITEM};
  return *weapon;
}

void GainWeaponLevel(Account& account, TItem& weapon) {
  GainLevel(account, weapon);
  GiveOptionPoint(weapon, RowOf(weapon.data_id()));
  NameMasters(account);
}

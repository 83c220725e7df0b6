// Skins are made and promoted, and all that is in the wardrobe adds stats.
#include "rules/Skins.h"
#include "core/ItemIDs.h"
#include "data/ResourceManager.h"
#include "net/messages/items/growth.pb.h"
#include "server/Players.h"
#include "server/Prepared.h"
#include "server/Subjects.h"
#include "server/model/Goals.h"
#include "server/model/Options.h"
#include "server/world/items/Requests.h"

using network::GradeUpItem;
using network::TItem;

namespace {

// The next tier keeps the sub-options and what was paid for changing them, and rolls those that it has more.
GradeUpItem::Result Promote(WorldPlayer& player, const GradeUpItem& request) {
  Account& me = player.Me();
  TItem& skin = OwnedPiece(me, request.target_item_id());
  const ResourceItem& row = RowOf(skin.data_id());
  Demand(MayPromoteSkin(me, row));
  Pay(me, PromotionBill(row));
  const ResourceItem& next = RowOf(row.gradeUpResultItemID);

  TItem gift = GiftOf(next.id);
  if (next.parentOption != 0) {
    network::TItemOption& option = *gift.mutable_option();
    option = skin.option();
    for (int i = option.weapon_options_size(); i < next.optionInitMinCount; i++) AddSubOption(option, next);
  }
  const bool isWorn = me.Player().public_().avatar().data_id() == row.id;
  skin.set_count(skin.count() - 1);
  GradeUpItem::Result result;
  *result.mutable_items() = Give(me, gift);
  MoveReroll(me, skin, RecordOf(me, next.id));
  if (isWorn) *me.Player().mutable_public_()->mutable_avatar() = RecordOf(me, next.id);
  return result;
}

bool MakesSkin(const ResourceItem& recipe) {
  const ResourceItem* made = recipe.type == ItemType::RECIPE ? ResourceItem::Get(recipe.targetItemID.Get(1)) : nullptr;
  return made && made->type == ItemType::AVATAR && made->recipeID == recipe.id;
}

void CraftSkin(Crafting& craft) {
  if (craft.request.cnt() > 1) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_SkinOwned"};
  Demand(MayCraftSkin(craft.me, RowOf(craft.row.targetItemID.Get(1))));
  CraftByTable(craft);
}

// One that comes a second time comes as what it is made of.
void GiveSkin(Giving& giving) {
  const ResourceItem* recipe = ResourceItem::Get(giving.row.recipeID);
  const int64_t owned = CountOfLine(giving.me, giving.row);
  const int64_t doubles = recipe ? std::min(owned + giving.count - 1, giving.count) : 0;
  Giving kept{giving.me, giving.row, giving.gift, giving.count - doubles, giving.given};
  if (kept.count > 0) GiveByTable(kept);
  if (doubles < 1) return;
  for (const MaterialItem& material : recipe->materialItems)
    giving.given.MergeFrom(Give(giving.me, material.id, material.count * doubles));
}

// Screens sum up the stats only of what has a level.
void BeginAtLevelOne(NewItem& making) { making.item.set_level(1); }

void AddWardrobe(Account& account, std::vector<float>& stats) {
  std::set<int> counted;  // the skins that are worn count as equipment
  for (const TItem& worn : account.Player().clothes().equipments()) counted.insert(worn.data_id());
  for (const TItem& item : account.Player().private_bag().items()) {
    using enum ItemType;
    const ResourceItem* row = GetData(item);
    bool isLook =
        row && (row->type == AVATAR || row->type == TITLE || row->type == GEAR_SKIN || row->type == CAPE_SKIN);
    if (!isLook || item.count() < 1 || !counted.insert(row->id).second) continue;
    row->addStats.Apply(stats, 1, 1);
    if (row->id == account.Player().public_().title_data_id()) row->equipAddStats.Apply(stats, 1, 1);
    for (auto& sub : item.option().weapon_options()) {
      if (auto* group = OptionSourceOf(*row).weaponOptionGroups.Find(sub.id()))
        group->addStats.Apply(stats, sub.level(), 1);
    }
  }
}

void GiveFirstEmblems(Account& account) {
  for (int id : {ItemIDs::EMBLEM_1, 2300601}) Give(account, id);
}

void FillWardrobe(Account& account) {
  for (int id :
       {2300110, 2300121, 2300132, 2300160, 2300301, 2300302, 2300351, 2300401, 2300402, 2300501, 2300602, 2300603})
    Give(account, id);
  for (int id : {2300115, 2300125, 2300145, 2300165, 2300175, 2300185, 2300010, 51034}) Give(account, id, 60);
  AchievementOf(account, 2300501).set_state(GoalState::COMPLETED);
}

const Handlers handlers{Promote};
const RulesByKind rules{{MakesSkin, CraftSkin},
                        {ItemType::AVATAR, GiveSkin},
                        {ItemType::AVATAR, BeginAtLevelOne},
                        {ItemType::TITLE, BeginAtLevelOne}};
const StatSource statSource{AddWardrobe};
const OnNewAccount onNewAccount{GiveFirstEmblems};
const Prepared veteran("veteran", FillWardrobe);

}  // namespace

// What changes every day: the three slots of the random stall, and the package of the day.
#include "core/ItemIDs.h"
#include "rules/Contents.h"
#include "rules/Dice.h"
#include "server/Subjects.h"
#include "server/model/Periods.h"
#include "server/world/items/Requests.h"

using network::TItem;

namespace {

// A slot's row lists what it may hold, with weights and prices; no two hold the same. Its `exp` is 1 once it is sold.
void FillSlots(Account& account) {
  std::set<int> onSale;
  for (int id = ItemIDs::RANDOM_SHOP_1; id <= ItemIDs::RANDOM_SHOP_END; id++) {
    const ResourceItem* row = ResourceItem::Get(id);
    auto weight = [&](const AddItem& one) {
      return onSale.contains(one.id) || !IsFor(account, one, ServerDate()) ? 0 : one.weight;
    };
    const AddItem* line = row ? Dice::Pick(row->addItems.Values(), weight) : nullptr;
    if (!line) continue;
    onSale.insert(line->id);
    TItem& slot = RecordOf(account, id);
    slot.set_count(1);
    slot.set_exp(0);
    slot.set_param1(line->id);
    slot.set_param2(line->count);
    slot.set_param3(std::max(line->price, 0));
    slot.set_param4(std::max(line->cashPrice, 0));
  }
}

void Restock(Account& account, const NewDay&) {
  const uint32_t day = ServerSeconds() / secondsOfDay;
  if (ResourceItem::Get(ItemIDs::RANDOM_SHOP)) {
    TItem& stall = RecordOf(account, ItemIDs::RANDOM_SHOP);
    stall.set_param1(0);
    stall.set_until_at((day + 1) * secondsOfDay);
    FillSlots(account);
  }
  const ResourceItem* packages = ResourceItem::Get(ItemIDs::DAILY_PACKAGE);
  if (packages && packages->addItems.Count() > 0)
    RecordOf(account, packages->id).set_param1(packages->addItems.GetSafe(int(day) % packages->addItems.Count())->id);
}

void BuyReset(Buying& purchase) {
  TItem& stall = RecordOf(purchase.me, purchase.row.id);
  if (stall.param1() != 0) throw Refusal{StatusCode::NOT_TODAY_ANYMORE};
  stall.set_param1(1);
  FillSlots(purchase.me);
}

void BuySlot(Buying& purchase) {
  TItem& slot = RecordOf(purchase.me, purchase.row.id);
  if (slot.param1() == 0 || slot.exp() != 0 || purchase.request.cnt() != 1)
    throw Refusal{StatusCode::NOT_TODAY_ANYMORE};
  const Price price = PriceOf(RowOf(slot.param1()), {slot.param3(), slot.param4()});
  DemandShown(purchase, slot.param1(), price.amount);
  Pay(purchase.me, price, 1);
  slot.set_exp(1);
  purchase.Show(Give(purchase.me, slot.param1(), slot.param2()));
}

void BuyPackageOfDay(Buying& purchase) {
  const ResourceItem& today = RowOf(RecordOf(purchase.me, purchase.row.id).param1());
  Buying package{{purchase.player, purchase.me, today, purchase.request, purchase.result}};
  BuyByTable(package);
}

bool IsSlot(const ResourceItem& row) { return row.id >= ItemIDs::RANDOM_SHOP_1 && row.id <= ItemIDs::RANDOM_SHOP_END; }

const OnNewDay onNewDay{Restock};
const RulesByKind rules{{ItemIDs::RANDOM_SHOP, BuyReset}, {IsSlot, BuySlot}, {ItemIDs::DAILY_PACKAGE, BuyPackageOfDay}};

}  // namespace

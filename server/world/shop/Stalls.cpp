// What changes every day: the three slots of the random stall, and the package of the day.
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "net/records/Parameters.h"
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
    StallItem.Set(slot, line->id);
    StallCount.Set(slot, line->count);
    StallPrice.Set(slot, std::max(line->price, 0));
    StallCashPrice.Set(slot, std::max(line->cashPrice, 0));
  }
}

void Restock(Account& account, const NewDay&) {
  const uint32_t day = ServerSeconds() / secondsOfDay;
  if (ResourceItem::Get(ItemIDs::RANDOM_SHOP)) {
    TItem& stall = RecordOf(account, ItemIDs::RANDOM_SHOP);
    StallsRenewed.Set(stall, 0);
    stall.set_until_at((day + 1) * secondsOfDay);
    FillSlots(account);
  }
  const ResourceItem* packages = ResourceItem::Get(ItemIDs::DAILY_PACKAGE);
  if (packages && packages->addItems.Count() > 0)
    PackageOfToday.Set(RecordOf(account, packages->id),
                       packages->addItems.GetSafe(int(day) % packages->addItems.Count())->id);
}

void BuyReset(Buying& purchase) {
  TItem& stall = RecordOf(purchase.me, purchase.row.id);
  if (StallsRenewed(stall) != 0) throw Refusal{StatusCode::NOT_TODAY_ANYMORE};
  StallsRenewed.Set(stall, 1);
  FillSlots(purchase.me);
}

void BuySlot(Buying& purchase) {
  TItem& slot = RecordOf(purchase.me, purchase.row.id);
  if (StallItem(slot) == 0 || slot.exp() != 0 || purchase.request.cnt() != 1)
    throw Refusal{StatusCode::NOT_TODAY_ANYMORE};
  Pay(purchase.me, PriceOf(RowOf(StallItem(slot)), {StallPrice(slot), StallCashPrice(slot)}), 1);
  slot.set_exp(1);
  purchase.Show(Give(purchase.me, StallItem(slot), StallCount(slot)));
}

void BuyPackageOfDay(Buying& purchase) {
  const ResourceItem& today = RowOf(PackageOfToday(RecordOf(purchase.me, purchase.row.id)));
  Buying package{{purchase.player, purchase.me, today, purchase.request, purchase.result}};
  BuyByTable(package);
}

bool IsSlot(const ResourceItem& row) { return row.id >= ItemIDs::RANDOM_SHOP_1 && row.id <= ItemIDs::RANDOM_SHOP_END; }

const OnNewDay onNewDay{Restock};
const RulesByKind rules{{ItemIDs::RANDOM_SHOP, BuyReset}, {IsSlot, BuySlot}, {ItemIDs::DAILY_PACKAGE, BuyPackageOfDay}};

}  // namespace

#include "shell/items/ItemTexts.h"

#include <algorithm>

#include "core/Collections.h"
#include "core/ItemIDs.h"
#include "core/LazyLoad.h"
#include "core/RealPrice.h"
#include "core/ServerMoment.h"
#include "core/YearlyDates.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "net/messages/items.pb.h"
#include "shell/items/ItemRules.h"

std::string GetName(const network::TItem& item) {
  const ResourceItem* data = GetData(item);
  if (!data) return "";
  return item.level() > 0 ? Utility::SFormat("{0} Lv.{1}", data->name, item.level()) : data->name;
}

std::string GetNameByGrade(const ResourceItem& item) { return Utility::ToGradeColoring(item.name, item.grade); }

std::string GetGearName(const network::TItem& item) {
  const ResourceItem* data = GetData(item);
  if (!data) return "";
  const ResourceItem* pools = ResourceItem::Get(data->parentOption);
  int prefixID = item.has_option() ? item.option().weapon_prefix_option_id() : -1;
  const WeaponOptionGroup* group = pools ? pools->weaponPrefixOptionGroups.Find(prefixID) : nullptr;
  return group ? group->prefix + " " + data->name : data->name;
}

// --- Amounts

std::string GetItemCountText(const network::TItem& item, bool toFitted, int unitCountLimit) {
  return GetItemCountText(item.data_id(), GetItemCount(item), toFitted, unitCountLimit);
}

std::string PriceText(const ResourceItem& item) {
  if (item.price > 0) return L("GameMoney_F", item.price);
  if (item.cashPrice > 0) return L("CashMoney_F", item.cashPrice);
  return item.realPrice > 0 ? RealPrice::Of(item.realPrice).text : L("Free");
}

// --- Times

static std::string TimeLeftText(ServerMoment until) {
  constexpr double hour = 3600, day = 24 * hour;
  double left = std::max(0.0, until.Left());
  auto days = int64_t(left / day), hours = int64_t(left / hour);
  if (days > 0) return L(days == 1 ? "DayLeft_F" : "DaysLeft_F", days);
  return L(hours == 1 ? "HourLeft_F" : "HoursLeft_F", hours);
}

std::string GetTimeLeftText(const network::TItem& item) { return TimeLeftText({worldClock, item.until_at()}); }
std::string UntilAtText(const ResourceItem& item) {
  if (!item.untilAt) return "";
  return TimeLeftText({worldClock, Utility::EndOf(item.startAt, *item.untilAt, worldClock.ServerDateTime())});
}

// --- Entries with keys

std::string GetSpriteString(const ResourceItem* item, std::string_view otherwise) {
  std::string_view name = item && !item->sprite.name.empty() ? item->sprite.name : otherwise;
  return name.empty() ? "" : Utility::SFormat("<sprite name=\"{0}\">", AssetName(name));
}

std::string GetSpriteString(const network::TItem& item, std::string_view otherwise) {
  return GetSpriteString(GetData(item), otherwise);
}

const DescGroup* GetDescGroupByKey(const ResourceItem& item, std::string_view key) {
  const DescGroup* found = item.DescGroupByKey(key);
  return found ? found : Utility::TryGet(item.descGroups, 0);
}

std::string GetDescByKey(const ResourceItem& item, std::string_view key, bool safe) {
  const DescGroup* found = item.DescGroupByKey(key);
  return found && !found->desc.empty() ? found->desc : std::string(safe ? key : "");
}

const Picture* GetSprite(const ResourceItem& item, std::string_view key) {
  const SpriteGroup* found = item.spriteGroupByKey.Find(std::string(key));
  return found ? found->sprite.Get() : nullptr;
}

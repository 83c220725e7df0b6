#include "shell/player/News.h"

#include <google/protobuf/message.h>

#include "core/Clock.h"
#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "data/AddItems.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "net/RequestKinds.h"
#include "net/messages/items.pb.h"
#include "net/messages/packet.pb.h"
#include "net/messages/players.pb.h"
#include "net/messages/rankings.pb.h"
#include "net/records/Players.h"
#include "rules/GearUse.h"
#include "rules/LevelUp.h"
#include "rules/Offers.h"
#include "shell/player/MyPlayer.h"

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using network::Packet;

namespace {

struct Awaited {
  std::vector<int64_t> items;          // by their own ids
  std::vector<int> rows, goals, paid;  // by data id; of what is paid with there will be less
  bool isPlayer = false;
};

void AddNamed(const Message& request, bool isGoal, Awaited& awaited) {
  const auto& all = *request.GetReflection();
  std::vector<const FieldDescriptor*> fields;
  all.ListFields(request, &fields);
  for (const FieldDescriptor* field : fields) {
    const std::string& name = field->name();
    const bool isOwnID = field->cpp_type() == field->CPPTYPE_INT64;
    if (isGoal && name == "id") awaited.goals.push_back(all.GetInt32(request, field));
    if (isOwnID && name.ends_with("item_ids")) awaited.items.push_back(all.GetRepeatedInt64(request, field, 0));
    if (isOwnID && name.ends_with("item_id")) awaited.items.push_back(all.GetInt64(request, field));
    if (name == "item_data_id" || (name == "item_id" && !isOwnID)) awaited.rows.push_back(all.GetInt32(request, field));
  }
}

// What it costs to buy or make it, and what counts how often it was had
void AddPrice(const ResourceItem& row, Awaited& awaited) {
  awaited.paid.insert(awaited.paid.end(), {ItemIDs::COIN, ItemIDs::RUBY, PriceOf(row).currencyID});
  for (const MaterialItem& material : row.materialItems) awaited.paid.push_back(material.id);
  for (const OfferLimit& limit : LimitsOf(*MyPlayer::Get(), row, worldClock.ServerDateTime()))
    awaited.rows.push_back(limit.counterID);
}

// A step that fails leaves the item as it was, and is paid all the same.
void AddStepPrice(Awaited& awaited) {
  for (int64_t id : awaited.items) {
    const ItemPtr& item = MyPlayer::Get()->GetItem(id);
    const ResourceItem* row = item ? GetData(*item) : nullptr;
    for (const Charge& charge : row ? LevelUpBill(*row, item->level()) : Bill()) awaited.paid.push_back(charge.dataID);
  }
}

// The field tells what is worn there, once the player has signed in on it anew.
bool IsWearing(const network::UseCashItem& request) {
  const ItemPtr& item = MyPlayer::Get()->GetItem(request.item_id());
  const ResourceItem* row = item ? GetData(*item) : nullptr;
  if (!row) return false;
  constexpr ItemType looks[] = {ItemType::WEAPON, ItemType::TITLE, ItemType::DAMAGE_SKIN, ItemType::SHURIKEN_TRAIL};
  const bool isGear = EquipSlot::GetSlot(int(row->type)) >= 0 && request.param1() <= GearUse::WEAR;
  const bool isWornEmblem = row->id == MyPlayer::Get()->Public().emblem_data_id();  // it stays as it is
  return isGear || isWornEmblem || std::ranges::count(looks, row->type) > 0;
}

// Without a team the request only puts on the ladder who has one.
bool ChangesTeam(const network::SetRankHonorPreset& request) {
  if (!request.has_preset()) return false;
  auto& teams = MyPlayer::Get()->Private().rank_honor_presets();
  const bool isKnown = request.idx() >= 0 && request.idx() < teams.size();
  return !isKnown || teams[request.idx()].SerializeAsString() != request.preset().SerializeAsString();
}

Awaited AwaitedBy(const Message& request) {
  const auto* use = dynamic_cast<const network::UseCashItem*>(&request);
  if (use && (use->has_code() || IsWearing(*use))) return {};
  const auto* team = dynamic_cast<const network::SetRankHonorPreset*>(&request);
  if (team && !ChangesTeam(*team)) return {};
  const RequestKind kind = KindOf(request);
  const auto* gift = dynamic_cast<const network::SendItem*>(&request);
  if (gift && gift->dry_run()) return {};
  Awaited awaited{.isPlayer = kind.changesPlayer};
  const bool isGoal = kind.type == Packet::GetAchievementReward || kind.type == Packet::StartAchievement ||
                      kind.type == Packet::DisableAchievement;
  AddNamed(request, isGoal, awaited);
  const auto* promotion = dynamic_cast<const network::UpgradeItem*>(&request);
  if (promotion && promotion->item_data_id() < 0) {  // of all weapons
    for (const ItemPtr& weapon : MyPlayer::Get()->GetItemsByType(ItemType::WEAPON))
      awaited.items.push_back(weapon->id());
  }
  if (kind.changes != 0) awaited.rows.push_back(kind.changes);
  const ResourceItem* row = awaited.rows.empty() ? nullptr : ResourceItem::Get(awaited.rows[0]);
  if (row && row->parentID != 0) awaited.rows.push_back(row->parentID);  // what is put on something is kept there
  if (row && (kind.type == Packet::BuyCashItem || kind.type == Packet::CreateItem)) AddPrice(*row, awaited);
  if (kind.type == Packet::LevelUpItem) AddStepPrice(awaited);
  if (gift) {
    for (const ResourceItem* day : ResourceManager::Get().GetItemsByTag(Tag::GIFT_HISTORY))
      awaited.rows.push_back(day->id);
  }
  return awaited;
}

std::vector<std::shared_ptr<const void>> RecordsOf(const Awaited& awaited) {
  const MyPlayer& me = *MyPlayer::Get();
  std::vector<std::shared_ptr<const void>> records;
  for (int64_t id : awaited.items) records.push_back(me.GetItem(id));
  for (int id : awaited.rows) records.push_back(me.GetItemByDataID(id, {.checkSlot = false, .checkUntilAt = false}));
  for (int id : awaited.goals) records.push_back(me.GetAchievementByDataID(id));
  return records;
}

// What the player wears and has set up. Experience and money change all the time on a field.
std::string ChoicesOf(const Awaited& awaited) {
  if (!awaited.isPlayer) return "";
  network::TPlayer player = *MyPlayer::Get()->TPlayer();
  ApplyPart(*player.mutable_private_(), network::TPlayerPrivatePart());
  return player.SerializeAsString();
}

std::vector<int64_t> PurseOf(const Awaited& awaited) {
  std::vector<int64_t> amounts;
  for (int id : awaited.paid) amounts.push_back(MyPlayer::Get()->GetItemCount(id));
  return amounts;
}

// What is known when the request goes out. It is true once something else is.
struct Known {
  std::string_view request;  // its type
  Awaited awaited;
  std::vector<std::shared_ptr<const void>> records = RecordsOf(awaited);
  std::string choices = ChoicesOf(awaited);
  std::vector<int64_t> purse = PurseOf(awaited);

  bool operator()() const {
    if (!MyPlayer::Get() || RecordsOf(awaited) != records || ChoicesOf(awaited) != choices) return true;
    return !std::ranges::equal(PurseOf(awaited), purse, std::greater_equal());
  }
};

}  // namespace

std::function<bool()> NewsOf(const Message& request) {
  const Awaited awaited = MyPlayer::Get() ? AwaitedBy(request) : Awaited();
  const bool isNothing = awaited.items.empty() && awaited.rows.empty() && awaited.goals.empty() && !awaited.isPlayer;
  if (isNothing) return [] { return true; };
  return Known{request.GetDescriptor()->name(), awaited};
}

Routine News(std::function<bool()> isTold) {
  constexpr double patience = 3, breath = 0.1;  // in which the rest of the same news comes
  const double until = Time().real + patience;
  co_await Until{[=] { return isTold() || Time().real >= until; }};
  if (isTold()) {
    co_await RealSeconds(breath);
    co_return;
  }
  const auto* known = isTold.target<Known>();
  LogWarning("Nobody tells what has changed: {}", known ? known->request : "a claim");
}

// What the highest conquered map gives by the minute: to who rests in the plaza, and into the wayside chest.
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "net/messages/progress.pb.h"
#include "rules/Dice.h"
#include "rules/Resting.h"
#include "server/Players.h"
#include "server/Subjects.h"
#include "server/model/Goals.h"
#include "server/model/Maps.h"
#include "server/model/Periods.h"
#include "server/world/items/Requests.h"
#include "server/world/progression/idle.pb.h"

namespace {

// Most minutes that one call of Rest pays for. After a longer gap the paid time still moves on to
// the present, so what lies beyond a day is lost.
constexpr int minutesOfDay = 24 * 60;

// --- The plaza

void PayForRest(Account& account, int minutes) {
  // Counted before the map is looked up, so resting counts as a deed even for an account that has
  // no map to earn from.
  for (Tag tag : {Tag::AFK_DAILY_REWARD, Tag::AFK_FOR_DISPLAY_ACCUMULATE})
    CountDeed(account, {.tag = tag, .count = minutes});
  const ResourceMap* map = GetRestMap(account);
  if (!map) return;
  const double percent = GetAfkEfficiency(account);
  Gifts gifts;
  // Each drawn count is scaled by the account's efficiency: 10 at 50 percent become 5, while 3
  // become 1.5 and Dice::Whole settles the fraction.
  for (const network::TItem& drawn : Draw(account, map->afkAddItems.Values(), minutes))
    *gifts.Add() = GiftOf(drawn.data_id(), Dice::Whole(double(GetItemCount(drawn)) * percent / 100));
  network::ShowGotItems got;
  got.set_afk(true);
  got.set_show_popup(false);
  *got.mutable_items() = Give(account, gifts);
  if (account.client) account.client->Send(got);
}

// Without a paid time the next Rest starts from its own second. At sign-in this keeps the time
// away from being paid.
void StopResting(Account& account) { account.Kept<network::TResting>().Clear(); }

void Rest(Account& account) {
  const ResourceMap* here = ResourceMap::Get(account.Player().public_().current_map_id());
  if (!here || !here->ContainsTag(Tag::AFK_REWARD)) return StopResting(account);
  auto& resting = account.Kept<network::TResting>();
  if (!resting.has_paid_until()) resting.set_paid_until(ServerSeconds());
  // Signed 64 bits, so that a clock set back gives a negative number, which pays nothing, and not
  // a huge one.
  const int minutes = int((int64_t(ServerSeconds()) - resting.paid_until()) / 60);
  if (minutes < 1) return;
  // Moves by whole minutes only, so the remainder is kept: after 150 seconds two minutes are paid
  // and 30 seconds count towards the third.
  resting.set_paid_until(resting.paid_until() + uint32_t(minutes) * 60);
  PayForRest(account, std::min(minutes, minutesOfDay));
}

// --- The wayside chest

void KeepChest(Account& account) {
  const network::TItem* chest = account.FindItemByDataID(ItemIDs::CONQUER_REWARD);
  if (!chest && !GetRestMap(account)) return;
  // The chest fills from until_at onwards, so a new one starts empty.
  if (!chest || chest->until_at() > ServerSeconds())  // then the clock was set back
    RecordOf(account, ItemIDs::CONQUER_REWARD).set_until_at(ServerSeconds());
  account.Player().mutable_private_()->set_conquer_max_minutes(WayChest::Of(account, ServerSeconds()).most);
}

void EmptyChest(Using& use) {
  const ResourceMap* map = GetRestMap(use.me);
  const WayChest chest = WayChest::Of(use.me, ServerSeconds());
  const int minutes =
      std::min(WayChest::MinutesSince(use.item ? use.item->until_at() : 0, Utility::GetSystemTime()), chest.most);
  // Even if the least is 0, a whole minute must have passed. The refusal comes before the chest's
  // time is touched.
  if (!map || minutes < std::max(chest.least, 1)) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_NoReward"};
  use.item->set_until_at(ServerSeconds());
  network::ShowGotItems got;
  got.set_show_conquer_rewards(true);
  *got.mutable_items() = Give(use.me, map->conquerAddItems, minutes);
  use.player.Send(got);
}

const RulesByKind rules{{ItemIDs::CONQUER_REWARD, EmptyChest}};
const OnSignIn keepChest{KeepChest}, stopResting{StopResting};
const OnEverySecond keepChestMeanwhile{KeepChest}, rest{Rest};

}  // namespace

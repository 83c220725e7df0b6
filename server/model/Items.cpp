/*
 * Moves items into and out of an account. Give changes large currency units into plain ones, lets
 * a rule for the item step in, and otherwise has Deliver choose between purse, experience, single
 * pieces and a stack; pieces or stacks without room go out by mail. Draw only rolls table lines
 * into gifts, which Give then hands over. Pay and Remove make all their checks before they change
 * a count, and Deduct, which checks nothing, relies on that. Items whose time is over are removed
 * at sign-in and every second.
 */
#include "server/model/Items.h"

#include <algorithm>
#include <map>

#include "core/Constants.h"
#include "core/Format.h"
#include "core/ItemIDs.h"
#include "net/messages/notices.pb.h"
#include "net/records/Parameters.h"
#include "rules/Contents.h"
#include "rules/Dice.h"
#include "server/Players.h"
#include "server/Subjects.h"
#include "server/Words.h"
#include "server/model/Bag.h"
#include "server/model/Goals.h"
#include "server/model/Kinds.h"
#include "server/model/Levels.h"
#include "server/model/Mail.h"
#include "server/model/Options.h"
#include "server/model/Periods.h"
#include "server/model/Slots.h"

using network::TItem;
using network::TPlayerPrivate;

namespace {

// Currencies that the player's record holds itself
constexpr struct Purse {
  int dataID;
  int64_t (TPlayerPrivate::*get)() const;
  void (TPlayerPrivate::*set)(int64_t);
} purses[] = {
    {ItemIDs::COIN, &TPlayerPrivate::game_money, &TPlayerPrivate::set_game_money},
    {ItemIDs::RUBY, &TPlayerPrivate::cash_money, &TPlayerPrivate::set_cash_money},
    {ItemIDs::CLAN_TOKEN, &TPlayerPrivate::clan_money, &TPlayerPrivate::set_clan_money},
};

const Purse* PurseOf(int dataID) {
  // Searches by the dataID member; the end of the array means that the item is no currency of this
  // kind.
  auto found = std::ranges::find(purses, dataID, &Purse::dataID);
  return found == std::end(purses) ? nullptr : found;
}

void AddTo(const Purse& purse, Account& account, int64_t more) {
  TPlayerPrivate& own = *account.Player().mutable_private_();
  // Capped without first adding up: with a limit of 100, 90 and 20 more give 100. Pay passes a
  // negative amount, which the limit leaves as it is.
  int64_t before = (own.*purse.get)();
  (own.*purse.set)(before + std::min(more, Constants::MAX_GAME_MONEY - before));
}

bool IsTicket(const ResourceItem* row) { return row && row->type == ItemType::TICKET; }

// Of a weapon under review only the time for another draw ends.
bool IsExpired(const TItem& item) {
  // An until_at of 0 means that it lasts for good.
  if (item.until_at() == 0 || item.until_at() > ServerSeconds()) return false;
  const ResourceItem* row = GetData(item);  // the time of a field is that of its harvest
  // An item whose row no longer exists does expire.
  return !row || !(row->ContainsTag(Tag::REROLL_GACHA) || row->type == ItemType::FARM);
}

TItem& AddRecord(Account& account, int dataID) {
  // The count stays unset here; GiveStack tells a first arrival by that.
  TItem& item = *account.Player().mutable_private_bag()->add_items();
  item.set_id(account.accounts.MakeID());
  item.set_data_id(dataID);
  item.set_created_at(ServerSeconds());
  return item;
}

// When it comes for the first time. What the gift says of itself holds over what was rolled.
void Furnish(Account& account, TItem& item, const ResourceItem& row, const TItem& gift) {
  if (IsPiece(row) || row.type == ItemType::WEAPON || gift.level() > 0) item.set_level(std::max(gift.level(), 1));
  item.set_grade(row.grade);
  RollOptions(item, row);
  // The rule comes after the rolls and before the gift's own options, so it sees the former and
  // the latter override it.
  NewItem making{account, row, item};
  FollowRule(making);
  if (!gift.has_option()) return;
  network::TItemOption& option = *item.mutable_option();
  // MergeFrom appends to lists, so a list that the gift brings must replace the rolled one first,
  // or the item would have both.
  if (gift.option().weapon_options_size() > 0) option.clear_weapon_options();
  if (gift.option().orbs_size() > 0) option.clear_orbs();
  if (gift.option().tamas_size() > 0) option.clear_tamas();
  option.MergeFrom(gift.option());
}

// Several that last for some days last one after another.
void TakeOver(TItem& item, const TItem& gift, int64_t count = 1) {
  // Only parameters that the gift carries are copied; the others keep their values.
  for (ItemParameter each : {ItemParameter{1}, {2}, {3}, {4}})
    if (each.IsIn(gift)) each.Set(item, each(gift));
  // Days can't put an end to something already owned for good. The count has to be the old one
  // here: a new record, with its count raised first, would look permanent and never get its time.
  bool isForGood = GetItemCount(item) > 0 && item.until_at() == 0;
  // With one day left, two gifts of three days each make seven days from now; time that has run
  // out counts from now. A gift without days makes the item permanent.
  if (gift.days() > 0 && !isForGood)
    item.set_until_at(
        Saturate<uint32_t>(std::max(item.until_at(), ServerSeconds()) + double(gift.days()) * count * secondsOfDay));
  else
    item.clear_until_at();
}

void CountArrival(Account& account, const ResourceItem& row, int64_t count, bool isFirst) {
  CountDeed(account, {Tag::ACH_GOT_ITEM, row.id, count});
  if (row.type == ItemType::WEAPON) CountDeed(account, {Tag::ACH_GOT_WEAPON, row.id, count});
  if (row.type == ItemType::PET) CountDeed(account, {Tag::ACH_GOT_PET, row.id, count});
  // A new pet counts twice, as a pet and as a new one; the latter counts once, whatever the count.
  if (row.type == ItemType::PET && isFirst) CountDeed(account, {Tag::ACH_GOT_NEW_PET, row.id});
  if (row.type == ItemType::AVATAR && isFirst) CountDeed(account, {Tag::ACH_GOT_NEW_AVATAR, row.id});
}

// The player has not received it: he hears where it is.
void SendOn(Account& account, const TItem& gift) {
  SendMail(account, {.text = bagWasFull, .gifts = {gift}});
  const ResourceItem* row = GetData(gift);
  // The mail is sent in any case; only the toast needs a connected client and a row to name.
  if (!account.client || !row) return;
  account.client->Send(ToastOf(Utility::SFormat(WordsFor(&account, "Toast_SentToMail"), NameFor(&account, *row))));
}

void GivePieces(Account& account, const ResourceItem& row, TItem gift, int64_t count, Gifts& given) {
  // Room is asked for again before each piece, since the one before took a slot and raised the
  // count. Of 5 pieces with room for 3, the remaining 2 leave the loop in `count` and go by mail.
  for (; count > 0 && HasRoom(account, row); count--) {
    // Has to be asked before AddRecord, which would make the answer no.
    bool isFirst = !account.FindItemByDataID(row.id);
    TItem& piece = AddRecord(account, row.id);
    Furnish(account, piece, row, gift);
    TakeOver(piece, gift);
    PutIntoBag(account, piece);
    piece.set_count(1);
    *given.Add() = piece;
    CountArrival(account, row, 1, isFirst);
  }
  // AmountOf takes the larger of the two counts, so the old amount left here would win over the
  // remainder.
  gift.clear_int64_count();
  gift.set_count(int(std::min<int64_t>(count, Constants::MAX_ITEM_COUNT)));
  if (count > 0) SendOn(account, gift);
}

// Tickets beyond the most that one may have are extra ones; of anything else that much is lost.
void GiveStack(Account& account, const ResourceItem* row, const TItem& gift, int64_t count, Gifts& given) {
  // Without room the whole gift goes by mail, and no record is begun.
  if (row && !HasRoom(account, *row)) return SendOn(account, gift);
  TItem& stack = RecordOf(account, gift.data_id());
  // A stack that was used up has a count of 0, which is still set, so it is neither new nor
  // furnished again.
  bool isFirst = !stack.has_count();
  if (row && isFirst) Furnish(account, stack, *row, gift);
  TakeOver(stack, gift, count);
  int most = row && row->maxCount > 0 ? row->maxCount : Constants::MAX_ITEM_COUNT;
  // If 99 is the most and 95 are there, 4 of 10 fit. For tickets the other 6 become extra ones, as
  // far as the limit for those allows.
  int64_t fitting = std::clamp<int64_t>(most - stack.count(), 0, count), extra = 0;
  if (IsTicket(row)) extra = std::min<int64_t>(count - fitting, Constants::MAX_ITEM_COUNT - ExtraTickets(stack));
  stack.set_count(int(stack.count() + fitting));
  if (extra > 0) ExtraTickets.Set(stack, int(ExtraTickets(stack) + extra));
  PutIntoBag(account, stack);
  if (fitting + extra == 0) return;

  // The reply shows what was really added, which can be less than the gift.
  TItem& shown = *given.Add() = GiftOf(stack.data_id(), fitting + extra);
  shown.set_grade(stack.grade());
  if (gift.has_level()) shown.set_level(gift.level());
  if (gift.has_days()) shown.set_days(gift.days());
  if (row) CountArrival(account, *row, fitting + extra, isFirst);
}

void Deliver(Account& account, const ResourceItem* row, const TItem& gift, int64_t count, Gifts& given) {
  // Without a row, currencies, experience and stacks are still delivered; only single pieces need
  // one.
  if (const Purse* purse = PurseOf(gift.data_id())) {
    AddTo(*purse, account, count);
    if (row) CountArrival(account, *row, count, false);
    *given.Add() = gift;
  } else if (IsExperience(gift.data_id())) {
    AddExperience(account, gift.data_id(), count);
    *given.Add() = gift;
  } else if (row && IsPiece(*row)) {
    GivePieces(account, *row, gift, count, given);
  } else {
    GiveStack(account, row, gift, count, given);
  }
}

// Currencies that tables count in hundred millions
TItem InSmallChange(const TItem& gift, int64_t count) {
  const auto [dataID, factor] = ToPlainCurrency(gift.data_id());
  // Limited before the multiplication, so the product can neither overflow nor pass the maximum:
  // with a factor of 100 and a limit of 1050, 20 become 1000.
  return factor == 1 ? gift : GiftOf(dataID, std::min(count, Constants::MAX_GAME_MONEY / factor) * factor);
}

int64_t AmountOf(const TItem& gift) { return std::max<int64_t>(gift.count(), gift.int64_count()); }

void Deduct(TItem& item, int64_t count) {
  // Taking 5 from 3 plain and 4 extra tickets leaves 0 and 2.
  int64_t plain = std::min<int64_t>(count, item.count());
  item.set_count(int(item.count() - plain));
  if (count > plain) ExtraTickets.Set(item, int(ExtraTickets(item) - (count - plain)));  // extra tickets go last
  if (GetItemCount(item) > 0) return;
  // The empty record stays but gives up its slot and its time, so a later gift starts without
  // them.
  item.clear_slot();
  item.clear_until_at();
}

}  // namespace

TItem GiftOf(int dataID, int64_t count) {
  TItem gift;
  gift.set_data_id(dataID);
  gift.set_count(int(std::clamp<int64_t>(count, 0, INT32_MAX)));
  // Holds the full amount where the int above had to be cut; AmountOf reads the larger.
  gift.set_int64_count(count);
  return gift;
}

// --- What is there

int64_t CountOf(Account& account, int dataID) {
  const ResourceItem* row = ResourceItem::Get(dataID);
  if (!row || !IsPiece(*row)) return AmountOf(account, dataID);
  int64_t count = 0;
  for (const TItem& item : account.Player().private_bag().items()) {
    // Expired pieces don't count, even before RemoveExpired has reached them.
    if (item.data_id() == dataID && !IsExpired(item)) count += GetItemCount(item);
  }
  return count;
}

TItem& OwnedItem(Account& account, int64_t id) {
  TItem* item = account.FindItem(id);
  if (!item) throw Refusal{StatusCode::NOT_FOUND_ITEM};
  return *item;
}

TItem& OwnedPiece(Account& account, int64_t id) {
  TItem& item = OwnedItem(account, id);
  if (GetItemCount(item) < 1) throw Refusal{StatusCode::NOT_FOUND_ITEM};
  return item;
}

TItem& RecordOf(Account& account, int dataID) {
  TItem* item = account.FindItemByDataID(dataID);
  return item ? *item : AddRecord(account, dataID);
}

const ResourceItem& RowOf(int dataID) {
  const ResourceItem* row = ResourceItem::Get(dataID);
  if (!row) throw Refusal{StatusCode::INVALID_ITEM_DATA};
  return *row;
}

// --- Giving

Gifts Give(Account& account, int dataID, int64_t count) { return Give(account, GiftOf(dataID, count)); }

Gifts Give(Account& account, const TItem& offered) {
  const TItem gift = InSmallChange(offered, AmountOf(offered));
  // Counted again after the change into plain currency, since the amount may have grown.
  const int64_t count = AmountOf(gift);
  const ResourceItem* row = GetData(gift);
  Gifts given;
  if (count < 1) return given;
  if (row) {
    Giving giving{account, *row, gift, count, given};
    // A rule that returns true has dealt with the gift, and the usual delivery is left out.
    if (FollowRule(giving)) return given;
  }
  Deliver(account, row, gift, count, given);
  return given;
}

// Goes to Deliver without asking the rule again, so a rule can call it without ending up in
// itself.
void GiveByTable(Giving& giving) { Deliver(giving.me, &giving.row, giving.gift, giving.count, giving.given); }

Gifts Give(Account& account, const Gifts& gifts) {
  Gifts given;
  // One after another, so each gift finds the bag as the ones before left it.
  for (const TItem& gift : gifts) given.MergeFrom(Give(account, gift));
  return given;
}

Gifts Give(Account& account, const AddItems& lines, int times) { return Give(account, lines.Values(), times); }

Gifts Give(Account& account, const std::vector<AddItem>& lines, int times) {
  return Give(account, Draw(account, lines, times));
}

Gifts Draw(Account& account, const std::vector<AddItem>& lines, int times) {
  std::vector<const AddItem*> single;
  std::map<int, std::vector<const AddItem*>> groups;
  for (const AddItem& line : lines) {
    // Lines without a group are each rolled on their own. Of a group one line is picked by weight,
    // and its own chance still has to succeed.
    if (IsFor(account, line, ServerDate())) (line.group > 0 ? groups[line.group] : single).push_back(&line);
  }
  constexpr int mostRolls = 10'000;          // of more, each counts for several
  std::map<const AddItem*, int64_t> counts;  // in the order of the lines
  // 25,000 times give a factor of 3: 8,333 rolls count for three each, and a last one for the
  // single time left.
  int64_t factor = (times - 1) / mostRolls + 1;
  auto roll = [&](const AddItem* line) {
    if (!Dice::Chance(line->probPercent)) return;
    counts[line] +=
        factor * (int64_t(Dice::Between(line->minCount, line->maxCount)) + Dice::Chance(line->bonusPercent));
  };
  for (int64_t left = times; left > 0; left -= factor) {
    factor = std::min(factor, left);
    std::ranges::for_each(single, roll);
    for (auto& [number, group] : groups) {
      if (auto* picked = Dice::Pick(group, [](const AddItem* line) { return line->weight; })) roll(*picked);
    }
  }
  Gifts gifts;
  for (auto [line, count] : counts) {
    // A line may have been drawn with a count of 0, which makes no gift.
    if (count < 1) continue;
    TItem& gift = *gifts.Add() = GiftOf(line->id, count);
    if (line->level > 0) gift.set_level(line->level);
    if (line->days > 0) gift.set_days(line->days);
    // Here 0 is a value to pass on; only a negative one means none.
    if (line->weaponPrefixOptionID >= 0) gift.mutable_option()->set_weapon_prefix_option_id(line->weaponPrefixOptionID);
  }
  return gifts;
}

// --- Taking

void Pay(Account& account, const Bill& bill, int64_t times) {
  if (times < 1) throw Refusal{StatusCode::BAD_REQUEST};
  // Checks the whole bill first, so one that can't be paid takes nothing, not even its first
  // lines.
  Demand(MayPay(account, bill, times));
  for (auto [dataID, count] : bill) {
    if (dataID == 0 || count <= 0) continue;
    if (const Purse* purse = PurseOf(dataID))
      AddTo(*purse, account, -count * times);
    else
      Deduct(RecordOf(account, dataID), count * times);
  }
}

// The count goes in as the number of times, so one below 1 is refused instead of skipped like an
// empty line of a bill.
void Pay(Account& account, int dataID, int64_t count) { Pay(account, {{dataID, 1}}, count); }

void Remove(Account& account, TItem& item, int64_t count) {
  if (count < 1) throw Refusal{StatusCode::BAD_REQUEST};
  if (GetItemCount(item) < count) throw Refusal{StatusCode::NOT_ENOUGH_ITEM};
  const ResourceItem* row = GetData(item);
  // Locks and use are checked for single pieces only; a stack needs just a sufficient count.
  if (row && IsPiece(*row)) {
    if (IsEquipment(*row) && EquipmentLock(item) == lockedEquipment)
      throw Refusal{StatusCode::FORBIDDEN, "Refusal_Locked"};
    if (IsInUse(account, item)) throw Refusal{StatusCode::FAILED_EQUIPPED};
  }
  Deduct(item, count);
}

void RemoveExpired(Account& account) {
  auto& items = *account.Player().mutable_private_bag()->mutable_items();
  for (int i = 0; i < items.size(); i++) {  // whoever hears of one may add others
    TItem& item = items[i];
    // Used-up records stay in the list, and without this check listeners could hear of them again
    // every second.
    if (GetItemCount(item) < 1 || !IsExpired(item)) continue;
    // Listeners hear of it while the item still has its count and before it is taken off.
    OnExpired::Call(account, item);
    TakeOff(account, item);
    Deduct(item, GetItemCount(item));
  }
}

const OnSignIn onSignIn{RemoveExpired};
const OnEverySecond onEverySecond{RemoveExpired};

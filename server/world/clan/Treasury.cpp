// What a clan earns and spends: attendance, experience, wishes, its stock, its stats, its shop, and its boards.
#include "core/ItemIDs.h"
#include "core/RankingIDs.h"
#include "data/MapType.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "engine/text/Markup.h"
#include "net/messages/notices.pb.h"
#include "rules/Bonuses.h"
#include "rules/Dice.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/Subjects.h"
#include "server/Words.h"
#include "server/model/Goals.h"
#include "server/model/Scores.h"
#include "server/model/Variables.h"
#include "server/world/clan/Clans.h"
#include "server/world/items/Requests.h"

using network::TItem;

namespace {

const ResourceManager& Tables() { return ResourceManager::Get(); }
int Sum(int64_t one, int64_t other) { return Saturate<int>(one + other); }

// --- The stock. A member's bag has copies of it, since that is how a client hears of a change.

void Copy(Account& member, const TItem& stock) {
  TItem& copy = RecordOf(member, stock.data_id());
  copy.set_count(stock.count());
  copy.set_level(stock.level());
}

network::GetClanItems::Result GetItems(WorldPlayer& player, const network::GetClanItems& request) {
  network::GetClanItems::Result result;
  KeptClan* clan = ClanOf(player.Me());
  for (int dataID : request.item_data_ids()) {
    if (!clan || !RowOf(dataID).ContainsTag(Tag::CLAN_ITEM)) continue;
    const TItem& stock = *result.add_items() = StockOf(*clan, dataID);
    if (player.Me().FindItemByDataID(dataID)) Copy(player.Me(), stock);
  }
  return result;
}

void AddToStock(Account& member, int dataID, int64_t more) {
  TItem& stock = StockOf(MyClan(member), dataID);
  if (stock.count() + more < 0) throw Refusal{StatusCode::NOT_ENOUGH_ITEM};
  stock.set_count(Sum(stock.count(), more));
  Copy(member, stock);
}

// --- What members are given for the clan. Without one it is lost.

KeptClan* Receiver(Giving& giving) {
  KeptClan* clan = ClanOf(giving.me);
  if (clan) *giving.given.Add() = GiftOf(giving.row.id, giving.count);
  return clan;
}

void GiveToStock(Giving& giving) {
  if (Receiver(giving)) AddToStock(giving.me, giving.row.id, giving.count);
}

void Contribute(Giving& giving) {
  KeptClan* clan = Receiver(giving);
  if (!clan) return;
  clan->mutable_record()->set_exp(Sum(clan->record().exp(), giving.count));
  network::TPlayerPublic& known = *giving.me.Player().mutable_public_();
  known.set_clan_contribution(known.clan_contribution() + giving.count);
  AddScore(giving.me, RankingIDs::CLAN_PLAYER_CONTRIBUTION, giving.count);
}

void TellOfWishLevel(Giving& giving, const KeptClan& clan) {
  constexpr int laurel = 2;
  for (Account* member : MembersOf(giving.me.accounts, clan)) {
    if (!member->client) continue;
    network::ShowCenterToast news;
    news.set_icon_id(laurel);
    news.set_text(Utility::SFormat(WordsFor(member, "Clan_WishLevel_F"),
                                   EscapeTags(giving.me.Player().public_().name()), clan.record().wish_level()));
    news.set_add_clan_money(Saturate<int>(giving.count));
    member->client->Send(news);
  }
}

void Wish(Giving& giving) {
  const ResourceItem* wish = GetWishItem(ServerDate());
  KeptClan* clan = wish ? Receiver(giving) : nullptr;
  if (!clan) return;
  float percent = 100;
  for (Account* member : MembersOf(giving.me.accounts, *clan))
    percent += BonusOf(*member, Tag::CLAN, &ResourceItem::bonusPercent);
  network::TClan& record = *clan->mutable_record();
  record.set_wish_exp(Sum(record.wish_exp(), Dice::Whole(double(giving.count) * percent / 100)));
  const int before = record.wish_level();
  for (int needed; (needed = wish->requiredEXP.Get(record.wish_level())) > 0 && record.wish_exp() >= needed;) {
    record.set_wish_exp(record.wish_exp() - needed);
    record.set_wish_level(record.wish_level() + 1);
  }
  if (record.wish_level() > before) TellOfWishLevel(giving, *clan);
}

void ScoreInRaid(Giving& giving) {
  if (!Receiver(giving)) return;
  AddScore(giving.me, RankingIDs::CLAN_PLAYER_RAID_ITEM, giving.count);
  CountDeed(giving.me, {.tag = Tag::ACH_ADD_CLAN_RAID_SCORE, .count = giving.count});
}

network::ClanAttendance::Result CheckIn(WorldPlayer& player, const network::ClanAttendance&) {
  network::ClanAttendance::Result result;
  *result.mutable_add_items() = Attend(player.Me());
  return result;
}

// --- Stats

void RaiseStat(Raising& raise) {
  KeptClan& clan = LedClan(raise.me);
  const ResourceItem& stat = raise.row;
  auto levelOf = [&](int id) { return StockOf(clan, id).level(); };
  auto countOf = [&](int id) { return StockOf(clan, id).count(); };
  for (int left = std::max(raise.request.cnt(), 1); left > 0; left--) {
    Demand(MayRaiseClanStat(stat, levelOf, countOf));
    const int level = levelOf(stat.id);
    AddToStock(raise.me, stat.levelUpItemID.Get(level), -stat.levelUpCount.Get(level));
    StockOf(clan, stat.id).set_level(level + 1);
    CountDeed(raise.me, {Tag::ACH_LEVEL_UP_ITEM, stat.id});
  }
  Copy(raise.me, StockOf(clan, stat.id));
  RefreshMembers(raise.player.servers, clan);
}

// The stats of the first page; what they have cost comes back.
void ResetStats(Buying& purchase) {
  KeptClan& clan = LedClan(purchase.me);
  bool hadAny = false;
  for (const ResourceItem* stat : Tables().GetItemsByType(ItemType::CLAN_MASTER_STAT)) {
    TItem& learnt = StockOf(clan, stat->id);
    if (!stat->ContainsTag(Tag::CLIENT_STAT_NORMAL) || learnt.level() < 2) continue;
    for (int level = 1; level < learnt.level(); level++) {
      AddToStock(purchase.me, stat->levelUpItemID.Get(level), stat->levelUpCount.Get(level));
    }
    learnt.set_level(1);
    Copy(purchase.me, learnt);
    hadAny = true;
  }
  if (!hadAny) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_NoClanStats"};
  PayForPurchase(purchase);
  RefreshMembers(purchase.player.servers, clan);
}

void AddClanStats(Account& account, std::vector<float>& stats) {
  const KeptClan* clan = ClanOf(account);
  if (!clan) return;
  for (const TItem& item : clan->items()) {
    const ResourceItem* row = ResourceItem::Get(item.data_id());
    if (row && row->type == ItemType::CLAN_MASTER_STAT) row->addStats.Apply(stats, item.level(), 1);
  }
  if (const ResourceItem* wish = GetWishItem(ServerDate())) wish->addStats.Apply(stats, clan->record().wish_level(), 1);
}

// --- The shop

void CheckClanLevel(Account& me, const ResourceItem& offer) { Demand(IsOfClanLevel(LevelOf(MyClan(me)), offer)); }

void Exchange(Crafting& craft) {
  CheckClanLevel(craft.me, craft.row);
  CraftByTable(craft);
}

void Sell(Buying& purchase) {
  CheckClanLevel(purchase.me, purchase.row);
  BuyByTable(purchase);
}

// --- The week and its boards

void RestartConquests(LocalServers& servers, const NewDay& day) {
  if (!day.isNewWeek) return;
  for (const KeptClan& clan : AllClans(servers.accounts)) {
    for (const ResourceMap* map : Tables().GetMapsByType(MapType::CLAN)) {
      if (map->clanvarClearAmount > 0) SetVariable(servers.accounts, clan.record().id(), map->clanvarID, 0);
    }
  }
}

RankingRows RowsOfClans(Accounts& accounts, const std::function<int64_t(const KeptClan&)>& scoreOf) {
  RankingRows rows;
  for (const KeptClan& clan : AllClans(accounts)) {
    network::TRanking row;
    row.set_score(scoreOf(clan));
    if (row.score() < 1) continue;
    row.set_score_float(float(row.score()));
    row.set_name(clan.record().name());
    *row.mutable_clan() = Summarize(accounts, clan);
    row.set_level(row.clan().level());
    rows.push_back(std::move(row));
  }
  return rows;
}

RankingRows ByRaidScore(Account& asker, const network::GetRankings& request) {
  const Period period = request.daily() ? Period::DAY : request.weekly() ? Period::WEEK : Period::EVER;
  return RowsOfClans(asker.accounts, [&](const KeptClan& clan) {
    int64_t sum = 0;
    for (Account* one : MembersOf(asker.accounts, clan)) {
      sum += ScoreOf(*one, RankingIDs::CLAN_PLAYER_RAID_ITEM, period).value_or(0);
    }
    return sum;
  });
}

RankingRows ByWishes(Account& asker, const network::GetRankings&) {
  return RowsOfClans(asker.accounts, [wish = GetWishItem(ServerDate())](const KeptClan& clan) {
    int64_t sum = clan.record().wish_exp();
    for (int level = 1; wish && level < clan.record().wish_level(); level++) sum += wish->requiredEXP.Get(level);
    return sum;
  });
}

RankingRows ByConquest(Account& asker, const network::GetRankings&) {
  return RowsOfClans(asker.accounts, [&](const KeptClan& clan) {
    int64_t sum = 0;
    for (const ResourceMap* map : Tables().GetMapsByType(MapType::CLAN)) {
      sum +=
          std::min<int64_t>(GetVariable(asker.accounts, clan.record().id(), map->clanvarID), map->clanvarClearAmount);
    }
    return sum;
  });
}

const Handlers handlers{GetItems, CheckIn};
const RulesByKind rules{{Tag::CLAN_ITEM, GiveToStock},
                        {ItemIDs::CLAN_CONTRIBUTION, Contribute},
                        {ItemIDs::CLAN_WISH, Wish},
                        {ItemIDs::CLAN_RAID_SCORE, ScoreInRaid},
                        {ItemType::CLAN_MASTER_STAT, RaiseStat},
                        {IsClanResetOffer, ResetStats},
                        {Tag::CLAN_SHOP, Exchange},
                        {Tag::CLAN_DAILY_SHOP, Exchange},
                        {Tag::CLAN_SHOP, Sell},
                        {Tag::CLAN_DAILY_SHOP, Sell}};
const BoardRules boards{{RankingIDs::CLAN_RAID_1, ByRaidScore},
                        {RankingIDs::CLAN_RAID_ITEM, ByRaidScore},
                        {RankingIDs::CLAN_WISH, ByWishes},
                        {RankingIDs::CLAN_RAID_CONQUER, ByConquest}};
const StatSource statSource{AddClanStats};
const OnServersNewDay onServersNewDay{RestartConquests};

}  // namespace

TItem& StockOf(KeptClan& clan, int dataID) {
  auto found = std::ranges::find(*clan.mutable_items(), dataID, &TItem::data_id);
  if (found != clan.mutable_items()->end()) return *found;
  TItem& added = *clan.add_items();
  added.set_id(-dataID);  // no item of a player has such an id
  added.set_data_id(dataID);
  added.set_count(0);
  added.set_level(1);
  return added;
}

bool HasAttendedToday(Account& account) {
  return account.Kept<network::TClanAttendance>().last_date() == NumberOf(Period::DAY);
}

// Guests who only pass through would fill its stock.
Gifts Attend(Account& member) {
  KeptClan& clan = MyClan(member);
  const int level = LevelOf(clan), today = NumberOf(Period::DAY);
  if (HasAttendedToday(member)) throw Refusal{StatusCode::CLAN_ATTENDANCE_ALREADY_DONE};
  if (clan.attendances().period() == today && clan.attendances().value() >= SeatsOf(clan))
    throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_ClanHasAttended"};
  CountOne(*clan.mutable_attendances(), today);
  member.Kept<network::TClanAttendance>().set_last_date(NumberOf(Period::DAY));
  for (const AddItemGroup& group : RowOf(ItemIDs::CLAN_ATTENDANCE_REWARD).addItemGroups) {
    if (group.level == level) return Give(member, group.addItems);
  }
  return {};
}

#include "server/Wayfarer.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <ranges>

#include "core/ItemIDs.h"
#include "data/MapType.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceUnit.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/players.pb.h"
#include "net/messages/progress.pb.h"
#include "net/records/Parameters.h"
#include "rules/Decompose.h"
#include "rules/Goals.h"
#include "rules/Items.h"
#include "rules/LevelUp.h"
#include "rules/Maps.h"
#include "rules/Offers.h"
#include "rules/Seals.h"
#include "rules/StatGrowth.h"
#include "rules/WeaponGrowth.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/Prepared.h"
#include "server/edge/Stats.h"
#include "server/edge/modes/Tower.h"
#include "server/model/Bag.h"
#include "server/model/Goals.h"
#include "server/model/Levels.h"
#include "server/model/Maps.h"
#include "server/model/Periods.h"
#include "server/model/Slots.h"
#include "server/model/model.pb.h"
#include "server/world/items/Requests.h"
#include "server/world/pets/PetSlots.h"
#include "server/world/weapons/Weapons.h"

using network::TItem;

namespace {

std::vector<TItem*> Owned(Account& account, auto&& isMeant) {
  std::vector<TItem*> found;
  for (TItem& item : *account.Player().mutable_private_bag()->mutable_items()) {
    const ResourceItem* row = ResourceItem::Get(item.data_id());
    const bool isOwned = row && (item.count() > 0 || (item.level() > 0 && !IsPiece(*row)));  // a piece may be used up
    if (isOwned && isMeant(*row)) found.push_back(&item);
  }
  return found;
}

const ResourceMap& FieldFor(int level) {
  const ResourceMap* best = nullptr;
  for (const ResourceMap* field : GetFields()) {
    if (field->level > level || field->worldLevel + field->realmLevel > 0 || !field->monsterID.Has()) continue;
    if (!best || field->fieldLevel > best->fieldLevel) best = field;
  }
  return *best;
}

void Try(auto&& what) {
  try {
    what();
  } catch (const Refusal&) {
  }
}

class Wayfarer {
 public:
  Wayfarer(LocalServers& servers, Account& account, Rubies rubies = Rubies::SPENT)
      : me(account), hand(servers), rubies(rubies) {
    hand.Become(account);
  }

  int Level() const { return me.Player().public_().level(); }

  // --- On the road

  void HuntToNextLevel() {
    const ResourceMap& field = FieldFor(Level());
    std::map<int, int> fallen;
    for (int level = Level(), i = 0; Level() == level; i++) {
      const ResourceUnit& monster = *ResourceUnit::Get(field.monsterID.Get(i % field.monsterID.Count() + 1));
      std::vector<AddItem> finds = monster.dropAddItems;
      std::erase_if(finds, [](const AddItem& line) { return line.focus; });
      for (const TItem& find : Draw(me, finds)) {
        if (HasRoom(me, RowOf(find.data_id()))) Give(me, find);
      }
      Give(me, ItemIDs::COIN, monster.bounty);
      AddExperience(me, ItemIDs::EXP,
                    std::llround(double(monster.rewardEXP) * GetLevelPercent(field.fieldLevel, level, 1) / 100));
      fallen[monster.id]++;
    }
    for (auto [id, count] : fallen) CountDeed(me, {Tag::ACH_DEFEAT_MONSTER, id, count, field.id});
  }

  void FindWhatIsLast() {
    constexpr int starSand = 1800001, ofMissions = 400, relicLevel = 5;
    const ResourceManager& tables = ResourceManager::Get();
    const int weaponID = GetVisibleWeapons(awakenGrade, awakenGrade).at(0)->id;
    Give(me, weaponID);
    TItem& weapon = OwnedWeapon(me, weaponID);
    while (weapon.level() < GetLevelCap(weapon, RowOf(weaponID))) GainWeaponLevel(me, weapon);
    AwakenTo(weapon, 1);

    std::map<int, const ResourceItem*> relics;  // the first of each line
    for (const ResourceItem* relic : tables.GetItemsByTag(Tag::STAT_RELIC)) relics.emplace(relic->group, relic);
    for (auto [line, relic] : relics) {
      Give(me, relic->id);
      RecordOf(me, relic->id).set_level(relicLevel);
    }
    for (const ResourceItem* node : tables.GetItemsByType(ItemType::NODE)) {
      auto fits = [&](const ResourceItem* seal) { return Fits(*seal, *node); };
      const auto& seals = tables.GetItemsByTag(Tag::SEAL);
      const auto seal = std::ranges::find_if(seals, fits);
      if (node->group == 1 && seal != seals.end()) RegisteredSeal.Set(RecordOf(me, node->id), (*seal)->id);
    }
    auto supports = [](auto* row) { return !row->ContainsTag(Tag::COMBAT); };
    auto pets = tables.GetItemsByType(ItemType::PET) | std::views::filter(supports);
    Give(me, (*std::ranges::max_element(pets, {}, &ResourceItem::grade))->id);
    Give(me, starSand, ofMissions);
    SetOrbs();
  }

  void SpendEvening() {
    TakeMail();
    WinRaids();
    FinishQuests();
    ClaimRewards();
    OpenBoxes();
    if (rubies == Rubies::SPENT) GoShopping();
    ClaimRewards();
    RaiseWeapons();
    TakeBestWeapons(me);
    WearBest();
    CallPets();
    Train();
  }

 private:
  // --- In town

  void TakeMail() {
    auto& mails = *me.Kept<network::TMailbox>().mutable_mails();
    for (const network::TMail& mail : mails) Give(me, mail.item());
    mails.Clear();
    BadgeLit.Set(RecordOf(me, ItemIDs::BADGE_MAILS), 0);
  }

  // Those about nothing that is counted are a matter of a tap.
  void FinishQuests() {
    constexpr int missionsALevel = 20;  // in experience
    Give(me, ItemIDs::MISSION_EXP, missionsALevel);
    for (const ResourceAchievement* quest : ResourceManager::Get().GetAchievementsByTag(Tag::MAIN_QUEST)) {
      const bool isTap = quest->subIDs.empty() && quest->tags.size() == 1;
      if (isTap) AdvanceGoal(me, *quest, TargetOf(*quest));
    }
  }

  void ClaimRewards() {
    for (bool isNew = true; std::exchange(isNew, false);) {
      for (const ResourceAchievement* goal : ResourceManager::Get().Achievements()) {
        if (goal->IsMission() || !MayClaim(me, *goal) || IsLockedByParent(me, *goal)) continue;
        Try([&] {
          network::GetAchievementReward request;
          request.set_id(goal->id);
          network::GetAchievementReward::Result result;
          Claiming claim{{hand, me, *goal, request, result}};
          if (!FollowRule(claim)) ClaimByTable(claim);
          isNew = true;
        });
      }
    }
  }

  void WinRaids() {
    for (const ResourceMap* map : ResourceManager::Get().GetMapsByType(MapType::RAID_GOD)) {
      const bool isHis = map->bossID > 0 && map->maxPlayers < 2 && map->worldLevel + map->realmLevel == 0 &&
                         map->recommendedLevel <= Level();
      if (!isHis || std::exchange(won[map->id], true)) continue;
      GiveMapRewards(me, *map, 1);
      CountWins(me, *map);
    }
    for (const ResourceMap* tower : ResourceManager::Get().GetMapsByType(MapType::MOONLIGHT)) {
      for (const ResourceMap::Wave& floor : tower->waves) {
        const AddItemGroup* rewards = FindRewardGroup(*tower, floor.floor);
        const int level = tower->fieldLevel + floor.floor * levelsAFloor;
        if (rewards && level <= Level() && !std::exchange(won[-floor.floor], true))
          Give(me, rewards->addItems.Values());
      }
    }
  }

  void OpenBoxes() {
    for (TItem* box : Owned([](auto& row) { return row.type == ItemType::GACHA && row.addItems.Count() > 0; })) {
      const ResourceItem& row = RowOf(box->data_id());
      const int count = box->count();
      Remove(me, *box, count);
      Give(me, row.addItems, count);
    }
  }

  bool Buy(const ResourceItem& offer) {
    const Price price = PriceOf(offer);
    const bool isPaid = price.kind == Price::CURRENCY && MayPay(me, {{price.currencyID, price.amount}});
    if (!isPaid || !MayBuy(me, offer, ServerDate())) return false;
    network::BuyCashItem request;
    request.set_item_id(offer.id);
    network::BuyCashItem::Result result;
    Buying purchase{{hand, me, offer, request, result}};
    if (!FollowRule(purchase)) BuyByTable(purchase);
    return true;
  }

  // As many draws at once as he can pay for
  void DrawFor(Tag altar, int64_t rubies) {
    auto draws = ResourceManager::Get().GetItemsByTag(altar);
    std::erase_if(draws, [](auto* draw) { return !draw->buyable || draw->ContainsTag(Tag::AD_SHOP); });
    std::ranges::stable_sort(draws, std::greater(), &ResourceItem::exp);
    const int64_t kept = CountOf(me, ItemIDs::RUBY) - rubies;
    for (const ResourceItem* draw : draws) {
      while (CountOf(me, ItemIDs::RUBY) - std::max<int64_t>(draw->cashPrice, 0) >= kept && Buy(*draw)) {
      }
    }
  }

  // A third of the rubies each for coins, pets and weapons
  void GoShopping() {
    auto isCoins = [](const ResourceItem* offer) {
      const AddItem* only = offer->addItems.Count() == 1 ? offer->addItems.GetSafe(0) : nullptr;
      return only && only->id == ItemIDs::COIN && offer->cashPrice > 0;
    };
    const int64_t share = CountOf(me, ItemIDs::RUBY) / 3;
    auto purses = ResourceManager::Get().GetItemsByType(ItemType::SET) | std::views::filter(isCoins);
    for (const ResourceItem* purse : purses | std::views::reverse) {
      if (purse->cashPrice <= share && Buy(*purse)) break;
    }
    DrawFor(Tag::SPAWN_PET, share);
    DrawFor(Tag::SPAWN_SHURIKEN, CountOf(me, ItemIDs::RUBY));
    DrawFor(Tag::SPAWN_RELIC, 0);
  }

  void RaiseWeapons() {
    for (const TItem* weapon : Owned([](auto& row) { return row.type == ItemType::WEAPON; })) {
      const ResourceItem& row = RowOf(weapon->data_id());
      TItem& own = RecordOf(me, row.id);
      while (own.level() < std::min(row.maxLevel, GetLevelCap(own, row)) && MayPay(me, LevelUpBill(row, own.level()))) {
        Pay(me, LevelUpBill(row, own.level()));
        GainLevel(me, own);
      }
    }
  }

  // One by one, as long as each makes him stronger; what is not worn is taken apart, and raises what is.
  void WearBest() {
    constexpr float goodChance = 100;  // in percent
    auto isHis = [&](auto& row) { return IsEquipment(row) && row.minLevel <= Level(); };
    for (const TItem* piece : Owned(isHis)) {
      if (IsInUse(me, *piece)) continue;
      const network::TUnitClothes before = me.Player().clothes();
      const float power = PowerOf(me);
      Wear(me, *piece);
      if (PowerOf(me) <= power) *me.Player().mutable_clothes() = before;
    }
    for (TItem* piece : Owned(IsEquipment)) {
      if (IsInUse(me, *piece) || !GetDecomposeAddItemGroup(*piece)) continue;
      network::DecomposeItem request;
      network::DecomposeItem::Result result;
      Decomposing one{{hand, me, RowOf(piece->data_id()), request, result}, *piece, 1};
      Try([&] { DecomposeByTable(one); });
    }
    for (TItem* piece : Owned(IsEquipment)) {
      const ResourceItem& row = RowOf(piece->data_id());
      network::LevelUpItem request;
      network::LevelUpItem::Result result;
      Raising raise{{hand, me, row, request, result}, *piece};
      while (IsInUse(me, *piece) && LevelUpChance(*piece).base >= goodChance && MayRaise(me, *piece)) {
        RaiseByTable(raise);
        piece->mutable_option()->set_durability(row.maxDurability);  // mended
      }
    }
    RefreshCopies(me);
  }

  void CallPets() {
    auto supports = [](auto& row) { return row.type == ItemType::PET && !row.ContainsTag(Tag::COMBAT); };
    for (int slot : {-1, -2}) {
      for (const TItem* pet : Owned(supports)) {
        if (IsInUse(me, *pet) || IsHungry(*pet)) continue;
        const network::TPlayerPublic before = me.Player().public_();
        const float power = PowerOf(me);
        CallOut(me, *pet, slot);
        if (PowerOf(me) <= power) *me.Player().mutable_public_() = before;
      }
    }
  }

  // What costs no coins first; those go evenly into the others.
  void Train() {
    auto raise = [&](int stat) {
      TItem& own = RecordOf(me, stat);
      own.set_count(1);
      own.set_level(std::max(own.level(), 1));
      network::LevelUpItem request;
      network::LevelUpItem::Result result;
      Raising step{{hand, me, RowOf(stat), request, result}, own};
      if (!MayRaise(me, own)) return false;
      bool isOpen = false;
      Try([&] { isOpen = FollowRule(step); });
      return isOpen;
    };
    for (const ResourceItem* stat : ResourceManager::Get().GetItemsByType(ItemType::STAT)) {
      while (IsBoughtStat(*stat) && stat->levelUpItemID.Get(1) != 0 && raise(stat->id)) {
      }
    }
    for (bool isTrained = true; std::exchange(isTrained, false);) {
      for (int stat : trainedStats) isTrained |= raise(stat);
    }
  }

  // Gear that grows by nothing else, with an orb in each place
  void SetOrbs() {
    constexpr int clearEmber = 2500221, level = 5;
    for (const ResourceItem* piece : ResourceManager::Get().GetItemsByTag(Tag::INVENTORY_ITEM)) {
      if (!IsEquipment(*piece) || piece->minOrbSlot < 1 || piece->maxLevel > 1) continue;
      Give(me, piece->id);
      for (TItem& place : *me.FindItemByDataID(piece->id)->mutable_option()->mutable_orbs()) {
        place.set_data_id(clearEmber);
        place.set_level(level);
      }
    }
  }

  std::vector<TItem*> Owned(auto&& isMeant) { return ::Owned(me, isMeant); }

  Account& me;
  WorldPlayer hand;  // which asks in his name
  Rubies rubies;
  std::map<int, bool> won;
};

// Each place that his level allows; he has been to all before it, and conquered the fields behind which the next is
// open.
void OpenWay(Account& me) {
  auto isOpen = [&](const ResourceMap* map) {
    return map && std::max(map->level, map->fieldLevel) <= me.Player().public_().level();
  };
  auto achieve = [&](int id) { AchievementOf(me, id).set_state(GoalState::GOT_REWARD); };
  HelpLampMaker(me);
  for (const ResourceMap* map : ResourceManager::Get().Maps() | std::views::filter(isOpen)) {
    std::ranges::for_each(map->achievementIDs, achieve);
    if (map->conquerAchievementID != 0 && isOpen(ResourceMap::Get(map->nextMapID))) achieve(map->conquerAchievementID);
  }
}

template <int level>
void BeAt(Account& account, LocalServers& servers) {
  WalkUpTo(servers, account, level);
  OpenWay(account);
}
const Prepared evenings[] = {{"level8", BeAt<8>},
                             {"level22", BeAt<22>},
                             {"level40", BeAt<40>},
                             {"level60", [](Account& account, LocalServers& servers) {
                                SettleAt(servers, account, 60);
                                OpenWay(account);
                              }}};

void Walk(Wayfarer& one, int level) {
  constexpr int eachEvening = 3;
  while (one.Level() < level) {
    one.HuntToNextLevel();
    if (one.Level() % eachEvening == 0 || one.Level() >= level) one.SpendEvening();
  }
}

}  // namespace

void TakeBestWeapons(Account& me) {
  const std::vector<float> stats = StatsOf(me);
  std::vector<TItem*> spare = Owned(me, [](auto& row) { return row.type == ItemType::WEAPON; });
  WeaponsInHand chosen;
  for (float power = 0; chosen.size() < weaponSlotCount && !spare.empty();) {
    auto with = [&](const TItem* one) {
      WeaponsInHand more = chosen;
      more.push_back(one);
      return PowerOf(stats, more);
    };
    const auto best = std::ranges::max_element(spare, {}, with);
    if (with(*best) <= power) break;
    power = with(*best);
    chosen.push_back(*best);
    spare.erase(best);
  }
  Gifts& slots = *me.Player().mutable_game()->mutable_equip_items();
  for (int slot = 0; slot < slots.size(); slot++) {
    slots[slot] = size_t(slot) < chosen.size() ? *chosen[size_t(slot)] : TItem();
  }
}

void WalkUpTo(LocalServers& servers, Account& account, int level, Rubies rubies) {
  Wayfarer one(servers, account, rubies);
  Walk(one, level);
}

void SettleAt(LocalServers& servers, Account& account, int level) {
  Wayfarer one(servers, account);
  Walk(one, level);
  one.FindWhatIsLast();
  one.SpendEvening();
}

#include "server/world/account/Residents.h"

#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "core/RankingIDs.h"
#include "data/GameData.h"
#include "data/ResourceManager.h"
#include "rules/Dice.h"
#include "rules/ItemParams.h"
#include "rules/StatGrowth.h"
#include "rules/WeaponGrowth.h"
#include "server/LocalServers.h"
#include "server/Wayfarer.h"
#include "server/accounts.pb.h"
#include "server/model/Items.h"
#include "server/model/Levels.h"
#include "server/model/Periods.h"
#include "server/model/Scores.h"
#include "server/model/Slots.h"
#include "server/model/model.pb.h"
#include "server/world/account/SignIn.h"
#include "server/world/pets/PetSlots.h"

namespace {

constexpr int lowestLevel = 2, highestLevel = 72, levelsOfGrade = 12;
constexpr int masters = 4, masterLevels = 3;  // the strongest have all levels, and each has so many more of the worlds

int LevelOf(Account& account) { return account.Player().public_().level(); }

// From 1 to `most`, as far as the resident has come.
int ShareOf(Account& account, int most) {
  const int level = std::min(LevelOf(account), highestLevel);
  return std::max(int(double(most) * level / highestLevel * (0.6 + 0.4 * Dice::Share())), 1);
}

// Of those that such a level may have, rather a better one. Null when there is none.
const ResourceItem* Choose(Account& account, ItemType type) {
  const int level = LevelOf(account);
  auto* chosen = Dice::Pick(ResourceManager::Get().GetItemsByType(type), [&](const ResourceItem* row) {
    const bool isNew = CountOf(account, row->id) == 0 || type == ItemType::AVATAR;
    const bool isInReach = row->visible && row->minLevel <= level && row->grade <= 1 + level / levelsOfGrade;
    return isNew && isInReach && !row->ContainsTag(Tag::COMBAT) ? row->grade : 0;
  });
  return chosen ? *chosen : nullptr;
}

network::TItem* Get(Account& account, ItemType type) {
  const ResourceItem* row = Choose(account, type);
  if (!row) return nullptr;
  network::TItem gift = GiftOf(row->id);
  if (row->maxLevel < INT_MAX) gift.set_level(ShareOf(account, row->maxLevel));
  Give(account, gift);
  return account.FindItemByDataID(row->id);
}

void Dress(Account& account) {
  network::TPlayerPublic& known = *account.Player().mutable_public_();
  if (const network::TItem* avatar = Get(account, ItemType::AVATAR)) *known.mutable_avatar() = *avatar;
  if (const network::TItem* title = Get(account, ItemType::TITLE)) known.set_title_data_id(title->data_id());
  if (const network::TItem* emblem = Get(account, ItemType::EMBLEM)) known.set_emblem_data_id(emblem->data_id());
  for (int slot = 0; slot < EquipSlot::COUNT; slot++) {
    if (EquipSlot::IsSkinSlot(slot) && Dice::Chance(70)) continue;
    if (const network::TItem* piece = Get(account, ItemType(int(ItemType::BODY) + slot))) Wear(account, *piece);
  }
  for (network::TItem& slot : *account.Player().mutable_game()->mutable_equip_items()) {
    if (const network::TItem* better = Dice::Chance(40) ? Get(account, ItemType::WEAPON) : nullptr) slot = *better;
    network::TItem* weapon = account.FindItem(slot.id());
    if (weapon) weapon->set_level(ShareOf(account, GetMaxLevel(*weapon)));
  }
}

// Who has come to the end of the way holds what is found there, as players do whom they meet in duels.
void Arm(Account& account) {
  constexpr int endOfTheWay = 57, lastGrades = 5, level = 5;
  if (LevelOf(account) < endOfTheWay) return;
  for (const ResourceItem* row : GetVisibleWeapons(lastGrades, awakenGrade)) {
    network::TItem gift = GiftOf(row->id);
    gift.set_level(level);
    Give(account, gift);
  }
  TakeBestWeapons(account);
}

// In place of the one with which everybody begins, whom who lives here since long ago may still have. None that fights:
// it would take what players hunt.
void Adopt(Account& account) {
  constexpr int firstToSupport = -1;
  const auto pets = std::ranges::count_if(account.Player().private_bag().items(), [](const network::TItem& item) {
    return GetData(item) && GetData(item)->type == ItemType::PET;
  });
  if (const network::TItem* pet = pets == 1 ? Get(account, ItemType::PET) : nullptr)
    CallOut(account, *pet, firstToSupport);
}

// For their coins, as players of their level do. Who lives here since before there was training gets it later.
void Train(Account& account) {
  constexpr int mostTraining = 150, firstThree = 3;  // attack, health and defence
  for (const ResourceItem* stat : ResourceManager::Get().GetItemsByType(ItemType::STAT)) {
    if (stat->group != StatFamily::GOLD || stat->order > firstThree) continue;
    network::TItem& own = RecordOf(account, stat->id);
    if (own.level() < 1) own.set_level(ShareOf(account, mostTraining));
  }
}

// Beyond the highest level it counts on in those of the worlds.
void MoveIn(LocalServers& servers, const std::string& name, int level) {
  constexpr int firstChain = 1, greetings = 8;
  Account& account = NewAccount(servers, MakeSecret(), firstChain);
  account.Kept<network::TResident>().set_moved_in_at(ServerSeconds());
  account.Kept<network::TMailbox>().Clear();
  network::TPlayer& player = account.Player();
  player.mutable_public_()->set_name(name);
  player.mutable_public_()->set_created_at(ServerSeconds() - uint32_t(level * 2 * secondsOfDay));
  player.mutable_details()->set_introduction("Resident_Introduction_" + std::to_string(Dice::Between(1, greetings)));
  RaiseTo(account, level);
  for (int i = GameData::Get().MaxLevel(); i < level; i++)
    AddExperience(account, ItemIDs::WORLD_EXP, player.private_().max_world_exp() - player.private_().world_exp());
  Dress(account);
  Train(account);
  Arm(account);
  Adopt(account);
  OnNewResident::Call(account);
  account.Record().clear_achievements();  // nobody will ever look
  account.Tell();
}

// What they did while nobody watched. A board's row says in `param4` what the best of them scores in a day. The ladder
// of duels and the boards of who was first have rules of their own.
void PlayToday(LocalServers& servers) {
  for (Account* resident : Residents(servers)) {
    network::TPlayerPublic& known = *resident->Player().mutable_public_();
    const uint32_t atSomeTime = ServerSeconds() - uint32_t(Dice::Between(600, secondsOfDay));
    known.set_last_connected_at(std::max(known.last_connected_at(), atSomeTime));
    for (const ResourceItem* row : ResourceManager::Get().GetItemsByType(ItemType::RANKING)) {
      if (row->rankingID == RankingIDs::RANK_HONOR || row->ContainsTag(Tag::CLIENT_RANKING_SCORE_WITH_TIMESTAMP))
        continue;
      if (ScoreOf(*resident, row->rankingID, Period::DAY) > 0) continue;
      RaiseScore(*resident, row->rankingID, ShareOf(*resident, BestScore(*row)));
    }
  }
}

const OnServersStart onServersStart{[](LocalServers& servers) {
  for (Account* resident : Residents(servers)) {
    Train(*resident);
    Adopt(*resident);
    GoHome(*resident);
  }
  PlayToday(servers);
}};
const OnServersNewDay onServersNewDay{[](LocalServers& servers, const NewDay&) { PlayToday(servers); }};
const OnServersSecond onServersSecond{[](LocalServers& servers) {
  constexpr uint32_t pause = 60;
  if (ServerSeconds() % pause != 0 || !IsAnybodyHere(servers)) return;
  for (Account* one : Residents(servers)) {
    if (!servers.rooms.FindPlayer(one->PlayerRecord().id())) GoHome(*one);
  }
}};

}  // namespace

std::vector<Account*> Residents(LocalServers& servers) {
  const std::vector<std::string>& names = GameData::Get().GetStringArray("Residents");
  std::vector<Account*> residents;
  for (int i = 0; i < std::ssize(names); i++) {
    int level = lowestLevel + (highestLevel - lowestLevel) * i / std::max(int(names.size()) - 1, 1);
    if (const int rank = i - int(names.size()) + masters; rank >= 0)
      level = GameData::Get().MaxLevel() + masterLevels * (rank + 1);
    if (!servers.accounts.FindByName(names[i])) MoveIn(servers, names[i], level);
    if (Account* account = servers.accounts.FindByName(names[i]); IsResident(*account)) residents.push_back(account);
  }
  return residents;
}

bool IsAnybodyHere(LocalServers& servers) { return std::ranges::any_of(servers.accounts.All(), &Account::client); }

bool IsResident(Account& account) { return account.Kept<network::TResident>().has_moved_in_at(); }
bool IsAwake(Account& account) { return IsResident(account) && account.Player().public_().online(); }

// Two hours of three, each at other times
void GoHome(Account& resident) {
  constexpr int64_t hour = 3600;
  const bool isAwake = (resident.PlayerRecord().id() + int64_t(ServerSeconds()) / hour) % 3 != 0;
  if (resident.PlayerRecord().public_().online() == isAwake) return;
  network::TPlayerPublic& known = *resident.Player().mutable_public_();
  known.set_online(isAwake);
  known.set_last_connected_at(ServerSeconds());
}

bool IsNeighbour(const Account& me, Account& other) {
  const network::TPlayerPublic& known = other.PlayerRecord().public_();
  return &other != &me && !known.name().empty() &&
         (IsResident(other) || known.chain_id() == me.PlayerRecord().public_().chain_id());
}

Account* FindNeighbour(Account& me, std::string_view name) {
  auto found = std::ranges::find_if(me.accounts.All(), [&](Account& other) {
    return other.PlayerRecord().public_().name() == name && IsNeighbour(me, other);
  });
  return found == me.accounts.All().end() ? nullptr : &*found;
}

#include "server/Prepared.h"

#include <map>
#include <sstream>
#include <stdexcept>
#include <vector>

#include "core/Clock.h"
#include "core/ItemIDs.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "net/AchIDs.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "server/LocalServers.h"
#include "server/accounts.pb.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"
#include "server/model/Levels.h"
#include "server/world/account/SignIn.h"
#include "server/world/progression/FirstSteps.h"

namespace {

constexpr int beginnerLevel = 3, veteranLevel = 60;

void FillPurse(Account& account) {
  Give(account, ItemIDs::COIN, 50'000'000);
  Give(account, ItemIDs::RUBY, 90'000);
  for (const ResourceItem* goods : ResourceManager::Get().GetItemsByTag(Tag::SHOW_LOBBY_SCENE)) {
    if (CountOf(account, goods->id) == 0) Give(account, goods->id, 10'000);
  }
}

// The first few of each type, so that the bag keeps room however long the table gets.
void FillBag(Account& account) {
  constexpr int ofEachType = 3, stack = 30;
  std::map<ItemType, int> given;
  for (const ResourceItem* item : ResourceManager::Get().GetItemsByTag(Tag::INVENTORY_ITEM)) {
    bool isPiled = item->type == ItemType::MATERIAL || item->type == ItemType::POTION ||
                   item->type == ItemType::TICKET || item->type == ItemType::GACHA;
    if (CountOf(account, item->id) > 0 || given[item->type]++ >= ofEachType) continue;
    Give(account, item->id, isPiled ? stack : 1);
  }
}

// What takes no room in the bag
void FillCollections(Account& account) {
  constexpr int ofEach = 6;
  const ResourceManager& tables = ResourceManager::Get();
  for (auto* rows :
       {&tables.GetItemsByType(ItemType::WEAPON), &tables.GetItemsByTag(Tag::ORB), &tables.GetItemsByTag(Tag::TAMA)}) {
    for (const ResourceItem* item : *rows | std::views::take(ofEach))
      Give(account, item->id, IsPiece(*item) ? 1 : ofEach);
  }
}

void OpenMaps(Account& account) {
  for (const ResourceMap* map : ResourceManager::Get().Maps()) {
    for (int id : map->achievementIDs) {
      network::TAchievement& conquest = AchievementOf(account, id);
      conquest.set_state(GoalState::COMPLETED);
      if (const ResourceAchievement* row = ResourceAchievement::Get(id))
        GoalProgress.Set(conquest, row->completeParam1);
    }
  }
}

void BeVeteran(Account& account, LocalServers&) {
  constexpr double daysPlayed = 100;
  RaiseTo(account, veteranLevel);
  account.Player().mutable_public_()->set_created_at(uint32_t(Utility::GetSystemTime() - daysPlayed * 86400));
  FillPurse(account);
  FillBag(account);
  FillCollections(account);
  OpenMaps(account);
  HelpLampMaker(account);
  AchievementOf(account, AchIDs::REQUEST_REVIEW_PLAYING_OVER_A_MONTH).set_state(GoalState::GOT_REWARD);
}

// Half-way up: the gear that its fields have dropped, and the purse of an evening.
void BeMidway(Account& account, LocalServers&) {
  constexpr int level = 24, coins = 30'000, rubies = 600;
  GrowUpTo(account, level);
  Give(account, ItemIDs::COIN, coins);
  Give(account, ItemIDs::RUBY, rubies);
  FillCollections(account);
  OpenMaps(account);
}

auto& Shares() {
  static std::map<std::string, std::vector<std::function<void(Account&, LocalServers&)>>> shares{
      {"new", {}},
      {"beginner", {[](Account& account, LocalServers&) { RaiseTo(account, beginnerLevel); }}},
      {"midway", {BeMidway}},
      {"veteran", {BeVeteran}}};
  return shares;
}

// "veteran+clanMaster" has been new and a beginner before.
std::vector<std::string> StagesOf(std::string_view as) {
  std::vector<std::string> stages{"new"};
  std::istringstream names{std::string(as)};
  for (std::string name; std::getline(names, name, '+');) {
    if (name == "master" && stages.size() == 1) stages.insert(stages.end(), {"beginner", "veteran"});
    if (name == "veteran") stages.push_back("beginner");
    if (name != "new") stages.push_back(name);
  }
  return stages;
}

}  // namespace

Prepared::Prepared(const char* player, void (*share)(Account&))
    : Prepared(player, [share](Account& account, LocalServers&) { share(account); }) {}

Prepared::Prepared(const char* player, std::function<void(Account&, LocalServers&)> share) {
  Shares()[player].push_back(std::move(share));
}

void CheckPrepared(std::string_view as) {
  for (const std::string& stage : StagesOf(as)) {
    if (Shares().contains(stage)) continue;
    std::string known;
    for (auto& [name, shares] : Shares()) known += " " + name;
    throw std::invalid_argument("There is no prepared player " + stage + ", only" + known);
  }
}

void Prepare(LocalServers& servers, Account& account, std::string_view as, const std::string& name) {
  CheckPrepared(as);
  std::vector<std::string> stages = StagesOf(as);
  auto& known = *account.Player().mutable_public_();
  known.set_agreed_terms_at(uint32_t(Utility::GetSystemTime()));
  std::string free = name;
  for (int number = 2; servers.accounts.FindByName(free); number++) free = name + std::to_string(number);
  if (stages.size() > 1) {
    known.set_name(free);
    PassFirstSteps(account);
  }
  for (const std::string& stage : stages) {
    for (auto& share : Shares()[stage]) share(account, servers);
  }
}

void GrowUpTo(Account& account, int level) {
  constexpr int eachLevel = 2;
  RaiseTo(account, level);
  for (int stat : trainedStats) RecordOf(account, stat).set_level(eachLevel * level);
}

void HelpLampMaker(Account& account) {
  constexpr int errands[] = {1000, 1001, 1002};
  for (int errand : errands) AchievementOf(account, errand).set_state(GoalState::GOT_REWARD);
}

Account& AddPlayer(LocalServers& servers, const std::string& name, std::string_view as, const std::string& login) {
  Account& account = NewAccount(servers, login, 1);
  Prepare(servers, account, as, name);
  return account;
}

#include "shell/player/Notices.h"

#include <algorithm>
#include <optional>

#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "core/Parse.h"
#include "data/GameData.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/messages/items.pb.h"
#include "net/records/Parameters.h"
#include "rules/Attendance.h"
#include "rules/Goals.h"
#include "rules/LevelUp.h"
#include "rules/Maps.h"
#include "rules/Passes.h"
#include "rules/Resting.h"
#include "shell/player/MyPlayer.h"

namespace {

constexpr int deepest = 4;  // of the items that wear the dots of others

bool IsOpen(const MyPlayer& player, const ResourceItem& item) {
  int achievement = item.availableAchievementID;
  return Utility::CheckStartUntilAt(item) &&
         (achievement == 0 || player.IsAchievementCompletedOrGotReward(achievement));
}

// --- Rules of the types: an answer, or none when other rules are to decide.
using Answer = std::optional<bool>;

Answer CheckStat(const MyPlayer& player, const ResourceItem& item) {
  if (!item.ContainsTag(Tag::STAT_RELIC) || player.GetItemCount(item.id) < 1) return {};
  const network::TItem& owned = *player.GetOrCreateItem(item.id);
  const ResourceItem* recipe = ResourceItem::Get(item.recipeID);
  return CanLevelUp(player, owned) || (IsDefaultMaxLevel(owned) && recipe && HasRelevanceNotice(*recipe));
}

Answer CheckSpawn(const MyPlayer& player, const ResourceItem& item) {
  auto canPay = [&](int currency, int64_t price) { return price <= 0 || player.GetItemCount(currency) >= price; };
  return canPay(ItemIDs::RUBY, item.cashPrice) && canPay(ItemIDs::COIN, item.price) &&
         canPay(ItemIDs::WORLD_COIN, item.worldCoinPrice) && canPay(ItemIDs::SPAWN_TICKET, item.spawnTicketPrice) &&
         canPay(ItemIDs::SPAWN_PET_TICKET, item.spawnPetTicketPrice) &&
         canPay(ItemIDs::SPAWN_RELIC_TICKET, item.spawnRelicTicketPrice);
}

Answer CheckFarm(const MyPlayer& player, const ResourceItem& item) {
  const network::TItem& plot =
      *player.GetOrCreateItem(item.id, {.checkUntilAt = false});  // its time is that of the harvest
  bool isOwn = item.initialOpen || GetItemCount(plot) > 0, isPlanted = PlantedSeed(plot) != 0;
  return isOwn && isPlanted && worldClock.ServerTime() >= plot.until_at() ? Answer(true) : Answer();
}

Answer CheckRecipe(const MyPlayer& player, const ResourceItem& item) {
  auto has = [&](int id, int count) { return player.GetItemCount(id) >= count; };
  bool isAnyChildFit = item.ContainsTag(Tag::INHERIT_OPTION) || item.ContainsTag(Tag::INHERIT_SPECIAL_OPTION);
  for (const MaterialItem& material : item.materialItems) {
    bool isMain = &material == &item.materialItems[0];
    auto& children = ResourceManager::Get().GetItemsByParent(material.id);
    bool isThere = isMain && isAnyChildFit
                       ? std::ranges::any_of(children, [&](auto* child) { return has(child->id, material.count); })
                       : has(material.id, material.count);
    if (!isThere) return false;
  }
  return std::ranges::all_of(item.targetItemID.Entries(), [&](auto& target) { return has(target.second, 1); });
}

Answer CheckAttendance(const MyPlayer& player, const ResourceItem& item) {
  const bool isTheirs = item.initialOpen || player.GetItemCount(item.id) > 0;
  if (!isTheirs || !IsOpen(player, item) || item.autoReward) return false;
  return MayAttend(player, item, worldClock.ServerDateTime()) ? Answer(true)
                                                              : Answer();  // its screen may hold more than the day
}

// The rewards that pets gather while the player is away are full after some time.
Answer CheckConquerReward(const MyPlayer& player) {
  int needed = GameData::Get().GetInt("Button_Locker_Top_ConquerReward", 0);
  if (needed > 0 && !player.IsAchievementCompletedOrGotReward(needed)) return false;
  double now = worldClock.ServerTime();
  double emptiedAt = player.GetOrCreateItem(ItemIDs::CONQUER_REWARD, {.checkUntilAt = false})->until_at();
  const WayChest chest = WayChest::Of(player, now);
  return now < emptiedAt + 60.0 * chest.usual ? Answer() : now >= emptiedAt + 60.0 * chest.most;
}

Answer CheckType(const MyPlayer& player, const ResourceItem& item) {
  switch (item.type) {
    case ItemType::STAT:
      return CheckStat(player, item);
    case ItemType::SPAWN:
    case ItemType::SPAWN_PET:
    case ItemType::SPAWN_RELIC:
      return CheckSpawn(player, item);
    case ItemType::FARM:
      return CheckFarm(player, item);
    case ItemType::RECIPE:
      return CheckRecipe(player, item);
    case ItemType::ATTENDANCE:
      return CheckAttendance(player, item);
    default:
      if (item.id == ItemIDs::CONQUER_REWARD) {
        if (Answer answer = CheckConquerReward(player)) return answer;
      }
      return HasReceivableRewards(item) ? Answer(true) : Answer();
  }
}

// Achievements that belong to the same event or target, among those of the item's own screen.
bool HasCompletedAchievement(const MyPlayer& player, const ResourceItem& item) {
  std::string_view screen = Utility::WithoutToken(item.PopupName());
  auto& achievements = ResourceManager::Get().GetAchievementsByEventPopupWithoutToken(screen);
  return std::ranges::any_of(achievements, [&](const ResourceAchievement* achievement) {
    bool belongs = (item.eventID != 0 && item.eventID == achievement->eventID) ||
                   (item.targetID != 0 && item.targetID == achievement->targetID);
    return belongs && CanNotice(player, *achievement);
  });
}

}  // namespace

bool HasRelevanceNoticeWithRecursiveCheck(const ResourceItem& item, int depth) {
  const MyPlayer* player = MyPlayer::Get();
  if (!player || depth > deepest || !item.visible) return false;
  if (Answer answer = CheckType(*player, item)) return *answer;
  if (!item.PopupName().empty() && HasCompletedAchievement(*player, item)) return true;
  return std::ranges::any_of(item.eventChildItemIDs, [&](int id) {
    const ResourceItem* child = ResourceItem::Get(id);
    return child && HasRelevanceNoticeWithRecursiveCheck(*child, depth + 1);
  });
}

bool HasRelevanceNotice(const ResourceBase& record) {
  const MyPlayer* player = MyPlayer::Get();
  if (!player) return false;
  auto hasReward = [&](int goalID) {
    const ResourceAchievement* goal = ResourceAchievement::Get(goalID);
    return goal && CanNotice(*player, *goal);
  };
  switch (record.resourceType) {
    case ResourceType::ITEM:
      return HasRelevanceNoticeWithRecursiveCheck(static_cast<const ResourceItem&>(record), 0);
    case ResourceType::ACHIEVEMENT:
      return hasReward(record.id);
    case ResourceType::MAP:
      return hasReward(static_cast<const ResourceMap&>(record).conquerAchievementID);
    default:
      return false;
  }
}

bool HasReceivableRewards(const ResourceItem& pass) {
  const MyPlayer* player = MyPlayer::Get();
  if (!player || !pass.ContainsTag(Tag::GAME_PASS) || !IsOpen(*player, pass)) return false;

  if (pass.ContainsTag(Tag::GAME_PASS_WORKS_ONLY_ACH)) {
    // The pass itself and its two tracks, each with the same steps
    auto isCompleted = [&](int achievement) { return player->IsAchievementCompleted(achievement); };
    if (std::ranges::any_of(pass.achievementIDs, isCompleted)) return true;
    return std::ranges::any_of(std::array{1, 2}, [&](int place) {
      const ResourceItem* track = ResourceItem::Get(pass.targetItemID.Get(place));
      return track && worldClock.ServerTime() <= player->GetOrCreateItem(track->id)->until_at() &&
             std::ranges::any_of(track->achievementIDs | std::views::take(pass.achievementIDs.size()), isCompleted);
    });
  }
  if (!IsPass(pass) || pass.addItemGroups.empty() || pass.addItemGroups[0].addItems.Count() == 0) return false;
  const network::TItem& owned = *player->GetOrCreateItem(pass.id);
  return std::ranges::any_of(std::array{0, 1, 2}, [&](int track) {
    return HasTrack(owned, track) && RewardsTaken(owned, track) < owned.level();
  });
}

#include <fmt/format.h>

#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "core/Localization.h"
#include "core/NumberTexts.h"
#include "core/TimeTexts.h"
#include "data/ResourceManager.h"
#include "lobby/Panel_BulletinBoard.h"
#include "net/messages/players.pb.h"
#include "net/messages/rooms.pb.h"
#include "shell/Conditions.h"
#include "shell/MyPlayer.h"
#include "shell/PlayState.h"
#include "ui/texts/GameTexts.h"
#include "units/MyPlayerUnit.h"
#include "world/Room.h"

namespace {

using Content = Panel_BulletinBoard::Content;
using Line = Panel_BulletinBoard::Line;

std::string Done(std::string_view text) { return fmt::format("<color=gain>{}</color>", text); }
std::string Open(std::string_view text) { return fmt::format("<color=gold>{}</color>", text); }

// --- Goals that the player has pinned

std::string ProgressText(int done, int of) {
  if (done >= of) return Done(L("Complete"));
  return of == 1 ? Open(L("Progress")) : fmt::format("{}/{}", Open(std::to_string(done)), of);
}

Content TrackedAchievements() {
  Content content{.title = L("Panel_BulletinBoard_TrackedAchs"),
                  .placeholder = L("Panel_BulletinBoard_NothingTracked")};
  for (int id : trackedAchIDs.Get()) {
    const ResourceAchievement* goal = ResourceAchievement::Get(id);
    if (!goal || !goal->visible) continue;
    int done = MyPlayer::Get()->GetOrCreateAchievementByDataID(id)->param1();
    content.lines.push_back(
        {.name = goal->desc, .state = ProgressText(done, goal->completeParam1), .opens = "Popup_Achievements:1"});
  }
  return content;
}

// --- The package that pays with each level

const ResourceItem* LevelPackage() {
  for (const ResourceItem* item : ResourceManager::Get().GetItemsByTag(Tag::LEVEL_PACKAGE)) {
    const auto& groups = item->addItemGroups;
    bool isOwned =
        item->visible && IsOnDate(item->startAt, item->untilAt) && MyPlayer::Get()->GetItemByDataID(item->id);
    if (isOwned && !groups.empty() && std::prev(groups.end())->level > MyPlayer::Get()->Level()) return item;
  }
  return nullptr;
}

Content LevelPackagePage() {
  const ResourceItem* package = LevelPackage();
  Content content{.title = package->name};
  for (const AddItemGroup& group : package->addItemGroups) {
    bool isReached = MyPlayer::Get()->Level() >= group.level;
    content.lines.push_back({.name = L("LevelPackage_ReachLevel", group.level),
                             .state = isReached ? Done(L("Complete")) : Open(L("Progress"))});
  }
  return content;
}

// --- Those who play together

Content Party() {
  const network::TRoom& room = Room::Get()->TRoom();
  int count = room.players_size();
  Content content{.title = L("Panel_BulletinBoard_Party"), .subTitle = L("Panel_BulletinBoard_PartyMembers", count)};
  for (const network::TPlayer& player : room.players()) {
    if (!player.has_public_() || player.id() == MyPlayer::Get()->ID()) continue;
    content.lines.push_back({.name = player.public_().name(),
                             .state = Utility::GetPlayerLevelText(player.public_()),
                             .opens = fmt::format("Popup_PlayerMenu:{}", player.id()),
                             .isTyped = true});
  }
  if (count < room.max_players()) {
    content.lines.push_back({.name = L("Panel_BulletinBoard_PartyInvite"), .opens = "Popup_PartyInvite"});
  }
  return content;
}

// --- Who has done how much

bool IsDamageMap(const ResourceMap* map) {
  using enum MapType;
  return map && map->type != LOBBY && map->type != DUNGEON && map->type != TIME_LIMITED && map->type != REALM;
}

std::string RoleIn(const network::TRoom& room, const network::TPlayer& player) {
  std::string_view role = player.id() == room.master_player_id() ? "RoomMaster" : "Idle";
  return L(fmt::format("Panel_BulletinBoard_Damages_State_{}", role));
}

Content Damages() {
  const network::TRoom& room = Room::Get()->TRoom();
  const ResourceMap& map = *playState.map;
  double total = 0;
  for (const network::TPlayer& player : room.players()) total += double(player.game().damage());
  bool isFalling = map.type == MapType::FALLEN && Room::Get()->State() >= RoomState::PLAYING;
  const char* title = isFalling ? "Panel_BulletinBoard_Damages_Playing" : "Panel_BulletinBoard_Damages";
  Content content{.title = L(title, room.players_size(), map.maxPlayers)};
  for (const network::TPlayer& player : room.players()) {
    double damage = double(player.game().damage()), share = Ratio(damage, total);
    Line line{.name = player.public_().name(), .isTyped = true};
    if (Room::Get()->IsStarted()) {
      line.state =
          Utility::SFormat("{0} ({1:0.#%})", Utility::ToUnitString(damage * double(map.damageDivider), 1), share);
      line.share = float(share);
    } else {
      line.state = RoleIn(room, player);
    }
    content.lines.push_back(std::move(line));
  }
  return content;
}

// --- What the player has gained on this field; in the town, on the last one

struct Gains {
  TemporaryGotItems items;
  double seconds = 0;
  std::string place;
} lastGains;

Gains CurrentGains() {
  if (playState.map->type == MapType::LOBBY) return lastGains;
  const std::string& difficulty = playState.map->difficulty;
  std::string place = playState.map->GetName() + (difficulty.empty() ? "" : " (" + difficulty + ")");
  return {MyPlayer::Get()->temporaryGotItems, MyPlayerUnit::Lifetime(), place};
}

void AddProgress(Content& content, const TemporaryGotItems::Progress& progress, const char* levelKey) {
  if (progress.Exp() <= 0 && progress.level == 0) return;
  std::string levels = progress.level > 0 ? fmt::format(" ({})", L(levelKey, progress.level)) : "";
  content.lines.push_back(
      {.name = L("Panel_BulletinBoard_Rewards_Exp"), .state = "+" + Utility::ToUnitString(progress.Exp(), 1) + levels});
}

Content Rewards() {
  auto [items, seconds, place] = CurrentGains();
  Content content{.title = L("Panel_BulletinBoard_Rewards"), .subTitle = place};
  auto add = [&](const char* key, int64_t amount, bool always = false) {
    if (amount > 0 || always) content.lines.push_back({.name = L(key), .state = Utility::ToUnitString(amount, 1)});
  };
  content.lines.push_back(
      {.name = L("Panel_BulletinBoard_Rewards_Timer"), .state = Utility::BeautyTimeHHMMSS(int(seconds), 2)});
  add("Panel_BulletinBoard_Rewards_AcquiredGold", items.gold, true);
  if (items.gold >= Constants::MAX_GAME_MONEY) content.lines.back().state += " <color=gold>(MAX)</color>";
  add("Panel_BulletinBoard_Rewards_AcquiredOniGem", items.oniGem, MyPlayer::Get()->GetItemCount(ItemIDs::ONI_GEM) > 0);
  add("Panel_BulletinBoard_Rewards_AcquiredBounty", items.bounty);
  int64_t finds = 0;
  for (auto [id, count] : items.gacha) finds += count;
  add("Panel_BulletinBoard_Rewards_AcquiredGacha", finds, true);
  const MyPlayer& me = *MyPlayer::Get();
  if (me.RealmLevel() > 0)
    AddProgress(content, items.realm, "PowerSaving_AcquiredRealmLevel");
  else if (me.WorldLevel() > 0)
    AddProgress(content, items.world, "PowerSaving_AcquiredWorldLevel");
  else
    AddProgress(content, items.own, "PowerSaving_AcquiredLevel");
  add("Panel_BulletinBoard_Rewards_UsedReviveTicket", items.usedReviveTicket);
  return content;
}

// --- All of them, by BoardPage

struct Page {
  bool (*isAvailable)();
  Content (*read)();
};
constexpr Page pages[] = {
    {[] { return true; }, TrackedAchievements},
    {[] { return LevelPackage() != nullptr; }, LevelPackagePage},
    {[] { return Room::Get() && playState.map && playState.map->type == MapType::TIME_LIMITED; }, Party},
    {[] { return Room::Get() && IsDamageMap(playState.map); }, Damages},
    {[] { return playState.map != nullptr; }, Rewards},
};

}  // namespace

bool BoardPages::IsAvailable(BoardPage page) { return MyPlayer::Get() && pages[int(page)].isAvailable(); }

Content BoardPages::Read(BoardPage page) { return MyPlayer::Get() ? pages[int(page)].read() : Content(); }

void BoardPages::RememberGains() {
  if (MyPlayer::Get() && playState.map) lastGains = CurrentGains();
}

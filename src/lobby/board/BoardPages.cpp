#include <fmt/format.h>

#include "core/Constants.h"
#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "core/Localization.h"
#include "core/NumberTexts.h"
#include "core/TimeTexts.h"
#include "data/AddItems.h"
#include "data/MapType.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "lobby/board/Panel_BulletinBoard.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/records/Parameters.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "ui/texts/GameTexts.h"
#include "units/MyPlayerUnit.h"
#include "world/Room.h"

namespace {

using Content = Panel_BulletinBoard::Content;
using Line = Panel_BulletinBoard::Line;

std::string Done(std::string_view text) { return fmt::format("<color=#FFE64E>{}</color>", text); }
std::string Open(std::string_view text) { return fmt::format("<color=#FB8474>{}</color>", text); }

// A tab in its text divides the two ends of a line.
Line LineOf(std::string_view text) {
  size_t tab = std::min(text.find('\t'), text.size());
  return {.name = std::string(text.substr(0, tab)), .state = std::string(text.substr(std::min(tab + 1, text.size())))};
}

Line LineOf(const network::TPlayerPublic& player) {
  const ResourceUnit* body =
      ResourceUnit::Get(player.has_avatar() ? player.avatar().data_id() : ItemIDs::DEFAULT_AVATAR1);
  return {.name = player.name(),
          .isTyped = true,
          .level = Utility::GetPlayerLevelText(player),
          .icon = body ? body->spriteIcon.Get() : nullptr};
}

// --- Goals that the player has pinned

std::string ProgressText(int done, int of) {
  if (done >= of) return Done(L("Complete"));
  return of == 1 ? Open(L("Progress")) : fmt::format("{}/{}", Open(std::to_string(done)), of);
}

Content TrackedAchievements() {
  constexpr const char* book = "Popup_Achievements:1";
  Content content{.title = L("Panel_BulletinBoard_TrackedAchs")};
  for (int id : trackedAchIDs.Get()) {
    const ResourceAchievement* goal = ResourceAchievement::Get(id);
    if (!goal) continue;
    int done = GoalProgress(*MyPlayer::Get()->GetOrCreateAchievementByDataID(id));
    content.lines.push_back({.name = goal->desc, .state = ProgressText(done, goal->completeParam1), .opens = book});
  }
  if (content.lines.empty()) content.lines.push_back({.name = L("Panel_BulletinBoard_NothingTracked"), .opens = book});
  return content;
}

// --- The package that pays with each level

}  // namespace

const ResourceItem* Panel_BulletinBoard::GetLevelPackage() {
  for (const ResourceItem* item : ResourceManager::Get().GetItemsByTag(Tag::LEVEL_PACKAGE)) {
    const auto& groups = item->addItemGroups;
    bool isOwned = item->visible && Utility::CheckStartUntilAt(*item) && MyPlayer::Get()->GetItemByDataID(item->id);
    if (isOwned && !groups.empty() && std::prev(groups.end())->level > MyPlayer::Get()->Level()) return item;
  }
  return nullptr;
}

namespace {

Content LevelPackagePage() {
  const ResourceItem* package = Panel_BulletinBoard::GetLevelPackage();
  Content content{.title = package->name};
  for (const AddItemGroup& group : package->addItemGroups) {
    bool isReached = MyPlayer::Get()->Level() >= group.level;
    content.lines.push_back({.name = L("LevelPackage_ReachLevel", group.level),
                             .state = isReached ? Done(L("Complete")) : Open(L("Progress"))});
  }
  return content;
}

// --- Those who play together

Line Explained(Line line, std::string title, std::string text) {
  line.tip = Line::Tip{std::move(title), std::move(text)};
  return line;
}

Content Party() {
  const network::TRoom& room = Room::Get()->TRoom();
  int count = room.players_size();
  float shared = 100 - playState.map->partyRewardMainPercent.Get(count);
  Content content{.title = L("Panel_BulletinBoard_Party")};
  content.lines = {
      Explained(LineOf(L("Panel_BulletinBoard_PartyMembers", count)), L("Panel_BulletinBoard_PartyMembers_Tooltip1"),
                L("Panel_BulletinBoard_PartyMembers_Tooltip2", shared)),
      Explained(LineOf(L(fmt::format("Panel_BulletinBoard_PartyAdditionalRewards_{}", count))),
                L("Panel_BulletinBoard_PartyAdditionalRewards_Tooltip1"),
                L(fmt::format("Panel_BulletinBoard_PartyAdditionalRewards_Tooltip2_{}", count)))};
  for (const network::TPlayer& player : room.players()) {
    if (!player.has_public_() || player.id() == MyPlayer::Get()->ID()) continue;
    Line& line = content.lines.emplace_back(LineOf(player.public_()));
    line.opens = fmt::format("Popup_PlayerMenu:{}:PARTY", player.id());
  }
  if (count < room.max_players()) {
    content.lines.push_back({.name = L("Panel_BulletinBoard_PartyInvite"), .opens = "Popup_PartyInvite"});
  }
  return content;
}

// --- Who has done how much

}  // namespace

bool Panel_BulletinBoard::IsDamages(std::optional<MapType> mapType) {
  using enum MapType;
  return mapType && *mapType != LOBBY && *mapType != DUNGEON && *mapType != TIME_LIMITED && *mapType != REALM;
}

namespace {

std::string RoleIn(const network::TRoom& room, const network::TPlayer& player) {
  const bool isLoading = std::ranges::count(Room::Get()->loadingPlayers, player.id()) > 0;
  std::string_view role = player.id() == room.master_player_id() ? "RoomMaster"
                          : isLoading                            ? "Loading"
                          : room.state() == RoomState::PLAYING   ? "Playing"
                                                                 : "Idle";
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
    Line line = LineOf(player.public_());
    line.level = fmt::format("<sprite name=\"{}\">{}", Utility::GetPlayerLevelIcon(player.public_())->name,
                             Utility::GetPlayerLevelText(player.public_(), "", "#ffffff"));
    const size_t rank = content.lines.size() + 1;
    line.rank = rank == 1 ? "<color=#F2B944>1</color>" : std::to_string(rank);
    if (isFalling) {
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

struct Hunt {
  int64_t playerID = 0;
  double seconds = 0;
  TemporaryGotItems gains = {};
};

Hunt& LastHunt() {
  static Hunt last;
  const int64_t me = MyPlayer::Get()->ID();
  if (last.playerID != me) last = {.playerID = me};
  return last;
}

bool IsInTown() { return playState.map && playState.map->type == MapType::LOBBY; }

Line Amount(const char* key, int64_t amount) { return LineOf(L(key, Utility::ToUnitString(amount))); }

bool KnowsOniGems(const MyPlayer& me) {
  const ResourceItem* gem = ResourceItem::Get(ItemIDs::ONI_GEM);
  return me.GetItemCount(ItemIDs::ONI_GEM) > 0 || (gem && me.IsAchievementCompleted(gem->achievementID));
}

Line Finds(const TemporaryGotItems& gains) {
  int64_t all = 0;
  std::string list;
  for (auto [id, count] : gains.gacha) {
    all += count;
    if (auto* item = ResourceItem::Get(id))
      list += fmt::format("{}{} ({})", list.empty() ? "" : "\n", item->name, count);
  }
  Line line = LineOf(L("Panel_BulletinBoard_Rewards_AcquiredGacha", all));
  return list.empty() ? line : Explained(line, list, "");
}

// Of the highest kind of level that the player has reached.
std::optional<Line> Experience(const MyPlayer& me, const TemporaryGotItems& gains) {
  auto [level, exp, key] =
      me.RealmLevel() > 0   ? std::tuple(gains.realmLevel, double(gains.realmExp), "PowerSaving_AcquiredRealmLevel")
      : me.WorldLevel() > 0 ? std::tuple(gains.worldLevel, double(gains.worldExp), "PowerSaving_AcquiredWorldLevel")
                            : std::tuple(gains.level, double(gains.exp), "PowerSaving_AcquiredLevel");
  if (exp <= 0 && level == 0) return {};
  std::string levels = level > 0 ? fmt::format(" ({})", L(key, level)) : "";
  return Line{.name = "+ " + Utility::ToUnitString(exp) + " EXP" + levels};
}

std::string Place(const ResourceMap& map) {
  return map.difficulty.empty() ? map.name : fmt::format("{} ({})", map.name, map.difficulty);
}

Content Rewards() {
  const MyPlayer& me = *MyPlayer::Get();
  const TemporaryGotItems& gains = IsInTown() ? LastHunt().gains : me.temporaryGotItems;
  Content content{.title = L("Panel_BulletinBoard_Rewards"),
                  .subTitle = IsInTown() ? L("Panel_BulletinBoard_Rewards_Notify") : Place(*playState.map)};
  auto& lines = content.lines;
  lines.push_back(
      LineOf(L("Panel_BulletinBoard_Rewards_Timer", Utility::BeautyTimeHHMMSS(int(LastHunt().seconds), 2))));
  lines.push_back(Amount("Panel_BulletinBoard_Rewards_AcquiredGold", gains.gold));
  if (gains.gold >= Constants::MAX_GAME_MONEY) lines.back().state += " <color=#ffd700>(MAX)</color>";
  if (gains.oniGem > 0 || KnowsOniGems(me))
    lines.push_back(Amount("Panel_BulletinBoard_Rewards_AcquiredOniGem", gains.oniGem));
  if (gains.bounty > 0) lines.push_back(Amount("Panel_BulletinBoard_Rewards_AcquiredBounty", gains.bounty));
  lines.push_back(Finds(gains));
  lines.push_back(LineOf(L("Panel_BulletinBoard_Rewards_UsedReviveTicket", gains.usedReviveTicket)));
  if (auto line = Experience(me, gains)) lines.push_back(*line);
  return content;
}

// --- All of them, by their type

struct Page {
  bool (*isAvailable)();
  Content (*read)();
};
constexpr Page pages[] = {
    {[] { return true; }, TrackedAchievements},
    {[] { return MyPlayer::Get() && Panel_BulletinBoard::GetLevelPackage(); }, LevelPackagePage},
    {[] { return Room::Get() && playState.map && playState.map->type == MapType::TIME_LIMITED; }, Party},
    {[] { return Room::Get() && playState.map && Panel_BulletinBoard::IsDamages(playState.map->type); }, Damages},
    {[] { return playState.map != nullptr; }, Rewards},
};

}  // namespace

bool BoardPages::IsAvailable(int page) { return pages[page].isAvailable(); }

Content BoardPages::Read(int page) { return MyPlayer::Get() ? pages[page].read() : Content(); }

void BoardPages::UntrackHidden() {
  for (int id : std::vector(trackedAchIDs.Get().begin(), trackedAchIDs.Get().end())) {
    const ResourceAchievement* goal = ResourceAchievement::Get(id);
    if (goal && !goal->visible) trackedAchIDs.Remove(id);
  }
}

void BoardPages::RememberLifetime() {
  if (playState.map && !IsInTown() && MyPlayerUnit::Get() && MyPlayer::Get())
    LastHunt().seconds = MyPlayerUnit::Lifetime();
}

void BoardPages::RememberGains() {
  if (MyPlayer::Get()) LastHunt().gains = MyPlayer::Get()->temporaryGotItems;
}

#include "features/ranking/LadderRules.h"

#include "core/ItemIDs.h"
#include "core/RankingIDs.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "features/ranking/RankingRules.h"
#include "modes/join/JoinRules.h"
#include "net/messages/players.pb.h"
#include "shell/AfterLogin.h"
#include "shell/BadgeSource.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/AccountWatch.h"
#include "shell/scenes/Scene_Base.h"

using enum GameEventType;
const std::vector<GameEventType> changes{MY_PLAYER_UPDATED, MY_ACHIEVEMENT_UPDATED};
const BadgeSource rankChange("RankHonor", changes, Ladder::CheckTierChange);
const BadgeSource rewardAvailable("RankHonor", changes, Ladder::CheckRewardAvailable);

// Whoever signs in next has not asked for one match after the other.
const AfterLogin endAutoMode([] {
  static AccountWatch account;
  if (account.HasChanged()) Ladder::autoMode = false;
});

static const network::TItem& Entry() { return *MyPlayer::Get()->GetOrCreateItem(ItemIDs::RANK_HONOR); }

bool Ladder::CheckTierChange() {
  return DuelLadder::Playable() && LastCheckRankPoint.Get() != 0 && IsOtherTier(LastCheckRankPoint.Get(), RankPoint());
}

bool Ladder::CheckRewardAvailable() {
  const LadderSeason season = DuelLadder::Season();
  if (!season.isRunning || season.row->eventID < 1) return false;
  return std::ranges::any_of(ResourceManager::Get().GetAchievementsByEventID(season.row->eventID),
                             [](auto* goal) { return MyPlayer::Get()->IsAchievementCompleted(goal->id); });
}

int Ladder::RankPoint() { return MyPlayer::Get()->Public().rank_point(); }

int Ladder::SearchPrice() {
  const ResourceItem* row = DuelLadder::Season().row;
  return row ? GetSearchPrice(*row, Entry(), worldClock.ServerTime()) : 0;
}

ServerMoment Ladder::SearchCooldownAt() { return {worldClock, Entry().until_at()}; }

const ResourceItem* Ladder::Ticket() {
  const ResourceMap* arena = ResourceMap::Get(MapIDs::RANK_HONOR);
  return arena ? ResourceItem::Get(arena->ticket) : nullptr;
}

bool Ladder::HasTicket() { return !Ticket() || GetTicketCount(Ticket()->id) > 0; }

const ResourceItem* Ladder::Board() { return Utility::GetSafe(ChooseBoards({.rankingID = RankingIDs::RANK_HONOR}), 0); }

// --- Teams

// Gear may run out and weapons be given up, and no team with them could be saved or play.
Team Ladder::MyTeam(int index) {
  auto& teams = MyPlayer::Get()->Private().rank_honor_presets();
  Team team = Padded(index < teams.size() ? teams[index] : Team());
  auto weaponOrNone = [](int64_t id) {
    const ItemPtr& weapon = MyPlayer::Get()->GetItem(id);
    return weapon && weapon->level() > 0 ? id : 0;
  };
  for (int64_t& id : *team.mutable_clothes_item_ids()) {
    const ItemPtr& piece = MyPlayer::Get()->GetItem(id);
    if (!piece || piece->count() < 1) id = 0;
  }
  for (auto& row : *team.mutable_weapons()) {
    for (int64_t& id : *row.mutable_weapon_item_ids()) id = weaponOrNone(id);
  }
  team.set_combat_pet_weapon_item_id(weaponOrNone(team.combat_pet_weapon_item_id()));
  return team;
}

TeamItems Ladder::MyItemsOf(const Team& team) {
  return ItemsOf(team, [](int64_t id) { return MyPlayer::Get()->GetItem(id).get(); });
}

Ladder::Guides Ladder::ShowGuide() {
  auto lacksCharacter = [](int index) { return !HasAllCharacters(MyTeam(index)); };
  return {std::ranges::any_of(std::views::iota(1, teamCount), lacksCharacter), lacksCharacter(defenseTeam)};
}

// --- Points

PointNews TakePointNews() {
  if (Ladder::autoMode) return PointNews::NONE;
  const int from = Ladder::LastCheckRankPoint.Get(), to = Ladder::RankPoint(), season = DuelLadder::Season().number;
  const bool isKnown = from != 0 && Ladder::LastCheckRankSeason.Get() == season;
  if (isKnown && to != 0) return to == from ? PointNews::NONE : PointNews::COUNT;
  Ladder::LastCheckRankSeason.Set(season);
  Ladder::LastCheckRankPoint.Set(to);
  rankChange.Refresh();
  return to > 0 ? PointNews::PLACEMENT : PointNews::NONE;
}

bool IsOtherTier(int fromPoint, int toPoint) {
  const ItemRank *from = GetRank(fromPoint), *to = GetRank(toPoint);
  return from && to ? from->level != to->level : from != to;
}

const Picture* GetTierSprite(int rankPoint) {
  const ItemRank* tier = GetRank(rankPoint);
  return tier ? tier->sprite.Get() : nullptr;
}

const Picture* GetCharacterIcon(const network::TItem& avatar) {
  const ResourceItem* row = GetData(avatar);
  const ResourceUnit* unit = ResourceUnit::Get(row ? int(row->unitID) : ItemIDs::DEFAULT_AVATAR1);
  return unit ? unit->spriteIcon.Get() : nullptr;
}

Tones GetWinStreaksColor(int streak) {
  constexpr struct {
    int from;
    const char* colors;
  } steps[] = {{10, "#FFFFFF #FFC312"},
               {6, "#FFFFFF #FF0008"},
               {4, "#FFEBFA #A61B6E"},
               {2, "#CEEEFF #2396FF"},
               {INT_MIN, "black"}};
  Tones tones;
  ReadText(std::ranges::find_if(steps, [&](auto& step) { return streak >= step.from; })->colors, tones);
  return tones;
}

std::string GetPointChangeText(int change, bool isGain) {
  return Utility::SFormat("<color=#{0}>({1}{2})</color>", isGain ? "44FF44" : "FF4444", isGain ? "+" : "-",
                          std::abs(int64_t(change)));
}

const ResourceItem* GetTierByRankLevel(int rankLevel) {
  int tier = rankLevel == 0 ? 0 : 1;
  const ResourceItem* season =
      tier > 0 ? ResourceManager::Get().ResLastSeason(GameManager::Get().scene->startAt) : nullptr;
  if (season) {
    auto found = std::ranges::find_if(season->addItemGroups, [&](auto& group) { return group.param1 >= rankLevel; });
    if (found != season->addItemGroups.end()) tier = found->id;
  }
  return ResourceItem::Get(ItemIDs::RANK_TIER_0 + tier);
}

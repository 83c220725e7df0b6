// Teams, opponents and the log of matches.
#include "server/world/ranking/Ladder.h"

#include <set>

#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "core/RoomMode.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/records/Parameters.h"
#include "net/records/Rankings.h"
#include "rules/Dice.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/Prepared.h"
#include "server/edge/Stats.h"
#include "server/model/Periods.h"
#include "server/world/account/Residents.h"
#include "server/world/items/Requests.h"
#include "server/world/ranking/ranking.pb.h"

using network::TItem;
using network::TLadder;
using network::TMatch;

// --- Teams

Team TeamOf(Account& account, int index) {
  // A team that was never kept comes back as an empty one with all its places, so callers needn't
  // ask whether it exists. The index must not be negative.
  auto& teams = account.Player().private_().rank_honor_presets();
  return Padded(index < teams.size() ? teams[index] : Team());
}

// A weapon that was given up has left its record.
static bool IsLeft(const TItem& item) { return GetItemCount(item) > 0 || item.level() > 0; }

// Items that are gone, or whose record is only a leftover, are passed on as null.
TeamItems ItemsOf(Account& account, const Team& team) {
  return ItemsOf(team, [&](int64_t id) {
    const TItem* item = account.FindItem(id);
    return item && IsLeft(*item) ? item : nullptr;
  });
}

void CheckTeam(Account& account, const Team& team) {
  // One set for all kinds of places, so that an item can stand only once in the whole team, be it
  // as the weapon of two characters or of a character and the pet.
  std::set<int64_t> placed;
  auto check = [&](int64_t id, auto fits) {
    // Ids below 1 mark empty places, which are allowed and may repeat.
    if (id < 1) return;
    const TItem& item = OwnedItem(account, id);
    if (!IsLeft(item)) throw Refusal{StatusCode::NOT_FOUND_ITEM};
    if (!fits(RowOf(item.data_id())) || !placed.insert(id).second) throw Refusal{StatusCode::BAD_REQUEST};
  };
  auto isWeapon = [](auto& row) { return row.type == ItemType::WEAPON; };
  for (int64_t id : team.avatar_item_ids()) check(id, [](auto& row) { return row.type == ItemType::AVATAR; });
  for (int64_t id : team.clothes_item_ids()) check(id, [](auto& row) { return row.inventoryIndex == 2; });
  for (auto& weapons : team.weapons()) {
    for (int64_t id : weapons.weapon_item_ids()) check(id, isWeapon);
  }
  check(team.pet_item_id(), [](auto& row) { return row.type == ItemType::PET && !row.ContainsTag(Tag::COMBAT); });
  check(team.combat_pet_item_id(), [](auto& row) { return row.type == ItemType::PET && row.ContainsTag(Tag::COMBAT); });
  check(team.combat_pet_weapon_item_id(), isWeapon);
}

namespace {

int PointsOf(Account& account) { return account.Player().public_().rank_point(); }

void KeepTeam(Account& account, int index, const Team& team) {
  // Teams before this one may not be kept yet; the list is filled up to its full size first, so
  // that the index is valid for any number below teamCount.
  auto& teams = *account.Player().mutable_private_()->mutable_rank_honor_presets();
  while (teams.size() < teamCount) *teams.Add() = Padded({});
  teams[index] = team;
}

void EnterWithTeam(Account& me) {
  // Only a defence team with all its characters lets an account in, because others will have to
  // play against it.
  if (HasAllCharacters(TeamOf(me, defenseTeam))) EnterLadder(me);
}

network::SetRankHonorPreset::Result SetTeam(WorldPlayer& player, const network::SetRankHonorPreset& request) {
  Account& me = player.Me();
  // A request without a team is valid: it changes nothing and only tries to enter the ladder.
  if (request.has_preset()) {
    if (request.idx() < 0 || request.idx() >= teamCount) throw Refusal{StatusCode::BAD_REQUEST};
    // Filled up before it is checked and kept, so that stored teams have all their places.
    const Team team = Padded(request.preset());
    CheckTeam(me, team);
    KeepTeam(me, request.idx(), team);
  }
  EnterWithTeam(me);
  return {};
}

// Of the best that the account has; characters and weapons that it lacks are given.
Team MusterTeam(Account& account) {
  auto best = [&](ItemType type, size_t count, auto fits) {
    std::vector<int64_t> ids;
    auto rows = ResourceManager::Get().GetItemsByType(type);
    std::erase_if(rows, [&](auto* row) { return !row->visible || !fits(*row); });
    // What the account has comes first, best grade in front; then what it lacks, lowest grade in
    // front. Owned grades 5 and 3 and lacking grades 4 and 2 sort as 5, 3, -2, -4, so gifts are as
    // modest as possible.
    std::ranges::stable_sort(rows, std::greater(), [&](const ResourceItem* row) {
      return account.FindItemByDataID(row->id) ? row->grade : -row->grade;
    });
    for (const ResourceItem* row : rows | std::views::take(count)) {
      // Must come before the id is read, as the team refers to the account's own record and not to
      // the kind of item.
      if (!account.FindItemByDataID(row->id)) Give(account, row->id);
      ids.push_back(RecordOf(account, row->id).id());
    }
    // With too few rows the rest becomes 0, which is an empty place. The loops below rely on the
    // full length.
    ids.resize(count);
    return ids;
  };
  const auto characters = best(ItemType::AVATAR, teamSize, [](auto& row) { return row.id == row.parentID; });
  const auto weapons = best(ItemType::WEAPON, teamSize * weaponsOfEach, [](auto&) { return true; });
  Team team = Padded({});
  for (int i = 0; i < teamSize; i++) team.set_avatar_item_ids(i, characters[size_t(i)]);
  // Dealt in turns so that the best weapons are spread: with three characters, weapons 0 to 2
  // become the first weapon of each, and weapon 3 the second of character 0.
  for (int i = 0; i < std::ssize(weapons); i++)
    team.mutable_weapons(i % teamSize)->set_weapon_item_ids(i / teamSize, weapons[size_t(i)]);
  for (int slot = 0; const TItem& worn : account.Player().clothes().equipments()) {
    if (worn.id() > 0 && slot < teamSize) team.set_clothes_item_ids(slot++, worn.id());
  }
  for (const ResourceItem* kind : ResourceManager::Get().GetItemsByType(ItemType::PET)) {
    // The count is asked for as well, because a record alone doesn't mean that the pet is still
    // there. Of several pets the last one in the list is taken, since each replaces the one
    // before.
    const TItem* pet = CountOf(account, kind->id) > 0 ? account.FindItemByDataID(kind->id) : nullptr;
    if (pet) kind->ContainsTag(Tag::COMBAT) ? team.set_combat_pet_item_id(pet->id()) : team.set_pet_item_id(pet->id());
  }
  return team;
}

// --- Opponents

void CheckSeason() {
  if (!LadderSeason::At(ServerDate()).isRunning)
    throw Refusal{StatusCode::CANNOT_DO_NOW, "Popup_RankHonor_Content_ComingSoon"};
}

// One of those whose points are nearest.
Account& ChooseRival(Account& me, const std::function<bool(Account&)>& fits) {
  constexpr size_t choices = 4;
  std::vector<Account*> others;
  for (Account& one : me.accounts.All()) {
    // Without points an account isn't on the ladder and can't be chosen.
    if (PointsOf(one) > 0 && IsNeighbour(me, one) && fits(one)) others.push_back(&one);
  }
  if (others.empty()) throw Refusal{StatusCode::NOT_FOUND_USER};
  std::ranges::stable_sort(others, {}, [&](Account* one) { return std::abs(PointsOf(*one) - PointsOf(me)); });
  // Both ends are included, so with two candidates the draw is 0 or 1. The list can't be empty
  // here, which keeps the upper end at 0 or more.
  return *others[size_t(Dice::Between(0, int(std::min(others.size(), choices)) - 1))];
}

Team DefenceOf(Account& account) {
  // Residents get a team when one is first needed, and it is kept, so later opponents meet the
  // same one. Players are never given a team here.
  if (IsResident(account) && !HasAllCharacters(TeamOf(account, defenseTeam)))
    KeepTeam(account, defenseTeam, MusterTeam(account));
  return TeamOf(account, defenseTeam);
}

void PayForSearch(Account& me) {
  TItem& entry = RecordOf(me, ItemIDs::RANK_HONOR);
  const int price = GetSearchPrice(RowOf(ItemIDs::RANK_HONOR), entry, Utility::GetSystemTime());
  Pay(me, {{ItemIDs::RUBY, price}});
  // Counts the paid searches in a row: each adds one, and a free one starts again from 0. Only a
  // free search sets the waiting time anew; a paid one leaves it running.
  PaidSearches.Set(entry, price > 0 ? PaidSearches(entry) + 1 : 0);
  if (price == 0) entry.set_until_at(ServerSeconds() + uint32_t(GameData::Get().GetInt("RankHonorSearchSeconds", 0)));
}

network::GetRankHonorOpponent::Result FindOpponent(WorldPlayer& player, const network::GetRankHonorOpponent& request) {
  Account& me = player.Me();
  CheckSeason();
  EnterWithTeam(me);  // the season may have begun while the screen was open
  // Still no points after trying to enter means that the defence team is incomplete. Asked before
  // the payment, so that this costs nothing.
  if (PointsOf(me) < 1) throw Refusal{StatusCode::CANNOT_DO_NOW, "Ladder_NoTeam"};
  PayForSearch(me);
  // The opponent shown before is left out, so that a new search brings someone else. Residents may
  // lack a team at this point, because DefenceOf makes one for them below.
  Account& other = ChooseRival(me, [&](Account& one) {
    return one.Player().id() != request.prev_player_id() &&
           (IsResident(one) || HasAllCharacters(TeamOf(one, defenseTeam)));
  });
  TLadder& ladder = me.Kept<TLadder>();
  // The last two offers are kept, as OfferedOpponent accepts either. Someone who searched again
  // can still meet the one shown before.
  ladder.set_offered_before(ladder.offered_player_id());
  ladder.set_offered_player_id(other.Player().id());

  network::GetRankHonorOpponent::Result result;
  *result.mutable_opponent() = other.AsSeenByOthers();
  *result.mutable_opponent_preset_detail() = ItemsOf(other, DefenceOf(other));
  for (float stat : StatsOf(me)) result.add_my_stats(stat);
  for (float stat : StatsOf(other)) result.add_opponent_stats(stat);
  return result;
}

// --- Matches

void Log(Account& account, const TMatch& match) {
  constexpr int mostKept = 20;
  auto& log = *account.Kept<TLadder>().mutable_matches();
  *log.Add() = match;
  // Moves the new match from the end to the front by shifting pointers: old1, old2, new becomes
  // new, old1, old2. The log is thus sorted from newest to oldest, which GetMatches relies on, and
  // the one dropped below is the oldest.
  std::rotate(log.pointer_begin(), log.pointer_end() - 1, log.pointer_end());
  if (log.size() > mostKept) log.RemoveLast();
}

network::GetMatches::Result GetMatches(WorldPlayer& player, const network::GetMatches& request) {
  // The log of any account may be asked for, not just the player's own.
  Account* account = player.servers.accounts.Find(request.player_id());
  if (!account) throw Refusal{StatusCode::NOT_FOUND_USER};
  network::GetMatches::Result result;
  for (const TMatch& match : account->Kept<TLadder>().matches()) {
    if (match.mode() != request.mode()) continue;
    if (request.latest_away_match() && match.away_player_id() != request.player_id()) continue;
    *result.add_matches() = match;
    // The newest is first in the log, so the first that fits is the latest.
    if (request.latest_away_match()) break;
  }
  return result;
}

// Each day a few residents try a player's defence. Nobody watches, so their power decides.
void ChallengeDefence(Account& defender, const NewDay& day) {
  constexpr int challenges = 3;
  // However many days have passed, there is one round of challenges. Residents are only attackers
  // here.
  if (day.daysSince == 0 || IsResident(defender)) return;
  // The points are read again each time, since a lost match can take the last of them.
  for (int i = 0; i < challenges && PointsOf(defender) > 0; i++) {
    Account& attacker = ChooseRival(defender, IsResident);
    const double threat = PowerOf(attacker);
    // The chance is the attacker's share of both powers: 300 against 100 wins 75 times in 100, and
    // equal powers win half the time.
    const bool hasWon = Dice::Chance(100 * Ratio(threat, threat + PowerOf(defender)));
    // Settled like a match that was played, so points, log and the attacker's reward follow the
    // same rules.
    SettleMatch(attacker, ItemsOf(attacker, DefenceOf(attacker)), defender, hasWon);
  }
}

void TakeDailyReward(Using& use) {
  CheckSeason();
  Demand(CheckRequirements(use.me));
  // The record holds the number of the day on which the reward was last taken, so it is given once
  // a day and needs no reset.
  if (CounterPeriod(RecordOf(use.me, use.row.id)) == NumberOf(Period::DAY))
    throw Refusal{StatusCode::CANNOT_DO_NOW, "Popup_RankHonor_Content_DailyRewardNotAvailable"};
  CounterPeriod.Set(RecordOf(use.me, use.row.id), NumberOf(Period::DAY));
  // Searched from the end, so if several groups have the level of the player's tier, the last one
  // counts.
  auto groups = use.row.addItemGroups | std::views::reverse;
  auto group = std::ranges::find(groups, TierOf(PointsOf(use.me)).level, &AddItemGroup::level);
  if (group != groups.end()) use.Show(Give(use.me, group->addItems));
}

const Handlers handlers{SetTeam, FindOpponent, GetMatches};
const RulesByKind rules{{ItemIDs::RANK_HONOR_DAILY_REWARD, TakeDailyReward}};
const OnNewDay onNewDay{ChallengeDefence};

const Prepared veteran("veteran", [](Account& account) {
  for (const ResourceItem* row : ResourceManager::Get().GetItemsByType(ItemType::AVATAR)) {
    if (row->id == row->parentID && CountOf(account, row->id) == 0) Give(account, row->id);
  }
  for (const ResourceItem* skill :
       ResourceManager::Get().GetItemsByTag(Tag::RANK_HONOR_SKILL_ITEM) | std::views::take(2))
    Give(account, skill->id, 3);
});

const Prepared duelist("duelist", MakeDuelist);

}  // namespace

void MakeDuelist(Account& account) {
  for (int i = 0; i < teamCount; i++) KeepTeam(account, i, MusterTeam(account));
  EnterLadder(account);
  // Entering comes first, since it gives the points that decide the tier. Five points below its
  // upper end leave the next tier close.
  SetRankPoint(account, TierOf(PointsOf(account)).maxScore - 5);
}

// Only an opponent whom FindOpponent has shown can be fought, so a player can't pick one by id.
// SettleMatch clears both offers, and another match needs another search.
Account& OfferedOpponent(Account& attacker, int64_t playerID) {
  CheckSeason();
  Account* other = attacker.accounts.Find(playerID);
  const TLadder& ladder = attacker.Kept<TLadder>();
  const bool isOffered = playerID == ladder.offered_player_id() || playerID == ladder.offered_before();
  if (!other || !isOffered) throw Refusal{StatusCode::NOT_FOUND_USER};
  return *other;
}

Gifts SettleMatch(Account& attacker, const TeamItems& offence, Account& defender, bool hasWon) {
  using namespace Constants::TeamTag;
  // Points and tiers are taken before anything changes: the log needs the old numbers, and a match
  // that lifts the attacker into a new tier is still rewarded by the old one.
  const int away = PointsOf(attacker), home = PointsOf(defender);
  const ItemRank &awayTier = TierOf(away), &homeTier = TierOf(home);
  // Who has no points any more has seen the season end during the match.
  if (away > 0) SetRankPoint(attacker, away + (hasWon ? awayTier.awayWinScore : awayTier.awayLoseScore));
  // Seen from the defender the result is reversed, and the defender's own tier sets the points, so
  // one side's gain needn't equal the other's loss.
  if (home > 0) SetRankPoint(defender, home + (hasWon ? homeTier.homeLoseScore : homeTier.homeWinScore));
  TLadder& ladder = attacker.Kept<TLadder>();
  ladder.set_streak(hasWon ? ladder.streak() + 1 : 0);
  ladder.clear_offered_player_id();
  ladder.clear_offered_before();
  RecordOf(attacker, ItemIDs::RANK_HONOR).clear_until_at();  // the next search is free

  TMatch match;
  match.set_mode(RoomMode::RANK_HONOR);
  match.set_winner(int(hasWon ? TEAM_AWAY : TEAM_HOME));
  match.set_created_at(ServerSeconds());
  // The streak includes this match: 3 after the third win in a row, 0 after a loss.
  match.set_repetition(ladder.streak());
  match.set_away_player_id(attacker.Player().id());
  match.set_away_player_name(attacker.Player().public_().name());
  match.set_away_player_prev_rank_point(away);
  match.set_away_player_rank_point(PointsOf(attacker));
  *match.mutable_away_player_avatar() = attacker.Player().public_().avatar();
  *match.mutable_away_preset_detail() = offence;
  match.set_home_player_id(defender.Player().id());
  match.set_home_player_name(defender.Player().public_().name());
  match.set_home_player_prev_rank_point(home);
  match.set_home_player_rank_point(PointsOf(defender));
  *match.mutable_home_player_avatar() = defender.Player().public_().avatar();
  Log(attacker, match);
  Log(defender, match);
  // Only the attacker is rewarded. The gifts are already in the account; they are returned so that
  // the caller can show them.
  return Give(attacker, hasWon ? awayTier.winAddItems : awayTier.loseAddItems);
}

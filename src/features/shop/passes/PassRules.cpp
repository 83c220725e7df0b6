#include "features/shop/passes/PassRules.h"

#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "data/GameData.h"
#include "data/ResourceManager.h"
#include "features/shop/offers/OfferRules.h"
#include "items/Price.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "rules/Offers.h"
#include "rules/Passes.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/Notices.h"

namespace {

constexpr int mostCountedTracks = 3;

const MyPlayer& Me() { return *MyPlayer::Get(); }
bool IsDone(const ResourceAchievement* goal) { return goal && Me().IsAchievementCompletedOrGotReward(goal->id); }

std::vector<const ResourceAchievement*> ByID(const auto& goals) {
  std::vector<const ResourceAchievement*> sorted(goals.begin(), goals.end());
  std::ranges::sort(sorted, {}, &ResourceAchievement::id);
  return sorted;
}

auto DailyMissions() { return ByID(ResourceManager::Get().GetAchievementsByTag(Tag::GAME_PASS_WORKS_ONLY_ACH)); }

const AddItem* FirstForPlayer(const List<AddItem>& lines) {
  auto found = std::ranges::find_if(
      lines, [level = Me().Level()](const AddItem& line) { return line.minLevel <= level && level <= line.maxLevel; });
  return found == lines.end() ? nullptr : &*found;
}

}  // namespace

PassData::PassData(const ResourceItem& row)
    : passItem(&row),
      kind(row.ContainsTag(Tag::GAME_PASS_WORKS_ONLY_ACH)        ? Kind::Achievements
           : row.id == ItemIDs::UTILITY_DAILY_RAROREV_PASS_BONUS ? Kind::Daily
                                                                 : Kind::Level) {
  const ResourceManager& tables = ResourceManager::Get();
  for (const ResourceItem* child : tables.GetItemsByParent(row.id)) {
    if (child->realPrice > 0) subPaidTrackItems.push_back(child);
  }
  if (kind == Kind::Daily) progressAchievements = DailyMissions();
  if (kind == Kind::Level) {
    const auto& missions = tables.GetAchievementsBySeasonID(row.id);
    progressAchievements.assign(missions.begin(), missions.end());
    if (IsOfSeason()) progressAchievements = ByID(missions);
  }
  if (kind == Kind::Achievements) {
    for (int id : row.achievementIDs) progressAchievements.push_back(ResourceAchievement::Get(id));
  }
}

bool PassData::IsOpen() const {
  const int needed = passItem->availableAchievementID;
  return Utility::CheckStartUntilAt(*passItem) && (needed == 0 || Me().IsAchievementCompletedOrGotReward(needed));
}

const network::TItem& PassData::Item() const { return *Me().GetOrCreateItem(passItem->id); }

double PassData::GetUntilAt() const {
  return kind == Kind::Daily || passItem->ContainsTag(Tag::GAME_PASS_DAILY) ? NextMidnight() : EndOf(*passItem);
}

// --- Steps

bool PassData::IsOfSeason() const { return kind == Kind::Level && !passItem->ContainsTag(Tag::GAME_PASS); }

int PassData::GetStep() const {
  if (kind != Kind::Level) return int(std::ranges::count_if(progressAchievements, IsDone));
  return std::clamp(reached.value_or(Item().level()), 0, GetMaxStep());
}

int PassData::GetMaxStep() const {
  if (kind != Kind::Level) return int(progressAchievements.size());
  const AddItemGroup* free = Utility::TryGet(passItem->addItemGroups, 0);
  const bool isOpenEnded = passItem->maxLevel == std::numeric_limits<int>::max();
  return reached || isOpenEnded ? (free ? free->addItems.Count() : 0) : std::max(passItem->maxLevel, 0);
}

const ResourceAchievement* PassData::GetTargetAchievement() const {
  const ResourceAchievement* lastDone = nullptr;
  for (const ResourceAchievement* goal : progressAchievements) {
    if (goal && Me().IsAchievementDoing(goal->id)) return goal;
    if (IsOfSeason() ? Me().IsAchievementCompleted(goal) : IsDone(goal)) lastDone = goal;
  }
  return lastDone;
}

std::string PassData::GetStepString(int step) const {
  const ResourceAchievement* goal = Utility::GetSafe(progressAchievements, step - 1);
  const bool isNamed = passItem->ContainsTag(Tag::PASS_STEP_TO_ACH_NAME) && goal && !goal->name.empty();
  return isNamed ? goal->name : std::to_string(step);
}

int PassData::GetStepPrice() const { return reached || IsPassAllComplete() ? 0 : StepPriceOf(*passItem, Item()); }

// --- Tracks

int PassData::TrackCount() const {
  const int further = int(subPaidTrackItems.size());
  return kind == Kind::Daily ? 2 : kind == Kind::Level ? std::min(2 + further, mostCountedTracks) : 1 + further;
}

bool PassData::IsTrackActivated(int track) const {
  if (track == 0) return true;
  if (!MyPlayer::Get()) return false;
  return kind == Kind::Level ? HasTrack(Item(), track) : GetTrackUntilAt(track) >= worldClock.ServerTime();
}

const ResourceItem* PassData::GetTrackPaidItem(int track) const {
  if (track == 1 && kind == Kind::Level) return passItem;
  if (track == 1 && kind == Kind::Daily) return ResourceManager::Get().ResBuyableDailySeasonPass();
  return Utility::GetSafe(subPaidTrackItems, track - (kind == Kind::Level ? 2 : 1));
}

double PassData::GetTrackUntilAt(int track) const {
  if (track == 0 || kind == Kind::Level) return EndOf(*passItem);
  if (!MyPlayer::Get()) return 0;
  return Me().GetOrCreateItem(kind == Kind::Daily ? passItem->id : passItem->targetItemID.Get(track))->until_at();
}

std::string PassData::GetTrackPriceString(int track) const { return GetProductPrice(GetTrackPaidItem(track)); }

int PassData::GetPassProgressParam(int track) const { return RewardsTaken(Item(), track); }

const std::vector<int>& PassData::GetAchievementIDs(int track) const {
  const bool hasOwn = track > 0 && kind == Kind::Achievements;
  const ResourceItem* holder = hasOwn ? ResourceItem::Get(passItem->targetItemID.Get(track)) : nullptr;
  return (holder ? holder : passItem)->achievementIDs;
}

// --- Rewards

int PassData::AchievementOf(int step, int track) const {
  return kind == Kind::Daily ? At(progressAchievements, step)->id : Utility::GetSafe(GetAchievementIDs(track), step);
}

const AddItem* PassData::GetRewardItem(int step, int track) const {
  if (kind == Kind::Level) {
    const AddItemGroup* rewards = Utility::TryGet(passItem->addItemGroups, track);
    return rewards ? rewards->addItems.GetSafe(step) : nullptr;
  }
  const ResourceAchievement* goal = ResourceAchievement::Get(AchievementOf(step, track));
  return !goal ? nullptr : FirstForPlayer(kind == Kind::Daily && track > 0 ? goal->specialAddItems : goal->addItems);
}

bool PassData::IsRewardTaken(int step, int track) const {
  if (kind == Kind::Level) return step < GetPassProgressParam(track);
  const int id = AchievementOf(step, track);
  const bool isSecond = kind == Kind::Daily && track > 0;
  return isSecond ? PassRewardTaken(*Me().GetOrCreateAchievementByDataID(id)) != 0 : Me().IsAchievementGotReward(id);
}

bool PassData::IsWaiting(int step, int track) const {
  if (!IsTrackActivated(track) || IsRewardTaken(step, track)) return false;
  return kind == Kind::Level ? step < GetStep() : Me().IsAchievementCompletedOrGotReward(AchievementOf(step, track));
}

bool PassData::IsStepGotReward(int step, int track) const {
  return IsTrackActivated(track) && IsRewardTaken(step, track);
}

bool PassData::IsStepCompleted(int step, int track) const {
  return IsWaiting(step, track) && (!IsOfSeason() || step == GetPassProgressParam(track));
}

bool PassData::IsStepDoing(int step, int track) const {
  if (!IsTrackActivated(track)) return false;
  return kind == Kind::Level ? !IsStepCompleted(step, track) && !IsRewardTaken(step, track)
                             : Me().IsAchievementDoing(AchievementOf(step, track));
}

bool PassData::HasReceivableReward() const { return HasReceivableRewards(*passItem); }

RewardClaim PassData::ClaimOf(int step, int track) const {
  if (kind == Kind::Level) return {.passID = Item().id(), .track = track};
  return {AchievementOf(step, track), kind == Kind::Daily && track > 0};
}

int PassData::CountSteps(int track) const {
  return kind == Kind::Achievements ? int(GetAchievementIDs(track).size())
         : kind == Kind::Daily      ? GetMaxStep()
                                    : GetStep();
}

std::vector<RewardClaim> PassData::GetClaims() const {
  std::vector<RewardClaim> claims;
  for (int track = 0; track < TrackCount(); track++) {
    for (int step = 0; step < CountSteps(track); step++) {
      if (IsWaiting(step, track)) claims.push_back(ClaimOf(step, track));
    }
  }
  if (kind == Kind::Daily) std::ranges::stable_sort(claims, {}, &RewardClaim::goalID);
  return claims;
}

int ChooseFirstPass(const std::vector<PassData>& passes) {
  int unfinished = -1, finished = -1;
  for (int i = 0; i < int(passes.size()); i++) {
    const PassData& pass = passes[size_t(i)];
    if (!pass.IsOpen()) continue;
    if (pass.HasReceivableReward()) return i;
    if (pass.IsPassAllComplete())
      finished = i;
    else if (unfinished < 0)
      unfinished = i;
  }
  return unfinished >= 0 ? unfinished : std::max(finished, 0);
}

SharedGoals SharedGoals::Of(const ResourceItem& pass, int64_t value) {
  SharedGoals goals;
  for (auto [level, goal] : pass.globvarMinLongValue.Entries()) {
    goals.shownLevel++;
    goals.next = goal;
    if (value < goal) break;
    goals.reached++;
  }
  return goals;
}

// --- Season passes

const ResourceItem* GetSeasonPass(int tab) {
  const ResourceManager& tables = ResourceManager::Get();
  return tab == dailyTab     ? tables.ResDailySeasonPass()
         : tab == monthlyTab ? tables.ResMonthlySeasonPass(worldClock.ServerDateTime())
                             : tables.ResEventPass(worldClock.ServerDateTime());
}

bool MonthlyPassAvailable() {
  const std::vector<bool>& byChain = GameData::Get().GetBoolArray("MonthlyPassAvailable");
  const int chainID = selectedChainID.Get();
  return chainID >= 1 && size_t(chainID) <= byChain.size() && byChain[size_t(chainID - 1)];
}

std::array<bool, 3> SeasonPass::HasNew() {
  auto hasNew = [](int tab) {
    const ResourceItem* row = MyPlayer::Get() ? GetSeasonPass(tab) : nullptr;
    return row && (tab == dailyTab || MonthlyPassAvailable()) && !PassData(*row).GetClaims().empty();
  };
  return {hasNew(dailyTab), hasNew(monthlyTab), hasNew(eventTab)};
}

const ResourceItem* GetDailyRewardBox() {
  const auto missions = DailyMissions();
  const AddItem* box = missions.empty() ? nullptr : FirstForPlayer(missions.back()->specialAddItems);
  return box ? ResourceItem::Get(box->id) : nullptr;
}

// --- Requests

void AskToBuyStep(Component* owner, const PassData& pass) {
  const int price = pass.GetStepPrice();
  if (price < 1) return;
  auto answered = [=](int answer) {
    if (answer != UIPopup::OK) return;
    if (pass.GetStepPrice() != price) return AskToBuyStep(owner, pass);  // missions go on behind the question
    Buy(owner, {.offerID = pass.passItem->id, .param1 = 1});
  };
  const std::string words = L("CashPrice_F", Utility::ToMoneyNum(price));
  GameManager::Get().ShowAlert(owner, AlertType::YES_BUY_NO, L("Popup_SeasonPass_LevelUp", pass.passItem->name, words),
                               answered, -1, price);
}

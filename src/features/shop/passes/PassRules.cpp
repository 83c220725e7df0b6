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
  auto found = std::ranges::find_if(lines, IsForMe);
  return found == lines.end() ? nullptr : &*found;
}

}  // namespace

// --- What all passes have in common

PassData::PassData(const ResourceItem& row) : passItem(&row) {
  for (const ResourceItem* child : ResourceManager::Get().GetItemsByParent(row.id)) {
    if (child->realPrice > 0) subPaidTrackItems.push_back(child);
  }
}

bool PassData::IsOpen() const {
  const int needed = passItem->availableAchievementID;
  return Utility::CheckStartUntilAt(*passItem) && (needed == 0 || Me().IsAchievementCompletedOrGotReward(needed));
}

const network::TItem& PassData::Item() const { return *Me().GetOrCreateItem(passItem->id); }

ServerMoment PassData::GetUntilAt() const {
  if (passItem->ContainsTag(Tag::GAME_PASS_DAILY)) return NextMidnight();
  const ServerMoment end = EndOf(*passItem);
  return end ? end : EndOfPeriod(*passItem);
}

bool PassData::IsDoneMission(const ResourceAchievement& goal) const { return IsDone(&goal); }

const ResourceAchievement* PassData::GetTargetAchievement() const {
  const ResourceAchievement* lastDone = nullptr;
  for (const ResourceAchievement* goal : progressAchievements) {
    if (goal && Me().IsAchievementDoing(goal->id)) return goal;
    if (goal && IsDoneMission(*goal)) lastDone = goal;
  }
  return lastDone;
}

std::string PassData::GetStepString(int step) const {
  const ResourceAchievement* goal = Utility::GetSafe(progressAchievements, step - 1);
  const bool isNamed = passItem->ContainsTag(Tag::PASS_STEP_TO_ACH_NAME) && goal && !goal->name.empty();
  return isNamed ? goal->name : std::to_string(step);
}

int PassData::GetStepPrice() const { return IsPassAllComplete() ? 0 : StepPriceOf(*passItem, Item()); }

bool PassData::IsTrackActivated(int track) const { return track == 0 || (MyPlayer::Get() && IsPaidFor(track)); }
ServerMoment PassData::GetTrackUntilAt(int track) const { return EndOf(*passItem); }
std::string PassData::GetTrackPriceString(int track) const { return GetProductPrice(GetTrackPaidItem(track)); }
int PassData::GetPassProgressParam(int track) const { return RewardsTaken(Item(), track); }

bool PassData::IsWaiting(int step, int track) const {
  return IsTrackActivated(track) && IsEarned(step, track) && !IsTaken(step, track);
}

bool PassData::IsStepGotReward(int step, int track) const { return IsTrackActivated(track) && IsTaken(step, track); }
bool PassData::HasReceivableReward() const { return HasReceivableRewards(*passItem); }

std::vector<RewardClaim> PassData::GetClaims() const {
  std::vector<RewardClaim> claims;
  for (int track = 0; track < TrackCount(); track++) {
    for (int step = 0; step < CountRewards(track); step++) {
      if (IsWaiting(step, track)) claims.push_back(ClaimOf(step, track));
    }
  }
  return claims;
}

namespace {

// --- With levels: its record holds the step reached, the tracks paid for and how many rewards of each are taken

class LevelPass : public PassData {
 public:
  explicit LevelPass(const ResourceItem& row) : PassData(row) {
    const auto& missions = ResourceManager::Get().GetAchievementsBySeasonID(row.id);
    progressAchievements.assign(missions.begin(), missions.end());
  }

  int GetStep() const override { return std::clamp(int(Item().level()), 0, GetMaxStep()); }
  int GetMaxStep() const override {
    const bool isOpenEnded = passItem->maxLevel == std::numeric_limits<int>::max();
    return isOpenEnded ? FreeRewards() : std::max(passItem->maxLevel, 0);
  }
  bool IsReached(int step) const override { return step < GetStep(); }

  int TrackCount() const override { return std::min(2 + int(subPaidTrackItems.size()), mostCountedTracks); }
  const ResourceItem* GetTrackPaidItem(int track) const override {
    return track == 1 ? passItem : Utility::GetSafe(subPaidTrackItems, track - 2);
  }
  const AddItem* GetRewardItem(int step, int track) const override {
    const AddItemGroup* rewards = Utility::TryGet(passItem->addItemGroups, track);
    return rewards ? rewards->addItems.GetSafe(step) : nullptr;
  }
  bool IsStepDoing(int step, int track) const override {
    return IsTrackActivated(track) && !IsStepCompleted(step, track) && !IsTaken(step, track);
  }
  RewardClaim ClaimOf(int step, int track) const override { return {.passID = Item().id(), .track = track}; }

 protected:
  bool IsPaidFor(int track) const override { return HasTrack(Item(), track); }
  bool IsEarned(int step, int track) const override { return IsReached(step); }
  bool IsTaken(int step, int track) const override { return step < GetPassProgressParam(track); }
  int CountRewards(int track) const override { return GetStep(); }  // none waits beyond that, however high the last is
  int FreeRewards() const {
    const AddItemGroup* free = Utility::TryGet(passItem->addItemGroups, 0);
    return free ? free->addItems.Count() : 0;
  }
};

// The month's or an event's: rewards are taken one after the other.
class SeasonLevelPass : public LevelPass {
 public:
  explicit SeasonLevelPass(const ResourceItem& row) : LevelPass(row) {
    progressAchievements = ByID(progressAchievements);
  }

  bool MarksNextStep() const override { return true; }
  bool IsStepCompleted(int step, int track) const override {
    return IsWaiting(step, track) && step == GetPassProgressParam(track);
  }
  bool IsStepGotReward(int step, int track) const override { return IsTaken(step, track); }

 protected:
  bool IsDoneMission(const ResourceAchievement& goal) const override { return Me().IsAchievementCompleted(&goal); }
};

class SharedPass : public SeasonLevelPass {
 public:
  SharedPass(const ResourceItem& row, int reached) : SeasonLevelPass(row), reached(reached) {}

  int GetStep() const override { return std::clamp(reached, 0, GetMaxStep()); }
  int GetMaxStep() const override { return FreeRewards(); }
  bool MarksNextStep() const override { return false; }
  int GetStepPrice() const override { return 0; }

 private:
  const int reached;
};

// --- With deeds: each step is one, and a paid track lasts for some time

class DeedPass : public PassData {
 public:
  using PassData::PassData;

  int GetStep() const override { return int(std::ranges::count_if(progressAchievements, IsDone)); }
  int GetMaxStep() const override { return int(progressAchievements.size()); }
  bool IsReached(int step) const override { return IsDone(Utility::GetSafe(progressAchievements, step)); }

  int TrackCount() const override { return 1 + int(subPaidTrackItems.size()); }
  const ResourceItem* GetTrackPaidItem(int track) const override {
    return Utility::GetSafe(subPaidTrackItems, track - 1);
  }
  ServerMoment GetTrackUntilAt(int track) const override {
    if (track == 0) return PassData::GetTrackUntilAt(track);
    return {worldClock, MyPlayer::Get() ? Me().GetOrCreateItem(PermitOf(track))->until_at() : 0};
  }
  const AddItem* GetRewardItem(int step, int track) const override {
    const ResourceAchievement* goal = ResourceAchievement::Get(GoalOf(step, track));
    return goal ? FirstForPlayer(RewardsOf(*goal, track)) : nullptr;
  }
  bool IsStepDoing(int step, int track) const override {
    return IsTrackActivated(track) && Me().IsAchievementDoing(GoalOf(step, track));
  }
  RewardClaim ClaimOf(int step, int track) const override { return {GoalOf(step, track)}; }

 protected:
  virtual int PermitOf(int track) const = 0;  // the item that opens it
  virtual int GoalOf(int step, int track) const = 0;
  virtual const List<AddItem>& RewardsOf(const ResourceAchievement& goal, int track) const { return goal.addItems; }
  bool IsPaidFor(int track) const override { return GetTrackUntilAt(track).Left() >= 0; }
  bool IsEarned(int step, int track) const override {
    return Me().IsAchievementCompletedOrGotReward(GoalOf(step, track));
  }
  bool IsTaken(int step, int track) const override { return Me().IsAchievementGotReward(GoalOf(step, track)); }
};

// Each track has deeds of its own, a paid one perhaps more than the free one.
class GameDeedPass : public DeedPass {
 public:
  explicit GameDeedPass(const ResourceItem& row) : DeedPass(row) {
    for (int id : row.achievementIDs) progressAchievements.push_back(ResourceAchievement::Get(id));
  }

  const std::vector<int>& GetAchievementIDs(int track) const override {
    const ResourceItem* permit = track > 0 ? ResourceItem::Get(PermitOf(track)) : nullptr;
    return (permit ? permit : passItem)->achievementIDs;
  }

 protected:
  int PermitOf(int track) const override { return passItem->targetItemID.Get(track); }
  int GoalOf(int step, int track) const override { return Utility::GetSafe(GetAchievementIDs(track), step); }
  int CountRewards(int track) const override { return int(GetAchievementIDs(track).size()); }
};

// Each deed has a second reward for who has paid.
class DailyPass : public DeedPass {
 public:
  explicit DailyPass(const ResourceItem& row) : DeedPass(row) { progressAchievements = DailyMissions(); }

  ServerMoment GetUntilAt() const override { return NextMidnight(); }
  int GetStepPrice() const override { return 0; }
  int TrackCount() const override { return 2; }
  const ResourceItem* GetTrackPaidItem(int track) const override {
    return track == 1 ? ResourceManager::Get().ResBuyableDailySeasonPass() : nullptr;
  }
  RewardClaim ClaimOf(int step, int track) const override { return {GoalOf(step, track), track > 0}; }
  std::vector<RewardClaim> GetClaims() const override {
    auto claims = DeedPass::GetClaims();
    std::ranges::stable_sort(claims, {}, &RewardClaim::goalID);
    return claims;
  }

 protected:
  int PermitOf(int track) const override { return passItem->id; }
  int GoalOf(int step, int track) const override { return At(progressAchievements, step)->id; }
  const List<AddItem>& RewardsOf(const ResourceAchievement& goal, int track) const override {
    return track > 0 ? goal.specialAddItems : goal.addItems;
  }
  bool IsTaken(int step, int track) const override {
    if (track == 0) return DeedPass::IsTaken(step, track);
    return PassRewardTaken(*Me().GetOrCreateAchievementByDataID(GoalOf(step, track))) != 0;
  }
};

}  // namespace

PassPtr PassOf(const ResourceItem& row) {
  if (row.ContainsTag(Tag::GAME_PASS_WORKS_ONLY_ACH)) return std::make_shared<GameDeedPass>(row);
  if (row.id == ItemIDs::UTILITY_DAILY_RAROREV_PASS_BONUS) return std::make_shared<DailyPass>(row);
  if (row.ContainsTag(Tag::GAME_PASS)) return std::make_shared<LevelPass>(row);
  return std::make_shared<SeasonLevelPass>(row);
}

PassPtr SharedPassOf(const ResourceItem& row, int reached) { return std::make_shared<SharedPass>(row, reached); }

int ChooseFirstPass(const std::vector<PassPtr>& passes) {
  int unfinished = -1, finished = -1;
  for (int i = 0; i < int(passes.size()); i++) {
    const PassData& pass = *passes[size_t(i)];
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
    return row && (tab == dailyTab || MonthlyPassAvailable()) && !PassOf(*row)->GetClaims().empty();
  };
  return {hasNew(dailyTab), hasNew(monthlyTab), hasNew(eventTab)};
}

const ResourceItem* GetDailyRewardBox() {
  const auto missions = DailyMissions();
  const AddItem* box = missions.empty() ? nullptr : FirstForPlayer(missions.back()->specialAddItems);
  return box ? ResourceItem::Get(box->id) : nullptr;
}

// --- Requests

void AskToBuyStep(Component* owner, const PassPtr& pass) {
  const int price = pass->GetStepPrice();
  if (price < 1) return;
  auto answered = [=](int answer) {
    if (answer != UIPopup::OK) return;
    if (pass->GetStepPrice() != price) return AskToBuyStep(owner, pass);  // missions go on behind the question
    Buy(owner, {.offerID = pass->passItem->id, .param1 = 1});
  };
  const std::string words = L("CashPrice_F", Utility::ToMoneyNum(price));
  GameManager::Get().ShowAlert(owner, AlertType::YES_BUY_NO, L("Popup_SeasonPass_LevelUp", pass->passItem->name, words),
                               answered, {.cashPrice = price});
}

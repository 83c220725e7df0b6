// The books of fishing and of harvests: the level, what was gathered, the board and the missions.
#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "core/ServerMoment.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "features/events/farm/Acquisition.h"
#include "features/events/parts/Parts.h"
#include "features/ranking/Rankings.h"
#include "items/cells/Cell_Player.h"
#include "net/messages/rankings.pb.h"
#include "net/records/Parameters.h"
#include "net/records/Rankings.h"
#include "rules/Goals.h"
#include "shell/items/ItemTexts.h"
#include "shell/rooms/QuickMove.h"
#include "ui/OpenScreen.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/lists/UITableView.h"

ENUM(BookTab, COLLECTION, RANKING, MISSIONS)

class EventBook : public UIPopup {
  FIELDS(UIPopup, txtTitle, bar, imgPoint, txtPointLevel, sliderPoint, txtPointProgress, tableWiki, tableRanking,
         tableMission, txtRankingDesc, leftTime, objMyRankingCell, txtAchievementHeader)
  ACTIONS(OnRankingReward)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED, MY_PLAYER_ITEM_UPDATED)

 public:
  void Started() override {
    if (!resPoint) return Hide();
    std::erase_if(kinds, [](auto* kind) { return !Utility::CheckStartUntilAt(*kind); });
    std::erase_if(
        goals, [](auto* goal) { return goal->type != AchievementType::NORMAL || !Utility::CheckStartUntilAt(*goal); });
    UIPopup::Started();
    bar->SetTabEnableValidator(
        this, BookTab::RANKING, [this] { return isInitRanking; },
        [this] {
          if (hasRankingFailed) GameManager::Get().ShowToast(Words(RankingError, 0), 2);
        });
    InitRanking();
  }

  void Refresh() override {
    ShowLevel();
    tableWiki->Initialize(this, int(kinds.size()), [this](int row, Node& cell) { ShowKind(cell, *At(kinds, row)); });
    const GoalRows missions = OpenMissions();
    bar->GetTab(BookTab::MISSIONS)->SetBadges(std::ranges::any_of(missions, IsCompleted));
    tableMission->Initialize(this, int(missions.size()), [missions](int row, GoalRow& cell) {
      const ResourceAchievement& goal = *At(missions, row);
      const bool isReached = IsCompleted(&goal) || MyPlayer::Get()->IsAchievementGotReward(goal.id);
      cell.Show(goal, {.name = isReached ? goal.completedName : goal.name});
    });
  }

 protected:
  enum Text { Level, Remaining, MaxLevel, Unit, RankingError };
  virtual std::string Words(Text text, int64_t number) const = 0;
  virtual GoalRows OpenMissions() const = 0;  // in the order in which they are shown
  virtual ServerMoment RankingEndsAt() const = 0;

  static constexpr int missionGroup = 2;
  static bool IsCompleted(const ResourceAchievement* goal) { return MyPlayer::Get()->IsAchievementCompleted(goal->id); }

  // Each book fills these in before it starts; without a point item it closes.
  const ResourceItem *resPoint = nullptr, *resRanking = nullptr;
  ItemRows kinds;
  GoalRows goals;  // missions, and rewards for the kind that their Param1 names
  Ref<Label> txtTitle, txtAchievementHeader;

 private:
  void ShowLevel() {
    const network::TItem& own = *MyPlayer::Get()->GetOrCreateItem(resPoint->id);
    const int64_t needed = resPoint->requiredEXP.Get(own.level());
    const bool isMax = own.level() >= resPoint->maxLevel;
    imgPoint->SetPicture(resPoint->sprite.Get());
    txtPointLevel->SetText(Words(Level, own.level()));
    sliderPoint->Set(isMax ? 1 : Ratio(float(own.exp()), float(needed)));
    txtPointProgress->SetText(Words(isMax ? MaxLevel : Remaining, needed - own.exp()));
  }

  void ShowKind(Node& cell, const ResourceItem& kind) {
    const network::TItem& own = *MyPlayer::Get()->GetOrCreateItem(kind.id);
    const bool isKnown = own.count() > 0;
    cell.Find("Unknown")->SetActive(!isKnown);
    cell.Find("Known")->SetActive(isKnown);
    if (!isKnown) return;
    cell.Find<Image>("Icon")->SetPicture(kind.sprite.Get());
    cell.Find<Label>("Name")->SetText(kind.name);
    cell.Find("BigIcon")->SetActive(BestSize(own) >= kind.sizeThreshold);
    cell.Find<Label>("Size")->SetText(GetSizeText(float(BestSize(own))));
    cell.Find<Label>("Caught")->SetText(Words(Unit, own.count()));

    const ResourceAchievement* reward = nullptr;
    for (const ResourceAchievement* goal : goals) {
      if (goal->group != missionGroup && goal->param1 == kind.id && !MyPlayer::Get()->IsAchievementGotReward(goal->id))
        reward = goal;
    }
    auto button = cell.Find<AnimatedButton>("Completed");
    const bool isClaimable = reward && !reward->addItems.empty() && IsCompleted(reward);
    button->node->SetActive(isClaimable);
    if (!isClaimable) return;
    button->node->Find<Image>("Gift")->SetPicture(reward->addItems[0].GetSprite());
    button->node->Find<Label>("Label")->SetText(Utility::SFormat("x{0}", reward->addItems[0].count));
    button->SetOnClick(this, [this, reward] { Claim(this, *reward, {.view = ClaimView::List, .withLoading = false}); });
  }

  void InitRanking() {
    hasRankingFailed = !resRanking;
    if (!resRanking) return;
    const ServerMoment end = RankingEndsAt();
    leftTime->SetEndAction(this, [this, isAhead = end.IsAhead()] {
      if (isAhead) InitRanking();
    });
    leftTime->SetTargetTimeAt(end);
    txtRankingDesc->SetText(resRanking->desc);
    network::GetRankings request;
    request.set_type(resRanking->rankingID);
    request.set_weekly(resRanking->ContainsTag(Tag::WEEKLY));
    request.set_biweekly(resRanking->ContainsTag(Tag::BIWEEKLY));
    Load(this, request, [this](auto& board) { ShowRankings(board); },
         {.failed = [this] { hasRankingFailed = true; }, .withLoading = false});
  }

  void ShowRankings(const network::GetRankings::Result& board) {
    if (board.has_my_ranking()) {
      ShowMine(board.my_rank(), board.my_ranking());
    } else {
      auto answered = [this, rank = board.my_rank()](const network::GetPlayerInfo::Result& me) {
        network::TRanking mine;
        *mine.mutable_player() = me.player();
        ShowMine(rank, mine);
      };
      Load(this, About<network::GetPlayerInfo>(MyPlayer::Get()->ID()), answered,
           {.failed = [this] { hasRankingFailed = true; }, .withLoading = false});
    }
    rankings.clear();
    const std::vector<int> places = PlacesOf(board, false);
    for (const network::TRanking& row : board.rankings()) {
      const int place = places[rankings.size()];
      const bool isWithout = place == 1 && row.score() == 0;  // all have nothing
      rankings.emplace_back(isWithout ? 0 : place, row);
    }
    tableRanking->Initialize(this, int(rankings.size()), [this](int row, Node& cell) {
      ShowPlace(cell, At(rankings, row).first, At(rankings, row).second);
    });
  }

  void ShowMine(int rank, const network::TRanking& row) {
    isInitRanking = true;
    ShowPlace(*objMyRankingCell, rank, row);
  }

  void ShowPlace(Node& cell, int rank, const network::TRanking& row) {
    cell.GetInChildren<RankMark>()->Show(rank);
    cell.GetInChildren<Cell_Player>()->Refresh(row.player().public_());
    cell.Find<Label>("Introduction")->SetLiteralText(row.player().details().introduction());
    cell.Find<Label>("Score")->SetLiteralText(Utility::ToMoneyNum(row.score()));
    cell.Get<Button>()->SetOnClick(this,
                                   [id = row.player().id()] { OpenScreen("Popup_PlayerInfo:" + std::to_string(id)); });
  }

  void OnRankingReward() { OpenScreen("Popup_RankRewardInfo:" + std::to_string(resRanking->id)); }

  Ref<UITabBar_Old> bar;
  Ref<Image> imgPoint;
  Ref<Label> txtPointLevel, txtPointProgress, txtRankingDesc;
  Ref<Bar> sliderPoint;
  Ref<UITableView> tableWiki, tableRanking, tableMission;
  Ref<TextTimeLeft> leftTime;
  Ref<Node> objMyRankingCell;
  std::vector<std::pair<int, network::TRanking>> rankings;
  bool isInitRanking = false, hasRankingFailed = false;
};

class Popup_Event_Fishing_Wiki : public EventBook {
  FIELDS(EventBook, btGo)
  ACTIONS(OnGo)

 public:
  void Started() override {
    const ResourceManager& tables = ResourceManager::Get();
    resBook = GetFishingBook(true);
    if (!resBook) return Hide();
    ItemRows boards = tables.GetItemsByPopupName("Popup_Event_Fishing_Wiki");
    std::erase_if(boards, [](auto* row) { return row->type != ItemType::RANKING; });
    resRanking = Utility::GetSafe(boards, 0);
    resPoint = ResourceItem::Get(ItemIDs::FISH_POINT);
    kinds = tables.GetItemsByType(ItemType::FISH);
    goals = tables.GetAchievementsByEventID(resBook->id);
    txtTitle->SetText(resBook->name);
    const bool isThere = MyPlayer::Get()->Public().current_map_id() == resBook->currentMapID;
    btGo->node->Parent()->SetActive(!isThere && ResourceMap::Get(resBook->currentMapID));
    EventBook::Started();
  }

 private:
  std::string Words(Text text, int64_t number) const override {
    switch (text) {
      case Level:
        return L(Utility::SFormat("Popup_Event_Fishing_FishingPoint_Level_{0}", number));
      case Remaining:
        return L("Popup_Event_Fishing_FishingPoint_RemainingPoint", number);
      case MaxLevel:
        return L("Popup_Event_Fishing_FishingPoint_MaxLevel");
      case Unit:
        return L("Popup_Event_Fishing_Wiki_Wiki_Unit", Utility::ToMoneyNum(number));
      default:
        return L("Popup_Event_Fishing_Wiki_Toast_Ranking_Error");
    }
  }

  GoalRows OpenMissions() const override {
    GoalRows missions = goals;
    std::erase_if(missions, [](auto* goal) {
      const int parent = goal->clientParentID;
      return goal->group != missionGroup || (parent != 0 && !MyPlayer::Get()->IsAchievementGotReward(parent));
    });
    std::ranges::sort(missions, {}, &ResourceAchievement::id);
    SortClaimableFirst(missions);
    return missions;
  }

  // Two weeks, which begin on the weekday of the board's first day
  ServerMoment RankingEndsAt() const override {
    using namespace std::chrono;
    const weekday first = resRanking->startAt ? weekday(floor<days>(*resRanking->startAt)) : Monday;
    return {worldClock, DateManager::EndOfBiweekly(worldClock.ServerDateTime(), first)};
  }

  void OnGo() { QuickMove::JoinRoom(*ResourceMap::Get(resBook->currentMapID), {}); }

  Ref<AnimatedButton> btGo;
  const ResourceItem* resBook = nullptr;
};
REGISTER(Popup_Event_Fishing_Wiki)

// "Popup_Event_Acquisition_Wiki:ITEM"
class Popup_Event_Acquisition_Wiki : public EventBook {
  FIELDS(EventBook)

 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    const ResourceItem* item = GetLinkedItem(tokens);
    Initialize(item ? int(item->eventID) : 0);
  }

  void Initialize(int eventID) {
    resEvent = ResourceItem::Get(eventID);
    if (!resEvent || !Utility::CheckStartUntilAt(*resEvent)) return Hide();
    resPoint = GetEventPointItem(*resEvent);
    resRanking = GetEventRankingItem(*resEvent);
    kinds = ResourceManager::Get().GetItemsByEventID(resEvent->id);
    std::erase_if(kinds, [](auto* kind) { return !kind->ContainsTag(Tag::CLIENT_ACQUISITION); });
    goals = GetBookGoals(resEvent->id);
    txtTitle->SetText(resEvent->name);
    txtAchievementHeader->SetText(GetDescByKey(*resEvent, "Wiki_Achievement_Header"));
  }

 private:
  std::string Words(Text text, int64_t number) const override {
    if (text == RankingError) return L("Status_Can_Not_Load_Ranking");
    constexpr const char* keys[] = {"Wiki_EventPoint_{0}", "Wiki_EventPoint_RemaininigPoint",
                                    "Wiki_EventPoint_MaxLevel", "Wiki_EventItem_Counting_Unit"};
    const std::string words = GetDescByKey(*resEvent, Utility::SFormat(keys[text], number));
    return text == Unit ? Utility::SFormat(words, Utility::ToMoneyNum(number)) : Utility::SFormat(words, number);
  }

  GoalRows OpenMissions() const override {
    GoalRows missions = goals;
    std::erase_if(missions,
                  [](auto* goal) { return goal->group != missionGroup || IsLockedByParent(*MyPlayer::Get(), *goal); });
    std::ranges::stable_sort(missions, Comparer::Compare);
    return missions;
  }

  ServerMoment RankingEndsAt() const override { return Utility::GetRankingResetTargetTimeAt(*resRanking); }

  const ResourceItem* resEvent = nullptr;
};
REGISTER(Popup_Event_Acquisition_Wiki)

void ShowAcquisitionWiki(int eventID) {
  GameManager::Get().ShowPopup<Popup_Event_Acquisition_Wiki>()->Initialize(eventID);
}

// The ranked conquest before a run: the week's maps, the skills to take along, and the way into one map.
#include "core/DateManager.h"
#include "core/NumberTexts.h"
#include "core/RankingIDs.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceManager.h"
#include "engine/elements/Bar.h"
#include "engine/elements/Surface.h"
#include "items/Price.h"
#include "modes/LinkedMap.h"
#include "modes/join/JoinRules.h"
#include "modes/join/Popup_JoinRaidGodRoom.h"
#include "net/messages/rankings.pb.h"
#include "net/records/Parameters.h"
#include "rules/Modes.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/Guide_Object.h"
#include "ui/OpenScreen.h"
#include "ui/lists/GameObjectGenerator.h"
#include "ui/lists/UITableView.h"
#include "ui/popups/Popup_Text.h"
#include "units/body/UnitFigure.h"
#include "units/controls/FieldButtons.h"

namespace {

struct Progress {
  float share = 0;
  bool isComplete = false;
};

// Of the first goal with this tag that is about `what` and, unless that is 0, asks for so much
Progress ProgressOf(Tag tag, int what, int target = 0) {
  for (const ResourceAchievement* goal : ResourceManager::Get().GetAchievementsByTag(tag)) {
    if (goal->param1 != what || (target != 0 && goal->completeParam1 != target)) continue;
    const AchievementPtr& own = MyPlayer::Get()->GetAchievementByDataID(goal->id);
    return {float(Ratio(own ? double(GoalProgress(*own)) : 0.0, goal->completeParam1)),
            MyPlayer::Get()->IsAchievementCompletedOrGotReward(goal->id)};
  }
  return {};
}

std::string GetLockText(const ResourceMap& map, int64_t score) {
  const MyPlayer& me = *MyPlayer::Get();
  if (score < map.requiredRankingScore) {
    return L("Popup_ConquestList_Lock_Desc_RequiredRankingScore", map.requiredRankingScore);
  }
  if (me.Level() < map.level) return L("Popup_ConquestList_Lock_Desc_Level", map.level);
  if (me.WorldLevel() < map.worldLevel) return L("Popup_ConquestList_Lock_Desc_WorldLevel", map.worldLevel);
  if (me.RealmLevel() < map.realmLevel) return L("Popup_ConquestList_Lock_Desc_RealmLevel", map.realmLevel);
  return "";
}

}  // namespace

// --- The week's maps

class Popup_ConquestList final : public UIPopup {
  FIELDS(UIPopup, imgGold, txtGold, txtConquestPoint, leftTime, txtGradeGroup, table)
  ACTIONS(OnGrade, OnHeader, OnRanking, OnCollection)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED, MY_ACHIEVEMENT_UPDATED)
 public:
  void Started() override {
    UIPopup::Started();
    SetContentActive(false);
    network::GetRankings request;
    request.set_type(RankingIDs::RANK_CONQUER);
    request.set_only_my_ranking(true);
    request.set_day(0);
    auto show = [this](const network::GetRankings::Result& result) {
      SetContentActive(true);
      myScore = result.my_ranking().score();
      ChooseFields();
      leftTime->SetTargetTimeAt({worldClock, DateManager::EndOfBiweekly(worldClock.ServerDateTime())});
      leftTime->SetEndAction(this, [this] { OnCancel(); });
    };
    Load(this, request, show,
         {.failed = [show] { show({}); },
          .lost = [this] { Hide(); },
          .tellsLoss = true,
          .notice = GameManager::Notice::None});
  }

  void Refresh() override {
    auto& all = ResourceManager::Get().Maps();
    auto entry = std::ranges::find_if(all, [](auto* map) { return map->popupName == "Popup_ConquestList"; });
    if (const ResourceItem* ticket = entry == all.end() ? nullptr : ResourceItem::Get((*entry)->ticket)) {
      imgGold->SetPicture(ticket->sprite.Get());
      txtGold->SetText(Utility::ToUnitString(GetTicketCount(ticket->id)));
    }
    txtConquestPoint->SetText(Utility::ToUnitString(myScore));
    if (!maps.empty()) SetTable();
  }

  void LateUpdate() override {
    if (maps.empty() || week == DateManager::GetYearWeekInteger()) return;
    ChooseFields();
    Redraw();
  }

 private:
  int Grade() { return std::clamp(selectedGrade.Get(), 0, std::max(int(maps.size()) - 1, 0)); }

  void ChooseFields() {
    week = DateManager::GetYearWeekInteger();
    maps = GetConquestMaps(worldClock.ServerDateTime());
  }

  void SetTable() {
    const int grade = Grade();
    txtGradeGroup->SetText(L(Utility::SFormat("Popup_ConquestList_Grade_{0}", grade + 1)));
    const std::vector<const ResourceMap*> shown = At(maps, grade);
    table->Initialize(
        this, int(shown.size()), [this, shown](int row, Node& cell) { InitCell(*At(shown, row), row, cell); },
        [this, shown](int row) {
          const ResourceMap& map = *At(shown, row);
          if (GetLockText(map, myScore).empty()) ShowPopup("Popup_JoinConquest:" + std::to_string(map.id));
        });
  }

  void InitCell(const ResourceMap& map, int index, Node& cell) {
    for (Guide_Object* mark : cell.AllInChildren<Guide_Object>()) mark->param2 = std::to_string(index);
    cell.Find<Label>("Name")->SetText(map.name);
    cell.Find<Image>("Scene")->SetPicture(map.spriteBar.Get());
    cell.Find<Image>("Emblem")->SetPicture(map.sprite.Get());
    cell.Find<UnitFigure>("Boss")->Show(GetBoss(map));
    const ResourceMap* first = Utility::GetSafe(ResourceManager::Get().GetMapsByGroup(MapRank::Sub, map.group), 0);
    const Progress wins = first ? ProgressOf(Tag::ACH_WIN, first->parentMapID) : Progress();
    Bar& bar = *cell.Find<Bar>("Progress");
    bar.Jump(wins.share);
    bar.node->Find<Surface>("Level")->SetLook(wins.isComplete ? "progress" : "experience");
    const AddItems lines = map.addItemGroups.empty() ? AddItems() : map.addItemGroups[0].addItems;
    RewardRow& rewards = *cell.Find<RewardRow>("Reward");
    rewards.Show(lines.Values() | std::views::take(3));
    rewards.ExplainInWords();
    const std::string lock = GetLockText(map, myScore);
    cell.Find("Locker")->SetActive(!lock.empty());
    cell.Find<Label>("Reasons")->SetText(lock);
  }

  void OnGrade(int delta) {
    selectedGrade.Set(std::clamp(Grade() + delta, 0, std::max(int(maps.size()) - 1, 0)));
    Refresh();
  }

  void OnHeader() {
    GameManager::Get().ShowPopup<Popup_Text>()->Initialize(
        L("Popup_ConquestList_Content_Detail"),
        {L("Popup_ConquestList_Content_Detail_Tab1"), L("Popup_ConquestList_Content_Detail_Tab2")},
        {L("Popup_ConquestList_Content_Detail_Text1"), L("Popup_ConquestList_Content_Detail_Text2")});
  }

  void OnRanking() { OpenScreen("Popup_Ranking:" + std::to_string(RankingIDs::RANK_CONQUER)); }
  void OnCollection() { OpenScreen("Popup_Collection:CONQUEST"); }

  Ref<Image> imgGold;
  Ref<Label> txtGold, txtConquestPoint, txtGradeGroup;
  Ref<TextTimeLeft> leftTime;
  Ref<UITableView> table;

  GamePrefs<int> selectedGrade{"Popup_ConquestList_SelectedGrade", 0, {.autoSave = true, .eachChain = true}};
  std::vector<std::vector<const ResourceMap*>> maps;  // by grade; none until the score is known
  int week = 0;                                       // that has these fields
  int64_t myScore = 0;
};
REGISTER(Popup_ConquestList)

// --- The skills

class Popup_Conquest_Skills final : public UIPopup {
  FIELDS(UIPopup, cells)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED)
 public:
  static inline GameHashSetPrefs<int> selected{"Popup_Conquest_Skills_Selected",
                                               {.autoSave = true, .eachChain = true}};  // for the next run

  void Refresh() override {
    cells->Initialize(ResourceManager::Get().GetItemsByTag(Tag::RANK_CONQUEST_SKILL_ITEM),
                      [this](const ResourceItem* const& skill, Node& cell) { InitCell(*skill, cell); });
  }

 private:
  static bool IsOwned(const ResourceItem& skill) { return MyPlayer::Get()->GetOrCreateItem(skill.id)->count() > 0; }

  void InitCell(const ResourceItem& skill, Node& cell) {
    const bool isChosen = selected.Contains(skill.id), isOwned = IsOwned(skill);
    cell.Find<Image>("Icon")->SetPicture(skill.sprite.Get());
    cell.Find<Label>("Title")->SetText(skill.name);
    cell.Find<Label>("Text")->SetText(skill.desc);
    cell.Get<Surface>()->SetLook(isChosen ? "on" : "rest");
    cell.Find("Owned")->SetActive(isOwned);
    cell.Find("Selected")->SetActive(isChosen);
    cell.Find<Label>("State")->SetText(isChosen ? L("Popup_Conquest_Skills_Content_Off")
                                                : L("Popup_Conquest_Skills_Content_On"));
    Utility::ApplyPriceInfo(skill, *cell.Find("Price"));
    cell.Get<AnimatedButton>()->SetOnClick(this, [this, row = &skill] { OnSkill(*row); });
  }

  void OnSkill(const ResourceItem& skill) {
    if (selected.Contains(skill.id)) {
      selected.Remove(skill.id);
    } else {
      IsOwned(skill) ? selected.Add(skill.id) : Buy(this, skill.id);
    }
    Refresh();
  }

  Ref<GameObjectGenerator> cells;
};
REGISTER(Popup_Conquest_Skills)

// --- One map

class Popup_JoinConquest final : public Popup_JoinRaidGodRoom {
  FIELDS(Popup_JoinRaidGodRoom, imgIcon, txtSelectedMapClearState, txtMapConquestState, colorDisableText,
         colorEnableText)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    const ResourceMap* map = GetLinkedMap(tokens);
    if (!map) return Hide();
    KeepDifficultyAs(Utility::SFormat("Popup_JoinConquest_Difficulty_{0}", map->group));
    Initialize(map->id);
  }

  void Refresh() override {
    Popup_JoinRaidGodRoom::Refresh();
    if (!resMapSelected) return;
    imgIcon->SetPicture(resMapSelected->sprite.Get());
    const Progress wins = ProgressOf(Tag::ACH_WIN, resMapSelected->parentMapID);
    txtMapConquestState->SetText(Utility::SFormat("{0:0%}", wins.share));
    txtMapConquestState->color = wins.isComplete ? colorEnableText : colorDisableText;
    const bool isCleared = ProgressOf(Tag::ACH_DEFEAT_MONSTER, resMapSelected->bossID, 1).isComplete;
    txtSelectedMapClearState->SetText(isCleared ? L("Popup_JoinConquest_MapClear_Completed")
                                                : L("Popup_JoinConquest_MapClear_Doing"));
    txtSelectedMapClearState->color = isCleared ? colorEnableText : colorDisableText;
  }

 private:
  void RefreshRewardCells(const ResourceMap* map) override {
    ShowRewards(*resMap);  // whatever the difficulty
    ShowEvent(*map);
  }

  void JoinAction() override {
    GameManager::Get().HideAllPopupByType<Popup_ConquestList>();
    auto& skills = Popup_Conquest_Skills::selected;
    for (int id : skills.Get()) {
      if (const ResourceItem* skill = ResourceItem::Get(id)) UseItemButton::UseItem(skill, {.checkCondition = false});
    }
    skills.Get().clear();
    skills.Save();
  }

  Ref<Image> imgIcon;
  Ref<Label> txtSelectedMapClearState, txtMapConquestState;
  Color colorDisableText, colorEnableText;
};
REGISTER(Popup_JoinConquest)

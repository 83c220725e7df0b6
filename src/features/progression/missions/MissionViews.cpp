/*
 * Draws the parts of the mission screen: the guide's speech, the dashboard and the card of one
 * mission. The state comes from MyPlayer and MissionRules at each call, and the guide alone
 * remembers what it shows, to keep the page and to greet just on a change. The seal is shared by
 * the dashboard and the card. Rewards are claimed from the dashboard, whose bar doubles as the
 * button.
 */
#include "features/progression/missions/MissionViews.h"

#include "core/TimeTexts.h"
#include "data/GameData.h"
#include "data/Localizer.h"
#include "data/ResourceItem.h"
#include "data/ResourceUnit.h"
#include "features/progression/achievements/AchievementRules.h"
#include "features/progression/missions/MissionRules.h"
#include "items/cells/Cell_Item.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/players.pb.h"
#include "rules/Missions.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"
#include "ui/Nodes.h"

REGISTER(MissionSeal)
REGISTER(MissionGuide)
REGISTER(MissionDashboard)
REGISTER(MissionCard)

using Utility::SFormat;
using State = ResourceAchievement::State;

static std::string Done(std::string_view text) { return SFormat("<color=#B8F807>{0}</color>", text); }

static std::string Running(std::string_view text) { return SFormat("<color=#FA7176>{0}</color>", text); }

static std::vector<std::string> GetGuide(int tab, int grade, int state) {
  std::vector<std::string> lines;
  while (true) {
    // The number of lines found so far is the next index, so texts are numbered from 0 without
    // gaps: if index 2 is missing, index 3 is never reached.
    const std::string key =
        SFormat("MISSION_GUIDE_TAB_{0}_GRADE_{1}_STATE_{2}_INDEX_{3}", tab, grade, state, lines.size());
    if (LRaw(key, "").empty()) return lines;
    lines.push_back(L(key));
  }
}

void MissionSeal::Show(const Picture* seal, int grade) {
  imgSeal->SetPicture(seal);
  txtGrade->SetText(std::to_string(grade));
}

// --- The guide

void MissionGuide::Created() {
  constexpr UnitID lampMaker = 1002;
  figure->Show(ResourceUnit::Get(lampMaker));
}

void MissionGuide::Show(int tab, int grade, int missionState) {
  const std::tuple shown(tab, grade, missionState);
  // Stores the new subject and compares it with the old one in one step. The same subject again
  // leaves the page where the reader had turned to.
  if (std::exchange(subject, shown) == shown) return;
  const int state = missionState == State::READY       ? 0
                    : missionState == State::DOING     ? 1
                    : missionState == State::COMPLETED ? 2
                                                       : 3;
  lines = GetGuide(tab, grade, state);
  page = 0;
  OnPage(0);
  if (!MyPlayer::Get()->SkipRefreshEdge()) Greet();
}

void MissionGuide::OnPage(int step) {
  const int count = int(lines.size());
  // Adding count keeps the sum from going negative, as % would keep the sign: from page 0 of 3, a
  // step of -1 gives (0 - 1 + 3) % 3 = 2. An empty guide is passed over, since % by 0 is
  // undefined.
  if (count > 0) page = (page + step + count) % count;
  txtGuide->SetText(Utility::GetSafe(lines, page));
  txtPages->SetText(SFormat("{0}/{1}", page + 1, count));
  goPages->SetActive(count > 1);
}

void MissionGuide::Greet() {
  Node *character = figure->node, *speech = panelSpeech.Get();
  // A greeting may still be running when the subject changes; its tweens would write the same
  // scale and rotation as the new ones.
  StopTweens(character);
  StopTweens(speech);
  ScaleTo(character, 1.1f, 0.2f).Then([=] { ScaleTo(character, 1, 0.3f); });
  TurnTo(character, -5, 0.3f).Then([=] { TurnTo(character, 5, 0.6f); });
  // The speech starts from nothing, grows slightly past its size and settles at 1, while the
  // figure swells and sways beside it.
  speech->SetScale(0);
  ScaleTo(speech, 1.1f, 0.2f).SetEase(Ease::OutCirc).Then([=] { ScaleTo(speech, 1, 0.3f); });
}

// --- The dashboard

static void ShowSummary(Node& cell, std::string_view key, std::string_view value, float share,
                        std::string_view counts) {
  cell.Find<Label>("Key")->SetText(key);
  cell.Find<Label>("Value")->SetText(value);
  cell.Find<Bar>("Slider")->Set(share);
  cell.Find("Slider")->Find<Label>("Label")->SetText(counts);
}

static void ShowTally(Node& cell, std::string_view key, MissionTally tally) {
  auto [done, total] = tally;
  // Without a total there is nothing to divide by, so the row shows a phrase and an empty bar.
  if (total < 1)
    return ShowSummary(cell, key, "<color=#FFD049>" + L("Popup_Mission_Dashboard_Status_None") + "</color>", 0, "");
  // Widened before multiplying by 100, and the division rounds down: 2 of 3 is shown as 66%, while
  // the bar takes the exact share.
  ShowSummary(cell, key, SFormat("{0}%", int64_t(done) * 100 / total), float(done) / float(total),
              SFormat("{0}/{1}", done, total));
}

void MissionDashboard::Refresh() {
  const MyPlayer& me = *MyPlayer::Get();
  const int level = me.Public().mission_level(), grade = MissionGradeOf(me), experience = me.Private().mission_exp();
  const int need = GameData::Get().GetMissionEXP(level);
  seal->Show(GlobalData::Get().GetRarorevGradeSprite(grade), grade);
  txtGrade->SetText(GetMissionGradeName(grade));
  // The player's experience counts within the current level, so the base of the levels before is
  // added: 30 on top of a base of 200 gives a score of 230.
  txtScore->SetText(
      L("Popup_Mission_Dashboard_Info_Score_F", int64_t(experience) + GameData::Get().GetBaseMissionEXP(level - 1)));

  const ResourceAchievement *claimable = GetClaimableLevelReward(), *next = GetNextLevelReward();
  // A level that needs no experience counts as full, which also avoids dividing by 0.
  const float share = need > 0 ? float(experience) / float(need) : 1;
  // An unclaimed reward fills the bar whatever the progress towards the next level; the level row
  // below still shows the true share.
  btExp->node->Find<Bar>("Exp")->Set(claimable ? 1 : share);
  btExp->SetInteractable(claimable);
  btExp->SetBadges(claimable);

  const std::string levelKey = L("Popup_Mission_Dashboard_Status_Level_F", level);
  // With 45 of 60 this shows 75%. When no higher level reward is left the row reads MAX, even if
  // experience still grows.
  next ? ShowSummary(*cellLevel, levelKey, SFormat("{0}%", need > 0 ? int64_t(experience) * 100 / need : 100), share,
                     SFormat("{0}/{1}", experience, need))
       : ShowSummary(*cellLevel, levelKey, "MAX", 1, "");
  ShowTally(*cellSpecial, L("Popup_Mission_Dashboard_Status_Special"), CountSpecialMissions());
  ShowTally(*cellDaily, L("Popup_Mission_Dashboard_Status_Daily"), CountDailyMissions());
}

void MissionDashboard::OnReward() {
  // Looked up again at the tap, because the reward seen at the last refresh may have been claimed
  // since.
  if (const ResourceAchievement* reward = GetClaimableLevelReward()) ClaimAchievement(this, reward->id);
}

void MissionDashboard::OnRewardInfo() {
  // Explains the reward that can be claimed now, or else the next one to reach; past the last
  // there is nothing to show.
  const ResourceAchievement* reward = GetClaimableLevelReward();
  if (!reward) reward = GetNextLevelReward();
  if (!reward) return;
  std::vector<ItemTooltip_Cell> cells;
  for (const AddItem& line : GetMissionRewards(*reward)) cells.push_back({line.GetSprite(), line.GetCountText()});
  Popup_ItemTooltip::Show(reward->name, "", cells);
}

void MissionDashboard::OnLevelInfo() {
  Popup_ItemTooltip::Show(L("Popup_Mission_Dashboard_LevelTooltip"), L("Popup_Mission_Dashboard_LevelTooltip_Desc"));
}

// --- A mission

void MissionCard::Show(const ResourceAchievement& mission, const ResourceItem* lacking) {
  const MyPlayer& me = *MyPlayer::Get();
  const GlobalData& pictures = GlobalData::Get();
  const bool isCompleted = me.IsAchievementCompleted(mission.id);
  const bool isPromotion = mission.type == AchievementType::MISSION_PROMOTE;
  if (isPromotion)
    seal->Show(pictures.GetRarorevGradeSprite(mission.grade + 1), mission.grade + 1);
  else
    seal->Show(pictures.GetMissionGradeSprite(mission.grade), std::max(mission.grade, 1));
  txtTitle->SetText(isCompleted                         ? Done(L("Popup_Mission_Title_Complete_F", mission.name))
                    : me.IsAchievementDoing(mission.id) ? Running(L("Popup_Mission_Title_Doing_F", mission.name))
                                                        : mission.name);
  goCompleted->SetActive(isCompleted);
  // Promotions never show a time, even if their table row has a limit.
  isPromotion ? goTime->SetActive(false) : ShowTime(mission);

  goBlocked->SetActive(lacking);
  goContent->SetActive(!lacking);
  // A lacking item blocks the mission: the card then names the grade and the item, and goals and
  // rewards are left undrawn because their container is switched off.
  if (lacking) {
    txtNextGrade->SetText("·  " + GetMissionGradeName(mission.grade + 1));
    txtCondition->SetText("·  " + lacking->name);
  } else {
    ShowGoals(mission);
    rewards->Show(GetMissionRewards(mission));
  }
}

void MissionCard::ShowTime(const ResourceAchievement& mission) {
  const MyPlayer& me = *MyPlayer::Get();
  const bool isTimed = mission.timeLimitSeconds > 0, isDoing = me.IsAchievementDoing(mission.id);
  goTime->SetActive(isTimed && !me.IsAchievementCompleted(mission.id));
  timeLeft->SetEnabled(isTimed && isDoing);
  // Just a running mission has an end to count down to. Before the start the whole limit is
  // written as a fixed text, with the timer disabled.
  if (isTimed && isDoing)
    return timeLeft->SetTargetTimeAt({worldClock, me.GetAchievementByDataID(mission.id)->until_at()});
  txtTime->SetText(L("Popup_Mission_Limit_F", Utility::BeautyTimeHHMMSS(Saturate<int>(mission.timeLimitSeconds), 2)));
}

void MissionCard::ShowGoals(const ResourceAchievement& mission) {
  MissionList goals;
  for (int id : mission.subIDs) {
    // Ids without a table row are skipped, so the rows are counted from the goals found and not
    // from subIDs.
    if (const ResourceAchievement* goal = ResourceAchievement::Get(id)) goals.push_back(goal);
  }
  // Rows are reused between missions, so both labels are set for each goal and no colour of an
  // earlier one remains. The index pairs each row with its goal, which needs as many goals as
  // rows.
  for (int index = 0; Node * row : Utility::GetRecycleChildren(goGoal.Get(), int(goals.size()))) {
    const ResourceAchievement& goal = *At(goals, index++);
    const int progress = GetGoalProgress(goal), target = goal.completeParam1;
    const std::string name = "·  " + goal.name, value = SFormat("{0}/{1}", progress, target);
    // At 3/3 both name and value turn to the colour of what is done; at 2/3 they stay plain.
    row->Find<Label>("Label")->SetText(progress == target ? Done(name) : name);
    row->Find<Label>("Value")->SetText(progress == target ? Done(value) : value);
  }
}

void MissionCard::OnGradeList() {
  // The list is fixed at grades 1 to 7, so a further grade needs this number raised as well as its
  // sprite and name.
  constexpr int grades = 7;
  std::vector<ItemTooltip_Cell> cells;
  for (int grade = 1; grade <= grades; grade++)
    cells.push_back({GlobalData::Get().GetRarorevGradeSprite(grade), GetMissionGradeName(grade)});
  Popup_ItemTooltip::Show(L("Popup_Mission_Promote_GradeList"), "", cells);
}

/*
 * Shows the player's place on a ladder of tagged goals and collects its rewards one at a time.
 * GetLadder works the state out anew for each redraw and each tap, so nothing of it is stored.
 * Only the set of goals already asked for is kept between calls, and it takes those goals out of
 * the waiting ones.
 */
#include "modes/join/WeeklyGradeRow.h"

#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "engine/base/Log.h"
#include "items/received/Received.h"
#include "modes/join/RewardLists.h"
#include "net/messages/progress.pb.h"
#include "net/records/Parameters.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"

REGISTER(WeeklyGradeRow)

WeeklyGradeRow::Ladder WeeklyGradeRow::GetLadder() const {
  auto& tagged = ResourceManager::Get().GetAchievementsByTag(tag);
  std::vector<const ResourceAchievement*> grades(tagged.begin(), tagged.end());
  // The order of the ids is the order of the grades; the loop and the grade number both rely on
  // it.
  std::ranges::sort(grades, {}, [](auto* one) { return int(one->id); });
  const MyPlayer& me = *MyPlayer::Get();
  Ladder week;
  for (const ResourceAchievement* one : grades) {
    const AchievementPtr& own = me.GetAchievementByDataID(one->id);
    week.last = grades.back();
    week.current = one;
    // Ids 501 to 503 give the grades 1 to 3. This holds only while the ids of a ladder follow each
    // other without a gap.
    week.grade = one->id - grades[0]->id + 1;
    week.progress = own && own->state() >= 0 ? GoalProgress(*own) : 0;
    // Stops at the first unfinished goal, which stays the current one. When all are finished, the
    // last grade remains current.
    if (!me.IsAchievementCompletedOrGotReward(one->id)) break;
    const bool isWaiting = me.IsAchievementCompleted(one->id) && !asked.contains(one->id);
    if (isWaiting) week.completed.emplace_back(one->id, week.grade);
  }
  return week;
}

void WeeklyGradeRow::Refresh() {
  const Ladder week = GetLadder();
  if (!week.current) {
    LogError("No achievement is a grade of {}", NameOf(tag));
    return node->SetActive(false);
  }
  const ResourceItem* prize = week.last->addItems.empty() ? nullptr : ResourceItem::Get(week.last->addItems[0].id);
  if (prize) imgPrize->SetPicture(prize->sprite.Get());
  txtGrade->SetText(L("Popup_JoinYearOneBossRoom_WeeklyGrade", week.grade));
  bar->Set(Ratio(float(week.progress), float(week.current->completeParam1)));
  bar->node->Find<Label>("Label")->SetText(Utility::SFormat("{0}/{1}", week.progress, week.current->completeParam1));
  goReady->SetActive(!week.completed.empty());
}

void WeeklyGradeRow::OnRewards() {
  const Ladder week = GetLadder();
  if (!week.current || IsAsking(this)) return;
  if (week.completed.empty()) return ShowGradeRewards(week.grade, *week.current);
  auto [goal, grade] = week.completed[0];
  // Noted before the request goes out, so the next tap moves on to the following grade even if
  // this request fails.
  asked.insert(goal);
  network::GetAchievementReward request;
  request.set_id(goal);
  auto received = [this, id = goal,
                   title = L(rewardsTitle, grade)](const network::GetAchievementReward::Result& result) {
    if (offersRefused) asked = {id};
    const ItemList items = ToPointers(result.add_items());
    ShowReceived(items, {.title = title});  // under the grade's name, so it is no Claim
    if (taken) taken(items);
  };
  Ask(this, request, received);
}

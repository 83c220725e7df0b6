#include "features/events/parts/Parts.h"

#include "core/Parse.h"
#include "core/YearlyDates.h"
#include "engine/elements/Surface.h"
#include "net/messages/rankings.pb.h"
#include "shell/GameManager.h"
#include "ui/GlobalSprites.h"

void AskMyRank(Component* owner, const ResourceItem* board, int rankingID, std::function<void(int)> done,
               std::function<void()> failed) {
  if (!board) return;
  network::GetRankings request;
  request.set_type(rankingID);
  request.set_weekly(board->ContainsTag(Tag::WEEKLY));
  request.set_biweekly(board->ContainsTag(Tag::BIWEEKLY));
  request.set_only_my_ranking(true);
  Load(owner, request, [done](auto& result) { done(result.my_rank()); },
       {.failed = std::move(failed), .withLoading = false});
}

void CountDownToEnd(TextTimeLeft& timer, const ResourceItem& event, UIPopup* closes) {
  timer.node->Parent()->SetActive(event.untilAt.has_value());
  if (!event.untilAt) return;
  if (closes) timer.SetEndAction(closes, [closes] { closes->OnCancel(); });
  timer.SetTargetTimeAt({worldClock, Utility::EndOf(event.startAt, *event.untilAt, worldClock.ServerDateTime())});
}

std::string GetRankText(int rank) { return rank > 0 ? L("Rank_F", rank) : "???"; }

// --- GoalRow

REGISTER(GoalRow)

void GoalRow::Show(const ResourceAchievement& goal, const GoalView& view) {
  const MyPlayer& me = *MyPlayer::Get();
  const bool isCompleted = me.IsAchievementCompleted(goal.id), isRewarded = me.IsAchievementGotReward(goal.id);
  const int target = std::max(goal.completeParam1, 1);
  const int progress = view.isCapped ? std::min(GetProgress(goal), target) : GetProgress(goal);
  const std::string done = me.GetAchievementByDataID(goal.id) ? std::to_string(progress) : "";
  txtName->SetText(L(view.name.empty() ? goal.name : view.name, done, goal.completeParam1));
  sliderProgress->Jump(float(progress) / float(target));
  sliderProgress->node->Find<Label>("Label")->SetText(Utility::SFormat(view.progress, progress, target));
  sliderProgress->node->Find<Surface>("Level")->SetLook(isCompleted || isRewarded ? "experience" : "progress");
  node->Get<Surface>()->SetLook(isCompleted ? "on" : "rest");
  goRepeat->SetActive(view.marksRepeats && goal.ContainsTag(Tag::REPEAT));
  goGotReward->SetActive(isRewarded);
  btGetReward->node->SetActive(hasButton);

  auto take = [this, goal = &goal, isAlone = view.isAlone, claim = view.claim] {
    if (!isAlone || !MyPlayer::Get()->SkipRefreshEdge()) Claim(this, *goal, claim);
  };
  for (AnimatedButton* button : {btGetReward.Get(), node->Get<AnimatedButton>()}) {
    if (!button) continue;
    button->SetInteractable(isCompleted && !(hasButton && IsAsking(this)));
    button->SetOnClick(this, take);
  }
  ShowRewards(goal, view, isCompleted && !hasButton ? take : std::function<void()>());
}

void GoalRow::ShowRewards(const ResourceAchievement& goal, const GoalView& view, const std::function<void()>& take) {
  std::vector<Reward> shown;
  for (const AddItem& line : goal.addItems | std::views::take(view.mostRewards))
    shown.emplace_back(line).countText = Utility::SFormat(view.count, line.count);
  rewards->Show(std::move(shown));
  rewards->ShowTaken(MyPlayer::Get()->IsAchievementGotReward(goal.id));
  for (const Ref<Cell_Item>& cell : rewards->Cells()) {
    cell->ShowSelected(bool(take));
    cell->bt->transition = bool(take);
    if (take) cell->bt->SetOnClick(this, take);
  }
  if (!take && !hasButton) rewards->ExplainInWords();
}

// --- CatchCard

REGISTER(InfoCell)
REGISTER(CatchCard)

void InfoCell::Initialize(const Picture* sprite, std::string_view key, std::string_view value) {
  imgIcon->SetPicture(sprite);
  txtKey->SetText(key);
  txtValue->SetLiteralText(value);
}

static void ShowGain(InfoCell& line, const ResourceItem* item, int count) {
  line.node->SetActive(item);
  if (item) line.Initialize(item->sprite.Get(), item->name, Utility::SFormat("+{0}", count));
}

void CatchCard::Show(const ResourceItem& kind, bool isBig, const ResourceItem* pointItem,
                     std::string_view touchToClose) {
  node->SetActive(true);
  txtName->SetText(kind.name);
  imgIcon->SetPicture(kind.sprite.Get());
  ScaleTo(imgIcon->node, isBig ? 1.2f : 1, 0.4f).From({0, 0}).SetEase(Ease::OutBack);
  txtSize->SetText(GetSizeText(0));
  sliderSize->Jump(0);
  txtTouchToClose->SetText(touchToClose);
  const int level = isBig ? 2 : 1;
  ShowGain(*cellGoods, ResourceItem::Get(GetAcquisitionRewardItemID(kind, level)),
           GetAcquisitionRewardItemCount(kind, level));
  ShowGain(*cellPoints, pointItem, GetAcquisitionRewardPoint(kind, level));
}

void CatchCard::ShowRank(std::string_view label, std::string_view rank) {
  cellRanking->Initialize(GlobalSprites::Get().spriteRank, label, rank);
}

Routine CatchCard::RunUp(int size, float barEnd, float seconds, bool isBig, float delay) {
  goSizeParticle->SetActive(true);
  auto show = [=, this](float share) {
    sliderSize->Jump(barEnd * share);
    txtSize->SetText(GetSizeText(float(size) * share));
    if (isBig) txtSize->tones.bottom = {1, 1 - 0.35f * share, 1 - 0.85f * share, 1};  // it turns golden
  };
  co_await Animate(this, 0, 1, seconds, show).SetEase(Ease::InSine).SetDelay(delay);
  goSizeParticle->SetActive(false);
}

Routine CatchCard::ShowRewards(bool isBig) {
  goBig->SetActive(isBig);
  UIPopup::PlayFX(isBig ? "ui_tier_promote" : "getReward");
  if (isBig) co_await Seconds(1);
  co_await FadeTo(goBottom.Get(), 1, 0.3f);
}

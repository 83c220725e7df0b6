#include "features/shop/passes/PassScreen.h"

#include "core/NumberTexts.h"
#include "items/cells/Cell_Item.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "shell/items/ItemTexts.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"
#include "ui/Nodes.h"

class PassRewardCell : public Component {
  FIELDS(Component, cellReward, imgTrack, goCompleted, txtRewardDesc)
 public:
  void Show(const PassData& pass, int step, int track) {
    const bool isTaken = pass.IsStepGotReward(step, track), isCompleted = pass.IsStepCompleted(step, track);
    const AddItem* reward = pass.GetRewardItem(step, track);
    if (!reward || !cellReward->InitToReward(*reward))
      cellReward->Refresh(nullptr).imgIcon->SetPicture(GlobalData::Get().spriteItemUnknown);
    if (reward && !pass.passItem->ContainsTag(Tag::GAME_PASS))
      cellReward->RefreshCountText(reward->count < 1 ? "" : std::to_string(reward->count));
    cellReward->ShowTaken(isTaken).ShowLocked(!isTaken && !isCompleted);
    goCompleted->SetActive(isCompleted);
    const Picture* back = GetSprite(*pass.passItem, Utility::SFormat("TrackBackground_{0}", track));
    imgTrack->SetPicture(back);
    const std::string desc = GetDescByKey(*pass.passItem, Utility::SFormat("RewardDesc_{0}_{1}", track, step), false);
    txtRewardDesc->SetText(isTaken ? "" : desc);
  }

  Ref<Cell_Item> cellReward;

 private:
  Ref<Image> imgTrack;
  Ref<Node> goCompleted;
  Ref<Label> txtRewardDesc;
};
REGISTER(PassRewardCell)

void PassScreen::Started() {
  txtTimeLeft->SetEndAction(this, [this] { Redraw(); });
  UIPopup::Started();
}

void PassScreen::ScrollToStep() {
  tablePassReward->Stop();
  if (auto pass = CurrentPass())
    tablePassReward->ScrollsToIndex(std::min(pass->GetStep(), pass->GetMaxStep() - 1), 0.5f);
}

void PassScreen::ShowPass(const PassPtr& pass, int steps) {
  const ResourceItem& row = *pass->passItem;
  imgPassBanner->SetPicture(GetSprite(row, "Banner"));
  imgPassIcon->SetPicture(row.sprite.Get());
  txtPassName->SetText(row.name);
  txtPassDesc->SetText(row.desc);
  goTimerPass->SetActive(pass->GetUntilAt().IsAhead());
  txtTimeLeft->SetTargetTimeAt(pass->GetUntilAt());
  btReceiveAll->node->Get<Surface>()->SetLook(pass->GetClaims().empty() ? "off" : "reward");
  tablePassReward->Initialize(this, steps, [this, pass](int step, Node& cell) { ShowRow(pass, step, cell); });
}

void PassScreen::ShowProgress(std::string_view level, std::string_view goal, std::string_view amounts, float share) {
  goProgress->SetActive(true);
  txtProgressLevel->SetText(level);
  txtProgressLevel->node->Parent()->SetActive(!level.empty());  // its seal, too
  txtProgressInfo->SetText(goal);
  sliderProgress->Set(share);
  sliderProgress->node->Find<Label>("Label")->SetText(amounts);
}

bool PassScreen::IsMissionDone(const PassData& pass) {
  const ResourceAchievement* goal = pass.GetTargetAchievement();
  return goal && !MyPlayer::Get()->IsAchievementDoing(goal->id);
}

bool PassScreen::ShowMission(const PassData& pass, bool isDone, std::string_view level, std::string_view words) {
  const ResourceAchievement* goal = pass.GetTargetAchievement();
  goProgress->SetActive(goal);
  if (!goal) return false;
  const int needed = goal->completeParam1;
  const int done = isDone ? needed : GoalProgress(*MyPlayer::Get()->GetOrCreateAchievementByDataID(goal->id));
  ShowProgress(level, words.empty() ? goal->name : words, Utility::SFormat("{0}/{1}", done, needed),
               isDone ? 1 : Ratio(float(done), float(needed)));
  return done >= needed;
}

void PassScreen::ShowRow(const PassPtr& shared, int step, Node& row) {
  const PassData& pass = *shared;
  const bool isReached = pass.IsReached(step), isNext = step == pass.GetStep() && !pass.IsPassAllComplete();
  const int price = isNext ? pass.GetStepPrice() : 0;
  row.Find("Reached")->SetActive(isReached);
  row.Find("CompletedLine")
      ->SetActive(pass.passItem->ContainsTag(Tag::GAME_PASS) && isReached && step + 1 == pass.GetStep());
  row.Find("EnableLine")->SetActive(isNext && pass.MarksNextStep());
  const bool isNamed = pass.passItem->ContainsTag(Tag::PASS_STEP_TO_ACH_NAME);
  row.Find("Named")->SetActive(isNamed);
  row.Find<Label>("Step")->SetText(isNamed ? "" : pass.GetStepString(step + 1));
  row.Find<Label>("StepName")->SetText(isNamed ? pass.GetStepString(step + 1) : "");
  auto skip = row.Find<AnimatedButton>("Skip");
  skip->node->SetActive(price > 0);
  skip->node->Find<Label>("Amount")->SetText(Utility::ToMoneyNum(price));
  skip->SetOnClick(this, [this, shared] { AskToBuyStep(this, shared); });
  for (int track = 0; Node * column : Utility::GetRecycleChildren(row.Find("Track"), pass.TrackCount())) {
    PassRewardCell& cell = *column->Get<PassRewardCell>();
    cell.Show(pass, step, track);
    column->opacity = isReached ? 1 : 0.7f;
    cell.cellReward->bt->SetOnClick(this, [this, shared, step, track] {
      const AddItem* reward = shared->GetRewardItem(step, track);
      if (!OnClickReward(*shared, step, track) && reward) Popup_ItemTooltip::Show(reward->id);
    });
    track++;
  }
}

// The rewards of a map that the player has cleared before, for its tickets and without playing: "Popup_RaidSkip:MAP"
#include "core/NumberTexts.h"
#include "data/MapRules.h"
#include "items/RewardRules.h"
#include "items/cells/RewardRow.h"
#include "modes/LinkedMap.h"
#include "modes/join/JoinRules.h"
#include "shell/GameManager.h"
#include "ui/GlobalData.h"
#include "ui/controls/Stepper.h"
#include "units/body/UnitFigure.h"

class Popup_RaidSkip : public UIPopup {
  FIELDS(UIPopup, boss, txtDifficulty, txtMaxCount, txtDesc, count, txtTicketCount, imgTicket, panelDescs, panelNoClear,
         btPlay, panelReward, rewards)
  ACTIONS(OnPlay, RefreshPrice)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override;
  void Started() override;
  void Refresh() override;
  void HandleEvent(const GameEvent& event) override {
    if (event.type == GameEventType::MY_PLAYER_ITEM_UPDATED && !isAsking) Refresh();
  }

 private:
  int RunsForTickets() const { return Saturate<int>(Ratio(GetTicketCount(resTicket->id), resMap->requiredTicketCnt)); }
  bool PaysWithRubies() const { return RunsForTickets() < 1 && resTicket->cashPrice != -1; }
  void ShowBest(int best);
  void RefreshPrice();
  void OnPlay();
  void Play(int runs);

  Ref<UnitFigure> boss;
  Ref<Label> txtDifficulty, txtMaxCount, txtDesc, txtTicketCount;
  Ref<Stepper> count;
  Ref<Image> imgTicket;
  Ref<Node> panelDescs, panelNoClear, panelReward;
  Ref<AnimatedButton> btPlay;
  Ref<RewardRow> rewards;

  const ResourceMap* resMap = nullptr;
  const ResourceItem* resTicket = nullptr;
  bool isAsking = false;
};
REGISTER(Popup_RaidSkip)

void Popup_RaidSkip::InitializeUsingToken(const std::vector<std::string>& tokens) {
  resMap = GetLinkedMap(tokens);
  resTicket = resMap ? ResourceItem::Get(resMap->ticket) : nullptr;
}

void Popup_RaidSkip::Started() {
  if (!resTicket) return Hide();
  boss->Show(ResourceUnit::Get(resMap->bossID));
  UIPopup::Started();
}

void Popup_RaidSkip::Refresh() {
  if (!resTicket) return;
  const int best = GetBestResult(*resMap);
  panelDescs->SetActive(best > 0);
  panelNoClear->SetActive(best < 1);
  panelReward->SetActive(best > 0 && IsRewardedByDamage(*resMap));
  ShowBest(best);
  const int most = best < 1 ? 0 : PaysWithRubies() ? GetTicketLimitLeft(*resTicket) : RunsForTickets();
  txtMaxCount->SetText(L(PaysWithRubies() ? "Popup_RaidSkip_ExtraLeftCount" : "Popup_RaidSkip_LeftCount", most));
  txtDesc->SetText(L(PaysWithRubies() ? "Popup_RaidSkip_DescRuby" : "Popup_RaidSkip_DescTicket"));
  count->SetRange(std::min(most, 1), most);
  RefreshPrice();
}

void Popup_RaidSkip::ShowBest(int best) {
  if (!IsRewardedByDamage(*resMap)) {
    return txtDifficulty->SetText(resMap->maxWave < 1 ? L("Popup_RaidSkip_NormalLevel", resMap->difficulty)
                                                      : L("Popup_RaidSkip_InfiniteLevel", resMap->difficulty, best));
  }
  txtDifficulty->SetText(L("Popup_RaidSkip_RewardByDamage", resMap->difficulty, std::max(100 - best, 0)));
  AddItemTemplates merged;
  for (const AddItemGroup* group : GetReachedRewardGroups(*resMap, best)) Utility::Combine(merged, *group);
  rewards->Show(merged | std::views::values);
}

void Popup_RaidSkip::RefreshPrice() {
  const bool isCleared = GetBestResult(*resMap) > 0, inRubies = isCleared && PaysWithRubies();
  const int64_t runs = count->Value();
  imgTicket->SetPicture(inRubies ? GlobalData::Get().spriteRuby : resTicket->sprite.Get());
  if (!isCleared)
    txtTicketCount->SetText(std::to_string(MyPlayer::Get()->GetOrCreateItem(resTicket->id)->count()));
  else if (inRubies)
    txtTicketCount->SetText(Utility::ToMoneyNum(resTicket->cashPrice * std::max<int64_t>(runs, 1)));
  else
    txtTicketCount->SetText(
        Utility::SFormat("{0}/{1}", runs * resMap->requiredTicketCnt, GetTicketCount(resTicket->id)));
  btPlay->GetInteractor()
      .Update(runs > 0, "Raid_BlockPlay_NOT_ENOUGH_TICKET")
      .Update(isCleared, "Popup_RaidSkip_NoClear")
      .Update(!isAsking)
      .Apply();
}

void Popup_RaidSkip::OnPlay() {
  const int runs = count->Value();
  if (!PaysWithRubies()) return Play(runs);
  auto bought = [this, runs](bool hasBought) {
    if (hasBought && Alive()) Play(runs);
  };
  const int64_t missing = int64_t(runs) * resMap->requiredTicketCnt - GetTicketCount(resTicket->id);
  ConfirmTicketPurchase(*resTicket, Saturate<int>(missing), {this, bought}, true);
}

// The rewards come as a push, and show themselves.
void Popup_RaidSkip::Play(int runs) {
  isAsking = true;
  RefreshPrice();
  network::UseCashItem request;
  request.set_item_data_id(resTicket->id);
  request.set_param1(resMap->id);
  request.set_cnt(runs * resMap->requiredTicketCnt);
  auto end = [this](int status, const std::string& message = "") {
    GameManager::Get().HandleCommonStatus(status, message);
    isAsking = false;
    if (Alive()) Refresh();
  };
  SendPacket(request, [end](const network::UseCashItem::Result& result) { end(result.status(), result.message()); },
             {.failed = end, .withLoading = true, .skipRefreshEdge = true});
}

// The rewards of the player's best run on a map, for its tickets and without playing: "Popup_RaidSkip:MAP"
#include "core/NumberTexts.h"
#include "data/ResourceItem.h"
#include "data/ResourceUnit.h"
#include "items/RewardRules.h"
#include "items/cells/RewardRow.h"
#include "modes/LinkedMap.h"
#include "modes/join/JoinRules.h"
#include "modes/join/Popup_Raid_BuyTicket.h"
#include "net/messages/items/using.pb.h"
#include "rules/Best.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"
#include "ui/controls/Stepper.h"
#include "units/body/UnitFigure.h"

// Trades a map's tickets for the rewards of the best run without entering. Refresh works out how
// many runs can be paid for and sets the stepper to that range, and RefreshPrice then reads the
// stepper for the cost and the button. OnPlay sends the request at once while the held tickets
// cover a run, and otherwise buys the missing ones first.
class Popup_RaidSkip : public UIPopup {
  FIELDS(UIPopup, boss, txtDifficulty, txtMaxCount, txtDesc, count, txtTicketCount, imgTicket, panelDescs, panelNoClear,
         btPlay, panelReward, rewards)
  ACTIONS(OnPlay, RefreshPrice)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    resMap = GetLinkedMap(tokens);
    // Stays null for an unknown map or one whose ticket is no known item. Started then closes the
    // popup, and Refresh returns early because the other methods dereference both pointers.
    resTicket = resMap ? ResourceItem::Get(resMap->ticket) : nullptr;
  }

  void Started() override {
    if (!resTicket) return Hide();
    boss->Show(ResourceUnit::Get(resMap->bossID));
    UIPopup::Started();
  }

  void Refresh() override {
    if (!resTicket) return;
    const Best best = BestOf(*MyPlayer::Get(), *resMap);
    const bool maySkip(MaySkip(*MyPlayer::Get(), *resMap));
    txtDifficulty->SetText(best.reached > 0 ? TextOf(best, *resMap) : "");
    panelDescs->SetActive(maySkip);
    panelNoClear->SetActive(!maySkip);
    panelReward->SetActive(maySkip && IsRewardedByDamage(*resMap));
    AddItemTemplates each;
    for (const AddItemGroup* group : RewardsOf(*resMap, best.reached)) Utility::Combine(each, *group);
    rewards->Show(each);
    const int64_t buyable = PaysWithRubies() ? Popup_Raid_BuyTicket::GetLimitLeft(*resTicket) : 0;
    // With 2 tickets a run, none held and 4 still for sale, this gives 2 runs. Bought tickets
    // count only while the held ones don't cover a single run.
    const int most = maySkip ? RunsFor(GetTicketCount(resTicket->id) + buyable) : 0;
    txtMaxCount->SetText(L(PaysWithRubies() ? "Popup_RaidSkip_ExtraLeftCount" : "Popup_RaidSkip_LeftCount", most));
    txtDesc->SetText(L(PaysWithRubies() ? "Popup_RaidSkip_DescRuby" : "Popup_RaidSkip_DescTicket"));
    // The lower end is 0 only when no run is possible: most 0 gives 0 to 0, most 5 gives 1 to 5.
    count->SetRange(std::min(most, 1), most);
    // Has to follow SetRange, since it reads the stepper's value.
    RefreshPrice();
  }

 private:
  int RunsFor(int64_t tickets) const { return Saturate<int>(Ratio(tickets, resMap->requiredTicketCnt)); }
  int64_t TicketsMissing(int runs) const { return TicketsToSkip(*resMap, runs) - GetTicketCount(resTicket->id); }
  // A cashPrice of -1 marks a ticket that rubies can't buy.
  bool PaysWithRubies() const { return RunsFor(GetTicketCount(resTicket->id)) < 1 && resTicket->cashPrice != -1; }

  void RefreshPrice() {
    const bool maySkip(MaySkip(*MyPlayer::Get(), *resMap));
    const bool inRubies = maySkip && PaysWithRubies();
    const int runs = count->Value();
    imgTicket->SetPicture(inRubies ? GlobalData::Get().spriteRuby : resTicket->sprite.Get());
    if (!maySkip)
      txtTicketCount->SetText(std::to_string(MyPlayer::Get()->GetOrCreateItem(resTicket->id)->count()));
    else if (inRubies)
      txtTicketCount->SetText(Utility::ToMoneyNum(resTicket->cashPrice * TicketsMissing(std::max(runs, 1))));
    else
      txtTicketCount->SetText(Utility::SFormat("{0}/{1}", TicketsToSkip(*resMap, runs), GetTicketCount(resTicket->id)));
    btPlay->SetInteractable(runs > 0 && maySkip && !IsAsking(this));
  }

  void OnPlay() {
    // Read once and captured below, because arriving tickets redraw the popup and set the
    // stepper's range again before the callback plays.
    const int runs = count->Value();
    if (!PaysWithRubies()) return Play(runs);
    auto bought = [this, runs](bool hasBought) {
      if (hasBought && Alive()) Play(runs);
    };
    Popup_Raid_BuyTicket::Show(*resTicket, {this, bought}, Saturate<int>(TicketsMissing(runs)), true);
  }

  // The rewards come as a push, and show themselves.
  void Play(int runs) {
    network::UseCashItem request;
    request.set_item_data_id(resTicket->id);
    request.set_param1(resMap->id);
    // The count is in tickets, not in runs; the map goes along as param1.
    request.set_cnt(Saturate<int>(TicketsToSkip(*resMap, runs)));
    Ask(this, request, {}, {.skipRefreshEdge = true});
  }

  Ref<UnitFigure> boss;
  Ref<Label> txtDifficulty, txtMaxCount, txtDesc, txtTicketCount;
  Ref<Stepper> count;
  Ref<Image> imgTicket;
  Ref<Node> panelDescs, panelNoClear, panelReward;
  Ref<AnimatedButton> btPlay;
  Ref<RewardRow> rewards;

  const ResourceMap* resMap = nullptr;
  const ResourceItem* resTicket = nullptr;
};
REGISTER(Popup_RaidSkip)

// The wheel. The server has decided before it turns: it only stops on one of the prizes. "Popup_EventRoulette:ITEM"
#include "core/NumberTexts.h"
#include "features/events/parts/Parts.h"
#include "items/received/Received.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items/making.pb.h"
#include "shell/Sounds.h"
#include "shell/items/ItemScreens.h"
#include "shell/items/ItemTexts.h"
#include "shell/player/Notices.h"
#include "ui/Nodes.h"

// Runs an event's prize wheels: it asks the server for the prizes, turns the picture to a slot
// that holds one of them, and then lists what was won. InitializeUsingToken has to come first,
// because it collects the recipes, and Refresh draws price, lock, title and slots from the recipe
// at the current index. A spin goes from OnSpin through Spin to TurnToPrize, while a change of
// wheel goes through ChangeWheel. Both lock the popup with AllowInput, and the touchable flag of
// goFrame is the shared sign that a motion is under way.
class Popup_EventRoulette : public UIPopup {
  FIELDS(UIPopup, goFrame, txtTitle, imgToken, imgCostToken, txtTokenCount, sliderBuffBar, txtBuffProgress, txtBuffName,
         txtBuffDesc, imgBuffIcon, imgRoulette, spriteRoulettes, objRouletteDimmed, leftTime, goPin, imgShine,
         txtSpinCost, btSpin, btAutoSpin, btGotoPass, btRouletteChange, goStage, goStake, goSlot, changeObjectMoveUpY,
         changeObjectMoveDownY, changeDuration, changeEase, isBuffDescActive, spinTiming)
  ACTIONS(OnSpin, OnClickBuffButton, OnClickShopButton, OnClickRankingButton, OnClickRouletteChange, OnClickGotoPass)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED, MY_PLAYER_ITEM_UPDATED)

 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    resEvent = GetLinkedEvent(tokens);
    recipes.clear();
    // Without an event the recipes stay empty, so Token() gives null and Refresh closes the popup
    // before it reads resEvent.
    if (!resEvent) return;
    for (int id : resEvent->eventChildItemIDs) {
      const ResourceItem* child = ResourceItem::Get(id);
      // The order of the child IDs becomes the order of the wheels; children of other types are
      // passed over.
      if (child && child->type == ItemType::RECIPE) recipes.push_back(child);
    }
    PlayPopupMusic(resEvent->BGM);
  }

  void Started() override {
    FadeTo(imgShine->node, 0.65f, 1).SetEase(Ease::Flash).BackAndForth();
    UIPopup::Started();
  }

  void Hide() override {
    PlayBGMAuto();
    UIPopup::Hide();
  }

  bool IsBusy() const override { return !goFrame->touchable; }  // the wheel turns

  void Refresh() override {
    // Token() has to be tested first: it checks that there are recipes, while Recipe() takes its
    // element without asking.
    if (!Token() || !BoxOf(Recipe())) return Hide();
    const int key = Recipe().targetItemID.Get(1);
    // A key of 0 leaves the wheel open to everyone. Otherwise the player must hold at least one of
    // that item, or the pass button takes the place of both spin buttons.
    const bool isUnlocked = key == 0 || MyPlayer::Get()->GetItemCount(key) > 0;
    btSpin->node->SetActive(isUnlocked);
    btAutoSpin->node->SetActive(isUnlocked);
    btGotoPass->node->SetActive(!isUnlocked);
    objRouletteDimmed->SetActive(!isUnlocked);
    txtTitle->SetText(BoxOf(Recipe())->name);
    // With fewer pictures than wheels the last picture is used again: with 2 pictures, wheel 3
    // takes min(3, 1) = 1.
    imgRoulette->SetPicture(At(spriteRoulettes, std::min(current, int(spriteRoulettes.size()) - 1)));
    const ResourceItem& next = *At(recipes, NextIndex());
    btRouletteChange->node->Find<Label>("Label")->SetText(BoxOf(next) ? BoxOf(next)->name : "");
    btRouletteChange->SetBadges(HasRelevanceNotice(next));
    RefreshBuff();
    RefreshSlots();
    CountDownToEnd(*leftTime, *resEvent, this);

    const ResourceItem* token = ResourceItem::Get(Token()->id);
    for (Ref<Image> image : {imgToken, imgCostToken}) image->SetPicture(token ? token->sprite.Get() : nullptr);
    txtSpinCost->SetText(Utility::SFormat("X {0}", Token()->count));
    txtTokenCount->SetText(Utility::ToMoneyNum(TokensOnHand()));
    // Both buttons ask for the price of one spin, since an automatic run may consist of a single
    // one.
    for (auto button : {btSpin, btAutoSpin})
      button->GetInteractor().Update(HasEnoughToken(), "HasNotEnoughMaterial").Apply();
  }

 private:
  // The first product of a recipe is the box whose contents fill the slots; null if the recipe
  // makes nothing.
  static const ResourceItem* BoxOf(const ResourceItem& recipe) {
    const AddItem* product = recipe.addItems.GetSafe(0);
    return product ? ResourceItem::Get(product->id) : nullptr;
  }
  const ResourceItem& Recipe() const { return *At(recipes, current); }
  // The price of one spin is the first material. TokensOnHand and HasEnoughToken use the result
  // without a null check, so they may run only after Refresh has passed its guard.
  const MaterialItem* Token() const {
    return recipes.empty() || Recipe().materialItems.empty() ? nullptr : &Recipe().materialItems[0];
  }
  // Wraps round: of 3 wheels, index 2 is followed by 0. A single wheel is its own successor, and
  // an empty list would divide by zero.
  int NextIndex() const { return (current + 1) % int(recipes.size()); }
  int64_t TokensOnHand() const { return MyPlayer::Get()->GetItemCount(Token()->id); }
  bool HasEnoughToken() const { return TokensOnHand() >= Token()->count; }
  void AllowInput(bool on) { goFrame->touchable = cancelable = on; }

  void RefreshBuff() {
    auto& ladder = resEvent->achievementIDs;
    const int size = int(ladder.size());
    // The number of finished steps serves as the level of the buff.
    const int reached = int(
        std::ranges::count_if(ladder, [](int id) { return MyPlayer::Get()->IsAchievementCompletedOrGotReward(id); }));
    // The step being worked on. Of 5 steps with 2 finished it is index 2; with all 5 finished,
    // min(5, 4) keeps the last one on show.
    const ResourceAchievement* step =
        size ? ResourceAchievement::Get(At(ladder, std::min(reached, size - 1))) : nullptr;
    imgBuffIcon->node->Parent()->SetActive(step);
    if (!step) return;
    auto text = [this](const char* key, int number) { return Utility::SFormat(GetDescByKey(*resEvent, key), number); };
    txtBuffName->SetText(text(reached > 0 ? "EventBuff_Name" : "EventBuff_Name_NA", reached));
    // The number is what is still missing: a goal of 30 with 12 done gives 18, and the bar below
    // stands at 0.4. The test for the top level comes first, so a finished ladder gets its own
    // text.
    txtBuffProgress->SetText(text(reached >= size ? "EventBuff_Achievement_MaxLevel"
                                  : reached == 0  ? "EventBuff_Achievement_NA"
                                                  : "EventBuff_Achievement",
                                  step->completeParam1 - GetProgress(*step)));
    sliderBuffBar->Set(Ratio(float(GetProgress(*step)), float(step->completeParam1)));
    imgBuffIcon->SetPicture(step->addItems.empty() ? nullptr : step->addItems[0].GetSprite());
    const DescGroup* effect = GetDescGroupByKey(*resEvent, "EventBuff_Achievement_Desc");
    txtBuffDesc->SetText(reached > 0 && effect ? effect->GetDesc(reached) : text("EventBuff_Achievement_Desc_NA", 0));
  }

  // Each stands upright when the wheel stops on it.
  void RefreshSlots() {
    const std::vector<AddItem>& slots = BoxOf(Recipe())->addItems.Values();
    int slot = 0;
    for (Node* cell : Utility::GetRecycleChildren(goSlot.Get(), int(slots.size()))) {
      const AddItem& prize = At(slots, slot);
      const ResourceItem* item = ResourceItem::Get(prize.id);
      // Turned against the wheel by the angle at which it stops, so the two cancel out. The slot
      // is counted here, before an unknown item is skipped, so that the prizes after it keep their
      // angles.
      cell->SetRotation(-GetWheelStop(slot++, 0));
      cell->SetActive(item);
      if (!item) continue;
      cell->Find<Image>("Prize")->SetPicture(item->sprite.Get());
      cell->Find<Label>("Name")->SetText(item->name);
      cell->Find<Label>("Count")->SetText(L("Count_F", Utility::ToUnitString(prize.count)));
      cell->Find<Button>("Prize")->SetOnClick(this, [item] { Popup_ItemTooltip::Show(item->name, item->desc); });
    }
  }

  void OnSpin(bool isAuto) {
    // Tokens are counted again, because the button shows only what was true at the last Refresh.
    if (!goFrame->touchable || !HasEnoughToken()) return;
    network::CreateItem request;
    request.set_item_data_id(Recipe().id);
    // An automatic run is one request for as many spins as the tokens pay for: 40 tokens at 5 each
    // ask for 8. The 64-bit amount has to be narrowed to int for the message.
    request.set_cnt(isAuto ? Saturate<int>(Ratio(TokensOnHand(), Token()->count)) : 1);
    Run(Spin(request));
  }

  // The request is taken by value, since the coroutine goes on after the local one in OnSpin is
  // gone.
  Routine Spin(network::CreateItem request) {
    AllowInput(false);
    auto won = Ask(this, request, {}, {.withLoading = false});
    co_await Until{won};
    // A failed or empty answer leaves no slot to stop on, so the popup closes.
    if (!won || won->add_items().empty()) co_return Hide();
    const ItemList prizes = ToPointers(won->add_items());
    co_await TurnToPrize(prizes);
    AllowInput(true);
    Refresh();
    LoginEdgeQuick();
    // Comes after the turn, so the list does not give the result away.
    ShowReceived(prizes);
  }

  Routine TurnToPrize(ItemList prizes) {
    const int turns = Utility::RandomRange(5, 7);
    // Several spins still turn the wheel once, to a slot drawn from among the prizes.
    const int slot = FindWheelSlot(BoxOf(Recipe())->addItems.Values(), Utility::PickOne(prizes)->data_id());
    // More turns take longer, which keeps the average speed equal: 5 turns last 3.125 seconds, 6
    // last 3.75.
    const float seconds = float(turns) / 1.6f;
    Node* wheel = imgRoulette->node;
    PlayFX("ui_spin");
    // Drops the whole turns of the spin before, so 1845 degrees become 45. Otherwise they would
    // count towards the new target and the wheel would travel less.
    wheel->SetRotation(std::fmod(wheel->Rotation(), 360.0f));
    Tween turning = TurnTo(wheel, GetWheelStop(slot, turns), seconds).SetEase(Ease::InOutQuad).SetDelay(0.6f);
    // Leaves out the delay of 0.6 seconds, so the ticking ends that much plus spinTiming before
    // the wheel stands still, while it is already slow.
    const double ticksUntil = Time().game + seconds - spinTiming;
    co_await Seconds(0.7);
    while (turning.IsRunning()) {
      // The pegs lie half a slot of 45 degrees away from the stops: at 30 degrees the wheel is 7.5
      // past one. At 60 frames a second the limit is about 20.8 degrees, so the pin is held aside
      // for the later part of a slot and swings back in the first.
      const float sincePeg = std::fmod(wheel->Rotation() + 22.5f, 45.0f);
      if (sincePeg >= Time().delta * 1250 && Time().game < ticksUntil) Tick();
      co_await Frames(1);
    }
  }

  void Tick() {
    // The swing still running would otherwise go on writing the same rotation.
    StopTweens(goPin.Get());
    goPin->SetRotation(-30);
    TurnTo(goPin.Get(), 0, 0.5f).SetEase(Ease::OutElastic);
  }

  Routine ChangeWheel() {
    // Both heights are taken once, before anything moves, so slide(0) returns the groups exactly
    // to where slide(1) found them.
    auto slide = [this, stageY = goStage->Position().y, stakeY = goStake->Position().y](float way) {
      for (auto [group, from, y] :
           {std::tuple(goStage.Get(), stageY, changeObjectMoveUpY), {goStake.Get(), stakeY, changeObjectMoveDownY}}) {
        FadeTo(group, 1 - way, changeDuration).SetEase(changeEase);
        MoveYTo(group, from + y * way, changeDuration).SetEase(changeEase);
      }
    };
    AllowInput(false);
    slide(1);
    // The slides are not awaited themselves; this wait lets them fade out fully, so the wheel is
    // exchanged unseen.
    co_await Seconds(changeDuration);
    current = NextIndex();
    Refresh();
    slide(0);
    co_await Seconds(changeDuration);
    AllowInput(true);
  }

  void OnClickRouletteChange() { Run(ChangeWheel()); }
  void OnClickBuffButton() {
    isBuffDescActive = !isBuffDescActive;
    ScaleTo(txtBuffDesc->node, isBuffDescActive ? 1.0f : 0.0f, 0.25f).SetEase(Ease::InBack);
  }
  // The leading :: reaches the free function instead of the popup's own ShowPopup.
  void OnClickShopButton() { ::ShowPopup(*resEvent, ContentsPopupType::SHOP); }
  void OnClickRankingButton() { ::ShowPopup(*resEvent, ContentsPopupType::RANKING); }
  void OnClickGotoPass() { ::ShowPopup(*resEvent, ContentsPopupType::GAME_PASS); }

  // Distances are added to the starting height; changeDuration and spinTiming are in seconds.
  float changeObjectMoveUpY = 50, changeObjectMoveDownY = 50, changeDuration = 0.25f, spinTiming = 0.075f;
  Ease changeEase = Ease::InOutSine;
  bool isBuffDescActive = true;
  std::vector<const Picture*> spriteRoulettes;

  Ref<Node> goFrame, objRouletteDimmed, goPin, goStage, goStake, goSlot;
  Ref<Label> txtTitle, txtTokenCount, txtBuffProgress, txtBuffName, txtBuffDesc, txtSpinCost;
  Ref<Image> imgToken, imgCostToken, imgBuffIcon, imgRoulette, imgShine;
  Ref<Bar> sliderBuffBar;
  Ref<TextTimeLeft> leftTime;
  Ref<AnimatedButton> btSpin, btAutoSpin, btGotoPass, btRouletteChange;

  const ResourceItem* resEvent = nullptr;
  ItemRows recipes;  // a wheel each
  int current = 0;
};
REGISTER(Popup_EventRoulette)

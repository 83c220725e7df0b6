// Cards that lie face down, one of which wins and ends the deal. "Popup_Halloween_Card:ITEM"
// The player's item of a deck's recipe knows the turned cards, and may name the winner.
#include "data/Localizer.h"
#include "data/ResourceManager.h"
#include "engine/base/Log.h"
#include "engine/frame/Routine.h"
#include "features/events/parts/Parts.h"
#include "items/cells/GoodsStrip.h"
#include "items/cells/IGoodsViewer.h"
#include "items/received/Received.h"
#include "net/messages/items/making.pb.h"
#include "net/records/Parameters.h"
#include "shell/items/ItemScreens.h"
#include "ui/Nodes.h"

// Runs a card lottery in which the player turns cards until the winning one comes up and a new
// deal begins. Initialize finds one recipe for each deck size, and RefreshCards chooses the deck
// and lays it out from the player's record; Record, PlaceOf and CardSize depend on that choice. A
// tap goes through OnPick and Pick to the server and then to PickCard, which shows the card, the
// prizes and, after a win, the next deal. BlockInput surrounds these motions, and the flag it sets
// on goFrame is what IsBusy and OnPick read.
class Popup_Halloween_Card : public UIPopup, public IGoodsViewer {
  FIELDS(UIPopup, goFrame, txtTitle, goods, txtTimer, goCards, goCard, goPicked, imgPickedCard, goCorrectCardFX,
         cardSprites, deckSizes, pickedCardDimDuration, pickedCardCorrectDisplayDuration,
         pickedCardUncorrectDisplayDuration, pickedCardMoveDuration, cardRotateDuration, cardDisappearDuration,
         cardDisappearFadeDuration, cardDisappearFadeDelay, cardCellAppearanceDuration)
  ACTIONS(OnInfo, OnShop, OnRanking, TestPickCard, TestAppearanceCardDeck, TestDisappearanceCardDeck)

 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override { Initialize(GetLinkedItem(tokens)); }
  void Initialize(const ResourceItem* event) {
    resEvent = event;
    // An event ID of 0 is refused, because it would match recipes that belong to no event.
    if (!resEvent || resEvent->eventID == 0) return Hide();
    for (int size : deckSizes) {
      const ResourceItem* found = nullptr;
      for (const ResourceItem* recipe : ResourceManager::Get().GetItemsByTag(Tag::LOTTERY)) {
        // The search goes on after a match, so of several fitting recipes the last one counts.
        if (recipe->eventID == resEvent->eventID && recipe->size == size) found = recipe;
      }
      if (!found) {
        LogError("No lottery recipe found for deck size {}", size);
        return Hide();
      }
      // Kept in the order of deckSizes, on which CurrentDeck relies.
      decks.push_back(found);
    }
  }

  bool IsBusy() const override { return !goFrame->touchable; }  // a card is shown
  void Refresh() override {
    // Also catches an event that was not found: there are no decks then, and resEvent is not
    // touched.
    if (!CurrentDeck()) return Hide();
    RefreshGoods();
    txtTitle->SetText(resEvent->name);
    CountDownToEnd(*txtTimer, *resEvent);
    RefreshCards();
  }

  void RefreshGoods() override { goods->RefreshGoods("Popup_Halloween_Card"); }
  void RefreshGoods(std::vector<int> goodsIDs) override { goods->RefreshGoods(std::move(goodsIDs)); }

  // For a button while the motions are tuned: they play on the deck that lies there, and nothing is sent.
  void TestPickCard(int number) { Run(BlockInput(PickCard(number - 1, {}))); }
  void TestAppearanceCardDeck() { Run(BlockInput(DealIn())); }
  void TestDisappearanceCardDeck() { Run(BlockInput(SlideOut())); }

 private:
  // The values are indexes into cardSprites, so their order has to match the pictures.
  enum Face { Down, Losing, Winning };

  const ResourceItem* CurrentDeck() const {
    // Searched from the end, so the furthest deck that the player has reached wins. With sizes 3,
    // 6 and 9 and only the second achievement done, it is the deck of 6. A deck that needs nothing
    // is open to everyone.
    for (const ResourceItem* one : decks | std::views::reverse) {
      const int needed = one->availableAchievementID;
      if (needed == 0 || MyPlayer::Get()->IsAchievementCompletedOrGotReward(needed)) return one;
    }
    return nullptr;
  }
  const network::TItem& Record() const { return *MyPlayer::Get()->GetOrCreateItem(deck->id); }

  // Takes the routine by value and so keeps it alive until it has finished. Input comes back even
  // when the routine ends early, as after a failed request.
  Routine BlockInput(Routine show) {
    goFrame->touchable = false;
    co_await std::move(show);
    goFrame->touchable = true;
  }

  Vec2 PlaceOf(int index) const {
    constexpr int columns = 3;
    // Three columns around the middle, with the rows centred on 0. For 9 cards a step is (244,
    // 322), so card 0 lies at (-244, 322) and card 4 at (0, 0).
    const int rows = (deck->size + columns - 1) / columns, row = index / columns;
    const Vec2 step = CardSize() + Vec2(28, 20);
    return {float(index % columns - 1) * step.x, (float(rows - 1) / 2 - float(row)) * step.y};
  }
  // More than 6 cards need a third row, so they are smaller.
  Vec2 CardSize() const { return deck->size > 6 ? Vec2(216, 302) : Vec2(264, 370); }

  void RefreshCards() {
    // The deck may change here, for example when a win has completed the achievement for the next
    // one. If none is open, the old deck stays.
    if (CurrentDeck()) deck = CurrentDeck();
    cards.clear();
    // At most 32, since the turned cards are the bits of one 32-bit number.
    for (Node* card : Utility::GetRecycleChildren(goCard.Get(), std::min(deck->size, 32))) {
      const int index = int(cards.size());
      // The shift comes before the &: a record of 5, binary 101, has cards 0 and 2 turned.
      const bool isOpened = uint32_t(TurnedCards(Record())) >> index & 1;
      cards.push_back(card->Get<Image>());
      // WinningCard counts from 1. It is looked at only for turned cards, so a card that lies face
      // down does not show that it wins.
      cards.back()->SetPicture(At(cardSprites, !isOpened                            ? Down
                                               : index + 1 == WinningCard(Record()) ? Winning
                                                                                    : Losing));
      card->SetSize(CardSize());
      card->SetPosition(PlaceOf(index));
      card->touchable = !isOpened;
      card->Get<Button>()->SetOnClick(this, [this, index] { OnPick(index); });
    }
  }

  void OnPick(int index) {
    if (goFrame->touchable) Run(BlockInput(Pick(index)));
  }

  Routine Pick(int index) {
    network::CreateItem request;
    request.set_item_data_id(deck->id);
    // The message counts cards from 1, the list from 0.
    request.set_param1(index + 1);
    auto picked = Ask(this, request, {}, {.withLoading = false});
    co_await Until{picked};
    if (picked) co_await PickCard(index, ToPointers(picked->add_items()));
  }

  // About its upright axis: one sees the cosine of its width.
  static std::function<float(float)> Turning(Ease cosine) {
    // Time first gives the angle, then the angle gives the width. Halfway through the first half
    // of a flip OutQuad gives 0.75, that is 67.5 degrees, and the card is still about 0.38 wide.
    return [cosine](float time) { return Eased(cosine, Eased(Ease::OutQuad, time)); };
  }

  Routine Flip(Ref<Image> card, Face face) {
    co_await ScaleTo(card->node, {0, 1}, cardRotateDuration).SetEase(Turning(Ease::InSine));
    // Changed at width 0, where the card stands on edge and the exchange cannot be seen.
    card->SetPicture(At(cardSprites, face));
    co_await ScaleTo(card->node, {1, 1}, cardRotateDuration).SetEase(Turning(Ease::OutSine));
  }

  Routine PickCard(int index, ItemList prizes) {
    // The test button can pass a number outside the deck; 0 arrives here as -1.
    if (index < 0 || index >= std::ssize(cards)) co_return LogError("Invalid picked card index.{}", index);
    // Read after the answer has come in: a losing pick has left its bit in the record. In a test
    // nothing is sent, so an untouched deck plays as a win.
    const bool isCorrect = TurnedCards(Record()) == 0;  // a win leaves no card turned
    co_await TakeUp();
    co_await ShowPicked(At(cards, index), isCorrect);
    Ref<UIPopup> received = ShowReceived(std::move(prizes));
    if (isCorrect) {
      // The rest of the deck is shown only after the player has closed the prizes.
      co_await Until([received] { return !received || !received->IsOpen(); });
      for (Ref<Image> card : cards) {
        // These flips run side by side and are not awaited. The picture tells which cards are
        // still face down.
        if (card->picture == At(cardSprites, Down)) Run(Flip(card, Losing));
      }
      // A flip takes two rotations, 0.5 seconds at the default of 0.25, which is just what this
      // wait lasts.
      co_await Seconds(cardRotateDuration + 0.25);
      co_await SlideOut();
      // Between the two slides, because DealIn moves the cards and places of the new deck.
      RefreshCards();
      co_await DealIn();
    }
    RefreshCards();
  }

  // Large, in the middle, still face down
  Routine TakeUp() {
    PlayFX("Taro_Card_Pick");
    imgPickedCard->SetPicture(At(cardSprites, Down));
    // The last pick left the card moved and scaled down at its place on the table.
    imgPickedCard->node->SetPosition({0, 0});
    imgPickedCard->node->SetScale(1);
    // Set before the node becomes active, so that it does not appear at full strength for a
    // moment.
    goPicked->opacity = 0;
    goPicked->SetActive(true);
    co_await FadeTo(goPicked.Get(), 1, pickedCardDimDuration);
  }

  // Then it goes to its place.
  Routine ShowPicked(Ref<Image> card, bool isCorrect) {
    Node* picked = imgPickedCard->node;
    co_await Flip(imgPickedCard, isCorrect ? Winning : Losing);
    goCorrectCardFX->SetActive(isCorrect);
    PlayFX(isCorrect ? "Taro_Card_Pick_Correct" : "Taro_Card_Pick_Uncorrect");
    co_await Seconds(isCorrect ? pickedCardCorrectDisplayDuration : pickedCardUncorrectDisplayDuration);
    goCorrectCardFX->SetActive(false);
    // The two cards have different parents, so the way between them is turned from global space
    // into that of the picked card's parent. The move is not awaited: it runs beside the scaling
    // below, which lasts as long.
    MoveBy(
        picked,
        picked->Parent()->GlobalMatrix().Inverse().Direction(card->node->GlobalPosition() - picked->GlobalPosition()),
        pickedCardMoveDuration);
    // The scale that makes the large card cover the small one: a width of 216 over one of 432
    // would give 0.5.
    const Vec2 size{Ratio(card->node->Width(), picked->Width()), Ratio(card->node->Height(), picked->Height())};
    co_await ScaleTo(picked, size, pickedCardMoveDuration);
    // Done while the large card still covers it, so the fade uncovers the same face.
    card->SetPicture(imgPickedCard->picture);
    co_await FadeTo(goPicked.Get(), 0, pickedCardDimDuration);
    goPicked->SetActive(false);
  }

  Routine SlideOut() {
    PlayFX("Taro_Card_Disappear");
    goCards->SetPosition({0, 0});
    Tween sliding = MoveYTo(goCards.Get(), -goCards->Height(), cardDisappearDuration);
    co_await FadeTo(goCards.Get(), 0, cardDisappearFadeDuration).SetDelay(cardDisappearFadeDelay);
    // By default the fade ends after 0.15 + 0.6 = 0.75 seconds and the slide after 0.8. Waiting
    // for both keeps the order right whichever is tuned to be longer.
    co_await sliding;
    // The cards are out of place by now, and the next deal needs them visible.
    goCards->opacity = 1;
  }

  Routine DealIn() {
    goCards->SetPosition({0, 0});
    for (Ref<Image> card : cards) {
      // They wait one table height below the middle, turned by one and a half turns, which they
      // undo on their way.
      card->node->SetPosition({0, -goCards->Height()});
      card->node->SetRotation(540);
    }
    Tween last;
    for (int index = 0; index < int(cards.size()); index++) {
      PlayFX("Taro_Card_Appear");
      MoveTo(At(cards, index)->node, PlaceOf(index), cardCellAppearanceDuration);
      last = TurnTo(At(cards, index)->node, 0, cardCellAppearanceDuration);
      // The next card starts when the one before has done four fifths of its way. At 0.35 seconds
      // a card that is every 0.28, so 9 cards need about 2.6 seconds.
      co_await Seconds(0.8 * cardCellAppearanceDuration);
    }
    // The card dealt last also arrives last, so its turn stands for the whole deal.
    co_await last;
  }

  void OnInfo() {
    Popup_Alert::Show<Popup_Alert_Realm>()
        ->ShowButtons(false)
        .SetTitle(L("Popup_Halloween_Card_Guide_Title"))
        .SetDescriptions(Localizer::Get().GetList("Popup_Halloween_Card_Guide_Desc"));
  }
  void OnShop() { ::ShowPopup(*resEvent, ContentsPopupType::SHOP); }
  void OnRanking() { ::ShowPopup(*resEvent, ContentsPopupType::RANKING); }

  std::vector<const Picture*> cardSprites;  // by Face
  std::vector<int> deckSizes;               // the last one that the player has earned is played
  float pickedCardDimDuration = 0.5f, pickedCardCorrectDisplayDuration = 1.5f,
        pickedCardUncorrectDisplayDuration = 0.7f, pickedCardMoveDuration = 0.33f, cardRotateDuration = 0.25f,
        cardDisappearDuration = 0.8f, cardDisappearFadeDuration = 0.6f, cardDisappearFadeDelay = 0.15f,
        cardCellAppearanceDuration = 0.35f;

  Ref<GoodsStrip> goods;
  Ref<Node> goFrame, goCards, goCard, goPicked, goCorrectCardFX;
  Ref<Label> txtTitle;
  Ref<TextTimeLeft> txtTimer;
  Ref<Image> imgPickedCard;

  const ResourceItem *resEvent = nullptr, *deck = nullptr;  // the recipe of the one that lies there
  ItemRows decks;
  // A card's index here is also its bit in the record and its place on the table.
  std::vector<Ref<Image>> cards;
};
REGISTER(Popup_Halloween_Card)

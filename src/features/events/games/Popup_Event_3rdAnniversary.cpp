// The dice board. The server rolls, moves and pays; this walks the way that it has told.
#include "core/RankingIDs.h"
#include "data/ResourceManager.h"
#include "engine/elements/Surface.h"
#include "engine/figures/Clips.h"
#include "engine/figures/Particles.h"
#include "engine/figures/SkeletonPlayer.h"
#include "features/events/parts/Parts.h"
#include "items/cells/GoodsStrip.h"
#include "items/received/Received.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items/using.pb.h"
#include "net/records/Parameters.h"
#include "ui/Nodes.h"
#include "ui/OpenScreen.h"
#include "ui/popups/Popup_Text.h"
#include "units/body/UnitFigure.h"

// Plays rounds on a square board: it lays one cell for each item group of the board item, sends
// the chosen ticket to the server, and then shows the throw, the walk and the rewards. Started
// builds the cells, and until they exist Refresh does nothing. A round runs from OnRolling through
// Roll to Play, which calls Throw and Walk in turn. The player's records hold the true place and
// gauge; position is a copy that PlacePlayer renews, and isRolling keeps a second round from
// starting.
class Popup_Event_3rdAnniversary : public UIPopup {
  FIELDS(UIPopup, txtTitle, tickets, timerEvent, goBoardCell, goPlayer, figure, imgDice, imgTicket, txtTicket,
         imgMultiple, spriteAddItemKeys, spriteAddItemValues, spriteMultipleKeys, spriteMultipleValues, goShine, fxLap,
         sliderPartyGage, btRolling, objRollingBonus, btAchievement, diceColors, cellStep, stepSeconds, hopPause,
         resultSeconds, gaugeSeconds, hopHeight, hopSeconds, hopLegs, multipleDelay, shineSeconds)
  ACTIONS(OnRolling, OnTicketChange, OnAchievement, OnRanking, OnEventGuide)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED, MY_PLAYER_ITEM_UPDATED)

 public:
  void Started() override {
    resBoardItem = ResourceItem::Get(targetResItemID);
    resTicketItems = ResourceManager::Get().GetItemsByParent(targetResItemID);
    // With fewer than 4 groups there is no square to lay. Hiding here leaves boardCells empty, so
    // a later Refresh returns at once.
    if (!resBoardItem || resTicketItems.empty() || resBoardItem->addItemGroups.size() < 4) return Hide();
    txtTitle->SetText(resBoardItem->name);
    CountDownToEnd(*timerEvent, *resBoardItem);
    std::vector<int> ticketIDs;
    for (const ResourceItem* ticket : resTicketItems) ticketIDs.push_back(ticket->id);
    tickets->RefreshGoods(ticketIDs);
    figure->Show(*MyPlayer::Get()->TPlayer());
    LayBoard();
    UIPopup::Started();
  }

  void Refresh() override {
    if (boardCells.empty()) return;
    PlacePlayer();
    RefreshButtons();
    // While the bar is sliding it is left alone, or a redraw would make it jump to its end.
    if (!gaugeMotion.IsRunning()) ShowGauge(Gauge());
    btAchievement->SetBadges(
        std::ranges::any_of(ResourceManager::Get().GetAchievementsByEventID(achResItemID),
                            [](auto* goal) { return MyPlayer::Get()->IsAchievementCompleted(goal->id); }));
  }

  bool IsBusy() const override { return isRolling; }

 private:
  // rollItemID has two uses: it is the record from which Roll reads the throw, and the content
  // that marks a cell as sending the player onward.
  static constexpr int targetResItemID = 66344, randomResItemID = 66346, achResItemID = 170075, rollItemID = -40;
  static constexpr int diceCount = 6;

  const network::TItem& Board() const { return *MyPlayer::Get()->GetOrCreateItem(targetResItemID); }
  // The record counts in hundredths: 75 gives 0.75. From 1 upwards the gauge is full and the bonus
  // is announced.
  float Gauge() const { return float(BoardGauge(Board())) / 100; }
  const ResourceItem& Ticket() const { return *At(resTicketItems, selectedTicket); }
  // Steps may run past the end of the board: of 24 cells, step 25 is cell 1. A step must not be
  // negative.
  Node& CellAt(int step) const { return *At(boardCells, step % int(boardCells.size())); }

  // Around a square, clockwise from its lower left corner
  void LayBoard() {
    // Rounded up, so index / side below stays within the four ways: 24 cells give 27 / 4 = 6 a
    // side, and 22 also give 6, with a shorter last side.
    const int count = int(resBoardItem->addItemGroups.size()), side = (count + 3) / 4;
    constexpr Vec2 ways[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};
    // Half a square left of and below the middle: 6 cells a side at a step of 154 begin at (-462,
    // -462).
    Vec2 place = Vec2(-0.5f, -0.5f) * (cellStep * float(side));
    for (Node* cell : Utility::GetRecycleChildren(goBoardCell.Get(), count)) {
      // The index comes from the list that is being filled, so the list has to be empty at the
      // start; a second run would reach past the four ways.
      const int index = int(boardCells.size());
      cell->SetPosition(place);
      // Moves on after the cell is placed. With 6 a side, cells 0 to 5 climb and cell 6 is the
      // upper left corner, from which the way goes right.
      place = place + ways[index / side] * cellStep;
      boardCells.push_back(cell);
      const AddItemGroup* group = resBoardItem->AddItemGroupsByID(index);
      // Cell 0 is the start and keeps the look that the layout gives it.
      if (index > 0 && group) ShowCell(*cell, group->addItems);
    }
  }

  static const Picture* ValueOf(int key, const std::vector<int>& keys, const std::vector<const Picture*>& values) {
    // Keys and values are matched by position. A key that is not found gives the index one past
    // the last key, which GetSafe has to catch.
    return Utility::GetSafe(values, int(std::ranges::find(keys, key) - keys.begin()));
  }

  void ShowCell(Node& cell, const AddItems& content) {
    auto show = [&](const char* tile, const Picture* icon) {
      cell.Get<Image>()->SetPicture(FindPicture(tile));
      cell.Find<Image>("ItemIcon")->SetPicture(icon);
    };
    const AddItem* line = content.GetSafe(0);
    if (!line) return show("tile-item", nullptr);
    // Stands before the tests for special contents, so a cell with several lines counts as random
    // whatever its first line is.
    if (content.Count() > 1 || line->id == randomResItemID) return show("tile-random", FindPicture("present:violet"));
    if (line->id == targetResItemID) return show("tile-party", FindPicture("party-popper:red"));
    if (line->id == rollItemID) return show("tile-onward", FindPicture("run:green"));
    // A picture listed for this popup goes before the item's own.
    const Picture* own = ValueOf(line->id, spriteAddItemKeys, spriteAddItemValues);
    show("tile-item", own ? own : line->GetSprite());
    // Tiles that returned above get no tooltip, as they do not stand for one plain item.
    cell.touchable = true;
    cell.Get<Button>()->SetOnClick(this, [id = line->id] { Popup_ItemTooltip::Show(id); });
  }

  void PlacePlayer() {
    // The count of the board item is the cell on which the player stands; the clamp keeps a count
    // beyond the board on the last cell.
    position = std::clamp<int>(Board().count(), 0, int(boardCells.size()) - 1);
    goPlayer->SetPosition(CellAt(position).Position());
    Face(CellAt(position + 1));
  }

  void Face(const Node& cell) {
    // Mirrors the figure by its width. A cell straight above or below has the same x and gives -1,
    // so on the upright sides the figure looks left.
    figure->node->SetScale({cell.Position().x > goPlayer->Position().x ? 1.0f : -1.0f, 1});
  }

  void RefreshButtons() {
    const bool hasTicket = MyPlayer::Get()->GetItemCount(Ticket().id) > 0;
    btRolling->SetInteractable(hasTicket && !isRolling);
    objRollingBonus->SetActive(hasTicket && Gauge() >= 1);
    if (hasTicket) btRolling->node->Get<Surface>()->SetLook(Gauge() >= 1 ? "reward" : "main");
    imgTicket->SetPicture(Ticket().sprite.Get());
    txtTicket->SetText(Ticket().name);
    imgDice->color = Utility::GetSafe(diceColors, selectedTicket);
  }

  void ShowGauge(float share) {
    sliderPartyGage->Jump(share);
    // Set together with the value, so during the slide the look changes at the moment the share
    // reaches 1.
    sliderPartyGage->node->Find<Surface>("Level")->SetLook(share >= 1 ? "experience" : "health");
    sliderPartyGage->node->Find<Label>("Label")->SetText(Utility::SFormat("{0:##0%}", share));
  }

  void ShowFace(int face) { imgDice->SetPicture(FindPicture("die-" + std::to_string(std::clamp(face, 1, diceCount)))); }

  void OnRolling() {
    // Waits for the die's jolt after a change of ticket too, because the throw moves the same
    // node.
    if (!isRolling && !dieChange.IsRunning()) Run(Roll());
  }

  Routine Roll() {
    // Set before the first wait, so a second tap is refused while the answer is on its way.
    isRolling = true;
    RefreshButtons();
    network::UseCashItem request;
    // The item used is the board; the ticket that pays for it goes along as a parameter.
    request.set_item_data_id(targetResItemID);
    request.set_param1(Ticket().id);
    auto rolled = Ask(this, request, {}, {.withLoading = false});
    co_await Until{rolled};
    // The answer carries the rewards, while the throw is read from the player's record. After a
    // failure nothing is played, and the round ends all the same.
    if (rolled) co_await Play(MyPlayer::Get()->GetOrCreateItem(rollItemID), ToPointers(rolled->add_items()));
    isRolling = false;
  }

  Routine Play(ItemPtr roll, ItemList rewards) {
    constexpr int mostSteps = 200;
    // The limits bound the time of the walk: 200 steps at half a second each already take 100
    // seconds. Negative numbers count as 0.
    const int steps = std::clamp<int>(roll->count(), 0, mostSteps), bonus = std::clamp(ThrowBonus(*roll), 0, mostSteps);
    blockHide = true;
    // Without steps the die and the walk are left out, and the rewards come at once.
    if (steps + bonus > 0) {
      co_await Throw(steps, std::max(ThrowMultiplier(*roll), 1));
      co_await Walk(position + steps + bonus, bonus);
    }
    blockHide = false;
    imgMultiple->node->SetActive(false);
    ShowReceived(std::move(rewards));
    auto show = [this](float share) { ShowGauge(share); };
    // Slides from the value on show to the recorded one. The motion is kept so that Refresh can
    // tell that it is running.
    gaugeMotion = Animate(this, sliderPartyGage->Value(), Gauge(), gaugeSeconds, show).SetEase(Ease::InQuad);
  }

  Routine Throw(int steps, int multiplier) {
    PlayFX("ui_dice_roll");
    Clips* tumbling = imgDice->node->Get<Clips>();
    for (tumbling->Play("Roll"); tumbling->IsPlaying();) {
      ShowFace(Utility::RandomRange(1, diceCount + 1));
      co_await Seconds(0.1);
    }
    PlayFX("ui_dice_result");
    // The steps already contain the multiplier: 12 steps at 3 times show a 4. Play passes at least
    // 1, so the division holds.
    ShowFace(steps / multiplier);
    Punch(imgDice->node, {0.25f, 0.25f}, 0.3f);
    if (multiplier > 1) {
      co_await Seconds(multipleDelay);
      imgMultiple->SetPicture(ValueOf(multiplier, spriteMultipleKeys, spriteMultipleValues));
      imgMultiple->node->SetActive(true);
    }
    co_await Seconds(resultSeconds);
  }

  Routine Walk(int end, int bonus) {
    figure->avatar->Loop("run");
    // Counts on across the start: from 22 to 25 on 24 cells the way is 23, 0, 1.
    for (int step = position + 1; step <= end; step++) {
      Node& cell = CellAt(step);
      // Has to come before the move, since it compares the cell with where the player still
      // stands.
      Face(cell);
      co_await MoveTo(goPlayer.Get(), cell.Position(), stepSeconds).SetEase(Ease::InQuad);
      Punch(&cell, {0.12f, 0.12f}, 0.25f);
      // The thrown steps end here and the bonus begins. From 10 with 4 steps and a bonus of 3 the
      // end is 17, and the hop is on 14.
      if (bonus > 0 && step == end - bonus) co_await Hop(cell.Position());
      if (&cell == &CellAt(0)) fxLap->Restart();
    }
    figure->avatar->Loop("idle");
  }

  Routine Hop(Vec2 place) {
    figure->avatar->Loop("idle");
    goShine->SetPosition(place);
    goShine->SetActive(true);
    co_await Seconds(shineSeconds);
    co_await MoveYTo(goPlayer.Get(), place.y + hopHeight, hopSeconds).BackAndForth(hopLegs);
    co_await Seconds(hopPause);
    goShine->SetActive(false);
    figure->avatar->Loop("run");
  }

  void OnTicketChange() {
    // During a round the die and its colour belong to the ticket that was sent.
    if (isRolling) return;
    selectedTicket = (selectedTicket + 1) % int(resTicketItems.size());
    dieChange = Punch(imgDice->node, {0.2f, 0.2f}, 0.3f);
    RefreshButtons();
  }
  void OnAchievement() { ShowPopup("Popup_Board_F2:" + std::to_string(achResItemID)); }
  void OnRanking() { OpenScreen("Popup_Ranking:" + std::to_string(RankingIDs::EVENT_GAME_BOARD)); }
  void OnEventGuide() {
    GameManager::Get().ShowPopup<Popup_Text>()->Initialize("Popup_Event_3rdAnniversary_EventGuide");
  }

  std::vector<Color> diceColors;  // a ticket each
  float cellStep = 154, hopHeight = 38.4f;
  float stepSeconds = 0.5f, hopPause = 0.5f, resultSeconds = 0.5f, gaugeSeconds = 0.5f, hopSeconds = 0.5f,
        multipleDelay = 0.5f, shineSeconds = 0.3456f;
  // An even number brings the player back down to the cell; an odd one would leave the figure in
  // the air.
  int hopLegs = 2;

  std::vector<int> spriteAddItemKeys, spriteMultipleKeys;
  std::vector<const Picture*> spriteAddItemValues, spriteMultipleValues;
  Ref<Label> txtTitle, txtTicket;
  Ref<GoodsStrip> tickets;
  Ref<TextTimeLeft> timerEvent;
  Ref<Node> goBoardCell, goPlayer, goShine, objRollingBonus;
  Ref<UnitFigure> figure;
  Ref<Image> imgDice, imgTicket, imgMultiple;
  Ref<Particles> fxLap;
  Ref<Bar> sliderPartyGage;
  Ref<AnimatedButton> btRolling, btAchievement;

  const ResourceItem* resBoardItem = nullptr;
  ItemRows resTicketItems;
  std::vector<Ref<Node>> boardCells;
  // Indexes into resTicketItems and boardCells. Walk does not change position; the next
  // PlacePlayer does.
  int selectedTicket = 0, position = 0;
  bool isRolling = false;  // from the request to the end of the walk
  Tween gaugeMotion, dieChange;
};
REGISTER(Popup_Event_3rdAnniversary)

/*
 * Plays through the places where the player receives things or is told about them, and takes
 * pictures on the way. The samples put up one popup each, while the roads tap on from screen to
 * screen and check what they find. Small helpers make up rewards, open boxes by a request, and
 * walk up to townspeople. Each step of a road relies on the screen that the step before it left
 * open, so steps can't be moved freely.
 */
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "game/tour/Tour.h"
#include "items/received/Received.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/units.pb.h"
#include "shell/BadgeSource.h"
#include "shell/GameManager.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"
#include "world/MapRoot2.h"

// How things come to the player, and how they are explained: mail, received items, tooltips, conversations.

namespace {

constexpr int teaKeeper = 1001, tea = 50609, robe = 31001, emberPinwheel = 10205, warmth = 3001;
constexpr int chest = 1490001, lantern = 1490002;

// Goes round the table of eight as often as needed: 20 prizes are the whole table twice and then
// its first four again, and 2 are the pinwheel and the coins.
std::vector<network::TItem> Prizes(size_t count) {
  constexpr std::pair<int, int> all[] = {{emberPinwheel, 1}, {ItemIDs::COIN, 12'500}, {tea, 3},    {10204, 2},
                                         {robe, 1},          {ItemIDs::RUBY, 300},    {50619, 12}, {50704, 1}};
  std::vector<network::TItem> items(count);
  for (size_t i = 0; i < count; i++) {
    items[i].set_data_id(all[i % std::size(all)].first);
    items[i].set_count(all[i % std::size(all)].second);
  }
  return items;
}

// The box is given first, so that there is one to use. What the popup lists comes from the reply
// to the request, not from a list kept here.
void OpenBox(int box) {
  Give(box, 1);
  network::UseCashItem request;
  request.set_item_data_id(box);
  ShowReceived(Ask(request).add_items(), {.source = box});
}

void StepTo(Vec2 place) { Await(GameContainer::Get()->MovePlayer(place, 0.3f, Core::Direction::NONE)); }

// The unit may move during the walk, so its position is read anew for every check and every step.
// Whoever already stands within 0.4 of the place beside it taps the sign without walking.
void TalkTo(int unitID) {
  constexpr Vec2 beside{1.4f, 0.2f};
  Ref<MovableUnit> unit = GameContainer::Get()->GetUnitByDataID(unitID);
  auto isThere = [&] { return Distance(MyPlayerUnit::Get()->position, unit->position - beside) < 0.4f; };
  while (!isThere()) {  // townspeople walk on until somebody is near
    StepTo(unit->position - beside);
    Pass(0.5);
  }
  TapOn("Sign");
}

// One call gets past one line of talk, and looks for Next before it taps the speech.
void HearOut(const std::string& screen) {
  Sees(screen + "/Next");
  TapOn(screen + "/Speech");
}

}  // namespace

SAMPLE(Popup_GotItems_Simple) { ShowReceived(Prizes(7)); }
SAMPLE(Popup_GotItems) { ShowReceived(Prizes(20), {.form = ReceivedForm::Grid}); }
SAMPLE(Popup_GotItemsSpecial) {
  ShowReceived(Prizes(2), {.form = ReceivedForm::Reveal, .skip = true});
  Sees("Popup_GotItemsSpecial/OK");
}
SAMPLE(Popup_ItemTooltip) { Popup_ItemTooltip::Show(robe); }
SAMPLE(Popup_Dialog) { OpenLink("Popup_Dialog:1001"); }
SAMPLE(Popup_Dialog2) { OpenLink("Popup_Dialog2:1450003"); }

ROAD(Mail, .as = "beginner") {
  WaitFor("the mail's badge", [] { return BadgeSource::HasNews("Mailbox"); });
  TapOn("Mail");
  Sees("Mails/Cell_Mail");
  TakePicture("mailbox");
  // The wait for the badge above gives this one its meaning: without it, a mailbox that never had
  // news would pass here at once.
  WaitFor("no badge, as the player has looked", [] { return !BadgeSource::HasNews("Mailbox"); }, 5);

  TapOn("Cell_Mail#1/Complete");
  TakePicture("one-gift");
  TapOn("Popup_GotItems_Simple/OK");

  TapOn("ReceiveAll");
  TakePicture("all-gifts", 1);
  TapOn("Cell_Received#2/Item");
  Sees("Popup_ItemTooltip");
  TakePicture("gift-explained");
  // Closes the tooltip only; the list of gifts beneath it still has to be confirmed.
  PressBack();
  TapOn("Popup_GotItems_Simple/OK");
  Sees("Mails/Empty");
  Expect(IsSwitchedOff("ReceiveAll"));
  TakePicture("empty");
}

ROAD(Received) {
  OpenBox(chest);
  TakePicture("chest", 0.65);
  TakePicture("chest-opens", 0.75);
  TakePicture("chest-items", 2);
  TapOn("Popup_GotItems/OK");

  OpenBox(lantern);
  TakePicture("lantern", 6);
  // The same helper leads to another popup than for the chest, though only the box differs.
  Sees("Popup_GotItemsSpecial/OK");
  TakePicture("revealed");
  TapOn("Popup_GotItemsSpecial/OK");
  SeesNoMore("Popup_GotItemsSpecial");

  ShowReceived(Prizes(3), {.title = "Blossom Path is lit", .desc = "The town thanks you.", .bonus = {false, true}});
  TakePicture("list", 1);
  TapOn("Cell_Received#1/Item");
  TakePicture("weapon-explained");
}

ROAD(Tooltips) {
  Popup_ItemTooltip::Show(robe);
  TakePicture("item");

  network::TBuff buff;
  buff.set_data_id(warmth);
  // The buff carries the time at which it ends, not how long it lasts, hence the server's time now
  // plus 95.
  buff.set_until_at(uint32_t(edgeClock.ServerTime()) + 95);
  Popup_ItemTooltip::Show(buff);
  TakePicture("buff");

  Popup_ItemTooltip::Show(
      "First clear", "Given once, when the last lamp of a road is lit.",
      {{ResourceItem::Get(ItemIDs::COIN)->sprite.Get(), "3,000"}, {ResourceItem::Get(tea)->sprite.Get(), "2"}});
  TakePicture("text");
  // Three tooltips were shown without closing one in between, and exactly one may be left.
  Expect(CountShown("Popup_ItemTooltip") == 1);
}

ROAD(Conversation, .as = "beginner") {
  // Counted before the talk, so that the check for three more holds whatever the account owned at
  // the start.
  int64_t before = Owned(tea);
  TalkTo(teaKeeper);
  HearOut("Popup_Dialog2");
  Sees("Popup_Dialog2/Next");
  TakePicture("own-line");
  HearOut("Popup_Dialog2");
  Sees("Actions/~Tea for the road");
  TakePicture("choice");
  TapOn("Actions/~Tea for the road");
  Sees("Popup_Toast");
  TakePicture("gift");
  HearOut("Popup_Dialog2");
  Expect(Owned(tea) == before + 3, "the tea");

  TalkTo(teaKeeper);  // one line of small talk, and no second gift
  HearOut("Popup_Dialog2");
  SeesNoMore("Popup_Dialog2");

  // The place is looked up as a node of the map, not as a unit, so TalkTo is no help here.
  StepTo(GameContainer::Get()->mapRoot->node->Find("ByCat")->GlobalPosition() - Vec2{1, 0.6f});
  Pass(1);
  TapOn("Sign");
  HearOut("Popup_Dialog");
  TakePicture("cat", 1);
  HearOut("Popup_Dialog");
  SeesNoMore("Popup_Dialog");
}

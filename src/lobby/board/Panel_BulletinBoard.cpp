/*
 * Shows one page of lines in a table that slides in and out at the side. The static prefs type and
 * folded hold the state; taps, events and the frame update change it or notice a change, then have
 * the board drawn again. Refresh reads the page through BoardPages, stores its lines and sizes the
 * table, which calls back for row heights and cells. The lines must therefore be in place before
 * the table is initialised.
 */
#include "lobby/board/Panel_BulletinBoard.h"

#include <algorithm>
#include <cmath>

#include "core/Renew.h"
#include "data/ResourceItem.h"
#include "engine/elements/Bar.h"
#include "engine/elements/OnItsSide.h"
#include "engine/frame/Time.h"
#include "engine/stage/Stage.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "lobby/display/HudFrame.h"
#include "shell/player/PlayState.h"
#include "shell/player/PlayerAchievements.h"
#include "ui/OpenScreen.h"

REGISTER(Panel_BulletinBoard)

constexpr float lineHeight = 46, barHeight = 38;

// Walks round the pages until one is available, beginning one step away from the given page.
// ShownPage passes the page before the chosen one with step 1, so that the chosen one is tested
// first: for 2 it passes 1, and 1 + 1 is 2 again. Only an available page ends the loop, so there
// has to be one on each map.
static int NextPage(int page, int step) {
  constexpr int count = Panel_BulletinBoard::TYPE_MAX + 1;
  do {
    // Adding count keeps the dividend from going negative: from page 0 with step -1 it is (0 - 1 +
    // 5) % 5 = 4, the last page.
    page = (page + step + count) % count;
  } while (!BoardPages::IsAvailable(page));
  return page;
}

// The constant is there to have Fill run during static initialisation. The board is looked up at
// each call, since there may be none at that time.
const bool isFilled = refreshBulletinBoard.Fill([] {
  if (Panel_BulletinBoard* board = Panel_BulletinBoard::Get()) board->Redraw();
});

void Panel_BulletinBoard::Created() {
  instance = this;
  btInfos->SetOnClick(this, [this] { Fold(); });
  InitInfos(folded.Get());
}

// The one that the player chose, or the next that makes sense here.
int Panel_BulletinBoard::ShownPage() { return NextPage(std::clamp(type.Get(), 0, int(TYPE_MAX)) - 1, 1); }

void Panel_BulletinBoard::NextType(int step) {
  if (folded.Get()) return Fold();
  Show(NextPage(ShownPage(), step));
}

void Panel_BulletinBoard::Show(int page) {
  // Compared before type is set, because ShownPage reads type. Showing the same page again does
  // not send the reader back to the top.
  bool isOther = page != ShownPage();
  type.Set(page);
  Refresh();
  if (isOther) tableLines->ScrollsToTop();
}

void Panel_BulletinBoard::Fold() {
  // Set before Refresh, which does nothing for a folded board. What changed in the meantime is
  // thus read on unfolding.
  folded.Set(!folded.Get());
  RefreshInfos(folded.Get());
  Refresh();
}

// Out of the screen's left edge, or back.
void Panel_BulletinBoard::Slide(bool isFolded, float seconds) {
  constexpr float away = -480;
  txtFolded->SetText(isFolded ? "Panel_BulletinBoard_Folded" : "");
  imgArrow->SetScale({isFolded ? -1.0f : 1.0f, 1});
  // A second tap can come while the board still moves, so the earlier slide is stopped before a
  // new one starts.
  StopTweens(board.Get());
  // The board has to be active to be seen moving, also on its way out; it is switched off only
  // when the slide has ended.
  board->SetActive(true);
  Tween sliding = MoveXTo(board.Get(), isFolded ? away : 0, seconds).SetEase(Ease::InBack).Then([this, isFolded] {
    board->SetActive(!isFolded);
  });
  // Without a duration the end state, including the switching off, is reached at once instead of
  // in a later frame.
  if (seconds == 0) sliding.Finish();
}

void Panel_BulletinBoard::HandleEvent(const GameEvent& event) {
  if (event.type != GameEventType::MY_PLAYER_ITEM_UPDATED) return;
  const ResourceItem* item = ResourceItem::Get(int(event.args[0].Number()));
  if (item && item->ContainsTag(Tag::LEVEL_PACKAGE)) Show(TYPE_LEVEL_PACKAGE);
}

void Panel_BulletinBoard::Update() {
  BoardPages::RememberLifetime();
  // The room changes when the screen is turned or the board is moved. Refresh stores the new value
  // too, so that one change does not cause a redraw in each frame.
  if (Utility::Renew(room, RoomForLines())) Redraw();
  if (Time().utc < nextSecond) return;
  nextSecond = Time().utc + 1;
  if (ShownPage() == TYPE_REWARDS) Redraw();  // it counts the time
}

void Panel_BulletinBoard::Destroyed() { BoardPages::RememberGains(); }

void Panel_BulletinBoard::Refresh() {
  if (folded.Get() || !playState.map) return;
  // Writes back the page that is really shown: if the chosen one is not available here, its
  // replacement becomes the choice.
  type.Set(ShownPage());
  BoardPages::UntrackHidden();
  Content content = BoardPages::Read(ShownPage());
  txtTitle->SetText(content.title);
  txtSubTitle->SetText(content.subTitle);
  lines = std::move(content.lines);
  float height = 0;
  for (int row = 0; row < NumberOfRowsInSection(0); row++) height += GetHeightForRow(0, row);
  room = RoomForLines();
  tableLines->vertical = height > room;
  // Cuts the table to a whole number of plain rows and a half, so that a cut row hints at the
  // rest. A room of 300 gives 300 / 46 - 0.5 = 6.02, hence 6.5 rows or 299; a room of 290 gives
  // 5.8, hence 5.5 rows or 253.
  if (tableLines->vertical) height = (std::floor(room / lineHeight - 0.5f) + 0.5f) * lineHeight;  // there are more
  tableLines->node->SetSize({Auto, height});
  tableLines->Initialize(this);
}

// The stick stays free, also where the board hangs lower because of what is to be done above it.
float Panel_BulletinBoard::RoomForLines() const {
  constexpr float upright = 8.5f, least = 2.5f;
  constexpr float stick = 390, edge = 18;  // from the lower end of a phone on its side
  if (!LiesOnItsSide()) return upright * lineHeight;
  const Node& frame = *node->GetInParents<HudFrame>()->node;
  const float top = SeenFrom(frame, tableLines->node->GlobalRect()).Max().y;
  // What is left between the table's top and the stick, kept within 2.5 to 8.5 rows, which is 115
  // to 391. A top 700 above the frame's lower edge leaves 700 - 390 - 18 = 292.
  return std::clamp(top - frame.LocalRect().y - stick - edge, least * lineHeight, upright * lineHeight);
}

float Panel_BulletinBoard::GetHeightForRow(int section, int row) {
  return lineHeight + (At(lines, row).share ? barHeight : 0);
}

void Panel_BulletinBoard::ShowLine(Node& cell, const Line& line) {
  auto name = cell.Find<Label>("Name");
  // A name that a player typed is set literally; the other way is also the one that takes text
  // keys, as for the folded title.
  line.isTyped ? name->SetLiteralText(line.name) : name->SetText(line.name);
  cell.Find<Label>("Rank")->SetText(line.rank);
  cell.Find<Image>("Icon")->SetPicture(line.icon);
  cell.Find<Label>("Level")->SetText(line.level);
  // The state stands either here or on the bar, so it is emptied here when there is a share.
  cell.Find<Label>("State")->SetText(line.share ? "" : line.state);
  auto bar = cell.Find<Bar>("Share");
  bar->node->SetActive(line.share.has_value());
  bar->Set(line.share.value_or(0));
  bar->node->Find<Label>("Label")->SetText(line.state);
  cell.Find("More")->SetActive(line.isTyped && !line.opens.empty());
  cell.touchable = !line.opens.empty() || line.tip;
  // The tap keeps its own copies, since the next Refresh replaces the lines. A tip wins over a
  // screen if a line has both.
  cell.Get<AnimatedButton>()->SetOnClick(this, [opens = line.opens, tip = line.tip] {
    tip ? void(Popup_ItemTooltip::Show(tip->title, tip->text)) : void(OpenScreen(opens));
  });
}

#include "lobby/Panel_BulletinBoard.h"

#include "data/ResourceItem.h"
#include "engine/elements/Bar.h"
#include "engine/frame/Time.h"
#include "lobby/ScreenButton.h"
#include "ui/Nodes.h"

REGISTER(Panel_BulletinBoard)

void Panel_BulletinBoard::Created() { instance = this; }
void Panel_BulletinBoard::Destroyed() { BoardPages::RememberGains(); }

void Panel_BulletinBoard::NextType(int step) {
  constexpr int count = int(BoardPage::REWARDS) + 1;
  int page = type.Get();
  do {
    page = (page + step + count) % count;
  } while (!BoardPages::IsAvailable(BoardPage(page)));
  Show(BoardPage(page));
}

void Panel_BulletinBoard::Show(BoardPage page) {
  type.Set(int(page));
  Refresh();
}

void Panel_BulletinBoard::Fold() {
  folded.Set(!folded.Get());
  Refresh();
}

void Panel_BulletinBoard::HandleEvent(const GameEvent& event) {
  switch (event.type) {
    case GameEventType::MY_PLAYER_ITEM_UPDATED: {
      const ResourceItem* item = ResourceItem::Get(int(event.args[0].Number()));
      return item && item->ContainsTag(Tag::LEVEL_PACKAGE) ? Show(BoardPage::LEVEL_PACKAGE) : Refresh();
    }
    case GameEventType::MY_PLAYER_UPDATED:
    case GameEventType::MY_ACHIEVEMENT_UPDATED:
    case GameEventType::TRACKED_ACHIEVEMENTS_UPDATED:
    case GameEventType::MY_ROOM_UPDATED:
    case GameEventType::ROOM_PLAYER_UPDATED:
    case GameEventType::MAP_LOADED:
      return Refresh();
    default:
      return;
  }
}

// One page counts the time.
void Panel_BulletinBoard::Update() {
  if (Time().utc < nextSecond) return;
  nextSecond = Time().utc + 1;
  if (type.Get() == int(BoardPage::REWARDS)) Refresh();
}

void Panel_BulletinBoard::Refresh() {
  board->SetActive(!folded.Get());
  if (folded.Get()) return;
  auto page = BoardPage(std::clamp(type.Get(), 0, int(BoardPage::REWARDS)));
  if (!BoardPages::IsAvailable(page))
    page = BoardPage::TRACKED_ACHS;  // here; elsewhere the player's choice counts again
  Content content = BoardPages::Read(page);
  txtTitle->SetText(content.title);
  txtSubTitle->SetText(content.subTitle);
  placeholder->SetText(content.lines.empty() ? content.placeholder : "");
  size_t next = 0;
  for (Node* cell : Utility::GetRecycleChildren(cellLine.Get(), int(content.lines.size()))) {
    ShowLine(*cell, content.lines[next++]);
  }
}

void Panel_BulletinBoard::ShowLine(Node& cell, const Line& line) {
  auto* name = cell.Find<Label>("Name");
  line.isTyped ? name->SetLiteralText(line.name) : name->SetText(line.name);
  cell.Find<Label>("State")->SetText(line.state);
  auto* bar = cell.Find<Bar>("Share");
  bar->node->SetActive(line.share.has_value());
  bar->Set(line.share.value_or(0));
  cell.Get<AnimatedButton>()->click.Set(this, [opens = line.opens] { OpenScreen(opens); });
}

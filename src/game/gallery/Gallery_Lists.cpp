/*
 * Fills seven tables with made-up rows that are worked out from the row number alone, so a cell
 * can be reused for another row at any time. Six of the tables get a row count and a function that
 * fills a cell. The chat table gets the page itself as its delegate instead, because its rows
 * differ in kind and height, and asks it for both.
 */
#include <fmt/format.h>

#include "engine/elements/Label.h"
#include "engine/elements/Surface.h"
#include "game/gallery/GalleryPage.h"
#include "ui/lists/UITableView.h"

namespace {

constexpr const char* icons[] = {"knapsack-ink", "teapot-ink",  "lantern-flame-ink", "ticket-ink",
                                 "gems-ink",     "feather-ink", "key-ink",           "scroll-unfurled-ink"};
// Seven tones against eight icons: the two lists run out of step, so a pair of icon and tone comes
// back only after 56 rows. Row 8 has the first icon again, but in green.
constexpr const char* tones[] = {"amber", "green", "red", "cream", "blue", "steel", "violet"};

struct ChatLine {
  const char* name;  // nobody for the player's own
  const char* words;
};
constexpr ChatLine chat[] = {
    {"Mina", "Is the lantern on the east bridge still burning?"},
    {"", "I lit it an hour ago."},
    {"Oren",
     "Then who is selling fireflies there? He says that they are from your jar, and he wants forty coins for "
     "three of them."},
    {"", "Ha!"},
    {"Mina", "Bring your fan."},
    {"", "On my way. Keep him talking, and do not let him near the tea house: he still owes them for the last kettle."},
};

// Wraps round at the end of the list, so any row number finds an entry: row 8 of the six chat
// lines shows the third. The entry is returned by value.
template <class List>
auto Sample(const List& list, int index) {
  return list[size_t(index) % std::size(list)];
}

void ShowPicture(Node& cell, int index) {
  auto icon = cell.Find<Image>("Icon");
  icon->SetPicture(FindPicture(Sample(icons, index)));
  ReadText(Sample(tones, index), icon->tones);
}

}  // namespace

// Every kind of list, with sample rows.
class Gallery_Lists : public GalleryPage, public UIAdvancedTableViewDelegate {
  FIELDS(GalleryPage, tableMail, tableItems, tableChat, tableLevels, tableFromRight, tableFromBottom, txtMeasure)
 public:
  Ref<UITableView> tableMail, tableItems, tableChat, tableLevels, tableFromRight, tableFromBottom;
  Ref<Label> txtMeasure;  // as wide as the words of a chat line

  void Started() override {
    auto open = [this](int row) { Say(fmt::format("Letter {}", row + 1)); };
    tableMail->Initialize(this, 1000, [this](int row, Node& cell) { ShowMail(row, cell); }, open);
    tableItems->Initialize(this, 1000, [this](int row, Node& cell) { ShowItem(row, cell); });
    tableLevels->Initialize(this, 100, [this](int row, Node& cell) { ShowLevel(row, cell); });
    // Row 11 shows level 12, the last one that ShowLevel marks as "on".
    tableLevels->ScrollsToIndex(11, 0.5f);
    tableFromRight->Initialize(this, 50, [this](int row, Node& cell) { ShowItem(row, cell); });
    tableFromBottom->Initialize(this, 50, [this](int row, Node& cell) { ShowMail(row, cell); });
    tableChat->Initialize(this);
  }

  // --- the chat

  // The chat
  int NumberOfRowsInSection(int section) override { return 60; }

  // Prefab 0 is for lines with a name, prefab 1 for the player's own. RefreshCellForRow looks for
  // the "Name" label under the same condition, so the two must change together.
  int PrefabIndexForRow(int section, int row) override { return *Sample(chat, row).name ? 0 : 1; }

  // Lays the words out in the measuring label and adds 90 for a row with a name or 50 for one
  // without. The label's width has to match that of the words in the cells, or the lines would
  // break elsewhere and the height be wrong.
  float GetHeightForRow(int section, int row) override {
    txtMeasure->SetText(Sample(chat, row).words);
    return txtMeasure->WishHeight(txtMeasure->node->WantedSize().x).preferred +
           (PrefabIndexForRow(0, row) == 0 ? 90 : 50);
  }

  void RefreshCellForRow(int section, int row, Node& cell) override {
    const ChatLine& line = Sample(chat, row);
    cell.Find<Label>("Words")->SetText(line.words);
    if (*line.name) cell.Find<Label>("Name")->SetText(line.name);
  }

  void RowClicked(int section, int row) override { Say(Sample(chat, row).words); }

 private:
  void ShowMail(int row, Node& cell) {
    ShowPicture(cell, row);
    cell.Find<Label>("Title")->SetText(fmt::format("Letter {}", row + 1));
    // The factor runs from 1 to 90, which gives 100 to 9000 coins: row 0 has 100, row 1 has 3800,
    // row 3 has 2200.
    cell.Find<Label>("Text")->SetText(fmt::format("From Lantern Town, with {} coins", (row * 37 % 90 + 1) * 100));
  }

  void ShowItem(int item, Node& cell) {
    ShowPicture(cell, item);
    // Steps through looks 1 to 8 out of order: 1, 6, 3, 8 and so on.
    cell.Get<Surface>()->SetLook(std::to_string(item * 5 % 8 + 1));
    cell.Find<Label>("Count")->SetText(std::to_string(item + 1));
  }

  void ShowLevel(int level, Node& cell) {
    ShowPicture(cell, level);
    cell.Find<Label>("Level")->SetText(std::to_string(level + 1));
    cell.Find<Surface>("Free")->SetLook(level < 12 ? "on" : "rest");
  }
};
REGISTER(Gallery_Lists)

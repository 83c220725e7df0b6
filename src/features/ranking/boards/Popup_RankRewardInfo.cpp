// What each place of a board earns when its period ends.
#include "core/Parse.h"
#include "features/ranking/boards/Cell_PlaceReward.h"
#include "shell/GameManager.h"
#include "ui/lists/UITableView.h"

// Lines for unknown items or other chains are dropped before the row is filled, so that prizes and
// cells share one index in the loop below.
void ShowPrizes(RewardRow& row, const AddItems& lines) {
  std::vector<AddItem> prizes;
  std::ranges::copy_if(lines.Values(), std::back_inserter(prizes), [](const AddItem& line) {
    return ResourceItem::Get(line.id) && (line.chainID <= 0 || line.chainID == selectedChainID.Get());
  });
  row.Show(prizes);
  for (size_t i = 0; i < prizes.size(); i++) {
    Cell_Item& cell = *row.Cells()[i];
    // Has to come after row.Show, which provides the cells.
    cell.imgIcon->SetPicture(GetIcon(*cell.resItem));  // whatever picture the line has
    const int days = prizes[i].days;
    if (days > 0) cell.RefreshCountText(Utility::SFormat("{0}d", days));
    // Set in both cases, so a cell that is shown again does not keep the alignment of its former
    // prize.
    cell.txtCount->align = days > 0 ? TextAlign::Center : TextAlign::Right;
    if (Node* frame = cell.node->Find("Frame")) frame->SetActive(cell.resItem->type == ItemType::TITLE);
  }
}

REGISTER(Cell_PlaceReward)

void Cell_PlaceReward::Show(const ResourceItem& board, int group, int myPlace) {
  const PlaceBand band = PlaceBand::Of(board, group);
  mark->Show(band.last);
  // Made transparent, not inactive, so that the mark keeps its room in the row. Only a band of a
  // single place among the first three shows it.
  mark->node->opacity = band.first == band.last && band.last <= 3 ? 1 : 0;  // all names begin below each other
  txtPlaces->SetText(band.Text());
  node->Get<Surface>()->SetLook(band.first == band.last ? "single" : "several");
  node->Find("Selected")->SetActive(band.Holds(myPlace));
  ShowPrizes(*rewards, At(board.addItemGroups, group).addItems);
}

// Initialize or the token must name the board before Refresh runs; without a board the popup
// closes. It has one row for each reward group and marks none as the player's own.
class Popup_RankRewardInfo : public UIPopup {
  FIELDS(UIPopup, table, imgBoard, txtBoard, txtDesc)
 public:
  void Initialize(int dataID) { board = ResourceItem::Get(dataID); }
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    Initialize(Utility::TryParse<int>(Utility::GetSafe(tokens, 0)).value_or(0));
  }

  void Refresh() override {
    if (!board) return Hide();
    imgBoard->SetPicture(GetIcon(*board));
    txtBoard->SetText(board->name);
    const std::string ownTip = Utility::SFormat("Popup_RankRewardInfo_Tip_{0}", board->rankingID);
    // Relies on L giving back the key itself when there is no text for it; boards without their
    // own tip then share the general one.
    txtDesc->SetText(L(ownTip) != ownTip ? L(ownTip) : L("Popup_RankRewardInfo_Tip"));
    table->Initialize(this, int(board->addItemGroups.size()),
                      [this](int row, Cell_PlaceReward& cell) { cell.Show(*board, row); });
  }

 private:
  Ref<UITableView> table;
  Ref<Image> imgBoard;
  Ref<Label> txtBoard, txtDesc;

  const ResourceItem* board = nullptr;
};
REGISTER(Popup_RankRewardInfo)

#include "items/received/ReceivedGrid.h"

#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "engine/elements/Bar.h"
#include "engine/elements/OnItsSide.h"
#include "items/cells/Cell_Item.h"
#include "net/messages/items.pb.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"

REGISTER(ReceivedGrid)

constexpr float designedWidth = 200;  // of Cell_Received.xml, whose words keep their size
constexpr float wordsHeight = 76, gaugeHeight = 44, leastFont = 28;

static bool HasRoomForNames(float cellWidth) { return cellWidth >= 0.9f * designedWidth; }

static bool IsSkinPiece(const ResourceItem& item) {
  auto isMadeOfIt = [&](const ResourceItem* recipe) {
    return !recipe->materialItems.empty() && recipe->materialItems[0].id == item.materialParentID;
  };
  return item.type == ItemType::MATERIAL &&
         std::ranges::any_of(ResourceManager::Get().GetItemsByTag(Tag::CRAFT_SKIN), isMadeOfIt);
}

// How many like it raise the player's own to the next level
static int CopiesForNextLevel(const ResourceItem& item) {
  return item.levelUpCount.Get(std::max(MyPlayer::Get()->GetOrCreateItem(item.id)->level(), 1));
}

class Cell_Received : public Component {
  FIELDS(Component, goStage, goPrize, imgGlow, cellItem, imgPiece, goBonus, txtTitle, gauge, gaugeFill)
 public:
  void Show(const ReceivedItem& received, float width, bool isInList) {
    const ResourceItem& data = *GetData(*received.item);
    goStage->SetHeight(width);
    const float scale = width / designedWidth;
    goPrize->SetScale(scale);
    cellItem->txtCount->font.units = std::max(leastFont / scale, cellItem->txtCount->font.units);
    imgGlow->color = GlobalData::Get().GetGradeColor(data.grade);
    cellItem->InitToReward(received.item);
    const int64_t count = GetItemCount(*received.item);
    const bool isCard = !isInList && data.type == ItemType::WEAPON;
    if (!isInList) cellItem->RefreshCountText(count > 1 || isCard ? std::to_string(count) : "");
    if (isCard && received.item->level() > 0)
      cellItem->RefreshLevelText("Lv." + std::to_string(received.item->level()));
    cellItem->bt->SetInteractable(isInList || isCard);  // out of a chest only weapons explain themselves
    cellItem->ShowSpecial(isInList && data.ContainsTag(Tag::ORB) && data.ContainsTag(Tag::SPECIAL));
    imgPiece->SetPicture(isInList && IsSkinPiece(data) ? GlobalData::Get().GetPieceGradeSprite(data.grade) : nullptr);
    goBonus->SetActive(received.isBonus);
    txtTitle->SetText(!isInList && HasRoomForNames(width) ? data.name : "");
    gauge->node->SetActive(isInList);
    if (isInList) ShowGauge(MyPlayer::Get()->CountItems(data.id), CopiesForNextLevel(data));
  }

 private:
  void ShowGauge(int owned, int needed) {
    gauge->Jump(std::min(float(owned) / float(std::max(needed, 1)), 1.0f));
    gaugeFill->SetLook(owned >= needed ? "progress" : "mana");
  }

  Ref<Node> goStage, goPrize, goBonus;
  Ref<Image> imgGlow, imgPiece;
  Ref<Cell_Item> cellItem;
  Ref<Label> txtTitle;
  Ref<Bar> gauge;
  Ref<Surface> gaugeFill;
};
REGISTER(Cell_Received)

void ReceivedGrid::Show(ReceivedItems items, float cellWidth, float gap) {
  const Vec2 most = LiesOnItsSide() ? mostOnItsSide : Vec2{mostWidth, mostHeight};
  int count = int(items.size()), mostColumns = std::max(int((most.x + gap) / (cellWidth + gap)), 1);
  int lines = std::max((count + mostColumns - 1) / mostColumns, 1);

  table->columns = std::max((count + lines - 1) / lines, 1);
  table->rowHeight = int(cellWidth + (isList ? gaugeHeight : HasRoomForNames(cellWidth) ? wordsHeight : 0));
  table->gap = {gap, 0};
  table->prefabs.front()->SetWidth(cellWidth);
  float height = float(lines * table->rowHeight);
  scrolls = height > most.y;
  table->node->SetSize({float(table->columns) * (cellWidth + gap) - gap, std::min(height, most.y)});
  table->Initialize(this, count, [=, items = std::move(items), isInList = isList](int row, Cell_Received& cell) {
    cell.Show(At(items, row), cellWidth, isInList);
  });
}

bool ReceivedGrid::HasMoreBelow() const { return scrolls && table->Position().y > 0.01f; }

#pragma once
// A skin, or a piece of one: a Cell_Item with a star for each tier. A piece has a frame and a badge of its own, and
// says how many of it the player has.
//
//   <Cell_Skin/>     168
//
//   cell->Initialize(ResourceItem::Get(skinID)).ShowDimmed(!isOwned);
//   cell->SetPieceCount(chosen);                   "3/5": how many are still free
#include "core/UnitStat.h"
#include "items/cells/Cell_Item.h"
#include "ui/controls/StarRow.h"

class Cell_Skin : public Cell_Item {
  FIELDS(Cell_Item, imgPiece, objStars, spritePieceGrade)
 public:
  Cell_Item& Initialize(const network::TItem& skin) { return Refresh(skin); }
  Cell_Item& Initialize(const ResourceItem* skin) { return Refresh(skin); }
  void SetPieceForm(bool isPiece);  // each Initialize does it by the tag MATERIAL_SKIN
  void SetPieceCount(int selectedCnt);
  void SetImgGrade(const Picture* frame) { imgGrade->SetPicture(frame); }

 protected:
  void DrawKind() override;
  void DrawOwned() override {}

 private:
  using Cell_Item::Refresh;
  int64_t PieceCount() const;

  Maybe<Image> imgPiece;
  Maybe<StarRow> objStars;
  const Picture* spritePieceGrade = nullptr;
};

struct SkinStat {
  bool isSubOption;
  UnitStat stat;
  float value;
};
namespace Utility {
std::vector<SkinStat> GetSkinStats(const network::TItem& skin);  // its own first, then those of its sub options
}

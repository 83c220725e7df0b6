/*
 * Draws a skin or a piece of one, and lists a skin's stats. DrawKind lets Cell_Item draw, then
 * picks the form by tag; SetPieceForm replaces frame and count, so it has to come after. DrawOwned
 * is empty, which keeps level and record count off the cell.
 */
#include "items/cells/Cell_Skin.h"

#include <array>

#include "core/Format.h"
#include "data/ResourceItem.h"
#include "net/messages/items.pb.h"
#include "shell/items/ItemOptions.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"

REGISTER(Cell_Skin)

void Cell_Skin::DrawKind() {
  Cell_Item::DrawKind();
  if (objStars) objStars->SetMarks(resItem ? resItem->tier : 0);
  SetPieceForm(resItem && resItem->ContainsTag(Tag::MATERIAL_SKIN));
}

void Cell_Skin::SetPieceForm(bool isPiece) {
  const GlobalData& shared = GlobalData::Get();
  imgPiece->SetPicture(isPiece && resItem ? shared.GetPieceGradeSprite(resItem->grade) : nullptr);
  if (!resItem) return;
  // Replaces the frame from Cell_Item::DrawKind, so a whole skin wears that of its grade even if
  // the item has its own.
  SetImgGrade(isPiece ? spritePieceGrade : shared.GetGradeSprite(resItem->grade));
  RefreshCountText(isPiece ? std::to_string(PieceCount()) : "");
}

void Cell_Skin::SetPieceCount(int selectedCnt) {
  const int64_t count = PieceCount(), left = count - selectedCnt;
  // With 5 owned and 2 selected it reads "3/5"; with all 5 selected the 0 turns red.
  RefreshCountText(Utility::SFormat(left < 1 ? "<color=#ff0000>{0}</color>/{1}" : "{0}/{1}", left, count));
}

int64_t Cell_Skin::PieceCount() const {
  const ItemPtr pieces = resItem && MyPlayer::Get() ? MyPlayer::Get()->GetItemByDataID(resItem->id) : nullptr;
  return pieces ? GetItemCount(*pieces) : 0;
}

std::vector<SkinStat> Utility::GetSkinStats(const network::TItem& skin) {
  std::vector<SkinStat> stats;
  const ResourceItem* kind = GetData(skin);
  if (!kind) return stats;
  std::array<float, size_t(UnitStat::COUNT)> own{};
  // Gathers the kind's stats in an array indexed by UnitStat; those not above 0 are left out.
  kind->addStats.Apply(own, 1, 1);
  for (size_t stat = 0; stat < own.size(); stat++) {
    if (own[stat] > 0) stats.push_back({false, UnitStat(stat), own[stat]});
  }
  if (!ResourceItem::Get(kind->parentOption) || !skin.has_option()) return stats;
  for (const OptionData& line : ToSubOptionStats(skin)) stats.push_back({true, line.stat, line.value});
  return stats;
}

#include "core/Colors.h"
#include "core/EventBehaviour.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "engine/base/Guard.h"
#include "engine/elements/Image.h"
#include "engine/elements/Plain.h"
#include "engine/object/Node.h"
#include "net/messages/items.pb.h"
#include "net/messages/units.pb.h"
#include "shell/player/MyPlayer.h"
#include "ui/Nodes.h"
#include "units/MyPlayerUnit.h"

namespace {

struct Piece {
  const ResourceItem* kind;
  float left;  // as a share
};

std::vector<Piece> WornOutPieces(const network::TUnit& unit) {
  constexpr int armour = 4;  // the first places of what a unit wears
  float warnsAt = GameData::Get().GetFloat("DurabilityPanel_ItemVisibleMaxPercent", 0) / 100;
  const auto& worn = unit.clothes().equipments();
  std::vector<Piece> pieces;
  for (int i = 0; i < std::min(armour, worn.size()); i++) {
    const ItemPtr& item = MyPlayer::Get()->GetItem(worn[i].id());
    const ResourceItem* kind = item ? ResourceItem::Get(item->data_id()) : nullptr;
    if (!kind || kind->maxDurability <= 0) continue;
    float left = float(item->option().durability()) / float(kind->maxDurability);
    if (left <= warnsAt) pieces.push_back({kind, left});
  }
  return pieces;
}

}  // namespace

// Warns of worn armour that is about to break: a sign for each piece, with a ring that says how much is left.
class DurabilityPanel : public EventBehaviour {
  FIELDS(EventBehaviour, cellPiece)
  REDRAWS_ON(MY_UNIT_CLOTHES_UPDATED, MY_UNIT_UPDATED, MY_PLAYER_ITEM_UPDATED)
 public:
  void Refresh() override {
    MyPlayerUnit* unit = MyPlayerUnit::Get();
    std::vector<Piece> pieces = unit && MyPlayer::Get() ? WornOutPieces(unit->TUnit()) : std::vector<Piece>();
    node->SetActive(!pieces.empty());
    size_t next = 0;
    for (Node* cell : Utility::GetRecycleChildren(cellPiece.Get(), int(pieces.size()))) {
      const Piece& piece = pieces[next++];
      bool isBroken = piece.left <= 0;
      auto icon = cell->Find<Image>("Icon");
      icon->SetPicture(piece.kind->sprite.Get());
      icon->color = isBroken ? NamedColor("red") : Color();
      cell->Find<Arc>("Worn")->share = isBroken ? 0 : 1 - piece.left;
    }
  }

 private:
  Ref<Node> cellPiece;
};
REGISTER(DurabilityPanel)

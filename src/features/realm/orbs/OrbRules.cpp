/*
 * Filters the player's orbs for setting, and keeps the selection for a merge as cells of single
 * units. Register, EmptyCell, SetQuantity and AutoSelect change the cells and the quantity, while
 * the counts are worked out anew from the cells and the player's items at each call. The quantity
 * is a wish: cells may hold fewer units, so AreCellsEven and HasEmptyCell tell whether a selection
 * is complete.
 */
#include "features/realm/orbs/OrbRules.h"

#include "data/ResourceItem.h"
#include "net/messages/items.pb.h"
#include "shell/player/MyPlayer.h"

ItemList GetSettableOrbs(int grade, int type) {
  ItemList orbs = MyPlayer::Get()->GetItemsByTag(Tag::ORB);
  std::erase_if(orbs, [=](const ItemPtr& orb) {
    const ResourceItem& row = *GetData(*orb);
    return GetItemCount(*orb) < 1 || (grade != 0 && row.grade != grade) || (type != 0 && row.orbType != type);
  });
  // The grade is negated to put the highest first; within a grade the lower data id leads.
  std::ranges::stable_sort(orbs, {},
                           [](const ItemPtr& orb) { return std::pair(-GetData(*orb)->grade, orb->data_id()); });
  return orbs;
}

bool IsExtracted(const network::TItem& orb) { return orb.level() > 2; }

// --- OrbMerge

int OrbMerge::MaterialCell::GroupID() const { return kind ? kind->clientMaterialGroupID : 0; }

void OrbMerge::MaterialCell::Push(int64_t id) {
  materials.push_back(id);
  // `known` outlives the units that are popped, so AutoSelect can later return to the same orbs.
  if (std::ranges::count(known, id) == 0) known.push_back(id);
}

bool OrbMerge::HasEmptyCell() const { return std::ranges::count(cells, nullptr, &MaterialCell::kind) > 0; }

bool OrbMerge::HasGroup(int groupID) const { return std::ranges::count(cells, groupID, &MaterialCell::GroupID) > 0; }

// Cells that are all empty count as even too.
bool OrbMerge::AreCellsEven() const {
  return std::ranges::all_of(
      cells, [&](const MaterialCell& cell) { return cell.materials.size() == cells[0].materials.size(); });
}

int64_t OrbMerge::Registered(int64_t id) const { return std::ranges::count(SelectedIDs(), id); }

int64_t OrbMerge::TotalRegistered() const { return std::ssize(SelectedIDs()); }

int64_t OrbMerge::MaxBundleCount() const {
  if (HasEmptyCell()) return 0;
  int64_t most = INT64_MAX;
  for (const MaterialCell& cell : cells) {
    int64_t owned = 0;
    for (auto& orb : MyPlayer::Get()->GetItemsByClientMaterialGroupID(cell.GroupID())) owned += GetItemCount(*orb);
    // Cells of the same group share its orbs: 7 units for two such cells allow 3 merges. The cell
    // lowest in supply sets the limit.
    most = std::min<int64_t>(most, owned / std::ranges::count(cells, cell.GroupID(), &MaterialCell::GroupID));
  }
  return most;
}

std::vector<int64_t> OrbMerge::SelectedIDs() const {
  std::vector<int64_t> ids;
  // Cell by cell, the top unit first: cells {5, 6} and {8} give 6, 5, 8.
  for (const MaterialCell& cell : cells) ids.insert(ids.end(), cell.materials.rbegin(), cell.materials.rend());
  return ids;
}

void OrbMerge::Register(const network::TItem& orb) {
  const ResourceItem* kind = GetData(orb);
  if (!kind || Registered(orb.id()) >= GetItemCount(orb)) return;
  MaterialCell* emptiest = nullptr;
  for (MaterialCell& cell : cells) {
    bool fits = !cell.kind || cell.GroupID() == kind->clientMaterialGroupID;
    // An empty cell fits any orb, and on a tie the earlier cell wins. A second unit of a group
    // therefore goes into an empty cell before it is stacked on the first.
    if (fits && (!emptiest || cell.materials.size() < emptiest->materials.size())) emptiest = &cell;
  }
  if (!emptiest || std::ssize(emptiest->materials) >= mostAtOnce) return;
  if (!emptiest->kind) emptiest->kind = kind;
  emptiest->Push(orb.id());
  // Raised to the fullest cell, never lowered here.
  materialBundleQuantity = std::max<int64_t>(materialBundleQuantity, std::ssize(emptiest->materials));
}

void OrbMerge::EmptyCell(size_t index) {
  cells.at(index) = {};
  // The quantity remains as long as another cell holds something.
  if (TotalRegistered() == 0) materialBundleQuantity = 0;
}

void OrbMerge::SetQuantity(int64_t quantity) {
  materialBundleQuantity = std::clamp<int64_t>(quantity, 0, mostAtOnce);
  PopDownTo(materialBundleQuantity);
}

void OrbMerge::PopDownTo(int64_t count) {
  for (MaterialCell& cell : cells) {
    if (std::ssize(cell.materials) > count) cell.materials.resize(size_t(count));
    // Resetting the cell also forgets its kind and known ids, so a quantity of 0 frees it for
    // another group.
    if (cell.materials.empty()) cell = {};
  }
}

void OrbMerge::AutoSelect() {
  // An empty cell has no group, so there would be nothing to choose its orbs by.
  if (HasEmptyCell()) return;
  const MyPlayer& me = *MyPlayer::Get();
  const int64_t target = std::min(materialBundleQuantity, MaxBundleCount());
  PopDownTo(target);
  // Gathered from all cells that lack units before any is filled, so it can mix groups; the loop
  // below skips those that do not fit.
  ItemList held;
  for (const MaterialCell& cell : cells) {
    if (std::ssize(cell.materials) >= target) continue;
    for (int64_t id : cell.known) {
      const ItemPtr& orb = me.GetItem(id);
      if (orb && !std::ranges::count(held, orb)) held.push_back(orb);
    }
  }
  for (MaterialCell& cell : cells) {
    for (const ItemList* orbs : {&std::as_const(held), &me.GetItemsByClientMaterialGroupID(cell.GroupID())}) {
      for (const ItemPtr& orb : *orbs) {
        if (GetData(*orb)->clientMaterialGroupID != cell.GroupID()) continue;
        // Registered is counted again for each orb and covers all cells, so no unit is taken
        // twice. With a target of 5, a cell of 2 and a stack of 4 with 1 in use, 3 are added. A
        // result of 0 or less adds none.
        int64_t taken = std::min(target - std::ssize(cell.materials), GetItemCount(*orb) - Registered(orb->id()));
        while (taken-- > 0) cell.Push(orb->id());
      }
    }
  }
}

#pragma once
// Which orbs can be set, and which lie ready to be merged.
#include <vector>

#include "shell/items/ItemRules.h"

// The player's, the best first. A grade or type of 0 is any.
ItemList GetSettableOrbs(int grade, int type);
bool IsExtracted(const network::TItem& orb);  // it has been in a socket, so its value is known

// The cells of the merge screen. Each holds units of one group, and one merge takes a unit from every cell.
class OrbMerge {
 public:
  static constexpr int64_t mostAtOnce = 99;

  struct MaterialCell {
    const ResourceItem* kind = nullptr;  // of its first unit; null while it is empty
    std::vector<int64_t> materials;      // an id for each unit, the last one on top
    std::vector<int64_t> known;          // all ids that it has held, in the order in which they came
    int GroupID() const;
    void Push(int64_t id);
  };

  explicit OrbMerge(size_t cellCount = 3) : cells(cellCount) {}

  const std::vector<MaterialCell>& Cells() const { return cells; }
  int64_t Quantity() const { return materialBundleQuantity; }
  bool HasEmptyCell() const;
  bool HasGroup(int groupID) const;
  bool AreCellsEven() const;
  int64_t Registered(int64_t id) const;
  int64_t TotalRegistered() const;
  int64_t MaxBundleCount() const;  // that the player's orbs allow
  std::vector<int64_t> SelectedIDs() const;

  void Register(const network::TItem& orb);  // one unit, if there is one left and a cell for it
  void EmptyCell(size_t index);
  void SetQuantity(int64_t quantity);  // a lower one takes units out, a higher one puts none in
  void AutoSelect();                   // fills the cells up to the quantity, first with what they hold
  void Reset() { *this = OrbMerge(cells.size()); }

 private:
  void PopDownTo(int64_t count);

  std::vector<MaterialCell> cells;
  int64_t materialBundleQuantity = 0;
};

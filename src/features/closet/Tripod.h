#pragma once
// The three places into which pieces of skins are laid to combine them, and how often that is to be done.
#include <algorithm>
#include <array>
#include <cstdint>
#include <functional>
#include <vector>

class Tripod {
 public:
  static constexpr int mostAtOnce = 99;
  struct Cell {
    int64_t skinPieceID = 0;  // of the player's record; 0: empty
    int count = 0;
  };

  explicit Tripod(std::function<int(int64_t pieceID)> ownedCount) : ownedCount(std::move(ownedCount)) {}

  const std::array<Cell, 3>& Cells() const { return cells; }
  int Quantity() const { return quantity; }
  bool IsFull() const { return GetAvailableIndex() < 0; }
  bool IsEven() const { return cells[0].count == cells[1].count && cells[1].count == cells[2].count; }
  int GetRegisteredCount() const { return cells[0].count + cells[1].count + cells[2].count; }

  std::vector<int64_t> SelectedIDs() const {  // three for each time
    std::vector<int64_t> ids;
    for (const Cell& cell : cells) ids.insert(ids.end(), size_t(quantity), cell.skinPieceID);
    return ids;
  }

  int GetRegisteredCount(int64_t pieceID) const {
    int sum = 0;
    for (const Cell& cell : cells) sum += cell.skinPieceID == pieceID ? cell.count : 0;
    return sum;
  }

  // The first place that is empty or, of those with such a piece, the first with the fewest; -1 when there is none.
  int GetAvailableIndex(int64_t pieceID = 0) const {
    int best = -1;
    for (int i = 0; i < int(cells.size()); i++) {
      if (cells[size_t(i)].skinPieceID != pieceID) continue;
      if (best < 0 || cells[size_t(i)].count < cells[size_t(best)].count) best = i;
    }
    return best;
  }

  int GetMaxCraftQuantity() const {
    if (!IsFull()) return 0;
    int most = INT32_MAX;
    for (const Cell& cell : cells) {
      int places = int(std::ranges::count(cells, cell.skinPieceID, &Cell::skinPieceID));
      most = std::min(most, ownedCount(cell.skinPieceID) / places);
    }
    return most;
  }

  // Into the first empty place; without one, onto the lowest pile of its kind.
  void Register(int64_t pieceID) {
    const int owned = ownedCount(pieceID);
    if (GetRegisteredCount(pieceID) >= owned) return;
    if (const int empty = GetAvailableIndex(); empty >= 0) {
      cells[size_t(empty)] = {pieceID, 1};
      quantity = std::min(quantity, owned);
      return Lower(quantity);
    }
    const int lowest = GetAvailableIndex(pieceID);
    if (lowest >= 0 && cells[size_t(lowest)].count < mostAtOnce)
      quantity = std::max(quantity, ++cells[size_t(lowest)].count);
  }

  // The piles shrink with it, but only AutoSelect makes them grow.
  void SetQuantity(int wished) {
    quantity = std::clamp(wished, 1, mostAtOnce);
    Lower(std::min(quantity, GetMaxCraftQuantity()));
  }

  void AutoSelect() {
    const int count = std::min(quantity, GetMaxCraftQuantity());
    for (Cell& cell : cells) cell.count = count > 0 ? count : cell.count;
  }

  void Reset(size_t place) {
    cells.at(place) = {};
    SetQuantity(1);
  }

  void ResetTripod() {
    cells = {};
    quantity = 1;
  }

 private:
  void Lower(int most) {
    for (Cell& cell : cells) cell.count = std::min(cell.count, std::max(most, 1));
  }

  std::function<int(int64_t)> ownedCount;
  std::array<Cell, 3> cells;
  int quantity = 1;
};

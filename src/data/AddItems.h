#pragma once
// What boxes, draws, passes, boards and seasons hand out, as players see it beforehand. The servers decide what is
// given.
#include "core/Collections.h"
#include "core/Random.h"
#include "data/TableFields.h"

struct ResourceItem;

// One line: <AddItem ID="50607" Count="3"/>
struct AddItem {
  FIELD(ItemID, id);
  FIELD(int, count, 1);
  FIELD(int, minCount, count);
  FIELD(int, maxCount, minCount);
  FIELD(int, minSize);  // of a fish
  FIELD(int, maxSize, minSize);
  FIELD(int, chainID);
  FIELD(bool, focus);  // featured
  // Of the lines with the same group one is drawn by weight; those with group 0 are drawn each for itself.
  FIELD(int, group);
  FIELD(float, weight);
  FIELD(float, probPercent, 100);
  FIELD(float, bonusPercent);  // the chance of one more
  FIELD(List<ItemID>, exclusiveItemIDs);
  FIELD(int, level);  // of the item
  // For players of these levels
  FIELD(int, minLevel);
  FIELD(int, maxLevel, INT_MAX);
  FIELD(int, minWorldLevel);
  FIELD(int, maxWorldLevel, INT_MAX);
  FIELD(int, minRealmLevel);
  FIELD(int, maxRealmLevel, INT_MAX);
  FIELD(int, days, -1);  // that the item lasts; -1 for ever
  FIELD(int, weaponPrefixOptionID, -1);
  FIELD(float, percentDelta);
  FIELD(std::optional<DateTime>, startAt);
  FIELD(std::optional<DateTime>, untilAt);
  // In event shops; -1 when it is not for sale
  FIELD(int, price, -1);
  FIELD(int, cashPrice, -1);
  FIELD(bool, clientBold);
  FIELD(SpritePath, sprite);  // in place of the item's own

  AddItem();                       // throws for a line that could never be drawn
  explicit AddItem(float weight);  // gives nothing

  float Prob() const { return prob; }
  int MostCount() const { return maxCount + (bonusPercent > 0); }
  const Picture* GetSprite() const;
  std::string GetCountText() const;  // "", "5", "1 ~ 4", "0 ~ 1"
  int GetSize(int seed) const;
  bool IsValid() const;  // now

 private:
  float prob = probPercent / 100;
};

// All lines that an element holds. Reading fails when one or a whole group could never be drawn.
class AddItems {
 public:
  struct Drawn {
    const AddItem* line;
    int count;
  };

  AddItems() = default;
  AddItems(const TableElement& element, const FieldName& name);

  const std::vector<AddItem>& Values() const { return lines; }
  int Count() const { return int(lines.size()); }
  const AddItem* GetSafe(int index, const AddItem* fallback = nullptr) const {
    const AddItem* line = Utility::TryGet(lines, index);
    return line ? line : fallback;
  }
  bool Contains(ItemID id) const { return std::ranges::find(lines, id, &AddItem::id) != lines.end(); }

  // What `cnt` draws give. The same seed always gives the same, one below 1 always something else.
  std::vector<Drawn> Sample(int cnt, int seed) const;

 private:
  std::vector<AddItem> lines;
};

// Rewards under a condition: a level of a pass, a step of a board, a rank of a season.
struct AddItemGroup {
  FIELD(int, id);  // which level, step or tier
  FIELD(AddItems, addItems);
  FIELD(ItemID, ticketID);  // needed for it
  FIELD(int, level);
  FIELD(int, worldLevel);
  FIELD(int, realmLevel);
  LOCALIZED(title);
  LOCALIZED(subTitle);
  FIELD(float, percent, 100);
  FIELD(int, param1);  // of a season's tier: the highest rank in it
  FIELD(bool, sendMail, true);
  FIELD(bool, enabled, true);
  FIELD(int, dayOfWeek, -1);        // -1 any
  FIELD(std::optional<bool>, win);  // for a match that was won or lost
  FIELD(int, rank, -1);
  FIELD(int64_t, score, -1);
  FIELD(std::optional<DateTime>, startAt);
  FIELD(std::optional<DateTime>, untilAt);
};

// What crafting and promotion use up.
struct MaterialItem {
  FIELD(ItemID, id);
  FIELD(int, count, 1);
  FIELD(int, level, 1);
  FIELD_FROM("Primary", bool, isPrimary);
};

// Several lines with one item, shown as one.
struct ClientAddItemTemplate {
  ItemID id;
  int chainID;
  int count = 0, minCount = 0, maxCount = 0;
  float prob = 1;

  ClientAddItemTemplate& Combine(const AddItem& line);  // throws for another item or chain
  std::string GetCountText() const;
};

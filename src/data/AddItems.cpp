#include "data/AddItems.h"

#include <stdexcept>

#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "data/ResourceItem.h"
#include "data/TableElement.h"

static std::string CountOf(ItemID id, int count, int minCount, int top, float prob) {
  if (prob < 1) return Utility::SFormat("0 ~ {0}", top);
  if (top != minCount) return Utility::SFormat("{0} ~ {1}", minCount, top);
  if (id == ItemIDs::COIN || id == ItemIDs::EXP) return Utility::ToUnitString(count, 1);
  return count < 2 ? "" : std::to_string(count);
}

using Lines = std::vector<const AddItem*>;

// The lines that are drawn by weight, with the groups in the order of their first lines.
static std::vector<Lines> Groups(const std::vector<AddItem>& lines) {
  std::vector<Lines> groups;
  for (const AddItem& line : lines) {
    if (line.group <= 0) continue;
    auto found = std::ranges::find(groups, line.group, [](const Lines& group) { return group[0]->group; });
    if (found == groups.end()) found = groups.emplace(found);
    found->push_back(&line);
  }
  return groups;
}

AddItem::AddItem() {
  if (weight > 0 && group == 0) throw std::runtime_error("AddItem.weight is bigger than 0 but AddItem.group is 0");
  if (weight < 0) throw std::runtime_error("AddItem.weight is less than 0");
  if (probPercent < 0) throw std::runtime_error("AddItem.probPercent is less than 0");
}

AddItem::AddItem(float weight) : weight(weight) { count = minCount = maxCount = days = price = cashPrice = prob = 0; }

const Picture* AddItem::GetSprite() const {
  if (!sprite.name.empty()) return sprite.Get();
  const ResourceItem* item = ResourceItem::Get(id);
  return item ? item->sprite.Get() : nullptr;
}

std::string AddItem::GetCountText() const { return CountOf(id, count, minCount, MostCount(), probPercent / 100); }

int AddItem::GetSize(int seed) const { return minSize + SeededRandom(seed).Next(maxSize - minSize + 1); }

bool AddItem::IsValid() const { return Utility::CheckStartUntilAt(startAt, untilAt); }

AddItems::AddItems(const TableElement& element, const FieldName& name) {
  for (const TXMLElement& child : element.Children(name.entry.one)) {
    TableElement entry(child);
    lines.emplace_back();
  }
  for (const Lines& group : Groups(lines)) {
    float sum = 0;
    for (const AddItem* line : group) sum += line->weight;
    if (sum < 0.0001) throw std::runtime_error("Sum of AddItem.weight is 0");
  }
}

std::vector<AddItems::Drawn> AddItems::Sample(int cnt, int seed) const {
  SeededRandom seeded(seed);
  auto random = [&] { return seed > 0 ? seeded.NextFloat() : Utility::RandomRange(0.0f, 1.0f); };
  std::vector<Drawn> drawn;
  for (const AddItem& line : lines) {
    if (line.group > 0 || !line.IsValid()) continue;
    int count = line.Prob() >= 1 ? cnt : 0;
    for (int i = 0; i < cnt && line.Prob() < 1; i++) count += random() < line.Prob();
    drawn.push_back({&line, count});
  }
  auto weight = [](const AddItem* line) { return line->IsValid() ? line->weight : 0; };
  for (const Lines& group : Groups(lines)) {
    std::vector<Drawn> picked;
    for (int i = 0; i < cnt; i++) {
      for (const AddItem* line : Utility::PickWeight(group, weight, 1, random)) {
        if (line->Prob() < 1 && line->Prob() < random()) continue;
        auto found = std::ranges::find(picked, line, &Drawn::line);
        if (found == picked.end()) found = picked.insert(found, {line, 0});
        found->count++;
      }
    }
    drawn.insert(drawn.end(), picked.begin(), picked.end());
  }
  return drawn;
}

ClientAddItemTemplate& ClientAddItemTemplate::Combine(const AddItem& line) {
  if (line.id != id || line.chainID != chainID) throw std::invalid_argument("only lines with the same item combine");
  count += line.count;
  minCount += line.minCount;
  maxCount += line.MostCount();
  prob = std::min(prob, line.Prob());
  return *this;
}

std::string ClientAddItemTemplate::GetCountText() const { return CountOf(id, count, minCount, maxCount, prob); }

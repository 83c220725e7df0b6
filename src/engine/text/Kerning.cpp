#include "engine/text/Kerning.h"

#include <algorithm>
#include <bit>
#include <optional>

namespace {

// A table inside the font; what lies outside it reads as 0.
struct Table {
  std::span<const uint8_t> bytes;

  int U16(size_t at) const { return at + 2 <= bytes.size() ? bytes[at] << 8 | bytes[at + 1] : 0; }
  uint32_t U32(size_t at) const { return uint32_t(U16(at)) << 16 | uint32_t(U16(at + 2)); }
  Table At(size_t offset) const { return {offset < bytes.size() ? bytes.subspan(offset) : std::span<const uint8_t>()}; }
  Table Linked(size_t at) const { return At(U16(at)); }
};

// Both kinds of glyph lists hold sorted ranges or single glyphs: the value of the range that has `glyph`.
std::optional<int> FindInRanges(const Table& table, size_t first, int count, int glyph, bool counted) {
  for (int i = 0; i < count; i++) {
    size_t range = first + 6 * size_t(i);
    int start = table.U16(range);
    if (glyph < start) break;
    if (glyph <= table.U16(range + 2)) return table.U16(range + 4) + (counted ? glyph - start : 0);
  }
  return std::nullopt;
}

std::optional<int> CoverageIndex(const Table& coverage, int glyph) {
  int count = coverage.U16(2);
  if (coverage.U16(0) == 2) return FindInRanges(coverage, 4, count, glyph, true);
  for (int i = 0; i < count; i++) {
    if (coverage.U16(4 + 2 * size_t(i)) == glyph) return i;
  }
  return std::nullopt;
}

int GlyphClass(const Table& classes, int glyph) {
  if (classes.U16(0) == 2) return FindInRanges(classes, 4, classes.U16(2), glyph, false).value_or(0);
  int index = glyph - classes.U16(2);
  return index >= 0 && index < classes.U16(4) ? classes.U16(6 + 2 * size_t(index)) : 0;
}

// Adds what one subtable says about pairs that no subtable before it has settled.
class PairTable {
 public:
  PairTable(const Table& table, std::span<const uint16_t> glyphs) : table(table), glyphs(glyphs) {
    int firstValue = table.U16(4), secondValue = table.U16(6);
    recordSize = 2 * size_t(std::popcount(unsigned(firstValue)) + std::popcount(unsigned(secondValue)));
    hasAdvance = firstValue & 4;
    advanceAt = 2 * size_t(std::popcount(unsigned(firstValue & 3)));
  }

  void Add(std::vector<int16_t>& kerning, std::vector<bool>& settled) const {
    bool byClass = table.U16(0) == 2;
    std::vector<int> secondClasses;
    for (uint16_t glyph : glyphs) secondClasses.push_back(byClass ? GlyphClass(table.Linked(10), glyph) : 0);
    for (size_t a = 0; a < glyphs.size(); a++) {
      std::optional<int> covered = CoverageIndex(table.Linked(2), glyphs[a]);
      if (!covered) continue;
      int firstClass = byClass ? GlyphClass(table.Linked(8), glyphs[a]) : 0;
      for (size_t b = 0; b < glyphs.size(); b++) {
        size_t pair = a * glyphs.size() + b;
        if (settled[pair]) continue;
        std::optional<int> value =
            byClass ? ClassValue(firstClass, secondClasses[b]) : SingleValue(*covered, glyphs[b]);
        if (!value) continue;
        kerning[pair] += int16_t(*value);
        settled[pair] = true;
      }
    }
  }

 private:
  std::optional<int> ClassValue(int first, int second) const {
    return Advance(table, 16 + recordSize * (size_t(first) * table.U16(14) + second));
  }
  std::optional<int> SingleValue(int covered, int second) const {
    Table set = table.Linked(10 + 2 * size_t(covered));
    for (int i = 0, count = set.U16(0); i < count; i++) {
      size_t record = 2 + (2 + recordSize) * size_t(i);
      if (set.U16(record) == second) return Advance(set, record + 2);
    }
    return std::nullopt;
  }
  int Advance(const Table& from, size_t record) const { return hasAdvance ? int16_t(from.U16(record + advanceAt)) : 0; }

  Table table;
  std::span<const uint16_t> glyphs;
  size_t recordSize, advanceAt;
  bool hasAdvance;
};

std::vector<int> KerningLookups(const Table& gpos) {
  constexpr uint32_t kern = 0x6B65726E;
  Table features = gpos.Linked(6);
  std::vector<int> lookups;
  for (int i = 0, count = features.U16(0); i < count; i++) {
    if (features.U32(2 + 6 * size_t(i)) != kern) continue;
    Table feature = features.Linked(6 + 6 * size_t(i));
    for (int k = 0, used = feature.U16(2); k < used; k++) lookups.push_back(feature.U16(4 + 2 * size_t(k)));
  }
  std::ranges::sort(lookups);
  lookups.erase(std::unique(lookups.begin(), lookups.end()), lookups.end());
  return lookups;
}

}  // namespace

std::vector<int16_t> ReadKerning(std::span<const uint8_t> bytes, std::span<const uint16_t> glyphs) {
  constexpr int pairs = 2, extension = 9;
  Table gpos{bytes};
  std::vector<int16_t> kerning(glyphs.size() * glyphs.size());
  for (int index : KerningLookups(gpos)) {
    Table lookup = gpos.Linked(8).Linked(2 + 2 * size_t(index));
    std::vector<bool> settled(kerning.size());
    for (int i = 0, count = lookup.U16(4); i < count; i++) {
      Table table = lookup.Linked(6 + 2 * size_t(i));
      int type = lookup.U16(0);
      if (type == extension) {
        type = table.U16(2);
        table = table.At(table.U32(4));
      }
      if (type == pairs) PairTable(table, glyphs).Add(kerning, settled);
    }
  }
  return kerning;
}

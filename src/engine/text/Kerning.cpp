/*
 * Sums the pair adjustments of a GPOS table into a square matrix, with a row for each first glyph
 * and a column for each second. The Reader gathers the lookups that kerning features name, walks
 * their tables and reads pairs either from lists or from a grid of glyph classes. Reads go through
 * Table, so an offset that points outside yields 0 rather than foreign memory.
 */
#include "engine/text/Kerning.h"

#include <algorithm>
#include <bit>
#include <optional>
#include <utility>

namespace {

// A table inside the font; what lies outside it reads as 0.
struct Table {
  std::span<const uint8_t> bytes;

  int U16(size_t at) const { return at + 2 <= bytes.size() ? bytes[at] << 8 | bytes[at + 1] : 0; }
  uint32_t U32(size_t at) const { return uint32_t(U16(at)) << 16 | uint32_t(U16(at + 2)); }
  Table At(size_t offset) const { return {offset < bytes.size() ? bytes.subspan(offset) : std::span<const uint8_t>()}; }
  Table Linked(size_t at) const { return At(U16(at)); }
  // How many items follow, as the number at `at` says: never more than there is room for.
  int Count(size_t at, size_t itemSize) const {
    // The room is counted from the number itself and bounds the loops: 500 items of 2 bytes
    // claimed at byte 4 of a table of 104 bytes become 50.
    return int(std::min<size_t>(U16(at), (bytes.size() - std::min(bytes.size(), at)) / itemSize));
  }
};

// Lists of glyphs are sorted ranges or single glyphs: the value of the range that has `glyph`.
std::optional<int> FindInRanges(const Table& table, int glyph, bool counted) {
  for (size_t range = 4, end = 4 + 6 * size_t(table.Count(2, 6)); range < end; range += 6) {
    int start = table.U16(range);
    if (glyph < start) break;
    // In coverage lists the value belongs to the range's first glyph and counts on: for glyphs 40
    // to 45 with value 10, glyph 43 gives 13. A class holds for the whole range.
    if (glyph <= table.U16(range + 2)) return table.U16(range + 4) + (counted ? glyph - start : 0);
  }
  return std::nullopt;
}

std::optional<int> CoverageIndex(const Table& coverage, int glyph) {
  if (coverage.U16(0) == 2) return FindInRanges(coverage, glyph, true);
  for (int i = 0, count = coverage.Count(2, 2); i < count; i++) {
    if (coverage.U16(4 + 2 * size_t(i)) == glyph) return i;
  }
  return std::nullopt;
}

int GlyphClass(const Table& classes, int glyph) {
  if (classes.U16(0) == 2) return FindInRanges(classes, glyph, false).value_or(0);
  int index = glyph - classes.U16(2);
  return index >= 0 && index < classes.U16(4) ? classes.U16(6 + 2 * size_t(index)) : 0;
}

class Reader {
 public:
  // `glyphs` is only viewed, so it must outlive the Reader. `places` has a slot for each 16-bit
  // glyph number and so needs no range check.
  explicit Reader(std::span<const uint16_t> glyphs)
      : glyphs(glyphs), places(0x10000, noPlace), kerning(glyphs.size() * glyphs.size()) {
    for (size_t i = 0; i < glyphs.size(); i++) places[glyphs[i]] = uint16_t(i);
  }

  std::vector<int16_t> Read(const Table& gpos) {
    for (int index : KerningLookups(gpos)) ReadLookup(gpos.Linked(8).Linked(2 + 2 * size_t(index)));
    // The result is moved out, so a Reader serves for one Read.
    return std::move(kerning);
  }

 private:
  static constexpr uint16_t noPlace = 0xFFFF;

  static std::vector<int> KerningLookups(const Table& gpos) {
    constexpr uint32_t kern = 0x6B65726E;
    Table features = gpos.Linked(6);
    std::vector<int> lookups;
    for (int i = 0, count = features.Count(0, 6); i < count; i++) {
      if (features.U32(2 + 6 * size_t(i)) != kern) continue;
      Table feature = features.Linked(6 + 6 * size_t(i));
      for (int k = 0, used = feature.Count(2, 2); k < used; k++) lookups.push_back(feature.U16(4 + 2 * size_t(k)));
    }
    // Several features can name the same lookup; without this its adjustments would be added once
    // for each.
    std::ranges::sort(lookups);
    lookups.erase(std::unique(lookups.begin(), lookups.end()), lookups.end());
    return lookups;
  }

  void ReadLookup(const Table& lookup) {
    constexpr int pairs = 2, extension = 9;
    // Lookups add up, but within one lookup a pair counts once, so the marks start anew here.
    settled.assign(kerning.size(), false);
    for (int i = 0, count = lookup.Count(4, 2); i < count; i++) {
      // Sound fonts have a dozen; a damaged one must not keep the game waiting.
      if (++tablesRead > 200) return;
      Table table = lookup.Linked(6 + 2 * size_t(i));
      int type = lookup.U16(0);
      if (type == extension) {
        // The wrapper names the real type and a 32-bit offset to the table, counted from the
        // wrapper.
        type = table.U16(2);
        table = table.At(table.U32(4));
      }
      if (type == pairs) ReadPairs(table);
    }
  }

  void ReadPairs(const Table& table) {
    // Each set bit of a format stands for one field of 2 bytes. With format 5 the advance lies
    // behind one other field, at byte 2 of 4.
    auto sizeOf = [](int format) { return 2 * size_t(std::popcount(unsigned(format))); };
    int firstValue = table.U16(4), secondValue = table.U16(6);
    constexpr int advance = 4;
    if (!(firstValue & advance)) return;
    advanceAt = sizeOf(firstValue & (advance - 1));
    recordSize = sizeOf(firstValue) + sizeOf(secondValue);
    bool byClass = table.U16(0) == 2;
    for (size_t first = 0; first < glyphs.size(); first++) {
      std::optional<int> covered = CoverageIndex(table.Linked(2), glyphs[first]);
      if (!covered) continue;
      byClass ? ReadClasses(table, first) : ReadSet(table.Linked(10 + 2 * size_t(*covered)), first);
    }
  }

  void ReadSet(const Table& set, size_t first) {
    for (int i = 0, count = set.Count(0, 2 + recordSize); i < count; i++) {
      size_t record = 2 + (2 + recordSize) * size_t(i);
      uint16_t second = places[set.U16(record)];
      if (second != noPlace) Settle(first, second, set, record + 2);
    }
  }

  void ReadClasses(const Table& table, size_t first) {
    size_t row = size_t(GlyphClass(table.Linked(8), glyphs[first])) * table.U16(14);
    for (size_t second = 0; second < glyphs.size(); second++) {
      int secondClass = GlyphClass(table.Linked(10), glyphs[second]);
      // Class 2 before class 3, with 10 second classes and records of 2 bytes, is read at 16 + 2 *
      // (20 + 3) = 62. Class 0, for glyphs without a class, settles pairs too.
      Settle(first, second, table, 16 + recordSize * (row + secondClass));
    }
  }

  // The first table of a lookup that knows a pair decides.
  void Settle(size_t first, size_t second, const Table& table, size_t record) {
    size_t pair = first * glyphs.size() + second;
    if (!settled[pair]) kerning[pair] = int16_t(kerning[pair] + int16_t(table.U16(record + advanceAt)));
    settled[pair] = true;
  }

  std::span<const uint16_t> glyphs;
  std::vector<uint16_t> places;  // of each glyph among `glyphs`
  std::vector<int16_t> kerning;
  std::vector<bool> settled;
  int tablesRead = 0;
  size_t recordSize = 0, advanceAt = 0;  // of the table that is being read
};

}  // namespace

std::vector<int16_t> ReadKerning(std::span<const uint8_t> gpos, std::span<const uint16_t> glyphs) {
  return Reader(glyphs).Read({gpos});
}

#pragma once
// Records in one block of memory. Their ids notice when the slot has been given to another record.
#include <cstdint>
#include <stdexcept>
#include <vector>

struct SlotId {
  uint32_t slot = ~0u, use = 0;
  bool operator==(const SlotId&) const = default;
};

template <class Record, class Id>
class Slots {
 public:
  Id Add(Record record) {
    uint32_t slot = uint32_t(records.size());
    if (unused.empty()) {
      records.push_back(std::move(record));
      uses.push_back(0);
    } else {
      slot = unused.back();
      unused.pop_back();
      records[slot] = std::move(record);
    }
    ++uses[slot];  // odd while the slot is in use
    return IdOf(slot);
  }
  void Remove(Id id) {
    ++uses[id.slot];
    unused.push_back(id.slot);
  }

  bool Has(Id id) const { return id.slot < uses.size() && uses[id.slot] == id.use; }
  Id IdOf(uint32_t slot) const { return {{slot, uses[slot]}}; }
  // Throws for what was removed.
  Record& operator[](Id id) {
    if (!Has(id)) throw std::logic_error("something is used here that was removed");
    return records[id.slot];
  }
  const Record& operator[](Id id) const { return const_cast<Slots&>(*this)[id]; }

  Record& operator[](uint32_t slot) { return records[slot]; }
  const Record& operator[](uint32_t slot) const { return records[slot]; }
  // Calls visit(record) for each in use.
  template <class Visit>
  void ForEach(Visit visit) {
    for (uint32_t slot = 0; slot < records.size(); ++slot) {
      if (uses[slot] & 1) visit(records[slot]);
    }
  }

 private:
  std::vector<Record> records;
  std::vector<uint32_t> uses, unused;
};

#pragma once
#include <memory>
#include <memory_resource>
#include <ranges>
#include <unordered_map>
#include <vector>

template <class Record>
using RecordList = std::vector<const Record*>;

// The records of a game table by their id.
template <class Record>
class ResourceTable {
 public:
  using Type = Record;

  const Record* Find(int id) const {
    auto found = places.find(id);
    return found == places.end() ? nullptr : all[found->second];
  }
  const RecordList<Record>& All() const { return all; }

  // One with the same id takes the place of the earlier one, which lives on: lists may have it already.
  void Add(std::unique_ptr<const Record> record) {
    auto [place, isNew] = places.emplace(record->id, all.size());
    if (isNew) all.push_back(nullptr);
    all[place->second] = record.get();
    records.push_back(std::move(record));
  }

 private:
  std::vector<std::unique_ptr<const Record>> records;
  RecordList<Record> all;
  // Places in `all`; side by side, or growing would look for them all over the memory.
  std::pmr::monotonic_buffer_resource together;
  std::pmr::unordered_map<int, size_t> places{&together};
};

// The same by what several records may have in common.
template <class Key, class Record>
class ResourceIndex {
 public:
  const RecordList<Record>& operator[](const Key& key) const {
    static const RecordList<Record> none;
    auto found = lists.find(key);
    return found == lists.end() ? none : found->second;
  }
  void Add(const Key& key, const Record& record) { lists[key].push_back(&record); }
  auto Keys() const { return lists | std::views::keys; }

 private:
  std::unordered_map<Key, RecordList<Record>> lists;
};

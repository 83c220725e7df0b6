#pragma once
#include <algorithm>
#include <memory>
#include <unordered_map>
#include <vector>

// A record that a server has sent. It never changes: an update brings another one. So who keeps one sees by comparing
// pointers whether it is still the latest, and can show what is different.
template <class Record>
using RecordPtr = std::shared_ptr<const Record>;

// Those of a message, each for itself.
auto ToPointers(const auto& records) {
  using Record = std::decay_t<decltype(*records.begin())>;
  std::vector<RecordPtr<Record>> pointers;
  for (const Record& record : records) pointers.push_back(std::make_shared<const Record>(record));
  return pointers;
}

// What a map holds for a key, without a copy; an empty value when it holds nothing.
template <class Map>
const typename Map::mapped_type& FindOrNone(const Map& map, const typename Map::key_type& key) {
  static const typename Map::mapped_type none;
  auto found = map.find(key);
  return found == map.end() ? none : found->second;
}

// In the place of `before`, if that is on the list.
template <class Record>
void Put(std::vector<RecordPtr<Record>>& list, const RecordPtr<Record>& record, const RecordPtr<Record>& before) {
  auto place = before ? std::ranges::find(list, before) : list.end();
  if (place == list.end())
    list.push_back(record);
  else
    *place = record;
}

// Records by what several of them have in common, in the order in which they first came.
template <class Key, class Record>
class RecordIndex {
 public:
  using List = std::vector<RecordPtr<Record>>;

  const List& operator[](const Key& key) const { return FindOrNone(lists, key); }

  void Put(const Key& key, const RecordPtr<Record>& record, const RecordPtr<Record>& before) {
    ::Put(lists[key], record, before);
  }

 private:
  std::unordered_map<Key, List> lists;
};

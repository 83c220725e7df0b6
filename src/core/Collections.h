#pragma once
// Lists and maps that are read with an index or a key from data, a server or a player, and two that forget what is old.
// Nothing in the game calls SetClamped yet.
#include <algorithm>
#include <deque>
#include <utility>
#include <vector>

#include "engine/base/Guard.h"

namespace Utility {

// Null outside the list.
template <class List>
auto TryGet(List& list, long long index) {
  return index >= 0 && size_t(index) < std::size(list) ? &list[size_t(index)] : nullptr;
}

template <class List, class Value = typename List::value_type>
Value GetSafe(const List& list, long long index, Value otherwise = {}) {
  auto found = TryGet(list, index);
  return found ? *found : otherwise;
}

// The element nearest to `index`; `otherwise` for an empty list.
template <class List, class Value = typename List::value_type>
Value GetClamped(const List& list, long long index, Value otherwise = {}) {
  return std::empty(list) ? otherwise : Value(list[size_t(std::clamp(index, 0LL, (long long)std::size(list) - 1))]);
}

// False for an empty list.
template <class List>
bool SetClamped(List& list, long long index, typename List::value_type value) {
  if (std::empty(list)) return false;
  list[size_t(std::clamp(index, 0LL, (long long)std::size(list) - 1))] = std::move(value);
  return true;
}

template <class Map, class Value = typename Map::mapped_type>
Value GetValueOrDefault(const Map& map, const typename Map::key_type& key, Value otherwise = {}) {
  auto found = map.find(key);
  return found == map.end() ? otherwise : Value(found->second);
}

template <class Map, class Key = typename Map::key_type, class Value = typename Map::mapped_type>
Value GetValueOrDefaultUseFallback(const Map& map, const Key& key, const Key& fallbackKey, Value otherwise = {}) {
  return GetValueOrDefault(map, map.contains(key) ? key : fallbackKey, otherwise);
}

}  // namespace Utility

// Keeps the newest elements, the oldest first. A bad index throws.
template <class T>
class CyclicList {
 public:
  explicit CyclicList(size_t capacity) : capacity(capacity) {}

  void Add(T item) {
    if (items.size() == capacity) items.pop_front();
    items.push_back(std::move(item));
  }
  void RemoveAt(long long index) {
    At(items, index);
    items.erase(items.begin() + index);
  }
  bool Remove(const T& item) {  // the oldest that equals it
    int index = IndexOf(item);
    if (index >= 0) RemoveAt(index);
    return index >= 0;
  }
  void Clear() { items.clear(); }

  size_t size() const { return items.size(); }
  T& operator[](long long index) { return At(items, index); }
  const T& operator[](long long index) const { return At(items, index); }
  int IndexOf(const T& item) const {  // -1 when it is not there
    auto found = std::ranges::find(items, item);
    return found == items.end() ? -1 : int(found - items.begin());
  }
  bool Contains(const T& item) const { return IndexOf(item) >= 0; }
  auto begin() const { return items.begin(); }
  auto end() const { return items.end(); }

 private:
  std::deque<T> items;
  size_t capacity;
};

// Forgets the entry that was written longest ago when it is full. Made for some dozens of entries.
template <class Key, class Value>
class CircularDictionary {
 public:
  explicit CircularDictionary(size_t capacity) : capacity(capacity) {}

  void Set(const Key& key, Value value) {
    Remove(key);
    if (entries.size() == capacity) entries.erase(entries.begin());
    entries.emplace_back(key, std::move(value));
  }
  const Value* Find(const Key& key) const {
    auto found = std::ranges::find(entries, key, &Entry::first);
    return found == entries.end() ? nullptr : &found->second;
  }
  bool Remove(const Key& key) {
    return std::erase_if(entries, [&](const Entry& entry) { return entry.first == key; }) > 0;
  }
  void Clear() { entries.clear(); }

  size_t size() const { return entries.size(); }
  auto begin() const { return entries.begin(); }
  auto end() const { return entries.end(); }

 private:
  using Entry = std::pair<Key, Value>;
  std::vector<Entry> entries;  // in the order of writing
  size_t capacity;
};

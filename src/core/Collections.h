#pragma once
// Lists and maps that are read with an index or a key from data, a server or a player, and two that forget what is old.
#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <iterator>
#include <list>
#include <mutex>
#include <ranges>
#include <stdexcept>
#include <unordered_map>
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

// Keeps the newest elements, the oldest first, in room that it takes at the beginning. A bad index throws.
template <class T>
class CyclicList {
 public:
  explicit CyclicList(size_t capacity) : items(capacity) {}

  void Add(T item) {
    items[Place(count)] = std::move(item);
    if (count == items.size())
      offset = Place(1);
    else
      count++;
  }
  void RemoveAt(long long index) {
    (*this)[index];
    if (index == 0) offset = Place(1);
    for (size_t i = size_t(index); index > 0 && i + 1 < count; i++) items[Place(i)] = std::move(items[Place(i + 1)]);
    count--;
  }
  bool Remove(const T& item) {  // the oldest that equals it
    int index = IndexOf(item);
    if (index >= 0) RemoveAt(index);
    return index >= 0;
  }
  void Clear() { offset = count = 0; }

  size_t size() const { return count; }
  const T& operator[](long long index) const {
    if (index < 0 || size_t(index) >= count) throw std::out_of_range("CyclicList");
    return items[Place(size_t(index))];
  }
  T& operator[](long long index) { return const_cast<T&>(std::as_const(*this)[index]); }
  int IndexOf(const T& item) const {  // -1 when it is not there
    auto found = std::ranges::find(*this, item);
    return found == end() ? -1 : int(found.index);
  }
  bool Contains(const T& item) const { return IndexOf(item) >= 0; }

  struct Iterator {
    using value_type = T;
    using difference_type = std::ptrdiff_t;
    const CyclicList* list = nullptr;
    size_t index = 0;

    const T& operator*() const { return list->items[list->Place(index)]; }
    Iterator& operator++() { return index++, *this; }
    Iterator operator++(int) { return {list, index++}; }
    bool operator==(const Iterator&) const = default;
  };
  Iterator begin() const { return {this, 0}; }
  Iterator end() const { return {this, count}; }

 private:
  size_t Place(size_t index) const { return (offset + index) % items.size(); }

  std::vector<T> items;
  size_t offset = 0, count = 0;
};

// Forgets the entry that was written longest ago when it is full.
template <class Key, class Value>
class CircularDictionary {
 public:
  explicit CircularDictionary(size_t capacity) : capacity(std::max<size_t>(capacity, 1)) {}

  void Add(const Key& key, Value value) {
    Remove(key);
    if (entries.size() == capacity) Remove(Key(entries.front().first));
    places[key] = entries.emplace(entries.end(), key, std::move(value));
  }
  const Value* TryGetValue(const Key& key) const {  // null for a missing one
    auto found = places.find(key);
    return found == places.end() ? nullptr : &found->second->second;
  }
  const Value& operator[](const Key& key) const { return places.at(key)->second; }  // throws for a missing one
  bool ContainsKey(const Key& key) const { return places.contains(key); }
  bool Remove(const Key& key) {
    auto found = places.find(key);
    if (found == places.end()) return false;
    entries.erase(found->second);
    places.erase(found);
    return true;
  }
  void Clear() {
    places.clear();
    entries.clear();
  }

  size_t size() const { return entries.size(); }
  auto Keys() const { return std::views::keys(entries); }
  auto Values() const { return std::views::values(entries); }
  auto begin() const { return entries.begin(); }
  auto end() const { return entries.end(); }

 private:
  using Entries = std::list<std::pair<Key, Value>>;
  Entries entries;  // in the order of writing
  std::unordered_map<Key, typename Entries::iterator> places;
  size_t capacity;
};

// From one thread to another. Where nothing comes within half a second, an empty item is taken; none may be put in.
template <class T>
class BlockingQueue {
 public:
  void Enqueue(T item) {
    if constexpr (requires { item == nullptr; }) {
      if (item == nullptr) throw std::invalid_argument("data");
    }
    std::lock_guard lock(mutex);
    items.push_back(std::move(item));
    hasNews.notify_one();
  }
  T Dequeue() {
    std::unique_lock lock(mutex);
    while (items.empty()) {  // another reader may have been quicker
      const bool isOver = hasNews.wait_for(lock, std::chrono::milliseconds(500)) == std::cv_status::timeout;
      if (isOver && items.empty()) return {};
    }
    T item = std::move(items.front());
    items.pop_front();
    return item;
  }
  void Clear() {
    std::lock_guard lock(mutex);
    items.clear();
  }

  // for (T item : queue): whatever comes, without an end
  struct Iterator {
    BlockingQueue* queue;
    T operator*() const { return queue->Dequeue(); }
    Iterator& operator++() { return *this; }
    bool operator==(std::default_sentinel_t) const { return false; }
  };
  Iterator begin() { return {this}; }
  std::default_sentinel_t end() { return {}; }

 private:
  std::mutex mutex;
  std::condition_variable hasNews;
  std::deque<T> items;
};

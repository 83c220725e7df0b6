#pragma once
#include <cstddef>
#include <utility>
#include <vector>

// A list that does not change any more, as small as a pointer: most of the lists that a record has are empty.
template <class T>
class List {
 public:
  using value_type = T;

  List() = default;
  List(std::vector<T> items) : items(items.empty() ? nullptr : new std::vector<T>(std::move(items))) {}
  List(const List& other) : List(std::vector<T>(other)) {}
  List(List&& other) : items(std::exchange(other.items, nullptr)) {}
  List& operator=(List other) { return std::swap(items, other.items), *this; }
  ~List() { delete items; }

  operator const std::vector<T>&() const {
    static const std::vector<T> none;
    return items ? *items : none;
  }
  const T& operator[](size_t index) const { return (*items)[index]; }
  auto begin() const { return Items().begin(); }
  auto end() const { return Items().end(); }
  size_t size() const { return Items().size(); }
  bool empty() const { return !items; }

 private:
  const std::vector<T>& Items() const { return *this; }

  const std::vector<T>* items = nullptr;  // std::unique_ptr would cost every file that knows tables 0.2 s
};

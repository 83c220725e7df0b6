#pragma once
#include <memory>
#include <vector>

// A list that does not change any more, as small as a pointer: most of the lists that a record has are empty.
template <class T>
class List {
 public:
  using value_type = T;

  List() = default;
  List(std::vector<T> items) : items(items.empty() ? nullptr : new std::vector<T>(std::move(items))) {}
  List(const List& other) : List(std::vector<T>(other)) {}
  List(List&&) = default;
  List& operator=(List other) { return items = std::move(other.items), *this; }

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

  std::unique_ptr<const std::vector<T>> items;
};

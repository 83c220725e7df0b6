#pragma once
// A field of a table's row that is different until the test ends. All tests of a process have the same rows.
//
//   const Changed order(ResourceItem::Get(thread)->order, 99);
#include <type_traits>
#include <utility>

template <class T>
class Changed {
 public:
  Changed(const T& field, std::type_identity_t<T> value)
      : field(const_cast<T&>(field)), before(std::exchange(this->field, value)) {}
  ~Changed() { field = before; }
  Changed(const Changed&) = delete;

 private:
  T& field;
  const T before;
};

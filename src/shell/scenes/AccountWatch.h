#pragma once
// What outlives scenes and connections, and whoever signs in next must not find.
#include <cstddef>
#include <cstdint>
#include <tuple>
#include <utility>

class AccountWatch {
 public:
  bool HasChanged();  // since it was asked last

 private:
  std::tuple<size_t, int, int64_t> known;
};

// A value that begins anew with each account: for what a file remembers of the player from screen to screen.
template <class T>
class OfAccount {
 public:
  explicit OfAccount(T first = {}) : first(std::move(first)), value(this->first) {}

  T& operator*() {
    if (account.HasChanged()) value = first;
    return value;
  }
  T* operator->() { return &**this; }

 private:
  const T first;
  T value;
  AccountWatch account;
};

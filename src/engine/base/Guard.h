#pragma once
// The engine calls into game code only through a guard: an error ends that one call and the frame goes on.
#include <concepts>
#include <cstddef>
#include <limits>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <utility>

// Logs the exception that is being handled. `where` names the class or file whose code failed, `what` the call.
void LogCaught(const char* where, const char* what);

// Runs `call`; false when it threw.
template <class Call>
bool Guard(const char* where, const char* what, Call&& call) {
  try {
    std::forward<Call>(call)();
    return true;
  } catch (...) {
    LogCaught(where, what);
    return false;
  }
}

[[noreturn]] void ThrowBadIndex(long long index, size_t size);

// For indices that come from data, a server or a player: throws instead of reading outside the list.
template <class List>
decltype(auto) At(List&& list, long long index) {
  if (index < 0 || size_t(index) >= std::size(list)) ThrowBadIndex(index, std::size(list));
  return std::forward<List>(list)[size_t(index)];
}

// a / b for a divisor that comes from data, a server or a player: 0 when b is 0.
template <class A, class B>
constexpr auto Ratio(A a, B b) {
  using Result = std::common_type_t<A, B>;
  return b == 0 ? Result(0) : Result(a) / Result(b);
}

// A number from data, a server or a player as a whole one of type T: the nearest end of T's range for what lies beyond
// it, 0 for NaN. For sums and differences of ints, widen first: Saturate<int>(int64_t(a) - b).
template <std::integral T, class From>
constexpr T Saturate(From value) {
  constexpr T least = std::numeric_limits<T>::min(), most = std::numeric_limits<T>::max();
  if constexpr (std::integral<From>)
    return std::cmp_less(value, least) ? least : std::cmp_greater(value, most) ? most : T(value);
  else
    return value != value ? 0 : value <= From(least) ? least : value >= From(most) ? most : T(value);
}

#pragma once
#include <type_traits>
#include <utility>

namespace Utility {

// Keeps the new value, and says whether it differs from the one before. `std::exchange(kept, now) != kept` does not:
// a compiler may read the right side first or last.
template <class T>
bool Renew(T& kept, std::type_identity_t<T> now) {
  if (kept == now) return false;
  kept = std::move(now);
  return true;
}

}  // namespace Utility

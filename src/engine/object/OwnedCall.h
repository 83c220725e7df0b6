#pragma once
#include <functional>
#include <utility>

#include "engine/object/Object.h"

// A closure together with its owner, for where it is one option among others and the owner cannot come first in the
// call. The owner's memory is kept as long as the closure is, so `this` may be captured; the owner may be nullptr.
//   .done = {this, [this](bool worked) { if (Alive()) ... }}
template <class... Arguments>
class OwnedCall {
 public:
  OwnedCall() = default;  // does nothing
  OwnedCall(Object* owner, std::function<void(Arguments...)> call) : owner(owner), call(std::move(call)) {}

  explicit operator bool() const { return bool(call); }
  void operator()(Arguments... arguments) const {
    if (call) call(arguments...);
  }

 private:
  Keep owner;
  std::function<void(Arguments...)> call;
};

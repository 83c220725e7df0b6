#pragma once
// What outlives scenes and connections, and whoever signs in next must not find.
#include <functional>
#include <string>
#include <tuple>
#include <utility>

#include "shell/player/MyPlayer.h"
#include "shell/scenes/Connections.h"

class AccountWatch {
 public:
  bool HasChanged() {  // since it was asked last
    const Connections& signedIn = Connections::Get();
    std::tuple now{std::hash<std::string>()(signedIn.accountID), signedIn.GetChainID(),
                   MyPlayer::Get() ? MyPlayer::Get()->ID() : 0};
    return std::exchange(known, now) != now;
  }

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

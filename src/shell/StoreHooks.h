#pragma once
// When the shop has to talk to the store. It fills this in.
#include <functional>

struct StoreHooks {
  std::function<void()> tablesLoaded = [] {};
};
inline StoreHooks storeHooks;

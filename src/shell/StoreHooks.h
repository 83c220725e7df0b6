#pragma once
// When the shop has to talk to the store. It fills these in.
#include <functional>

struct StoreHooks {
  std::function<void()> tablesLoaded = [] {};
  std::function<void()> signedIn = [] {};  // on the world server, each time
};
inline StoreHooks storeHooks;

#pragma once
// The clan's variables as far as a screen has asked for them.
#include <map>

#include "core/Collections.h"
#include "features/clan/ClanRules.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"

struct Clanvars {
  std::map<int, int> values;

  int64_t operator()(int varID) const { return Utility::GetValueOrDefault(values, varID); }

  // The newest of those that `values` has; `owner` holds this.
  void Renew(UIPopup* owner, std::function<void()> worked = [] {}, AskOptions options = {});
};

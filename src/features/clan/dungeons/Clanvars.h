#pragma once
// The clan's variables as far as a screen has asked for them.
#include <map>

#include "features/clan/ClanRules.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"

struct Clanvars {
  std::map<int, int> values;

  int64_t operator()(int varID) const { return Utility::GetValueOrDefault(values, varID); }

  // Those that these maps count and ask for, also when a new week has begun. `owner` holds this; it closes when they do
  // not come.
  void Load(UIPopup* owner, const MapRows& maps, std::function<void()> loaded);
  // The newest of those that `values` has; `owner` holds this.
  void Renew(UIPopup* owner, std::function<void()> worked = [] {}, std::function<void()> failed = {});
};

// For screens that only members have a use for
bool TellsOfLeavingClan(const GameEvent& event);

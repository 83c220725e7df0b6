#pragma once
#include "data/GameData.h"
#include "prefs/GamePrefs.h"

// Not every chain has pets that fight.
inline bool AreCombatPetsAvailable() {
  const std::vector<bool>& chains = GameData::Get().GetBoolArray("CombatPetAvailable");
  int chain = selectedChainID.Get() - 1;
  return chain >= 0 && size_t(chain) < chains.size() && chains[size_t(chain)];
}

#pragma once
// What the field and the features know and the folders below them ask for. Whoever a fact belongs to writes it here.
// Whether the application is in the background: PlatformManager::Paused.
#include <cstdint>
#include <unordered_set>

struct ResourceMap;

struct PlayState {
  // --- The field
  const ResourceMap* map = nullptr;       // where the player is; null while no map is loaded
  int64_t unitID = 0;                     // of the player's own unit; 0 while there is none
  std::unordered_set<int64_t> wornItems;  // ids of the equipment that this unit wears
  float power = 0;                        // combat power in the current room; 0 outside of rooms

  // --- Features
  bool movementBlocked = false;  // the tutorial explains something
  bool powerSaving = false;      // a dark screen covers the field: nobody sees effects, figures and the camera
};
inline PlayState playState;

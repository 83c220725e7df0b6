#pragma once
// What the screens of orbs, seals and relics share.
#include "data/Localizer.h"
#include "engine/controls/DropDown.h"
#include "features/equipment/parts/ItemScreen.h"
#include "items/received/Received.h"
#include "shell/player/MyPlayer.h"
#include "ui/Nodes.h"

// Redraws once a frame when the player has changed.
class RealmScreen : public ItemScreen {
  FIELDS(ItemScreen)
 public:
  RealmScreen() { needsItem = false; }
  void InitializeUsingToken(const std::vector<std::string>&) override {}

 protected:
  // `done` hears what came out: nothing after a refusal or a lost reply, of which the player is told.
  void RequestMerge(const ResourceItem& recipe, int64_t count, const std::vector<int64_t>& materialIDs,
                    std::function<void(ItemList)> done);
};

void FillDropDown(DropDown& list, const std::vector<std::string>& texts, int chosen = 0);

#pragma once
// What the screens of orbs, seals and relics share.
#include "data/Localizer.h"
#include "engine/controls/DropDown.h"
#include "features/equipment/parts/ItemScreen.h"
#include "items/received/Received.h"
#include "net/messages/items.pb.h"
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
                    std::function<void(ItemList)> done) {
    network::CreateItem request;
    request.set_item_data_id(recipe.id);
    request.set_cnt(int(count));
    request.mutable_selected_item_ids()->Assign(materialIDs.begin(), materialIDs.end());
    auto reply = [done](const network::CreateItem::Result& result) {
      if (!GameManager::Get().HandleCommonStatus(result)) return done({});
      LoginEdgeQuick();
      done(ToPointers(result.add_items()));
    };
    auto failed = [done](int status) {
      clientHooks.showFailure(status);
      done({});
    };
    SendPacket(request, reply, {.failed = failed, .skipRefreshEdge = true, .checkDestroyed = true});
  }
};

inline void FillDropDown(DropDown& list, const std::vector<std::string>& texts, int chosen = 0) {
  std::vector<DropDown::Option> options;
  for (const std::string& text : texts) options.push_back({text});
  list.SetOptions(std::move(options));
  list.SetSilently(chosen);
}

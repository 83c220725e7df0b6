/*
 * Sends a merge request for the realm screens and hands its outcome to a callback, and fills their
 * drop-down lists.
 */
#include "features/realm/RealmScreen.h"

#include "net/messages/items.pb.h"

void RealmScreen::RequestMerge(const ResourceItem& recipe, int64_t count, const std::vector<int64_t>& materialIDs,
                               std::function<void(ItemList)> done) {
  network::CreateItem request;
  request.set_item_data_id(recipe.id);
  request.set_cnt(int(count));
  request.mutable_selected_item_ids()->Assign(materialIDs.begin(), materialIDs.end());
  auto reply = [done](const network::CreateItem::Result& result) {
    // A refusal still calls `done`, with an empty list, so a waiting screen can go on.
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

void FillDropDown(DropDown& list, const std::vector<std::string>& texts, int chosen) {
  std::vector<DropDown::Option> options;
  for (const std::string& text : texts) options.push_back({text});
  list.SetOptions(std::move(options));
  // The options come first, because `chosen` is an index into the new ones.
  list.SetSilently(chosen);
}

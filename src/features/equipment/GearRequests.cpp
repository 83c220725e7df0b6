/*
 * Builds the requests that change a piece of gear. Wearing and mending are sent from here through
 * Ask, with a sound and the caller's `done` after success. Levelling up and extending are only put
 * together, and the caller sends them and handles the reply.
 */
#include "features/equipment/GearRequests.h"

#include "data/ResourceItem.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/using.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"

// `done` is called without a check, so it must not be empty, unlike that of RequestRepair.
void RequestWear(Component* asker, const network::TItem& item, int gearUse, std::function<void()> done) {
  network::UseCashItem request;
  request.set_item_id(item.id());
  request.set_param1(gearUse);
  auto worked = [=](auto&) {
    UIPopup::PlayFX(gearUse == GearUse::WEAR ? "Units/Audio/User_Interface/USER_INTERFACE_Bubble_Click_01.wav"
                                             : "Units/Audio/User_Interface/USER_INTERFACE_Bubble_Click_03.wav");
    done();
  };
  Ask(asker, request, worked, {.renewsField = true});
}

void RequestRepair(Component* asker, const network::TItem& item, const ItemAmounts& materials,
                   std::function<void()> done) {
  network::RepairItem request;
  request.set_item_id(item.id());
  // Materials are named by kind and amount, not by the id of an owned item.
  for (auto [dataID, count] : materials) {
    network::TItem& material = *request.add_selected_material_items();
    material.set_data_id(dataID);
    material.set_count(int(count));
  }
  auto mended = [done](auto&) {
    UIPopup::PlayFX("ui_dagger_up");
    LoginEdgeQuick();
    if (done) done();
  };
  Ask(asker, request, mended);
}

network::LevelUpItem ToLevelUp(const network::TItem& item, int boosters) {
  network::LevelUpItem request;
  request.set_item_id(item.id());
  request.set_cnt(1);
  // Without boosters the bonus item stays unset in the message. With them the item needs a table
  // row, as that tells which bonus item to use.
  if (boosters > 0) {
    request.mutable_selected_prob_bonus_item()->set_data_id(GetData(item)->levelUpProbBonusItemID);
    request.mutable_selected_prob_bonus_item()->set_count(boosters);
  }
  return request;
}

network::ExtendLevelItem ToExtension(const network::TItem& item) {
  network::ExtendLevelItem request;
  request.set_target_item_id(item.id());
  return request;
}

// What servers say by themselves, whatever the player does. Features have theirs in files of their own.
#include "core/ItemIDs.h"
#include "core/Localization.h"
#include "data/ResourceItem.h"
#include "net/Client.h"
#include "net/PushHandlers.h"
#include "net/StatusCode.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/notices.pb.h"
#include "net/messages/progress.pb.h"
#include "net/messages/rooms.pb.h"
#include "platform/AdManager.h"
#include "shell/GameManager.h"
#include "shell/items/ItemScreens.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/RoomScenes.h"
#include "ui/popups/Popup_CenterToast.h"

namespace {

GameManager& Game() { return GameManager::Get(); }

// --- Notices

void ShowAlert(const network::Alert& push) {
  if (!push.text().empty()) Game().ShowAlert(push.text());
}

void ShowCenterLabel(const network::SendCenterLabel& push) {
  Game().ShowCenterLabel(push.text(), push.type());
  gameEvents.DispatchEvent(GameEventType::SHOW_CENTER_LABEL, push.type(), push.text());
}

void ShowToast(const network::ShowToast& push) { Game().ShowToast(push.text(), push.duration()); }

void ShowCenterToast(const network::ShowCenterToast& push) { Game().ShowPopup<Popup_CenterToast>()->Initialize(push); }

// --- Rooms

void EnterRoom(const network::JoinRoom::Result& joined) {
  Game().HideLoading();
  const bool hasLine = EdgeClient::Get().IsConnected();  // else that place has gone with it
  if (StatusCode::IsSuccess(joined.status()) && joined.has_room() && hasLine) HandleJoinedRoom(joined);
}

void EndRoom(const network::LeaveRoom&) { DestroyRoom(); }

void EndMatching(const network::MatchingUpdated& push) {
  if (push.state() == network::MatchingUpdated::Failed) Game().HideLoading();
}

void BeginDay(const network::DayContinued&) { LoginEdgeQuick(); }

// --- Items

// What is only to be listed goes into the player's totals by itself.
void ShowItems(const network::ShowGotItems& push) {
  if (push.show_conquer_rewards()) {
    Game()
        .ShowAlert("")
        ->SetTitle(L("Popup_OfflineReward_Rewards"))
        .SetItems({push.items().begin(), push.items().end()});
  } else if (push.show_popup() && (push.item_data_id() != ItemIDs::EVENT_ITEM_HISTORY || IsTutorialEnded())) {
    showGotItems({ToPointers(push.items()), push.item_data_id(), push.title(), push.body()});
  }
}

// From whatever screen the item was bought.
void EndPurchase(const network::BuyCashItem::Result& result) {
  if (!Game().HandleCommonStatus(result)) return;
  const ResourceItem* bought = ResourceItem::Get(result.item_data_id());
  if (result.add_items_size() > 0 && bought && bought->showGotItems) {
    if (bought->ContainsTag(Tag::USE_IMMEDIATE))
      Game().ShowToast(L("Alert_Use_Immediate_Complete"));
    else
      showGotItems({ToPointers(result.add_items()), result.item_data_id(), "", ""});
  }
  gameEvents.DispatchEvent(GameEventType::BUY_ITEM_SUCCESS);
  AdManager::PrepareRewardedAdIfNotReady();
}

const PushHandlers pushes{ShowAlert, ShowCenterLabel, ShowToast, ShowCenterToast, EnterRoom,
                          EndRoom,   EndMatching,     BeginDay,  ShowItems,       EndPurchase};

}  // namespace

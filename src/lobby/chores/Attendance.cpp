#include "lobby/chores/Attendance.h"

#include "lobby/LobbyHooks.h"
#include "net/messages/items.pb.h"
#include "net/messages/notices.pb.h"
#include "shell/GameManager.h"
#include "shell/PlayState.h"
#include "shell/items/ItemScreens.h"
#include "shell/player/MyPlayer.h"
#include "ui/OpenScreen.h"

void HandleAttendanceUpdated() {
  lobbyHooks.checkAttendance(false);
  lobbyHooks.checkAttendance(true);
}

void HandleAttendanceReward(const network::ShowEventAttendance& reward) {
  constexpr const char* board = "Popup_Event";
  const ResourceItem* sheet = ResourceItem::Get(reward.event_item_id());
  if (!sheet || !sheet->autoReward) {
    OwnedCall<> next{nullptr, [] { lobbyHooks.checkAttendance(false); }};
    return showGotItems(
        {.items = ToPointers(reward.items()), .title = reward.title(), .body = reward.body(), .closed = next});
  }
  // By the whole name: those of other screens begin alike.
  auto isBoard = [](const Ref<UIPopup>& popup) { return popup->node->name == board; };
  const bool mayOpen = IsTutorialEnded() && !playState.tutorialEnding;
  if (mayOpen && std::ranges::none_of(GameManager::Get().Popups(), isBoard)) OpenScreen(board);
  lobbyHooks.keepAttendance(reward);
}

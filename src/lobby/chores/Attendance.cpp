/*
 * Hands attendance news on to the lobby through lobbyHooks, apart from rewards that are shown here
 * directly.
 */
#include "lobby/chores/Attendance.h"

#include "lobby/LobbyHooks.h"
#include "net/messages/items.pb.h"
#include "net/messages/notices.pb.h"
#include "shell/GameManager.h"
#include "shell/items/ItemScreens.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/Scene_Base.h"

void HandleAttendanceUpdated() {
  lobbyHooks.checkAttendance(false);
  lobbyHooks.checkAttendance(true);
}

void HandleAttendanceReward(const network::ShowEventAttendance& reward) {
  const ResourceItem* sheet = ResourceItem::Get(reward.event_item_id());
  // Items without data, or whose sheet does not hand out by itself, get the plain window; the
  // others are left to the hook below.
  if (!sheet || !sheet->autoReward) {
    // At once, before the player begins something else
    OwnedCall<> next{nullptr,
                     [] { AfterFrames(GameManager::Get().scene.Get(), 1, [] { lobbyHooks.checkAttendance(false); }); }};
    // Closing the window leads to the next check one frame later, bound to the current scene.
    return showGotItems(
        {.items = ToPointers(reward.items()), .title = reward.title(), .body = reward.body(), .closed = next});
  }
  lobbyHooks.keepAttendance(reward);
}

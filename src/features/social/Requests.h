#pragma once
#include <functional>

#include "engine/object/OwnedCall.h"
#include "net/Client.h"
#include "shell/GameManager.h"

// For a request whose reply is only a status. The player reads what went wrong; `done` hears in every case whether it
// has worked, also when its screen is gone.
template <class Request>
void AskAndTell(Client& server, const Request& request, bool withLoading, OwnedCall<bool> done = {}) {
  auto reply = [done](const typename Request::Result& result) { done(GameManager::Get().HandleCommonStatus(result)); };
  auto failed = [done](int status) {
    clientHooks.showFailure(status);
    done(false);
  };
  server.SendPacket(nullptr, request, reply, {.failed = failed, .withLoading = withLoading});
}

// A request that names a player.
template <class Request>
Request About(int64_t playerID) {
  Request request;
  request.set_player_id(playerID);
  return request;
}

// Asks yes or no; `agreed` outlives the screen that asks.
inline Ref<Popup_Alert> Confirm(std::string_view question, std::function<void()> agreed) {
  return GameManager::Get().ShowAlert(nullptr, AlertType::YES_NO, question, [agreed](int answer) {
    if (answer == UIPopup::OK) agreed();
  });
}

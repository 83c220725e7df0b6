#pragma once
#include <functional>

#include "net/Client.h"
#include "shell/GameManager.h"

template <class Request>
struct ClanReply {
  std::function<void(const typename Request::Result&)> worked = {};
  std::function<void()> failed = {};  // refused or lost; the player has been told
  bool withLoading = true, skipRefreshEdge = false;
};

// Neither handler is called once `owner` has gone. Without an owner one of them always is.
template <class Request>
void AskFor(Component* owner, const Request& request, ClanReply<Request> how, Client& server = WorldClient::Get()) {
  auto reply = [owner, how](const typename Request::Result& result) {
    const bool hasWorked = GameManager::Get().HandleCommonStatus(result);
    if (owner && !owner->Alive()) return;
    if (hasWorked && how.worked) how.worked(result);
    if (!hasWorked && how.failed) how.failed();
  };
  auto lost = [owner, how](int status) {
    clientHooks.showFailure(status);
    if ((!owner || owner->Alive()) && how.failed) how.failed();
  };
  server.SendPacket(owner, request, reply,
                    {.failed = lost, .withLoading = how.withLoading, .skipRefreshEdge = how.skipRefreshEdge});
}

inline void AlertStatus(int status) { GameManager::Get().ShowAlert(L(std::to_string(status))); }

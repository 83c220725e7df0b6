// What there is nothing of yet: the reply is a success with an empty list. And what needs no answer.
#include "net/messages/account.pb.h"
#include "net/messages/notices.pb.h"
#include "net/messages/social.pb.h"
#include "server/Handlers.h"
#include "server/Players.h"

namespace {

template <class Request>
typename Request::Result Nothing(WorldPlayer& me, const Request&) {
  me.Me();
  return {};
}

template <class Player, class Message>
void Ignore(Player&, const Message&) {}

const Handlers handlers{Nothing<network::GetMailbox>, Ignore<WorldPlayer, network::TrackScene>,
                        Ignore<EdgePlayer, network::TrackScene>, Ignore<WorldPlayer, network::UpdatePushToken>};

}  // namespace

// What clients tell and no local server needs to know.
#include "net/messages/account.pb.h"
#include "server/Handlers.h"
#include "server/Players.h"

template <class Player, class Message>
static void Ignore(Player&, const Message&) {}

const Handlers handlers{Ignore<WorldPlayer, network::TrackScene>, Ignore<EdgePlayer, network::TrackScene>,
                        Ignore<WorldPlayer, network::UpdatePushToken>};

#pragma once
// What a server does with a message: one function, which is found by the type of the message that it takes.
//
//   network::Signup::Result SignUp(WorldPlayer& me, const network::Signup& request) { ... }
//   void PlayerEndGame(EdgePlayer& me, const network::PlayerEndGame& message) { ... }  // has no reply
//   const Handlers handlers{SignUp, PlayerEndGame};
//
// The first argument says which server it belongs to. One that cannot do what it is asked throws a Refusal: the client
// gets its status and message in the usual reply. So it does, without any handler, for what nobody has written yet.
// On the world server a refusal also undoes what the handler has done to its own account and to what is shared. Other
// accounts stay as it left them, so change those last.
#include <concepts>
#include <functional>
#include <map>
#include <memory>
#include <source_location>
#include <string>
#include <type_traits>

#include "net/Envelope.h"
#include "rules/Verdict.h"
#include "server/Hub.h"

using Refusal = Verdict;  // one that is thrown
inline void Demand(const Verdict& verdict) {
  if (!verdict) throw verdict;
}

std::string Refuse(const network::Packet& request, int status, const std::string& words);  // as a frame, if it has one

// Refuses what does not read as that request, and what is longer than the game sends it: net/TextLimits.h.
void ReadRequest(const network::Packet& packet, google::protobuf::Message& request);

// For what is registered twice, before main begins.
[[noreturn]] void StopForTwo(const char* what, int number);

class HandlerTable {
 public:
  using Refused = std::function<std::string(const Refusal&)>;
  // Returns the reply, if there is one.
  using Handler = std::function<std::unique_ptr<google::protobuf::Message>(Peer&, const network::Packet&)>;

  void Add(int type, std::source_location place, Handler handler);
  bool Has(int type) const { return handlers.contains(type); }
  // The reply as a frame, "" when there is none.
  // `refused` undoes what has to be undone, and gives the words for the player.
  std::string Answer(Peer& me, const network::Packet& packet, const Refused& refused) const;

 private:
  std::map<int, Handler> handlers;
  std::map<int, std::source_location> places;
};

template <std::derived_from<Peer> Player>
HandlerTable& HandlersOf() {
  static HandlerTable table;
  return table;
}

// A second handler for a message stops the program, which names the places of both.
class Handlers {
 public:
  struct Entry {
    template <class Result, class Player, class Request>
    Entry(Result (*function)(Player&, const Request&), std::source_location place = std::source_location::current()) {
      HandlersOf<Player>().Add(Utility::TypeOf(Request()), place, [function](Peer& me, const network::Packet& packet) {
        Request request;
        ReadRequest(packet, request);
        std::unique_ptr<google::protobuf::Message> reply;
        if constexpr (std::is_void_v<Result>)
          function(static_cast<Player&>(me), request);
        else
          reply = std::make_unique<Result>(function(static_cast<Player&>(me), request));
        return reply;
      });
    }
  };
  Handlers(std::initializer_list<Entry>) {}
};

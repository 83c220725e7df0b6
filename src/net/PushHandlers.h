#pragma once
// What a server says by itself and every scene answers alike, whatever screen is open: one function, which is found by
// the type of the message that it takes.
//
//   void ShowInvitation(const network::InviteFriend& invitation) { ... }
//   const PushHandlers pushes{ShowInvitation};
//
// A screen that only shows the news itself listens in its HandleEvent instead.
#include <functional>
#include <vector>

#include "net/Envelope.h"

class PushHandlers {
 public:
  template <class... Records>
  explicit PushHandlers(void (*... functions)(const Records&)) {
    (Add(functions), ...);
  }

  static void Handle(const network::Packet& packet);

 private:
  struct Handler {
    int type;
    std::function<void(const network::Packet&)> call;
  };

  template <class Record>
  static void Add(void (*function)(const Record&)) {
    All().push_back({Utility::TypeOf(Record()),
                     [function](const network::Packet& packet) { function(Utility::Get<Record>(packet)); }});
  }
  static std::vector<Handler>& All();
};

#pragma once
// Another player in a Session: signed in on both servers and standing in town, but without a screen.
//
//   Company mina("Mina");
//   network::AddFriend request;
//   request.set_player_id(MyPlayer::Get()->ID());
//   Expect(mina.world.Ask(request).status() == StatusCode::SUCCESS);
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Math.h"
#include "game/autoplay/Session.h"
#include "net/Envelope.h"

class Account;
class Link;

class Company {
 public:
  using Message = google::protobuf::Message;

  class Connection {
   public:
    explicit Connection(int port);
    ~Connection();

    void Send(const Message& message);
    void Ask(const Message& request, Message& result, Where where = Where::current());
    template <class Request>
    auto Ask(const Request& request, Where where = Where::current()) {
      typename Request::Result result;
      Ask(request, result, where);
      return result;
    }
    // All of this type that have come so far.
    template <class Record>
    std::vector<Record> Heard() {
      std::vector<Record> records;
      for (auto* packet : Heard(Utility::TypeOf(Record()))) records.push_back(Utility::Get<Record>(*packet));
      return records;
    }
    void Forget();  // what has come so far

   private:
    void Receive();
    std::vector<const network::Packet*> Heard(int type);

    std::unique_ptr<Link> link;
    std::vector<std::unique_ptr<network::Packet>> packets;
    uint64_t lastID = 0;
  };

  explicit Company(const std::string& name, const std::string& as = "beginner");

  int64_t ID() const;
  void GoTo(int mapID, Where where = Where::current());
  void Walk(Vec2 from, Vec2 velocity);  // as a client says it, a few times a second
  Vec2 Position() const;

  const std::string login;
  Account& account;
  Connection world, edge;
};

#pragma once
// The connections of the local servers. One thread serves them all, in turn, and never waits for a client: what one
// does not take yet is kept for it. One that stops reading, falls silent, sends nonsense or asks without end loses its
// connection.
#include <cstdint>
#include <functional>
#include <list>
#include <memory>
#include <string>
#include <vector>

#include "net/Frames.h"

namespace google::protobuf {
class Message;
}

constexpr size_t longestRequest = 256 << 10;

// When there are too many clients, the first that leaves pings unanswered makes way for the next, or else the first
// that has said nothing, or else the first of the lowest standing. Friends stay.
enum class Standing { Stranger, PasserBy, Friend };

// A client as its server sees it.
class Peer {
 public:
  virtual ~Peer();
  Peer(const Peer&) = delete;

  // A request's id makes it the reply. Who cannot be told, because it is too long, loses the connection.
  void Send(const google::protobuf::Message& message, uint64_t id = 0);
  void SendFrame(const std::string& frame);  // made once for many clients
  // Tells the client that it is not wanted any more, and hears nothing more from it.
  void Dismiss();
  void End() { isOver = true; }  // as the client wishes

 protected:
  Peer() = default;

  void CountAsMany(int answers) { answered += answers - 1; }  // an answer that took as long as so many

 private:
  friend class Hub;
  virtual void Handle(const network::Packet& packet) = 0;
  virtual Standing GetStanding() const = 0;

  void Receive();
  void Answer();
  void HandlePing(const network::Packet& packet);
  bool Write();
  void Ping();

  int socket = -1;
  FrameReader reader{longestRequest};
  std::string outgoing;
  uint32_t latency = 0;  // milliseconds
  int silence = 0;       // pings since it was last heard
  bool hasSpoken = false;
  int answered = 0;       // messages since the last ping; what took long counts more than once
  bool isBehind = false;  // it has sent more than could be answered yet,
  int timesBehind = 0;    // at so many pings in a row it had sent all that is answered between two
  bool isDismissed = false, isOver = false;
};

class Hub {
 public:
  using MakePeer = std::function<std::unique_ptr<Peer>()>;

  ~Hub();
  // Clients of this machine only, or of this program, for whom any number serves. Returns the port, any free one for 0;
  // throws when it is taken.
  int Listen(int port, MakePeer makePeer, bool isWithin = false);
  // A client's socket within this program, to which nothing is ever on its way; -1 when nobody listens at the port.
  int Connect(int port);

  void Receive(int milliseconds);  // hands on what has come, and waits no longer than that for it
  bool Write();                    // as much as the clients take; false when that is nothing
  void Ping();                     // every other second: clients go by the time in it, and leave when it stays away

 private:
  struct Listener {
    int socket, port;
    MakePeer makePeer;
  };
  void Accept(const Listener& listener);
  void Add(int socket, const Listener& listener);

  std::vector<Listener> listeners;
  std::list<std::unique_ptr<Peer>> peers;
};

#pragma once
// One TCP connection and its thread, which finds the host, connects, reads and writes. Nobody else uses the socket, and
// it is closed once that thread has ended.
#include <atomic>
#include <cstdint>
#include <deque>
#include <functional>
#include <list>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>

#include "net/Frames.h"
#include "net/messages/Names.h"

namespace google::protobuf {
class Message;
}

struct Arrival {
  std::unique_ptr<network::Packet> packet;
  std::unique_ptr<google::protobuf::Message> message;  // if it was taken out of the packet already
};

class Link {
 public:
  using Unpack = std::unique_ptr<google::protobuf::Message> (*)(const network::Packet&);
  enum class State { Connecting, Open, Closed };

  // `unpack` runs on the link's thread, for each envelope that is to be opened there already. `ahead` is what was known
  // of the server's clock, nothing before its first ping.
  Link(const std::string& host, int port, std::optional<double> ahead, Unpack unpack);
  // Doesn't wait for the network: what was sent last may be lost.
  ~Link();

  State GetState() const { return state; }
  void Send(const network::Packet& packet);
  // What has arrived since the last call, in order.
  std::list<Arrival> Take();

  // Pings are answered here. They tell how far the server's clock is ahead of this device's, in seconds.
  int Pings() const { return pings; }
  std::optional<double> Ahead() const { return knowsClock ? std::optional(ahead.load()) : std::nullopt; }
  uint32_t Latency() const { return latency; }  // as the server has measured it
  double HeardAt() const { return heardAt; }    // in the system's time; 0: not yet
  int Error() const { return error; }           // why it could not connect, as an errno; 0: it did
  // The server said that this connection is over for good.
  bool EndedByServer() const { return endedByServer; }

  // Set while the application is in the background: then pings go unanswered.
  static inline std::atomic<bool> paused = false;

  // For servers in the same program: links get their sockets from here, by the port (-1: nobody listens), and have no
  // threads. They read and write in ExchangeAll, and all that can be there is there when it returns.
  static inline std::function<int(int port)> connectWithin;
  static void ExchangeAll();

 private:
  void Run(std::string host, int port);
  int Connect(const std::string& host, int port);
  bool Wait(int file, short events);
  bool Exchange(int milliseconds);
  bool Receive();
  void Handle(network::Packet& packet);
  void HandlePing(const network::Packet& packet);
  void SetClock(double sample);
  void Write();
  void Wake();

  const Unpack unpack;
  std::atomic<State> state = State::Connecting;
  std::atomic<bool> closing = false, endedByServer = false;
  std::atomic<int> pings = 0, error = 0;
  std::atomic<uint32_t> latency = 0;
  std::atomic<double> heardAt = 0;
  std::atomic<bool> knowsClock;
  std::atomic<double> ahead;
  std::deque<double> lastSamples;  // of it, by the link's thread

  std::mutex mutex;  // for the next two
  std::list<Arrival> arrivals;
  std::string outgoing;

  int socket = -1, wake = -1;
  FrameReader reader;
  std::string writing;  // frames on their way out
  size_t written = 0;   // bytes of them that are gone
  std::thread thread;
};

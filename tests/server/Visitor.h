#pragma once
#include <gtest/gtest.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <functional>
#include <list>

#include "engine/frame/DeviceClock.h"
#include "engine/frame/Time.h"
#include "net/Envelope.h"
#include "net/Frames.h"
#include "net/messages/field.pb.h"
#include "net/messages/packet.pb.h"
#include "server/LocalServers.h"

// A client of no more than a socket, so that a test has as many as it likes. The servers run while it waits.
class Visitor {
 public:
  Visitor(LocalServers& servers, int port) : Visitor(servers.Connect(port), [&servers] { servers.Turn(); }) {}
  Visitor(int socket, std::function<void()> wait) : wait(std::move(wait)), socket(socket) {}  // servers elsewhere
  ~Visitor() { close(socket); }
  Visitor(const Visitor&) = delete;

  void SendBytes(std::string_view bytes) {
    EXPECT_EQ(send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL), ssize_t(bytes.size()));
  }
  void Send(const network::Packet& packet) { SendBytes(MakeFrame(packet)); }
  void Send(const google::protobuf::Message& message) { Send(Utility::MakePacket(message, ++lastID)); }

  // The next message for which `isWanted` holds; those before it are dropped. Type 0 when none comes in so many seconds
  // of the servers.
  template <class Wanted>
  network::Packet Next(Wanted isWanted, double seconds = 30) {
    const double end = DeviceTime() + seconds;
    do {
      AdvanceClock(0.005);
      wait();
      Read();
      while (!packets.empty()) {
        network::Packet packet = std::move(packets.front());
        packets.pop_front();
        if (isWanted(packet)) return packet;
      }
    } while (!isClosed && DeviceTime() < end);
    network::Packet none;
    none.set_type(0);
    return none;
  }
  template <class Record>
  Record Await() {
    Record record;
    network::Packet packet = Next([&](auto& one) { return one.type() == Utility::TypeOf(record); });
    EXPECT_TRUE(Utility::Read(packet, record)) << record.GetTypeName() << " did not come";
    return record;
  }
  // The next news about units that has what is wanted, packed or not.
  template <class Wanted>
  network::PackedUnitPackets AwaitNews(Wanted isWanted) {
    network::PackedUnitPackets news;
    Next([&](const network::Packet& packet) {
      network::CompressedPackedUnitPackets packed;
      if (packet.type() == network::Packet::CompressedPackedUnitPackets && Utility::Read(packet, packed)) {
        news.ParseFromString(Utility::Decompress(packed.packet()));
      } else if (packet.type() != network::Packet::PackedUnitPackets || !Utility::Read(packet, news)) {
        return false;
      }
      return isWanted(news);
    });
    return news;
  }
  template <class Result>
  Result Ask(const google::protobuf::Message& request) {
    Send(request);
    Result result;
    EXPECT_TRUE(Utility::Read(Next([&](auto& one) { return one.id() == lastID; }), result)) << request.GetTypeName();
    return result;
  }
  // Whatever it brings
  void Exchange(const google::protobuf::Message& request) {
    if (isClosed) return;
    Send(request);
    Next([this](auto& one) { return one.id() == lastID; }, 0.02);
  }
  bool IsThrownOut() {
    Next([](auto&) { return false; });
    return isClosed;
  }

  uint64_t lastID = 0;

 private:
  void Read() {
    pollfd file{socket, POLLIN, 0};
    char bytes[4096];
    while (!isClosed && poll(&file, 1, 0) > 0) {
      ssize_t count = recv(socket, bytes, sizeof bytes, 0);
      isClosed = count <= 0;
      if (!isClosed) reader.Add({bytes, size_t(count)});
    }
    for (network::Packet packet; reader.Next(packet);) {
      if (packet.type() == network::Packet::Ping && !isClosed)
        Send(packet);
      else
        packets.push_back(packet);
    }
  }

  std::function<void()> wait;
  int socket;
  FrameReader reader;
  std::list<network::Packet> packets;
  bool isClosed = false;
};

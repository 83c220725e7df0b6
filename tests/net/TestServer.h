/*
 * Plays the server's side of a connection over loopback TCP, without a thread of its own. A test
 * connects its client to the port, calls Accept, then trades packets through Send and Receive
 * until it calls Drop. Calls block, so their order in the test is the order of events.
 */
#pragma once
#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstdlib>

#include "net/Envelope.h"
#include "net/Frames.h"
#include "net/messages/packet.pb.h"

// A server that does one thing at a time, when the test says so.
class TestServer {
 public:
  TestServer() {
    listener = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    bind(listener, reinterpret_cast<sockaddr*>(&address), size);
    // From here on the system completes connections by itself, so a client can connect before
    // Accept is called.
    listen(listener, 4);
    // The address was bound with port 0, which lets the system pick a free one; only now can it be
    // read back.
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    port = ntohs(address.sin_port);
  }
  ~TestServer() {
    Drop();
    close(listener);
  }

  void Accept() {
    client = accept(listener, nullptr, nullptr);
    // Half a frame left from an earlier connection must not run into the new one.
    reader = {};
  }
  void Drop() {
    if (client >= 0) close(client);
    client = -1;
  }

  void Send(const network::Packet& packet) {
    // MSG_NOSIGNAL turns a closed connection into an error instead of a signal, and a frame that
    // is not sent whole ends the test program.
    std::string frame = MakeFrame(packet);
    if (send(client, frame.data(), frame.size(), MSG_NOSIGNAL) != ssize_t(frame.size())) abort();
  }
  void Send(const google::protobuf::Message& message, uint64_t id = 0) { Send(Utility::MakePacket(message, id)); }

  // The next message; its type is 0 when none comes.
  network::Packet Receive(int milliseconds = 5000) {
    network::Packet packet;
    char bytes[4096];
    // Frames that came along with earlier ones are handed out before the socket is read again. The
    // time limit starts anew with each read.
    while (!reader.Next(packet)) {
      pollfd file{client, POLLIN, 0};
      ssize_t count = poll(&file, 1, milliseconds) > 0 ? recv(client, bytes, sizeof bytes, 0) : 0;
      if (count <= 0) {
        packet.set_type(0);
        break;
      }
      reader.Add({bytes, size_t(count)});
    }
    return packet;
  }

  int port;

 private:
  int listener, client = -1;
  FrameReader reader;
};

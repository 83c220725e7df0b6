#include "server/Hub.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <system_error>
#include <tuple>

#include "core/Clock.h"
#include "engine/base/Guard.h"
#include "net/Envelope.h"
#include "net/messages/packet.pb.h"

using network::Packet;

constexpr size_t maxPeers = 200, maxOutgoing = 2 * maxMessageSize;
constexpr size_t mostUnread = 1 << 20;  // who has more to read gets no further answers yet
constexpr int maxSilence = 30, maxSilenceInCrowd = 2, maxSilenceDismissed = 3, maxTimesBehind = 5;  // pings
constexpr int answeredInTurn = 10, answeredBetweenPings = 500;  // no game asks for half as much

// --- One client

Peer::~Peer() {
  if (socket >= 0) close(socket);
}

void Peer::Send(const google::protobuf::Message& message, uint64_t id) {
  auto send = [&] { SendFrame(MakeFrame(Utility::MakePacket(message, id))); };
  isOver |= !Guard("client", "what it is told", send);
}

void Peer::SendFrame(const std::string& frame) {
  if (socket >= 0) outgoing += frame;
}

void Peer::Dismiss() {
  if (isDismissed) return;
  Send(network::Disconnected());
  isDismissed = true;
  silence = 0;
}

void Peer::Receive() {
  char bytes[80 << 10];
  ssize_t count = recv(socket, bytes, sizeof bytes, 0);
  if (count < 0 && (errno == EAGAIN || errno == EINTR)) return;
  isOver |= count <= 0;
  if (isDismissed || isOver) return;
  silence = 0;
  reader.Add({bytes, size_t(count)});
}

// The rest waits until the others had their turn.
void Peer::Answer() {
  Packet packet;
  isBehind = false;
  const int most = std::min(answered + answeredInTurn, answeredBetweenPings);
  while (!isDismissed && !isOver) {
    isBehind = answered >= most || outgoing.size() > mostUnread;
    if (isBehind || !reader.Next(packet)) return;
    answered++;
    hasSpoken = true;
    if (packet.type() == Packet::Ping)
      HandlePing(packet);
    else
      Handle(packet);
  }
}

// Clients send back what they get, and ping by themselves without a time.
void Peer::HandlePing(const Packet& packet) {
  auto ping = Utility::Get<network::Ping>(packet);
  double seconds = Utility::GetSystemTime() - ping.time();
  if (seconds >= 0 && seconds < 60) latency = uint32_t(seconds * 1000);
}

// False when nothing has gone out.
bool Peer::Write() {
  const size_t before = outgoing.size();
  while (!outgoing.empty()) {
    ssize_t count = send(socket, outgoing.data(), outgoing.size(), MSG_NOSIGNAL);
    if (count < 0 && errno == EINTR) continue;
    if (count < 0) {
      isOver |= errno != EAGAIN || outgoing.size() > maxOutgoing;
      break;
    }
    outgoing.erase(0, size_t(count));
  }
  return outgoing.size() < before;
}

void Peer::Ping() {
  network::Ping ping;
  ping.set_time(Utility::GetSystemTime());
  ping.set_latency(latency);
  Send(ping);
  isOver |= ++silence > (isDismissed ? maxSilenceDismissed : maxSilence);
  timesBehind = answered >= answeredBetweenPings ? timesBehind + 1 : 0;  // who waits for slow servers has sent no more
  isOver |= timesBehind > maxTimesBehind;
  answered = 0;
}

// --- All of them

Hub::~Hub() {
  for (const Listener& listener : listeners) close(listener.socket);
}

int Hub::Listen(int port, MakePeer makePeer, bool isWithin) {
  if (isWithin) {
    listeners.push_back({-1, port == 0 ? int(listeners.size()) + 1 : port, std::move(makePeer)});
    return listeners.back().port;
  }
  auto check = [&](bool ok) {
    if (!ok) throw std::system_error(errno, std::generic_category(), "port " + std::to_string(port));
  };
  int socket = ::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0), on = 1;
  check(socket >= 0);
  listeners.push_back({socket, port, std::move(makePeer)});
  setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
  socklen_t size = sizeof address;
  auto* any = reinterpret_cast<sockaddr*>(&address);
  check(bind(socket, any, size) == 0 && listen(socket, SOMAXCONN) == 0 && getsockname(socket, any, &size) == 0);
  return listeners.back().port = ntohs(address.sin_port);
}

int Hub::Connect(int port) {
  auto listener = std::ranges::find(listeners, port, &Listener::port);
  int sockets[2];
  if (listener == listeners.end() || socketpair(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0, sockets) != 0)
    return -1;
  Add(sockets[0], *listener);
  return sockets[1];
}

void Hub::Accept(const Listener& listener) {
  constexpr int mostAtOnce = 100;
  for (int i = 0, on = 1; i < mostAtOnce; i++) {
    int socket = accept4(listener.socket, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
    if (socket < 0) return;
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    Add(socket, listener);
  }
}

void Hub::Add(int socket, const Listener& listener) {
  auto peer = listener.makePeer();
  peer->socket = socket;
  if (peers.size() >= maxPeers) {
    auto claim = [](auto& one) {
      const bool isFriend = one->GetStanding() == Standing::Friend, isHere = one->silence <= maxSilenceInCrowd;
      return std::tuple(isFriend, isHere, one->hasSpoken, one->GetStanding());
    };
    auto last = std::ranges::min_element(peers, {}, claim);
    if ((*last)->GetStanding() == Standing::Friend) return;
    peers.erase(last);
  }
  peer->Ping();
  peers.push_back(std::move(peer));
}

void Hub::Receive(int milliseconds) {
  std::vector<pollfd> files;
  for (auto& peer : peers) {
    const int in = peer->isBehind ? 0 : POLLIN, out = peer->outgoing.empty() ? 0 : POLLOUT;
    files.push_back({peer->socket, short(in | out)});
    const bool canGoOn = peer->answered < answeredBetweenPings && peer->outgoing.size() <= mostUnread;
    if (peer->isBehind && canGoOn) milliseconds = 0;
  }
  for (auto& listener : listeners) files.push_back({listener.socket, POLLIN});
  if (poll(files.data(), files.size(), milliseconds) < 0) return;

  auto file = files.begin();
  for (auto& peer : peers) {
    const bool hasSent = file++->revents & ~POLLOUT;
    auto serve = [&] {
      if (hasSent) peer->Receive();
      if (hasSent || peer->isBehind) peer->Answer();
    };
    if (!Guard("client", "what it sends", serve)) peer->isOver = true;
  }
  for (auto& listener : listeners) {
    if (file++->revents) Accept(listener);
  }
}

bool Hub::Write() {
  bool hasWritten = false;
  for (auto& peer : peers) hasWritten |= peer->Write();
  peers.remove_if([](auto& peer) { return peer->isOver; });
  return hasWritten;
}

void Hub::Ping() {
  for (auto& peer : peers) peer->Ping();
}

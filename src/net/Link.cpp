#include "net/Link.h"

#include <netdb.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cmath>
#include <cstring>
#include <system_error>
#include <vector>

#include "core/Clock.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "net/Envelope.h"
#include "net/messages/packet.pb.h"

namespace {

constexpr size_t READ_BUFFER_SIZE = 81920;
constexpr int patience = 5000;  // milliseconds for finding a host, and for reaching each of its addresses

// The years that the servers' short times, which count from 2020, can tell with room to spare.
bool IsPlausibleDate(double seconds) {
  using namespace std::chrono;
  DateTime date = Utility::FromSeconds(seconds);
  return date >= sys_days(2020y / 1 / 1) && date < sys_days(2080y / 1 / 1);
}

auto& links = *new std::vector<Link*>;  // those without a thread; outlives all of them

// Finding a host cannot be interrupted, so it has a thread of its own, which nobody waits for.
struct Search {
  const int done = eventfd(0, EFD_CLOEXEC);
  std::atomic<addrinfo*> found = nullptr;

  ~Search() {
    if (found) freeaddrinfo(found);
    close(done);
  }

  bool Find(const std::string& host, int port, int flags) {
    addrinfo wanted{};
    wanted.ai_socktype = SOCK_STREAM;
    wanted.ai_flags = flags | AI_NUMERICSERV;
    addrinfo* list = nullptr;
    getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &list);
    found = list;
    return list;
  }

  static std::shared_ptr<Search> Start(const std::string& host, int port) {
    auto search = std::make_shared<Search>();
    if (search->Find(host, port, AI_NUMERICHOST)) {
      eventfd_write(search->done, 1);
    } else {
      std::thread([search, host, port] {
        search->Find(host, port, 0);
        eventfd_write(search->done, 1);
      }).detach();
    }
    return search;
  }
};

}  // namespace

Link::Link(const std::string& host, int port, std::optional<double> ahead, Unpack unpack)
    : unpack(unpack), knowsClock(ahead.has_value()), ahead(ahead.value_or(0)) {
  if (ahead) lastSamples.push_back(*ahead);
  wake = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
  if (connectWithin) {
    socket = connectWithin(port);
    state = socket >= 0 ? State::Open : State::Closed;
    socket >= 0 ? links.push_back(this) : void(error = ECONNREFUSED);
  } else {
    const bool hasThread = Guard("link", "a thread", [&] { thread = std::thread(&Link::Run, this, host, port); });
    if (!hasThread) state = State::Closed;  // like a server that doesn't answer
  }
}

Link::~Link() {
  std::erase(links, this);
  closing = true;
  Wake();
  if (thread.joinable()) thread.join();
  if (socket >= 0) {
    Write();
    close(socket);
  }
  close(wake);
}

void Link::Send(const network::Packet& packet) try {
  std::string frame = MakeFrame(packet);
  std::lock_guard lock(mutex);
  if (outgoing.empty()) Wake();
  outgoing += frame;
} catch (const std::length_error& error) {  // whoever awaits a reply hears in time that there is none
  LogWarning("Socket not connected. {}", error.what());
}

std::list<Arrival> Link::Take() {
  std::lock_guard lock(mutex);
  return std::exchange(arrivals, {});
}

void Link::ExchangeAll() {
  for (Link* link : links) {
    pollfd file{link->socket, POLLIN, 0};
    if (link->state != State::Open) continue;
    do {
      if (!link->Exchange(0)) link->state = State::Closed;
    } while (link->state == State::Open && poll(&file, 1, 0) > 0);
  }
}

void Link::Wake() { eventfd_write(wake, 1); }

void Link::Run(std::string host, int port) {
  Guard("link", "connecting", [&] { socket = Connect(host, port); });
  if (socket >= 0) {
    state = State::Open;
    while (Exchange(-1) && !closing);
  }
  state = State::Closed;
}

int Link::Connect(const std::string& host, int port) {
  error = EHOSTUNREACH;  // as long as no address is known
  auto search = Search::Start(host, port);
  if (!Wait(search->done, POLLIN)) return -1;
  for (addrinfo* address = search->found; address && !closing; address = address->ai_next) {
    int file = ::socket(address->ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (file < 0) continue;
    int result = connect(file, address->ai_addr, address->ai_addrlen) == 0 ? 0 : errno;
    if (result == EINPROGRESS) {
      result = ETIMEDOUT;
      socklen_t size = sizeof result;
      if (Wait(file, POLLOUT)) getsockopt(file, SOL_SOCKET, SO_ERROR, &result, &size);
    }
    error = result;
    if (result == 0) return file;
    close(file);
  }
  return -1;
}

// False when it takes too long or when the link is closed.
bool Link::Wait(int file, short events) {
  pollfd files[] = {{file, events, 0}, {wake, POLLIN, 0}};
  int ready;
  do {
    ready = poll(files, 2, patience);
  } while (ready < 0 && errno == EINTR);
  return ready > 0 && files[0].revents && !closing;
}

// Writes, and reads once something comes: within so many milliseconds, or however long that takes for -1. False when
// the connection is over.
bool Link::Exchange(int milliseconds) try {
  Write();
  pollfd files[] = {{socket, short(writing.empty() ? POLLIN : POLLIN | POLLOUT), 0}, {wake, POLLIN, 0}};
  if (poll(files, 2, milliseconds) <= 0) return true;
  eventfd_t woken;
  if (files[1].revents) eventfd_read(wake, &woken);
  return !(files[0].revents & ~POLLOUT) || Receive();
} catch (const std::exception& error) {
  LogWarning("{}", error.what());
  return false;
}

// Writes until the socket takes no more. A broken connection loses all that is left; what it has brought before can
// still be read, and then it is over.
void Link::Write() {
  while (true) {
    if (writing.empty()) {
      std::lock_guard lock(mutex);
      writing.swap(outgoing);
    }
    if (writing.empty()) return;
    ssize_t count = send(socket, writing.data() + written, writing.size() - written, MSG_NOSIGNAL);
    if (count < 0 && (errno == EAGAIN || errno == EINTR)) return;
    if (count < 0) {
      LogWarning("Socket not connected.");
      shutdown(socket, SHUT_RDWR);
      count = ssize_t(writing.size() - written);
    }
    written += size_t(count);
    if (written < writing.size()) continue;
    writing.clear();
    written = 0;
  }
}

bool Link::Receive() {
  char bytes[READ_BUFFER_SIZE];
  ssize_t count = recv(socket, bytes, sizeof bytes, 0);
  if (count < 0 && (errno == EAGAIN || errno == EINTR)) return true;
  if (count < 0) throw std::system_error(errno, std::generic_category());
  if (count == 0) return false;
  heardAt = Utility::GetSystemTime();
  reader.Add({bytes, size_t(count)});
  network::Packet packet;
  while (reader.Next(packet)) {
    try {
      Handle(packet);
    } catch (const std::length_error&) {
      throw;
    } catch (const std::exception& error) {
      LogWarning("Failed to deserialize packet. {}", error.what());
    }
  }
  return true;
}

void Link::Handle(network::Packet& packet) {
  if (packet.type() == network::Packet::Ping) return HandlePing(packet);
  if (packet.type() == network::Packet::Disconnected) {
    endedByServer = true;
    return;
  }
  Arrival arrival;
  if (unpack) arrival.message = unpack(packet);
  arrival.packet = std::make_unique<network::Packet>(std::move(packet));
  std::lock_guard lock(mutex);
  arrivals.push_back(std::move(arrival));
}

void Link::HandlePing(const network::Packet& packet) {
  auto ping = Utility::Get<network::Ping>(packet);
  if (IsPlausibleDate(ping.time())) SetClock(ping.time() - Utility::GetSystemTime());
  latency = ping.latency();
  pings++;
  if (!paused) writing += MakeFrame(packet);
}

// A late ping only ever makes the server's clock look slow, so the quickest of the last few is right. Where that one
// was slower than those before, the clock is held back so little that no countdown runs backwards.
void Link::SetClock(double sample) {
  constexpr size_t few = 8;
  constexpr double otherClock = 5, heldBack = 0.01;
  if (pings == 0 && std::abs(sample - ahead) > otherClock) lastSamples.clear();
  const bool isFirst = lastSamples.empty();  // there is nothing yet that could be held back
  lastSamples.push_back(sample);
  if (lastSamples.size() > few) lastSamples.pop_front();
  const double quickest = std::ranges::max(lastSamples);
  ahead = isFirst || ahead - quickest > otherClock ? quickest : std::max(quickest, ahead - heldBack);
  knowsClock = true;
}

/*
 * Sits between the client's and the servers' sockets and passes their bytes on by the session's
 * clock. Lead puts a socket pair before a server's socket. Carry then reads each direction with
 * TakeIn, which gives every piece the time when it is due, and writes what is due with HandOver.
 * CutAfter sets a counter that Count runs down as messages are delivered; at zero the chosen lines
 * fall silent, and Carry closes them when the silence is over.
 */
#include "game/autoplay/SlowLine.h"

#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cmath>

#include "net/messages/packet.pb.h"

constexpr double fromHoleToHole = 11;

static bool IsBusy() { return errno == EAGAIN || errno == EINTR; }

SlowLine::~SlowLine() {
  // Both ways share the same two descriptors, so closing those of one way is enough, and closing
  // them again could hit a reused number.
  for (Wire& wire : wires) close(wire.up.from), close(wire.up.to);
}

int SlowLine::Lead(int server, bool isWorld) {
  int ends[2];
  // With no option set the client gets the server's socket itself. Otherwise this class owns that
  // socket and one end of the pair, and the caller owns the end it gets.
  if (!(options.IsSlow() || options.isPlain || options.isCut) || server < 0) return server;
  if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0, ends) != 0) {
    close(server);
    return -1;
  }
  const double connected = ArrivalOf(ArrivalOf(now, 1), 1);  // before that nothing can be sent
  wires.push_back({.up = {ends[0], server, connected}, .down = {server, ends[0], connected}, .isWorld = isWorld});
  if (options.isPlain) wires.back().down.plain = std::make_unique<PlainServers>(isWorld);
  return ends[1];
}

// `lateness` is from 0 to 1.
double SlowLine::ArrivalOf(double sent, double lateness) const {
  // Each 11 seconds end with the hole. With a delay of 0.3, a hole of 4 and lateness 1, what is
  // sent at 6.9 would arrive at 7.3, which is after 7, and so waits until 11; sent at 6 it arrives
  // at 6.4.
  const double at = sent + options.delay * (1 + lateness / 3), end = std::ceil(at / fromHoleToHole) * fromHoleToHole;
  return at > end - options.hole ? end : at;
}

double SlowLine::AnswerSeconds() const {
  return ArrivalOf(ArrivalOf(now, 1), 1) - now + (options.isPlain ? PlainServers::newsAfter : 0);
}

bool SlowLine::Carry() {
  bool hasMoved = false;
  for (Wire& wire : wires) {
    for (Way* way : {&wire.up, &wire.down}) {
      // Reading goes first, so that what has no delay is handed over in the same call.
      hasMoved |= TakeIn(*way);
      hasMoved |= HandOver(*way, wire);
    }
    wire.isOver |= wire.cutUntil > 0 && wire.cutUntil <= now;
  }
  std::erase_if(wires, [](const Wire& wire) {
    if (wire.isOver) close(wire.up.from), close(wire.up.to);
    return wire.isOver;
  });
  return hasMoved;
}

void SlowLine::CutAfter(int messages, Cut which, double seconds) {
  untilCut = messages;
  cut = which;
  silence = seconds;
  cutAt.clear();
}

bool SlowLine::IsCut() const {
  return std::ranges::any_of(wires, [](const Wire& wire) { return wire.cutUntil > 0 && wire.up.isOpen; });
}

void SlowLine::Count(const std::string& message) {
  constexpr std::string_view byTheClock[] = {"", "Ping", "UnitMove", "PackedUnitPackets"};
  // Names by the clock don't run the counter down, nor does "", which stands for bytes that aren't
  // one whole message. After CutAfter(3, ...) the counter goes to 2, 1 and 0, and the third
  // message makes the cut; a counter of 0 means that none is wanted.
  if (std::ranges::count(byTheClock, message) > 0 || untilCut == 0 || --untilCut > 0) return;
  cutAt = message;
  for (Wire& wire : wires) {
    if (cut == Cut::Both || wire.isWorld == (cut == Cut::World)) wire.cutUntil = now + silence;
  }
}

bool SlowLine::TakeIn(Way& way) {
  bool hasMoved = false;
  while (way.isOpen) {
    char bytes[64 << 10];
    const ssize_t count = recv(way.from, bytes, sizeof bytes, 0);
    if (count < 0 && IsBusy()) break;
    way.isOpen = count > 0;
    // Lateness is random, so the maximum keeps a later piece from arriving before an earlier one.
    way.last = std::max(way.last, ArrivalOf(now, std::uniform_real_distribution<>()(random)));
    Add(way, std::string(bytes, size_t(std::max<ssize_t>(count, 0))));
    hasMoved = true;
  }
  return hasMoved;
}

// Replies overtake the news, and nothing comes after the end: a server that closes the line says all before.
void SlowLine::Add(Way& way, std::string bytes) {
  // Split into packets, since Count needs the name of each; a plain line gets names from Hear
  // instead.
  if (options.isCut && !way.plain && !bytes.empty()) {
    way.reader.Add(bytes);
    for (network::Packet packet; way.reader.Next(packet);)
      way.pieces.push_back({way.last, MakeFrame(packet), network::Packet::Type_Name(packet.type())});
    return;
  }
  if (bytes.empty()) {
    // News may be due later than the end, so it is moved forward to arrive before it.
    for (Piece& piece : way.pieces) piece.due = std::min(piece.due, way.last);
  }
  if (!way.plain || bytes.empty()) {
    const double due = way.pieces.empty() ? way.last : std::max(way.last, way.pieces.back().due);
    return way.pieces.push_back({due, std::move(bytes)});
  }
  for (PlainServers::Said& said : way.plain->Hear(bytes)) {
    const double due = way.last + (said.isNews ? PlainServers::newsAfter : 0);
    // Behind pieces due at the same time, which keeps their order, but before news that is still
    // waiting.
    const auto next = std::ranges::upper_bound(way.pieces, due, {}, &Piece::due);
    way.pieces.insert(next, {due, std::move(said.frame), said.message});
  }
}

bool SlowLine::HandOver(Way& way, Wire& wire) {
  bool hasMoved = false;
  while (!wire.isOver && wire.cutUntil == 0 && !way.pieces.empty() && way.pieces.front().due <= now) {
    std::string& bytes = way.pieces.front().bytes;
    wire.isOver |= bytes.empty();
    const ssize_t count = wire.isOver ? 0 : send(way.to, bytes.data(), bytes.size(), MSG_NOSIGNAL);
    if (count < 0 && IsBusy()) break;
    hasMoved = true;
    // A socket may take only a part: of 1000 bytes with 600 sent, 400 stay in front for the next
    // try.
    bytes.erase(0, count < 0 ? bytes.npos : size_t(count));  // whoever has gone misses it
    if (!bytes.empty()) continue;
    Count(std::exchange(way.pieces.front().message, {}));
    way.pieces.pop_front();
  }
  return hasMoved;
}

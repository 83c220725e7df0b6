#include "net/Client.h"

#include <algorithm>
#include <system_error>

#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "net/Link.h"
#include "net/StatusCode.h"
#include "net/messages/packet.pb.h"

using google::protobuf::Message;

constexpr double replySeconds = 15, pingSeconds = 20;

Client::Client(const Kind& kind) : kind(kind) {}
Client::~Client() = default;

// --- Connecting

void Client::Connect(const std::string& newAddress, int newPort) {
  bool isTrying = link && !connected && link->GetState() != Link::State::Closed;
  isTrying &= newAddress == address && newPort == port;
  if (isTrying) return;
  address = reconnectAddress = newAddress;
  port = reconnectPort = newPort;
  Close();
  while (!requests.empty()) Finish(requests.begin()->first, nullptr);
  if (link) return;  // whoever heard of the end has connected again already
  Clear();
  link = std::make_unique<Link>(address, port, knownAhead, kind.unpack);
}

void Client::SetReconnectHost(const std::string& newAddress, int newPort) {
  reconnectAddress = newAddress;
  reconnectPort = newPort;
}

void Client::Clear() {
  arrivals.clear();
  disconnected = false;
  heardPings = 0;
}

void Client::Close() {
  bool wasConnected = connected;
  CloseSilently();
  if (wasConnected) kind.events.DispatchEvent(kind.disconnected);
}

void Client::CloseSilently() {
  if (!link) return;
  arrivals.splice(arrivals.end(), link->Take());
  ClearClient();
}

void Client::ClearClient() {
  disconnected = IsDisconnected();
  link.reset();
  connected = logined = false;
}

bool Client::IsDisconnected() const { return link ? link->EndedByServer() : disconnected; }

bool Client::IsConnected() const { return connected && !IsOver(); }

double Client::HeardAt() const { return link ? link->HeardAt() : 0; }

// --- Sending

void Client::SendPacket(const Message& message) { Write(message); }

void Client::SendPacket(Object* owner, const Message& message, PacketCallback reply, RequestOptions options) {
  uint64_t id = Write(message);
  if (!IsConnected()) {
    Guard(kind.name, "a request without connection",
          [&] { options.failed ? options.failed(StatusCode::FAILED) : clientHooks.showFailure(StatusCode::FAILED); });
    return;
  }
  Begin(options);
  requests[id] = {owner, Keep(owner), std::move(reply), std::move(options), waited + replySeconds};
}

void Client::QueuePacket(Object* owner, const Message& message, PacketCallback reply, RequestOptions options) {
  if (logined && IsConnected()) return SendPacket(owner, message, std::move(reply), std::move(options));
  options.withLoading = options.skipRefreshEdge = false;
  if (!options.failed) options.failed = [](int) {};  // by then the player does something else
  const auto packet = std::make_shared<network::Packet>(Utility::MakePacket(message, nextID++));
  queued.push_back([this, packet, request = Request{owner, Keep(owner), std::move(reply), std::move(options)}] {
    link->Send(*packet);
    requests[packet->id()] = request;
    requests[packet->id()].until = waited + replySeconds;
  });
}

// Every message takes an id, sent or not, and none is ever used again.
uint64_t Client::Write(const Message& message) {
  uint64_t id = nextID++;
  network::Packet packet = Utility::MakePacket(message, id);
  if (IsConnected()) {
    link->Send(packet);
  } else if (packet.type() != network::Packet::UnitMove && packet.type() != network::Packet::Disconnected) {
    LogWarning("Socket not connected.");
  }
  return id;
}

void Client::Begin(const RequestOptions& options) {
  if (options.withLoading) clientHooks.showLoading();
  if (options.skipRefreshEdge) clientHooks.skipRefreshEdge(true);
}

void Client::End(const RequestOptions& options) {
  if (options.withLoading) clientHooks.hideLoading();
  if (options.skipRefreshEdge) clientHooks.skipRefreshEdge(false);
}

// The one end of every request: with its reply, or without one.
void Client::Finish(uint64_t id, const network::Packet* packet) {
  Request request = std::move(requests.extract(id).mapped());
  Guard(kind.name, "the end of a request", [&] { End(request.options); });
  if (request.options.checkPopupDestroyed && request.owner && !request.owner->Alive()) return;
  Guard(kind.name, "a reply", [&] {
    if (packet && (!request.reply || request.reply(*packet))) return;
    if (packet) LogWarning("{}: message {} doesn't hold the reply", kind.name, packet->type());
    if (request.options.failed) return request.options.failed(StatusCode::FAILED);
    if (request.reply) clientHooks.showFailure(StatusCode::FAILED);
  });
}

// --- Every frame

void Client::Update() {
  if (link && link->Ahead()) knownAhead = kind.clock.ahead = *link->Ahead();
}

void Client::LateUpdate() {
  // A frame that took long, in the background for example, must not expire what is only waiting to be read.
  waited += std::min(Time().realDelta, 0.5f);
  NoticeConnection();
  const bool wasOver = IsOver();  // then all that came before the end is here
  Dispatch();
  ExpireRequests(wasOver);
  NoticeEnd(wasOver);
}

bool Client::IsOver() const { return link && (link->GetState() == Link::State::Closed || link->EndedByServer()); }

void Client::NoticeConnection() {
  if (!link || connected || link->GetState() != Link::State::Open) return;
  connected = true;
  ResetLastPingAt();
  LogInfo("{}: Connection Succeeded", kind.name);
  kind.events.DispatchEvent(kind.connected);
}

void Client::SendQueued() {
  if (!logined || !IsConnected()) return;
  for (auto& send : std::exchange(queued, {})) send();
}

uint32_t Client::Latency() const { return link ? link->Latency() : 0; }

void Client::SetPaused(bool paused) { Link::paused = paused; }

void Client::GatherPackets() {
  gathering = true;
  LogInfo("{} : GatherPackets", kind.name);
}

void Client::ProcessGatheredPackets() {
  gathering = false;
  LogInfo("{} : ProcessGatheredPackets: {}", kind.name, arrivals.size());
  Dispatch();
}

void Client::Dispatch() {
  if (link) arrivals.splice(arrivals.end(), link->Take());
  while (!gathering && !arrivals.empty()) {
    Arrival next = std::move(arrivals.front());
    arrivals.pop_front();
    Guard(kind.name, "a packet", [&] { HandlePacket(next); });
  }
}

void Client::HandlePacket(Arrival& arrival) {
  network::Packet& packet = *arrival.packet;
  SendQueued();
  if (requests.contains(packet.id())) Finish(packet.id(), &packet);
  kind.events.DispatchEvent(GameEventType::SOCKET_GOT_PACKET, std::move(packet));
}

void Client::ExpireRequests(bool all) {
  std::vector<uint64_t> expired;
  for (auto& [id, request] : requests) {
    if (all || !link || request.until < waited) expired.push_back(id);
  }
  for (uint64_t id : expired) {
    if (requests.contains(id)) Finish(id, nullptr);
  }
}

void Client::NoticeEnd(bool wasOver) {
  if (!link) return;
  if (std::exchange(heardPings, link->Pings()) != link->Pings()) ResetLastPingAt();
  const bool isOver = wasOver && IsOver();  // a handler may have connected again
  if (!connected && isOver) {
    LogWarning("Cannot connect to server. (host={}, port={})", address, port);
    if (link->Error()) LogWarning("{}", std::generic_category().message(link->Error()));
    CloseSilently();
    kind.events.DispatchEvent(kind.connectFailed);
  } else if (connected && (isOver || (CheckPingTimeout() && waited - heardAt > pingSeconds))) {
    Close();
  }
}

// --- The two servers

WorldClient::WorldClient()
    : Client({"WorldClient", worldEvents, worldClock, GameEventType::SOCKET_CONNECTED,
              GameEventType::SOCKET_DISCONNECTED, GameEventType::SOCKET_CONNECT_FAILED, nullptr}) {}

WorldClient& WorldClient::Get() {
  static WorldClient client;
  return client;
}

#include "game/autoplay/Company.h"

#include "core/Config.h"
#include "core/Parse.h"
#include "game/autoplay/Steps.h"
#include "net/Link.h"
#include "net/messages/account.pb.h"
#include "net/messages/field.pb.h"
#include "net/messages/packet.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/units.pb.h"
#include "net/records/Units.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/Prepared.h"

template <class Login, class Result>
static void SignIn(Company::Connection& server, const std::string& login) {
  Login request;
  request.set_sns_id(login);
  request.set_chain_id(1);
  request.set_client_version(Utility::GetVersionInt(CurrentBundleVersion::version));
  if constexpr (requires { request.set_silent(false); }) request.set_silent(false);
  Result result;
  server.Ask(request, result);
  Expect(StatusCode::IsSuccess(result.status()), "that the company can sign in");
}

static const network::TUnit& UnitOf(int64_t playerID) {
  return *TheServers().rooms.FindPlayer(playerID)->Unit().record;
}

Company::Company(const std::string& name, const std::string& as)
    : login("GUEST_" + MakeSecret()),
      account(AddPlayer(TheServers(), name, as, login)),
      world(TheServers().options.worldPort),
      edge(TheServers().options.edgePort) {
  SignIn<network::Login, network::LoginResult>(world, login);
  SignIn<network::LoginEdge, network::LoginEdge::Result>(edge, login);
}

int64_t Company::ID() const { return account.Player().id(); }

void Company::GoTo(int mapID, Where where) {
  network::JoinField request;
  request.set_map_id(mapID);
  edge.Send(request);
  auto isThere = [&] { return TheServers().rooms.FindPlayer(ID())->Room().place.mapID == mapID; };
  WaitFor("the company on map " + std::to_string(mapID), isThere, 5, where);
}

void Company::Walk(Vec2 from, Vec2 velocity) {
  network::UnitMove move;
  move.set_unit_id(UnitOf(ID()).id());
  move.set_state(velocity == Vec2() ? 0 : UnitState::RUNNING);
  move.set_pos_x(from.x);
  move.set_pos_y(from.y);
  move.set_vel_x(velocity.x);
  move.set_vel_y(velocity.y);
  move.set_dir_x(velocity.x);
  edge.Send(move);
}

Vec2 Company::Position() const { return {UnitOf(ID()).pos_x(), UnitOf(ID()).pos_y()}; }

// --- One of its connections

Company::Connection::Connection(int port) : link(std::make_unique<Link>("127.0.0.1", port, 0, nullptr)) {
  WaitFor("a connection", [this] { return link->GetState() == Link::State::Open; });
}

Company::Connection::~Connection() = default;

void Company::Connection::Send(const Message& message) { link->Send(Utility::MakePacket(message, ++lastID)); }

void Company::Connection::Ask(const Message& request, Message& result, Where where) {
  Send(request);
  auto isAnswered = [&] {
    Receive();
    auto reply = std::ranges::find(packets, lastID, &network::Packet::id);
    return reply != packets.end() && Utility::Read(**reply, result);
  };
  WaitFor("the reply to " + request.GetTypeName(), isAnswered, 5, where);
}

void Company::Connection::Receive() {
  for (Arrival& arrival : link->Take()) packets.push_back(std::move(arrival.packet));
}

void Company::Connection::Forget() {
  Receive();
  packets.clear();
}

std::vector<const network::Packet*> Company::Connection::Heard(int type) {
  Receive();
  std::vector<const network::Packet*> found;
  for (auto& packet : packets) {
    if (packet->type() == type) found.push_back(packet.get());
  }
  return found;
}

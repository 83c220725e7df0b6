/*
 * A client without a screen that signs in and tells through `say` who comes and goes on the map.
 * Frame has to be called again and again: it updates both connections, and their events lead from
 * SayHello to LogIn on the world server, then to the edge server named in that answer and to
 * LogInEdge. Packets keep `units` up to date. A lost connection sets retryAt, after which Frame
 * tries again; with a walkerName it also walks to and fro.
 */
#include "server/greet/Greeter.h"

#include <fmt/format.h>

#include <stdexcept>

#include "core/Config.h"
#include "core/Constants.h"
#include "core/Parse.h"
#include "engine/frame/Time.h"
#include "engine/storage/PreferenceStore.h"
#include "engine/storage/ProtectedStore.h"
#include "net/StatusCode.h"
#include "net/messages/account.pb.h"
#include "net/messages/packet.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/records/Servers.h"
#include "net/records/Units.h"

using network::Packet;
using namespace Constants::Key;

namespace {

constexpr double retrySeconds = 2;
constexpr int loginAsGuest = 3;

int Version() { return Utility::GetVersionInt(CurrentBundleVersion::version); }

std::string Describe(const network::TUnit& unit) {
  std::string name = unit.type() != UnitType::PLAYER ? fmt::format("unit {}", unit.data_id())
                     : unit.name().empty()           ? "a player without a name"
                                                     : unit.name();
  return fmt::format("{}, level {}, at {:.1f} {:.1f}", name, unit.level(), unit.pos_x(), unit.pos_y());
}

}  // namespace

Greeter::Greeter(const std::string& worldServer, std::function<void(const std::string&)> say) : say(std::move(say)) {
  auto address = ParseAddress(worldServer);
  if (!address) throw std::invalid_argument(worldServer + " is no host:port");
  // Listening comes before Connect, so that no event of the connection is missed.
  worldEvents.AddListener(this);
  edgeEvents.AddListener(this);
  world.Connect(address->host, address->port);
}

Greeter::~Greeter() {
  world.CloseSilently();
  edge.CloseSilently();
}

void Greeter::Frame() {
  // First, as the steps below go by Time().
  SampleClock();
  world.Update();
  edge.Update();
  world.LateUpdate();
  edge.LateUpdate();
  MoveUnits();
  if (!walkerName.empty() && unitID) MoveMyself();
  Preferences().Update();
  if (retryAt && Time().real >= retryAt) {
    // Cleared before the try, so that a failure within Reconnect can set it again. With the world
    // server still there, only the edge connection is taken up anew; otherwise the world server
    // comes first, and its login leads to the edge.
    retryAt = 0;
    (world.IsConnected() ? static_cast<Client&>(edge) : world).Reconnect();
  }
}

void Greeter::HandleEvent(const GameEvent& event) {
  switch (event.type) {
    case GameEventType::SOCKET_CONNECTED:
      return SayHello();
    case GameEventType::EDGE_SOCKET_CONNECTED:
      return LogInEdge();
    case GameEventType::SOCKET_GOT_PACKET:
      return HandlePacket(*event.args[0].As<Packet>());
    case GameEventType::SOCKET_DISCONNECTED:
    case GameEventType::SOCKET_CONNECT_FAILED:
      // The edge connection goes with the world's, since the next login to the world server
      // connects it again. When only the edge is lost, the world stays.
      edge.CloseSilently();
      [[fallthrough]];
    case GameEventType::EDGE_SOCKET_DISCONNECTED:
    case GameEventType::EDGE_SOCKET_CONNECT_FAILED:
      say(fmt::format("{}, next try in {} seconds", NameOf(event.type), retrySeconds));
      retryAt = Time().real + retrySeconds;
      return;
    default:
      return;
  }
}

// Without a good answer the connection is of no use, and its end leads to the next try.
template <class Result>
void Greeter::Ask(Client& client, const google::protobuf::Message& request, std::function<void(const Result&)> go) {
  auto reply = [this, &client, go](const Result& result) {
    if (StatusCode::IsSuccess(result.status())) return go(result);
    say(fmt::format("Refused with {}: {}", result.status(), result.message()));
    client.Close();
  };
  client.SendPacket(nullptr, request, reply, {.failed = [&client](int) { client.Close(); }});
}

void Greeter::SayHello() {
  Ask<network::Hello::Result>(world, network::Hello(), [this](const network::Hello::Result& result) {
    if (Version() >= result.min_client_version_android()) return LogIn();
    say("The server wants a newer client");
    // Not Close, as in Ask: another try with the same version would be refused again.
    world.CloseSilently();
  });
}

void Greeter::LogIn() {
  network::Login request;
  request.set_sns_id(Secrets().Get(SNS_ID));
  request.set_client_version(Version());
  request.set_device_os("android");
  Ask<network::LoginResult>(world, request, [this](const network::LoginResult& result) {
    world.logined = true;
    // Stored before the edge server is connected, because LogInEdge reads it from there. The next
    // login sends it as well.
    Secrets().Set(SNS_ID, result.sns_id());
    Preferences().SetInt(LOGIN_TYPE, loginAsGuest);
    Preferences().Flush();
    say(fmt::format("Signed in as player {} with {} items", result.player().id(),
                    result.player().private_bag().items_size()));
    if (!walkerName.empty()) {
      network::Signup signup;
      signup.set_name(walkerName);
      // No answer is awaited; the way to the edge server goes on below.
      world.SendPacket(signup);
    }
    if (result.edge_servers_size() == 0) return say("There is no edge server");
    if (auto address = ParseAddress(result.edge_servers(0).host())) edge.Connect(address->host, address->port);
  });
}

void Greeter::LogInEdge() {
  network::LoginEdge request;
  request.set_sns_id(Secrets().Get(SNS_ID));
  request.set_chain_id(1);
  request.set_client_version(Version());
  request.set_silent(false);
  Ask<network::LoginEdge::Result>(edge, request, [this](const network::LoginEdge::Result&) { edge.logined = true; });
}

void Greeter::HandlePacket(const Packet& packet) {
  switch (packet.type()) {
    case Packet::WelcomeField: {
      auto welcome = Utility::Get<network::WelcomeField>(packet);
      say(fmt::format("Map {}: I am {}", welcome.field().data_id(), Describe(welcome.me())));
      // A new map: who was on the old one is forgotten, and walking goes on from the place that
      // the server gives.
      units.clear();
      unitID = welcome.me().id();
      place = {welcome.me().pos_x(), welcome.me().pos_y()};
      for (auto& unit : welcome.units()) {
        say(fmt::format("There is {}", Describe(unit)));
        units[unit.id()] = unit;
      }
      return;
    }
    case Packet::UnitJoined: {
      auto unit = Utility::Get<network::UnitJoined>(packet).unit();
      say(fmt::format("Here comes {}", Describe(unit)));
      units[unit.id()] = unit;
      return;
    }
    case Packet::UnitLeft:
      // Takes the unit out and keeps it long enough to describe it; for an unknown ID there is
      // nothing to say.
      if (auto gone = units.extract(Utility::Get<network::UnitLeft>(packet).unit_id()); !gone.empty()) {
        say(fmt::format("Gone is {}", Describe(gone.mapped())));
      }
      return;
    default:
      return;
  }
}

void Greeter::MoveUnits() {
  for (auto& batch : edge.TakeUnitPackets().batches) {
    for (auto& move : batch.unit_moves()) {
      auto unit = units.find(move.unit_id());
      // A move can name a unit that isn't listed here; it is passed over rather than added.
      if (unit == units.end()) continue;
      unit->second.set_pos_x(move.pos_x());
      unit->second.set_pos_y(move.pos_y());
    }
  }
}

void Greeter::MoveMyself() {
  constexpr double side = 1.2, period = 0.25;
  constexpr float speed = 3;
  // Comes before the turn, so that the time gone by still counts in the old direction. It is
  // reckoned here alone: after the welcome nothing sets `place` from the server.
  place += velocity * Time().realDelta;
  if (Time().real >= turnAt) {
    bool goesRight = velocity.x <= 0;
    velocity = {goesRight ? speed : -speed, 0};
    turnAt = Time().real + side;
    // Makes the turn known at once instead of up to 0.25 seconds later. Each leg lasts 1.2 seconds
    // at speed 3, so it is about 3.6 long.
    tellAt = 0;
  }
  if (Time().real < tellAt) return;
  tellAt = Time().real + period;
  network::UnitMove move;
  move.set_unit_id(unitID);
  move.set_state(UnitState::RUNNING);
  move.set_pos_x(place.x);
  move.set_pos_y(place.y);
  move.set_vel_x(velocity.x);
  move.set_vel_y(velocity.y);
  move.set_dir_x(velocity.x);
  edge.SendPacket(move);
}

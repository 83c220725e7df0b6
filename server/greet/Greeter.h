#pragma once
// A client without a window. It signs in as a guest, always the same one, enters the first room and keeps up with the
// units there; whatever becomes of the servers, it tries again.
#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "core/EventBus.h"
#include "engine/base/Math.h"
#include "net/Client.h"

namespace network {
class Packet;
class TUnit;
}  // namespace network

class Greeter : public EventListener {
 public:
  // `say` hears in words what happens.
  Greeter(const std::string& worldServer, std::function<void(const std::string&)> say);
  ~Greeter() override;

  // From now on it has this name, and walks to and fro.
  void Walk(const std::string& name) { walkerName = name; }

  void Frame();
  // Everybody on the field but itself.
  const std::map<int64_t, network::TUnit>& Units() const { return units; }

 private:
  void HandleEvent(const GameEvent& event) override;
  void HandlePacket(const network::Packet& packet);
  void SayHello();
  void LogIn();
  void LogInEdge();
  void MoveUnits();
  void MoveMyself();
  template <class Result>
  void Ask(Client& client, const google::protobuf::Message& request, std::function<void(const Result&)> go);

  WorldClient& world = WorldClient::Get();
  EdgeClient& edge = EdgeClient::Get();
  const std::function<void(const std::string&)> say;
  std::map<int64_t, network::TUnit> units;
  double retryAt = 0;

  std::string walkerName;
  int64_t unitID = 0;
  Vec2 place, velocity;
  double turnAt = 0, tellAt = 0;  // Time().real
};

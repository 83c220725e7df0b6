#include <google/protobuf/message.h>

#include <stdexcept>

#include "net/Client.h"
#include "net/Link.h"
#include "net/SoundNumbers.h"
#include "net/messages/field.pb.h"
#include "net/messages/packet.pb.h"

using google::protobuf::Message;
using network::PackedUnitPackets;
using network::Packet;

template <class Record>
static std::unique_ptr<Message> Make(const Packet& packet) {
  return std::make_unique<Record>(Utility::Get<Record>(packet));
}

// Unit messages come thousands a second, so they are taken apart before the main thread sees them.
static std::unique_ptr<Message> UnpackUnits(const Packet& packet) {
  switch (packet.type()) {
    case Packet::PackedUnitPackets:
      return Make<PackedUnitPackets>(packet);
    case Packet::UnitMove:
      return Make<network::UnitMove>(packet);
    case Packet::UnitAttacked:
      return Make<network::UnitAttacked>(packet);
    case Packet::UnitUpdated:
      return Make<network::UnitUpdated>(packet);
    case Packet::UnitPartUpdated:
      return Make<network::UnitPartUpdated>(packet);
    case Packet::UnitShotSkill:
      return Make<network::UnitShotSkill>(packet);
    case Packet::UnitKnockbacked:
      return Make<network::UnitKnockbacked>(packet);
    case Packet::CompressedPackedUnitPackets: {
      auto compressed = Utility::Get<network::CompressedPackedUnitPackets>(packet);
      auto units = std::make_unique<PackedUnitPackets>(
          Utility::DeserializeCompressedPacket<PackedUnitPackets>(compressed.packet()));
      MakeNumbersSound(*units);
      return units;
    }
    default:
      return nullptr;
  }
}

EdgeClient::EdgeClient()
    : Client({"EdgeClient", edgeEvents, edgeClock, GameEventType::EDGE_SOCKET_CONNECTED,
              GameEventType::EDGE_SOCKET_DISCONNECTED, GameEventType::EDGE_SOCKET_CONNECT_FAILED, UnpackUnits}) {}

EdgeClient::~EdgeClient() = default;

EdgeClient& EdgeClient::Get() {
  static EdgeClient client;
  return client;
}

void EdgeClient::Clear() {
  Client::Clear();
  units = {};
  single = nullptr;
}

void EdgeClient::HandlePacket(Arrival& arrival) {
  if (!arrival.message) return Client::HandlePacket(arrival);
  auto take = [&]<class Record>(Record* to) { *to = std::move(static_cast<Record&>(*arrival.message)); };
  if (!single) single = std::make_unique<PackedUnitPackets>();
  switch (arrival.packet->type()) {
    case Packet::UnitMove:
      return take(single->add_unit_moves());
    case Packet::UnitAttacked:
      return take(single->add_unit_attacks());
    case Packet::UnitUpdated:
      return take(single->add_unit_updates());
    case Packet::UnitPartUpdated:
      return take(single->add_unit_part_updates());
    case Packet::UnitShotSkill:
      return take(single->add_unit_shot_skills());
    case Packet::UnitKnockbacked:
      return take(&units.knockbacks.emplace_back());
    default:
      return take(&units.batches.emplace_back());
  }
}

UnitPackets EdgeClient::TakeUnitPackets() {
  if (IsGatheringPackets()) return {};
  if (single) units.batches.push_back(std::move(*single));
  single = nullptr;
  return std::exchange(units, {});
}

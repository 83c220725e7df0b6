// What a broken or hostile server may send: bytes that are read as frames, envelopes and messages.
//   tools/build checked fuzz_net && build/checked/fuzz_net -max_len=4096 tests/net/fuzz/inputs
#include <google/protobuf/dynamic_message.h>

#include <cstdlib>

#include "net/Envelope.h"
#include "net/Frames.h"
#include "net/messages/account.pb.h"
#include "net/messages/field.pb.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/notices.pb.h"
#include "net/messages/packet.pb.h"
#include "net/messages/progress.pb.h"
#include "net/messages/rankings.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/unused.pb.h"
#include "net/records/Rankings.h"
#include "net/records/Rooms.h"
#include "net/records/Servers.h"
#include "net/records/Units.h"

using google::protobuf::DescriptorPool;
using google::protobuf::Message;
using google::protobuf::MessageFactory;

namespace {

// One of each file, so that the linker takes them all.
const Message* const families[] = {
    &network::Login::default_instance(),       &network::TNotice::default_instance(),
    &network::TMatch::default_instance(),      &network::TRoom::default_instance(),
    &network::LString::default_instance(),     &network::UnitMove::default_instance(),
    &network::UseCashItem::default_instance(), &network::CreateItem::default_instance(),
    &network::LevelUpItem::default_instance(), &network::PlayerUpdated::default_instance()};

// Finds the message type by the name of the packet's type. GetRankingsResult is looked up as
// network.GetRankingsResult first and as network.GetRankings.Result next, so both ways of
// declaring a result are found. A number without a name ends in nullptr. The prototype belongs to
// the factory; callers make their own message with New().
const Message* RecordOf(const network::Packet& packet) {
  std::string name = network::Packet::Type_Name(network::Packet::Type(packet.type()));
  for (const char* ending : {"", "Result"}) {
    if (!name.ends_with(ending)) continue;
    std::string record = "network." + name.substr(0, name.size() - strlen(ending)) + (*ending ? ".Result" : "");
    auto* descriptor = DescriptorPool::generated_pool()->FindMessageTypeByName(record);
    if (descriptor) return MessageFactory::generated_factory()->GetPrototype(descriptor);
  }
  return nullptr;
}

// Runs the game's rules on records full of arbitrary values. Results are dropped, since what
// counts is that the calls come back.
void ApplyRules(const Message& message) {
  if (auto* joined = dynamic_cast<const network::JoinRoom::Result*>(&message)) {
    network::TRoom room = joined->room();
    // The player may or may not be among those in the room that was sent; when the update finds
    // nobody, he is added. Thus the removal below has somebody to remove.
    UpdatePlayer(room, joined->me()) || AddPlayer(room, joined->me());
    BossHealthLeft(room);
    RemovePlayer(room, joined->me().id());
  } else if (auto* rankings = dynamic_cast<const network::GetRankings::Result*>(&message)) {
    PlacesOf(*rankings, true);
    for (auto& row : rankings->rankings()) RankPointOfScore(row.score(), 0);
  } else if (auto* field = dynamic_cast<const network::WelcomeField*>(&message)) {
    SceneFileOf(field->field(), 3);
    // Starts before the first slot and runs past the end of a short list, as both must be answered
    // without reading outside it.
    for (int slot = -1; slot < 13; slot++) WornItem(field->me().clothes(), slot);
  } else if (auto* login = dynamic_cast<const network::LoginResult*>(&message)) {
    for (auto& server : login->edge_servers()) ParseAddress(server.host());
  }
}

// Takes one packet through reading, a round trip and the rules. Types without a record and
// contents that cannot be read are left alone.
void Use(const network::Packet& packet) {
  const Message* record = RecordOf(packet);
  if (!record) return;
  std::unique_ptr<Message> message(record->New());
  if (!Utility::Read(packet, *message)) return;
  // What was read can be sent again, and says the same.
  std::unique_ptr<Message> again(record->New());
  if (!Utility::Read(Utility::MakePacket(*message), *again)) abort();
  // Compares two of our own encodings and not the bytes that came in, because protobuf lets the
  // same message be written in more than one way.
  if (again->SerializeAsString() != message->SerializeAsString()) abort();
  ApplyRules(*message);
  if (auto* units = dynamic_cast<network::CompressedPackedUnitPackets*>(message.get())) {
    // The unpacked bytes are parsed as a message of their own. Whether that succeeds does not
    // matter here.
    network::PackedUnitPackets().ParseFromString(Utility::Decompress(units->packet()));
  }
}

}  // namespace

// The first byte sets the size of the pieces and the rest is the stream. Asking for families[0]
// keeps the table in use.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  if (size < 1 || !families[0]) return 0;
  std::string_view bytes(reinterpret_cast<const char*>(data) + 1, size - 1);
  // Between 1 and 256. It is never 0, with which the loop below would not move on.
  size_t piece = data[0] + size_t(1);
  FrameReader reader;
  // Runtime and length errors are the accepted ways to refuse a stream and end this input. Other
  // exceptions go through to the caller.
  try {
    for (; !bytes.empty(); bytes.remove_prefix(std::min(piece, bytes.size()))) {
      reader.Add(bytes.substr(0, piece));
      // A piece may complete no frame or several, so the reader is emptied before it gets more.
      for (network::Packet packet; reader.Next(packet);) Use(packet);
    }
  } catch (const std::runtime_error&) {
  } catch (const std::length_error&) {
  }
  return 0;
}

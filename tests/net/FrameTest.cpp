#include <gtest/gtest.h>

#include <map>
#include <set>

#include "core/Config.h"
#include "net/Envelope.h"
#include "net/Frames.h"
#include "net/messages/account.pb.h"
#include "net/messages/field.pb.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/notices.pb.h"
#include "net/messages/progress.pb.h"
#include "net/messages/rankings.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/units.pb.h"
#include "net/messages/unused.pb.h"

using network::Packet;

namespace {

Packet Join(int map, uint64_t id) {
  network::JoinRoom request;
  request.set_map_id(map);
  return Utility::MakePacket(request, id);
}

std::vector<int> Maps(FrameReader& reader) {
  std::vector<int> maps;
  for (Packet packet; reader.Next(packet);) maps.push_back(Utility::Get<network::JoinRoom>(packet).map_id());
  return maps;
}

std::string Prefix(uint32_t length) {
  return {char(length >> 24), char(length >> 16), char(length >> 8), char(length)};
}

}  // namespace

TEST(Frames, AreWhatTheServersExpect) {
  std::string plain = {8, 7, 16, char(0x84), 1, char(0xA2), 8, 3, 56, char(0x90), 78};  // id 7, type 132, {7: 10000}
  for (char& c : plain) c ^= char(Config::Get().packetKey);
  EXPECT_EQ(MakeFrame(Join(10000, 7)), Prefix(11) + plain);
}

TEST(Frames, AreReadHoweverTheyArrive) {
  std::string stream = MakeFrame(Join(1, 1)) + MakeFrame(Join(2, 2)) + Prefix(2) + "??" + MakeFrame(Join(300, 3));
  for (size_t cut = 0; cut <= stream.size(); cut++) {
    FrameReader reader;
    reader.Add(std::string_view(stream).substr(0, cut));
    std::vector<int> maps = Maps(reader);
    reader.Add(std::string_view(stream).substr(cut));
    for (int map : Maps(reader)) maps.push_back(map);
    EXPECT_EQ(maps, (std::vector{1, 2, 300})) << "cut at " << cut;
  }
}

TEST(Frames, EndWithALengthThatCannotBe) {
  for (uint32_t length : {0x80000000u, 0xFFFFFFFFu, uint32_t(maxMessageSize) + 1}) {
    FrameReader reader;
    Packet packet;
    reader.Add(Prefix(length));
    EXPECT_THROW(reader.Next(packet), std::length_error);
  }
}

TEST(Envelope, KeepsWhatThisClientDoesNotKnow) {
  Packet packet = Join(5, 9);
  packet.set_type(5000);
  packet.mutable_unknown_fields()->AddLengthDelimited(5000, "new");
  Packet copy;
  ASSERT_TRUE(copy.ParseFromString(packet.SerializeAsString()));
  EXPECT_EQ(copy.type(), 5000);
  EXPECT_EQ(copy.SerializeAsString(), packet.SerializeAsString());
  EXPECT_THROW(Utility::Get<network::JoinRoom>(copy), std::runtime_error);
}

// A record is found by the envelope's number and read as whatever the caller names.
TEST(Envelope, HoldsNothingButItsOwnMessage) {
  Packet packet = Utility::MakePacket(network::StartGame());
  EXPECT_EQ(Utility::Get<network::JoinRoom>(packet).speed_ratio(), 1);  // empty is not absent

  packet.set_type(Packet::LeaveRoom);
  EXPECT_THROW(Utility::Get<network::LeaveRoom>(packet), std::runtime_error);

  packet.mutable_unknown_fields()->AddLengthDelimited(Packet::LeaveRoom, "\x08");  // cut off
  EXPECT_THROW(Utility::Get<network::JoinRoom>(packet), std::runtime_error);
}

TEST(Envelope, UnpacksNoBombs) {
  std::string text(100000, 'x');
  EXPECT_EQ(Utility::Decompress(Utility::Compress(text)), text);
  EXPECT_EQ(Utility::Decompress(Utility::Compress("")), "");
  EXPECT_THROW(Utility::Decompress(Utility::Compress(text).substr(0, 50)), std::runtime_error);
  EXPECT_THROW(Utility::Decompress("no zlib"), std::runtime_error);
  EXPECT_THROW(Utility::Decompress(Utility::Compress(std::string(maxMessageSize + 1, 'x'))), std::length_error);
}

// Every type has the record of its name and every message its type, so that TypeOf works for all.
TEST(Messages, AreTypesAndRecordsOfOneName) {
  std::map<std::string, const google::protobuf::Descriptor*> records;
  for (auto* one : {Packet::descriptor(), network::TItem::descriptor(), network::TUnit::descriptor(),
                    network::TPlayer::descriptor(), network::Login::descriptor(), network::TRoom::descriptor(),
                    network::TMail::descriptor(), network::TClan::descriptor(), network::TMatch::descriptor(),
                    network::TNotice::descriptor(), network::LString::descriptor(), network::UnitMove::descriptor(),
                    network::UseCashItem::descriptor(), network::CreateItem::descriptor(),
                    network::LevelUpItem::descriptor(), network::PlayerUpdated::descriptor()}) {
    for (int i = 0; i < one->file()->message_type_count(); i++) {
      auto* record = one->file()->message_type(i);
      records[record->name()] = record;
      if (record->nested_type_count()) records[record->name() + "Result"] = record->nested_type(0);
    }
  }
  std::set<std::string> without;
  auto* types = Packet::Type_descriptor();
  for (int i = 0; i < types->value_count(); i++) {
    if (!records.erase(types->value(i)->name())) without.insert(types->value(i)->name());
  }
  EXPECT_EQ(without, (std::set<std::string>{"GotEventCommand", "GetCollection", "GetCollectionResult",
                                            "CompleteCollection", "CompleteCollectionResult", "ReloadScript",
                                            "PutMapTile", "MapTileTouched", "PutMapTileResult", "UpdateMapTile"}));
  for (auto& [name, record] : records) {
    bool isPart = name[0] == 'T' && isupper(name[1]);
    EXPECT_TRUE(isPart || name.find("UseMapRoom") != name.npos || name == "LString" || name == "Packet") << name;
  }
}

#include "net/RequestKinds.h"

#include <algorithm>
#include <iterator>

#include "net/Envelope.h"
#include "net/messages/packet.pb.h"

using network::Packet;

constexpr RequestKind kinds[] = {
    {.type = Packet::DisableAchievement, .skipRefreshEdge = true},
    {.type = Packet::GetAchievementReward},
    {.type = Packet::GetRankHonorOpponent},
    {.type = Packet::InheritOptionItem, .skipRefreshEdge = true},
    {.type = Packet::ReadMail, .skipRefreshEdge = true},
    {.type = Packet::RepairItem, .skipRefreshEdge = true},
    {.type = Packet::SaveWeapons, .changesPlayer = false},  // no record tells what was saved
    {.type = Packet::SetRankHonorPreset},
    {.type = Packet::StartAchievement, .skipRefreshEdge = true},
    {.type = Packet::StartStopPetConquers, .skipRefreshEdge = true},
    {.type = Packet::UpgradeItem, .skipRefreshEdge = true},
};

RequestKind KindOf(const google::protobuf::Message& request) {
  const int type = Utility::TypeOf(request);
  const auto* kind = std::ranges::find(kinds, type, &RequestKind::type);
  if (kind != std::end(kinds)) return *kind;
  const google::protobuf::Descriptor& message = *request.GetDescriptor();
  const std::string_view name = message.name(), file = message.file()->name();
  const bool isLookUp = name.starts_with("Get") || name.starts_with("Search");
  return {.type = type, .isLookUp = isLookUp, .changesPlayer = !isLookUp && file.starts_with("net/messages/items/")};
}

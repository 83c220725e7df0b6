#include "net/RequestKinds.h"

#include <algorithm>
#include <iterator>

#include "core/ItemIDs.h"
#include "net/Envelope.h"
#include "net/messages/packet.pb.h"

using network::Packet;

constexpr RequestKind kinds[] = {
    {.type = Packet::DisableAchievement, .skipRefreshEdge = true},
    {.type = Packet::GetAchievementReward},
    {.type = Packet::GetRankHonorOpponent, .changes = ItemIDs::RANK_HONOR},
    {.type = Packet::InheritOptionItem, .skipRefreshEdge = true},
    {.type = Packet::ReadMail, .skipRefreshEdge = true},
    {.type = Packet::RepairItem, .skipRefreshEdge = true},
    {.type = Packet::SetRankHonorPreset, .changesPlayer = true},
    {.type = Packet::StartAchievement, .skipRefreshEdge = true},
    {.type = Packet::StartStopPetConquers, .skipRefreshEdge = true},
    {.type = Packet::UseCashItem, .changesPlayer = true},
    {.type = Packet::UpgradeItem, .skipRefreshEdge = true},
};

RequestKind KindOf(const google::protobuf::Message& request) {
  const int type = Utility::TypeOf(request);
  const auto* kind = std::ranges::find(kinds, type, &RequestKind::type);
  if (kind != std::end(kinds)) return *kind;
  const std::string_view name = request.GetDescriptor()->name();
  return {.type = type, .isLookUp = name.starts_with("Get") || name.starts_with("Search")};
}

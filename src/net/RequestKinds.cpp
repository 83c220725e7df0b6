#include "net/RequestKinds.h"

#include <algorithm>
#include <iterator>

#include "core/ItemIDs.h"
#include "net/Envelope.h"
#include "net/messages/packet.pb.h"

using network::Packet;

constexpr RequestKind kinds[] = {
    {.type = Packet::AllowJoinRequest, .tellsLoss = true},
    {.type = Packet::AwakenItem, .tellsLoss = true},
    {.type = Packet::ChangeClanNotice, .tellsLoss = true},
    {.type = Packet::CreateClan, .tellsLoss = true},
    {.type = Packet::DeleteClanJoinRequests, .tellsLoss = true},
    {.type = Packet::DeletePlayer, .tellsLoss = true},
    {.type = Packet::DisableAchievement, .skipRefreshEdge = true},
    {.type = Packet::EditClanRolePermission, .tellsLoss = true},
    {.type = Packet::GetRankHonorOpponent, .changes = ItemIDs::RANK_HONOR},
    {.type = Packet::InheritOptionItem, .tellsLoss = true, .skipRefreshEdge = true},
    {.type = Packet::ReadMail, .skipRefreshEdge = true},
    {.type = Packet::RepairItem, .tellsLoss = true, .skipRefreshEdge = true},
    {.type = Packet::SetEthAddress, .tellsLoss = true},
    {.type = Packet::SetRankHonorPreset, .tellsLoss = true, .changesPlayer = true},
    {.type = Packet::StartAchievement, .tellsLoss = true, .skipRefreshEdge = true},
    {.type = Packet::StartStopPetConquers, .tellsLoss = true, .skipRefreshEdge = true},
    {.type = Packet::UseCashItem, .changesPlayer = true},
    {.type = Packet::UpgradeItem, .skipRefreshEdge = true},
};

RequestKind KindOf(const google::protobuf::Message& request) {
  const int type = Utility::TypeOf(request);
  const auto* kind = std::ranges::find(kinds, type, &RequestKind::type);
  return kind == std::end(kinds) ? RequestKind{type} : *kind;
}

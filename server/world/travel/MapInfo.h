#pragma once
// What GetMapInfo says of a map. A mode fills in what it knows about its own maps:
//   const MapInfoSource timeLeft{[](Account& account, const ResourceMap& map, network::TMapStub& info) { ... }};
#include "net/messages/Names.h"
#include "server/Subjects.h"

struct ResourceMap;

using MapInfoSource = SubjectHook<struct MapInfoOccasion, Account&, const ResourceMap&, network::TMapStub&>;

#pragma once
// What the record of a pass with levels says: its level is the step that is reached, and whoever has bought further
// steps has their number as its count. Tracks count from 0, which is free.
#include "net/messages/Names.h"
struct ResourceItem;

bool IsPass(const ResourceItem& row);  // one with levels

// What an offer opens: the pass itself is its first paid track, its child in the store the second.
struct PaidTrack {
  const ResourceItem* pass = nullptr;  // null when it is no track
  int number = 0;
};
PaidTrack TrackOf(const ResourceItem& offer);

bool HasTrack(const network::TItem& pass, int track);
void OpenTrack(network::TItem& pass, int track);
int RewardsTaken(const network::TItem& pass, int track);  // from the first step on
void SetRewardsTaken(network::TItem& pass, int track, int rewards);
void BeginAnew(network::TItem& pass);  // as nobody had climbed or paid; its level follows its missions

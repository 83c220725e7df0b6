/*
 * Reads and writes the progress of a pass in the parameters of its item record. Bought tracks
 * share one bit set, while the rewards taken have a counter for each track.
 */
#include "rules/Passes.h"

#include "data/ResourceItem.h"
#include "net/messages/items.pb.h"
#include "net/records/Parameters.h"

using network::TItem;

static ItemParameter CounterOf(int track) {
  // A track outside the table falls to its nearest end instead of reading past it.
  return TrackRewardsTaken[std::clamp(track, 0, int(std::size(TrackRewardsTaken)) - 1)];
}

bool IsPass(const ResourceItem& row) { return row.type == ItemType::SEASON_PASS || row.type == ItemType::EVENT_PASS; }

PaidTrack TrackOf(const ResourceItem& offer) {
  if (IsPass(offer)) return {&offer, 1};
  const ResourceItem* parent = ResourceItem::Get(offer.parentID);
  return parent && IsPass(*parent) && offer.realPrice > 0 ? PaidTrack{parent, 2} : PaidTrack();
}

bool HasTrack(const TItem& pass, int track) { return track == 0 || BoughtTracks(pass) >> (track - 1) & 1; }
// Paid track n is bit n - 1: opening track 2 sets binary 10, and track 1 stays shut. Track 0 has
// no bit, so it must not come here.
void OpenTrack(TItem& pass, int track) { BoughtTracks.Set(pass, BoughtTracks(pass) | 1 << (track - 1)); }
int RewardsTaken(const TItem& pass, int track) { return CounterOf(track)(pass); }
void SetRewardsTaken(TItem& pass, int track, int rewards) { CounterOf(track).Set(pass, rewards); }

void BeginAnew(TItem& pass) {
  pass.clear_count();
  BoughtTracks.Clear(pass);
  for (ItemParameter taken : TrackRewardsTaken) taken.Clear(pass);
}

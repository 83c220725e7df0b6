#include "rules/Passes.h"

#include "net/messages/items.pb.h"

using network::TItem;

namespace {

// `param1` has a bit for each paid track.
constexpr struct {
  int32_t (TItem::*taken)() const;
  void (TItem::*setTaken)(int32_t);
} tracks[] = {
    {&TItem::param2, &TItem::set_param2}, {&TItem::param3, &TItem::set_param3}, {&TItem::param4, &TItem::set_param4}};

const auto& CounterOf(int track) { return tracks[std::clamp(track, 0, int(std::size(tracks)) - 1)]; }

}  // namespace

bool HasTrack(const TItem& pass, int track) { return track == 0 || pass.param1() >> (track - 1) & 1; }
void OpenTrack(TItem& pass, int track) { pass.set_param1(pass.param1() | 1 << (track - 1)); }
int RewardsTaken(const TItem& pass, int track) { return (pass.*CounterOf(track).taken)(); }
void SetRewardsTaken(TItem& pass, int track, int rewards) { (pass.*CounterOf(track).setTaken)(rewards); }

void BeginAnew(TItem& pass) {
  pass.clear_count(), pass.clear_param1(), pass.clear_param2(), pass.clear_param3(), pass.clear_param4();
}

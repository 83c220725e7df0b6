/*
 * Applies a buff's record to its effect on the body: the stack picks the moment at which a clip is
 * held, and the table gives the opacity and the animation that Animate plays later.
 */
#include "units/buffs/UnitBuff.h"

#include "data/ResourceBuff.h"
#include "net/messages/units.pb.h"

REGISTER(BuffStackController)
REGISTER(UnitBuff)

void BuffStackController::Refresh() {
  Clips* clips = animator ? animator.Get() : node->GetInChildren<Clips>();
  if (!clips) return;
  // Else it would play to its end whenever the unit is seen again.
  if (!clips->start.empty()) state = std::exchange(clips->start, "");
  // A stack of 2 with a `maxStack` of 4 holds the clip halfway.
  clips->Hold(state, Ratio(float(stack), float(maxStack)));
}

void UnitBuff::Refresh(const network::TBuff& buff) {
  stackController->stack = buff.stack();
  stackController->Refresh();
  const ResourceBuff* data = ResourceBuff::Get(buff.data_id());
  if (!data) return;
  animation = data->animation;
  for (Ref<SkeletonPlayer>& spine : spines) spine->node->opacity = 1 - data->transparency;
}

void UnitBuff::Animate() {
  if (animation.empty()) return;
  for (Ref<SkeletonPlayer>& spine : spines) {
    if (spine->Play(1, animation)) spine->QueueBlendOut(1);
  }
}

/*
 * Shows a buff's state on its figures and stack nodes. Refresh takes the look from the buff's data
 * and keeps the animation name that Animate later plays once on track 1.
 */
#include "units/UnitBuff.h"

#include "data/ResourceBuff.h"
#include "net/messages/units.pb.h"

REGISTER(UnitBuff)

void UnitBuff::Refresh(const network::TBuff& buff) {
  const ResourceBuff* data = ResourceBuff::Get(buff.data_id());
  // A buff without data leaves the look as it was.
  if (!data) return;
  animation = data->animation;
  for (Ref<SkeletonPlayer>& spine : spines) spine->node->opacity = 1 - data->transparency;
  // With a stack of 2, nodes 0 and 1 show and the rest are hidden.
  for (size_t i = 0; i < stacks.size(); i++) stacks[i]->SetActive(int(i) < buff.stack());
}

void UnitBuff::Animate() {
  for (Ref<SkeletonPlayer>& spine : spines) {
    if (spine->Play(1, animation)) spine->QueueBlendOut(1);
  }
}

#include "units/body/RescuePlayerArea.h"

#include "engine/frame/Time.h"
#include "net/Client.h"
#include "net/messages/units.pb.h"
#include "units/MyPlayerUnit.h"

REGISTER(RescuePlayerArea)

constexpr float period = 1, mostCarriedOver = 0.1f;  // seconds

void RescuePlayerArea::ContactBegan(const Contact& contact) {
  if (MyPlayerUnit* me = Other<MyPlayerUnit>(contact)) Show(!me->IsDead());
}

void RescuePlayerArea::ContactLasts(const Contact& contact) {
  MyPlayerUnit* me = Other<MyPlayerUnit>(contact);
  if (!me) return;
  timeStack += Time().step;
  Show(!me->IsDead());
  if (timeStack <= period) return;
  timeStack = std::min(timeStack - period, mostCarriedOver);
  MovableUnit* fallen = node->GetInParents<MovableUnit>();
  if (!fallen || !fallen->IsDead() || !fallen->IsAllyWith(me)) return;
  network::RescueUnit request;
  request.set_target_unit_id(fallen->ID());
  EdgeClient::Get().SendPacket(request);
}

void RescuePlayerArea::ContactEnded(const Contact& contact) {
  if (Other<MyPlayerUnit>(contact)) Show(false);
}

void RescuePlayerArea::Show(bool isHelped) {
  if (!isHelped) timeStack = 0;
  disabled->SetActive(!isHelped);
  enabled->SetActive(isHelped);
  progress->share = timeStack / period;
}

// The ground around a fallen player. While the player's own unit stands on it, the edge server is asked once a second
// to help that ally up. Its node needs a Body of its own.
#include "engine/elements/Plain.h"
#include "engine/frame/Time.h"
#include "engine/physics/Body.h"
#include "net/Client.h"
#include "net/messages/field.pb.h"
#include "units/MyPlayerUnit.h"

constexpr float period = 1, mostCarriedOver = 0.1f;  // seconds

class RescuePlayerArea : public Component, public ContactHooks {
  FIELDS(Component, disabled, enabled, progress)
 public:
  Maybe<Node> disabled, enabled;  // its looks: while it waits, and while the player helps
  Maybe<Arc> progress;            // closes until the next request

  void Activated() override { Show(false); }

  void ContactBegan(const Contact& contact) override {
    if (MyPlayerUnit* me = Other<MyPlayerUnit>(contact)) Show(!me->IsDead());
  }

  void ContactLasts(const Contact& contact) override {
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

  void ContactEnded(const Contact& contact) override {
    if (Other<MyPlayerUnit>(contact)) Show(false);
  }

 private:
  void Show(bool isHelped) {
    if (!isHelped) timeStack = 0;
    disabled->SetActive(!isHelped);
    enabled->SetActive(isHelped);
    progress->share = timeStack / period;
  }

  float timeStack = 0;  // seconds of help since the last request
};
REGISTER(RescuePlayerArea)

#include "core/EventBehaviour.h"

#include <utility>
#include <vector>

#include "engine/base/Guard.h"
#include "engine/frame/Frame.h"
#include "engine/object/Node.h"

namespace {

std::vector<Ref<EventBehaviour>> stale;

}  // namespace

void EventBehaviour::Listen() {
  gameEvents.AddListener(&ear);
  if (ListenEdgeEvents()) edgeEvents.AddListener(&ear);
  if (ListenWorldEvents()) worldEvents.AddListener(&ear);
}

void EventBehaviour::Started() {
  Listen();
  isStale = false;
  Draw();
}

void EventBehaviour::Draw() {
  Refresh();
  hidesItself = !node->IsActiveSelf();
}

bool EventBehaviour::IsSeen() const { return IsActive() || (hidesItself && node->Parent()->IsActive()); }

void EventBehaviour::Hear(const GameEvent& event) {
  if (!isStale && RedrawsOn(event.type)) Redraw();
  HandleEvent(event);
}

void EventBehaviour::Redraw() {
  [[maybe_unused]] static const bool isCalled = (Every(Moment::Redraw, RedrawAll), true);
  if (!std::exchange(isStale, true)) stale.push_back(this);
}

void EventBehaviour::RedrawAll() {
  for (Ref<EventBehaviour> one : std::exchange(stale, {})) {
    if (!one || !one->isStale) continue;  // its start has drawn it
    const bool waits = one->HasStarted() && (!one->IsSeen() || one->IsBusy());
    if (waits) {
      stale.push_back(one);
      continue;
    }
    one->isStale = false;
    if (one->HasStarted()) Guard(one->TypeName(), "Refresh", [&] { one->Draw(); });  // the first comes by itself
  }
}

void EventBehaviour::ForgetRedraws() {
  for (Ref<EventBehaviour> one : std::exchange(stale, {})) {
    if (one) one->isStale = false;
  }
}

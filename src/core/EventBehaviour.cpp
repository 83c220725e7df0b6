#include "core/EventBehaviour.h"

void EventBehaviour::Started() {
  gameEvents.AddListener(this);
  if (ListenEdgeEvents()) edgeEvents.AddListener(this);
  if (ListenWorldEvents()) worldEvents.AddListener(this);
  Refresh();
}

#pragma once
#include <functional>

#include "core/EventBehaviour.h"
#include "engine/base/Upcall.h"
#include "engine/object/Node.h"

// What the player's missions have to tell
struct MissionNews {
  bool completed = false;  // a reward waits
  bool doing = false;
  bool ready = false;  // one can be begun that the player has not looked at yet
};

// In the body of whoever gives missions, where it shows the most urgent of the news: <MissionMark y="3"/>
class Mission_NPC : public EventBehaviour {
  FIELDS(EventBehaviour, goCompleted, goInProgress, goReady)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED, MY_PLAYER_ITEM_UPDATED)
 public:
  static inline Upcall<MissionNews()> news;  // the missions fill this in

  void Created() override;
  void Refresh() override;
  bool ListenEdgeEvents() const override { return false; }
  bool ListenWorldEvents() const override { return false; }

 private:
  Maybe<Node> goCompleted, goInProgress, goReady;
};

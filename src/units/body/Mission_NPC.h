#pragma once
#include <functional>

#include "core/EventBehaviour.h"
#include "engine/object/Node.h"

// What the player's missions have to tell
struct MissionNews {
  bool completed = false;  // a reward waits
  bool doing = false;
  bool ready = false;  // one can be begun that the player has not looked at yet
};

bool ConcernsMissions(const GameEvent& event);  // a mission, a step, a reward of the mission level, or a waiting time

// In the body of whoever gives missions, where it shows the most urgent of the news: <MissionMark y="3"/>
class Mission_NPC : public EventBehaviour {
  FIELDS(EventBehaviour, goCompleted, goInProgress, goReady)
 public:
  static inline std::function<MissionNews()> news = [] { return MissionNews(); };  // the missions fill this in

  void Refresh() override;
  void HandleEvent(const GameEvent& event) override;
  bool ListenEdgeEvents() const override { return false; }
  bool ListenWorldEvents() const override { return false; }
  void LateUpdate() override;

 private:
  Maybe<Node> goCompleted, goInProgress, goReady;
  bool isDirty = false;
};

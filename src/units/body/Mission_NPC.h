#pragma once
#include <functional>

#include "engine/object/Node.h"

// What the player's missions have to tell
struct MissionNews {
  bool completed = false;  // a reward waits
  bool doing = false;
  bool ready = false;  // one can be begun that the player has not looked at yet
};

// In the body of whoever gives missions: <Mission_NPC name="Mission_NPC"/>
class Mission_NPC : public Component {
  FIELDS(Component)
 public:
  static inline std::function<MissionNews()> news = [] { return MissionNews(); };  // the missions fill this in
};

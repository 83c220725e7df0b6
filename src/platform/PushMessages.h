#pragma once
#include <functional>
#include <string>

struct PushMessage {
  std::string sender, text;
};

// Messages from the servers that the system shows while the game is closed. A phone's form registers with the system's
// push service, whose channels players can silence one by one. On a desktop each line that is written to push.txt in
// the player's folder arrives: "friend: Come and play".
class PushMessages {
 public:
  virtual ~PushMessages() = default;
  // `token` hears under which name the servers reach this device, whenever that changes; `message` what arrives while
  // the game runs.
  virtual void Start(std::function<void(const std::string&)> token,
                     std::function<void(const PushMessage&)> message) = 0;
  // `importance` as the system counts it: 3 is usual. Nothing happens where the system has no channels.
  virtual void CreateChannel(const std::string& id, const std::string& name, int importance) = 0;
};

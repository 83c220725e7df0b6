/*
 * Plays the push service with a text file: each line put into push.txt in the player's folder
 * arrives as a message. Start first gives the caller a token made from the device's id, then adds
 * a PushFile, whose routine hands the lines to the caller's function in order.
 */
#include <sstream>

#include "engine/base/Log.h"
#include "engine/files/Content.h"
#include "engine/frame/Routine.h"
#include "engine/object/Node.h"
#include "engine/storage/UserFolder.h"
#include "platform/PlatformManager.h"
#include "platform/desktop/Forms.h"

namespace {

// Looks once a second whether somebody has written a message.
class PushFile : public Component {
 public:
  std::function<void(const PushMessage&)> message;

  void Started() override { Run(Look()); }

 private:
  Routine Look() {
    // The wait stands in the loop's step, so continue waits a second too.
    for (;; co_await RealSeconds(1)) {
      std::filesystem::path path = UserFolder() / "push.txt";
      std::optional<std::string> text = ReadFile(path);
      if (!text) continue;
      // Removed before its lines are told, so that the next round does not tell them again.
      std::filesystem::remove(path);
      std::istringstream lines(*text);
      for (std::string line; std::getline(lines, line);) Take(line);
    }
  }

  void Take(const std::string& line) {
    size_t colon = line.find(':');
    LogInfo("Push message {}", line);
    // Only the first colon splits: "a:b:c" gives "a" and "b:c".
    message(colon == line.npos ? PushMessage{"", line} : PushMessage{line.substr(0, colon), line.substr(colon + 1)});
  }
};

class DesktopPushMessages : public PushMessages {
 public:
  void Start(std::function<void(const std::string&)> token, std::function<void(const PushMessage&)> message) override {
    token("desktop-" + PlatformManager::GetDeviceID());
    Always()->Add("[PushMessages]")->Add<PushFile>()->message = std::move(message);
  }

  void CreateChannel(const std::string& id, const std::string& name, int importance) override {
    LogInfo("Push channel {} \"{}\" with importance {}", id, name, importance);
  }
};

}  // namespace

std::unique_ptr<PushMessages> MakePushMessages() { return std::make_unique<DesktopPushMessages>(); }

#include "server/Tables.h"

#include <unistd.h>

#include "data/BadWordFilter.h"
#include "data/GameData.h"
#include "data/ResourceManager.h"
#include "engine/base/Log.h"
#include "engine/files/Threads.h"
#include "engine/frame/Frame.h"
#include "engine/object/Node.h"

namespace {

class Loading : public Component {
 public:
  bool isOver = false;

  Routine Load() {
    try {
      co_await GameData::Load();
      co_await BadWordFilter::Init();
      co_await ResourceManager::Load();
    } catch (const std::exception& error) {
      LogWarning("There are no game tables: {}", error.what());
    }
    isOver = true;
  }
};

}  // namespace

void LoadTables() {
  auto* loading = Always()->Add<Loading>();
  loading->Run(loading->Load());
  while (!loading->isOver) {
    usleep(1000);
    RunPosted();
    RunFrame();
  }
  loading->Destroy();
}

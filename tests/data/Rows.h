#pragma once
// Game tables of a few rows, for tests: LoadTables({{"Items", R"(<Item ID="1"/>)"}}). All others are empty.
// IDsOf(rows) is how a test names what is listed, in its order.
#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "../engine/TestTools.h"
#include "data/LoadData.h"
#include "engine/files/Content.h"
#include "engine/files/Threads.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Routine.h"
#include "engine/object/Node.h"

inline void LoadTables(std::map<std::string, std::string> rows) {
  TempFolder folder;
  for (const char* name :
       {"tables/Units", "tables/Items", "tables/Maps", "tables/Buffs", "tables/Skills", "tables/Achievements",
        "tables/Audios", "tables/Dialogs", "tables/Tomos", "tables/GameData", "texts/Strings"}) {
    const std::string content = rows[std::filesystem::path(name).filename()];
    WriteTestFile(folder / (std::string(name) + ".xml"), "<Root>" + content + "</Root>");
  }
  SetContentFolder(folder.path);
  RoutineHandle loading = Always()->GetOrAdd<Component>()->Run(LoadData());
  while (loading.IsRunning()) {
    RunPosted();
    RunFrame();
  }
  SetContentFolder("build/content");
}

inline std::vector<int> IDsOf(const auto& rows) {
  std::vector<int> ids;
  for (auto* row : rows) ids.push_back(row->id);
  return ids;
}

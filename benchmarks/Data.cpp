// The game tables of a grown game: 20,000 items, 3,000 units and 50,000 texts in two languages.
#include <fmt/format.h>
#include <malloc.h>

#include <filesystem>
#include <fstream>

#include "Bench.h"
#include "data/LoadData.h"
#include "data/ResourceManager.h"
#include "engine/files/Content.h"
#include "engine/files/Threads.h"
#include "engine/frame/Frame.h"
#include "engine/object/Node.h"

namespace {

namespace fs = std::filesystem;

// Builds one item row with every value derived from the id, so each run gets the same table. Id 3
// is a MATERIAL of grade 4 at price 30; id 4 is a WEAPON of grade 1 + 4 % 8 = 5 at price 40.
std::string Item(int id) {
  std::string item =
      fmt::format(R"(<Item ID="{0}"><Type>{1}</Type><Grade>{2}</Grade><Tag>INVENTORY_ITEM</Tag><Tag>DECOMPOSABLE</Tag>)"
                  R"(<Name>Pinwheel number {0}</Name><Name_Korean>바람개비 {0}</Name_Korean>)"
                  R"(<Desc>Folded from a letter that was never sent. It always comes back.</Desc>)"
                  R"(<Desc_Korean>보내지 못한 편지로 접은 바람개비. 언제나 돌아온다.</Desc_Korean>)"
                  R"(<Sprite>paper-windmill-ink</Sprite><MaxLevel>60</MaxLevel><Price>{3}</Price><Order>{0}</Order>)",
                  id, id % 3 ? "WEAPON" : "MATERIAL", 1 + id % 8, id * 10);
  // The same test as for the type above, so the two thirds that are weapons carry levels, stats
  // and parts to decompose into, and materials stay short.
  if (id % 3)
    item +=
        R"(<LevelUpItemID>50615</LevelUpItemID><LevelUpCount Increment="2">5</LevelUpCount>)"
        R"(<LevelUpPriceList>100,200,400,800,1600,3200,6400,12800,25600,51200</LevelUpPriceList>)"
        R"(<LevelUpProbPercentList>100,100,90,80,70,60,50,40,30,20</LevelUpProbPercentList>)"
        R"(<AddStat Key="ATTACK" Increment="3">12</AddStat><AddStat Key="CRITICAL_PERCENT">2.5</AddStat>)"
        R"(<DecomposeAddItemGroup ID="1"><AddItem ID="50615" MinCount="1" MaxCount="3"/><AddItem ID="-1" Count="200"/>)"
        R"(</DecomposeAddItemGroup>)";
  return item + "</Item>\n";
}

std::string Unit(int id) {
  return fmt::format(
      R"(<Unit ID="{0}"><Name>Blot {0}</Name><Name_Korean>먹방울 {0}</Name_Korean><Tag>ENEMY</Tag><SkillID>101</SkillID>)"
      R"(<AttackRange>2</AttackRange><Bounty>{1}</Bounty><RewardEXP>{1}</RewardEXP>)"
      R"(<DropAddItem ID="50615" ProbPercent="5"/><DropAddItem ID="-1" MinCount="1" MaxCount="9"/>)"
      R"(<AddStat Key="HP" Increment="20">100</AddStat></Unit>)"
      "\n",
      id, id * 3);
}

std::string Text(int id) {
  return fmt::format(
      "<String Key=\"Popup_Screen{0}_Desc\" Korean=\"{0}에 대한 설명입니다\">What players read about {0}</String>\n",
      id);
}

// Calls `make` with the ids 1 to `count`. With a count of 0 it is not called at all, which is why
// the caller may pass nullptr. The folder has to be made first, as an ofstream creates none, and
// the file is closed on return, before the tables are read.
void Write(const fs::path& path, const std::string& root, int count, std::string (*make)(int id)) {
  fs::create_directories(path.parent_path());
  std::ofstream file(path);
  file << "<" << root << ">\n";
  for (int i = 1; i <= count; i++) file << make(i);
  file << "</" << root << ">\n";
}

struct Loaded {
  double milliseconds, longestFrame, megabytes;
};

Loaded LoadTables() {
  fs::path folder = fs::temp_directory_path() / fmt::format("bench_{}", getpid());
  // These tables get a root element and no rows, so the figures come from the three grown tables
  // below.
  for (const char* name : {"Maps", "Buffs", "Skills", "Achievements", "Audios", "Dialogs", "Tomos", "GameData"})
    Write(folder / "tables" / (std::string(name) + ".xml"), name, 0, nullptr);
  Write(folder / "tables/Items.xml", "Items", 20000, Item);
  Write(folder / "tables/Units.xml", "Units", 3000, Unit);
  Write(folder / "texts/Strings.xml", "Strings", 50000, Text);
  SetContentFolder(folder);

  // The braces set the figures to zero; the struct has no defaults, and the loop adds to them.
  Loaded loaded{};
  // Small blocks are counted in the first figure, large ones that malloc maps on their own in the
  // second, so both are needed.
  size_t before = mallinfo2().uordblks + mallinfo2().hblkhd;
  RoutineHandle loading = Always()->GetOrAdd<Component>()->Run(LoadData());
  while (loading.IsRunning()) {
    // One frame at a time, so that the longest can be told from the sum. Only time of this thread
    // counts; what background threads do meanwhile is not in either figure.
    double taken = MeasureFrames(1, [] { RunPosted(), RunFrame(); }).milliseconds;
    loaded.milliseconds += taken;
    loaded.longestFrame = std::max(loaded.longestFrame, taken);
  }
  while (HasBackgroundWork()) usleep(1000);  // which frees the documents
  loaded.megabytes = double(mallinfo2().uordblks + mallinfo2().hblkhd - before) / 1e6;
  // The files may go only now that loading and background work have ended. The content folder is
  // then set back for benchmarks that run later in this process.
  fs::remove_all(folder);
  SetContentFolder("build/content");
  return loaded;
}

// The three benchmarks below share one load: the first to ask runs it, and the others read the
// kept result.
const Loaded& Once() {
  static const Loaded loaded = LoadTables();
  return loaded;
}

}  // namespace

BENCH(LoadTables, "ms", 1500) { return Once().milliseconds; }
BENCH(LoadTablesLongestFrame, "ms", 8) { return Once().longestFrame; }
BENCH(LoadTablesMemory, "MB", 90) { return Once().megabytes; }

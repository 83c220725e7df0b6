// A player with 5,000 things of 1,000 kinds, as screens read them each frame and the server changes them.
#include <fmt/format.h>

#include <filesystem>
#include <fstream>

#include "Bench.h"
#include "data/LoadData.h"
#include "engine/files/Content.h"
#include "engine/files/Threads.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Routine.h"
#include "engine/object/Node.h"
#include "net/Envelope.h"
#include "net/PushHandlers.h"
#include "net/messages/account.pb.h"
#include "net/messages/items.pb.h"
#include "net/messages/packet.pb.h"
#include "net/messages/progress.pb.h"
#include "shell/player/MyPlayer.h"

namespace {

// So there are five things of each kind.
constexpr int count = 5000, kinds = 1000;

// Writes the smallest content that these benchmarks need into the folder, loads it, and then
// points back to the real content. Only Items has rows; the other tables are an empty root.
void LoadTables(const std::filesystem::path& folder) {
  std::filesystem::create_directories(folder / "tables");
  for (const char* name :
       {"Units", "Items", "Maps", "Buffs", "Skills", "Achievements", "Audios", "Dialogs", "Tomos", "GameData"}) {
    std::ofstream file(folder / "tables" / (std::string(name) + ".xml"));
    file << "<Root>";
    // The name is tested in the loop's condition, so for any other table the loop ends before its
    // first row.
    for (int id = 1; id <= kinds && std::string_view(name) == "Items"; id++) {
      file << fmt::format(R"(<Item ID="{}"><Type>WEAPON</Type><Tag>INVENTORY_ITEM</Tag><Tag>ORB</Tag></Item>)", id);
    }
    file << "</Root>";
  }
  std::filesystem::create_directories(folder / "texts");
  std::ofstream(folder / "texts/Strings.xml") << "<Root/>";
  SetContentFolder(folder);
  RoutineHandle loading = Always()->GetOrAdd<Component>()->Run(LoadData());
  while (loading.IsRunning()) RunPosted(), RunFrame();
  // Only once the loading routine has ended, since until then it may still read from the folder.
  SetContentFolder("build/content");
}

// Number 1234 becomes id 1235 of kind 235 in slot 1234. Ids and kinds start at 1, slots at 0.
network::TItem Item(int number) {
  network::TItem item;
  item.set_id(number + 1);
  item.set_data_id(number % kinds + 1);
  item.set_slot(number);
  item.mutable_option()->add_weapon_options()->set_id(1);
  return item;
}

// Builds the player on the first call and returns the same one afterwards. The process id in the
// folder's name keeps runs at the same time from writing into, or removing, each other's tables.
MyPlayer& Player() {
  if (!MyPlayer::Get()) {
    std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("bench_player_{}", getpid());
    LoadTables(folder);
    network::LoginResult login;
    for (int i = 0; i < count; i++) *login.mutable_player()->mutable_private_bag()->add_items() = Item(i);
    MyPlayer::Create(login);
    std::filesystem::remove_all(folder);
  }
  return *MyPlayer::Get();
}

}  // namespace

BENCH(PlayerLookUps, "ms for 10,000", 1) {
  // Fetched before MeasureFrames, so that loading the tables and filling the bag are not measured.
  const MyPlayer& player = Player();
  return MeasureFrames(100,
                       [&] {
                         int64_t sum = 0;
                         // Four look-ups in each of 2,500 rounds make the 10,000. Their results go
                         // into a sum that is tested afterwards, so that the compiler cannot leave
                         // them out.
                         for (int i = 0; i < 2500; i++) {
                           sum += player.GetItemCount(i % kinds + 1) + player.GetItem(i + 1)->id();
                           sum += player.GetItemByInventory(1, i)->level() +
                                  int64_t(player.GetItemsByType(ItemType::WEAPON).size());
                         }
                         if (sum == 0) throw std::logic_error("the player has nothing");
                       })
      .milliseconds;
}

BENCH(PlayerPush, "ms for 100 items", 2) {
  // Called only so that there is a player for the push to change.
  Player();
  network::CashItemUpdated push;
  // Every fiftieth thing of the bag, with ids 1, 51 and so on to 4951. The player has them all
  // already, so the push updates things spread over the whole bag.
  for (int i = 0; i < 100; i++) *push.add_items() = Item(i * 50);
  network::Packet packet = Utility::MakePacket(push);
  return MeasureFrames(100, [&] { PushHandlers::Handle(packet); }).milliseconds;
}

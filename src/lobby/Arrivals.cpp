#include "lobby/Arrivals.h"

#include <ranges>

#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "core/Localization.h"
#include "core/Parse.h"
#include "data/ResourceMap.h"
#include "engine/frame/Time.h"
#include "lobby/ScreenButton.h"
#include "net/messages/account.pb.h"
#include "net/messages/items.pb.h"
#include "platform/PlatformManager.h"
#include "shell/GameManager.h"
#include "shell/MyPlayer.h"
#include "shell/PlayState.h"

namespace {

GameManager& Game() { return GameManager::Get(); }

// In a town the player reads on which server that is.
void TellServer() {
  if (!Game().loginResult) return;
  auto& servers = Game().loginResult->edge_servers();
  auto here = std::ranges::find(servers, Game().edgeServerID, &network::TEdgeServer::id);
  if (here != servers.end() && !here->name().empty()) Game().ShowToast(here->name(), 2);
}

GameListPrefs<int>& Recorded(bool isLazy) {
  MyPlayer& me = *MyPlayer::Get();
  return isLazy ? me.recordedLazyShowDialogs : me.recordedShowDialogs;
}

}  // namespace

void Arrivals::HandleMapLoaded(const ResourceMap& map) {
  if (map.type == MapType::LOBBY) TellServer();
  if (map.type == MapType::TIME_LIMITED) Game().ShowToast(map.GetName());
  if (!map.overlayPopupName.empty()) OpenScreen(map.overlayPopupName);
  PlatformManager::LogEvent("Move_Map", {{"id", map.id}});
}

void Arrivals::RunEverySecond() {
  if (!MyPlayer::Get() || !playState.map) return;
  RemindOfFullBag();
  if (playState.map->type != MapType::LOBBY && !playState.map->IsHuntable()) return;
  ShowDialogs();
  ShowScreens();
}

void Arrivals::RemindOfFullBag() {
  constexpr double period = 5;
  constexpr Color red{1, 0, 0, 1};
  if (Time().utc < nextReminderAt) return;
  nextReminderAt = Time().utc + period;
  const ItemPtr& bag = MyPlayer::Get()->GetItemByDataID(ItemIDs::INVENTORY);
  if (!bag || bag->param1() <= 0) return;
  auto count = int64_t(MyPlayer::Get()->GetItemsByInventory(InventoryType::ITEM).size());
  if (count >= bag->param1()) Game().ShowCenterLabel(L("Alert_Inventory_Item_MaxSpace"), red);
}

// Those that can wait come one by one, when nothing else is open.
void Arrivals::ShowDialogs() {
  if (Game().GetPopup("Popup_Dialog2")) return;
  for (bool isLazy : {false, true}) {
    for (int id : std::vector(Recorded(isLazy).Get())) {
      if (isLazy && Game().IsPopupOpening()) return;
      if (openDialogs.contains(id)) continue;
      Ref<UIPopup> dialog = OpenScreen("Popup_Dialog2:" + std::to_string(id));
      if (!dialog) return;
      openDialogs.insert(id);
      dialog->onHide.Add(dialog.Get(), [this, id, isLazy] {
        openDialogs.erase(id);
        Recorded(isLazy).Remove(id);
      });
    }
  }
}

// "700304|100|Popup_Stats:2": not any more when the reward of that achievement has been taken.
void Arrivals::ShowScreens() {
  MyPlayer& me = *MyPlayer::Get();
  if (Game().IsPopupOpening()) return;
  for (const std::string& entry : std::vector(me.recordedShowPopups.Get())) {
    me.recordedShowPopups.Remove(entry);
    size_t first = entry.find('|'), second = entry.find('|', first + 1);
    auto achievement = Utility::TryParse<int>(entry.substr(0, first));
    if (second == entry.npos || !achievement || me.IsAchievementGotReward(*achievement)) continue;
    OpenScreen(std::string_view(entry).substr(second + 1));
  }
}

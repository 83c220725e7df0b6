#include "server/edge/FocusHunt.h"

#include "core/ItemIDs.h"
#include "data/GameData.h"
#include "data/ResourceManager.h"
#include "rules/Maps.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/Subjects.h"
#include "server/model/Items.h"
#include "server/model/Periods.h"

namespace {

uint32_t StartedAt(Account& account) { return account.Player().game().focus_hunt_timer_started_at(); }

// `param2` is the seconds of a whole day, `param1` what was left at the last switch of the day `param4`.
network::TItem& Budget(Account& account) {
  const ResourceItem* row = ResourceItem::Get(ItemIDs::FOCUS_HUNT_TIME_HISTORY);
  int minutes = row ? row->minutes : 0;
  for (const ResourceItem* pass : ResourceManager::Get().GetItemsByTag(Tag::BONUS_FOCUS_HUNT_MINUTES)) {
    if (CountOf(account, pass->id) > 0) minutes += pass->minutes;
  }
  network::TItem& budget = RecordOf(account, ItemIDs::FOCUS_HUNT_TIME_HISTORY);
  bool isOfToday = budget.param4() == NumberOf(Period::DAY);
  budget.set_param1(isOfToday ? std::max(budget.param1() + minutes * 60 - budget.param2(), 0) : minutes * 60);
  budget.set_param2(minutes * 60);
  budget.set_param4(NumberOf(Period::DAY));
  return budget;
}

int SecondsLeft(Account& account) {
  const uint32_t now = ServerSeconds(), since = std::max(StartedAt(account), now - now % secondsOfDay);
  return std::max(Budget(account).param1() - (IsFocused(account) && now > since ? int(now - since) : 0), 0);
}

bool MayFocus(Account& account) {
  const ResourceMap* map = ResourceMap::Get(account.Player().public_().current_map_id());
  return SecondsLeft(account) > 0 && map && AllowsFocusHunt(*map);
}

void Stop(Account& account) {
  const int left = SecondsLeft(account);
  Budget(account).set_param1(left);
  account.Player().mutable_game()->set_focus_hunt_timer_started_at(0);
}

void Watch(LocalServers& servers) {
  for (Account& account : servers.accounts.All()) {
    if (!account.client || MayFocus(account) || !IsFocused(account)) continue;
    Stop(account);
    if (EdgePlayer* player = servers.rooms.FindPlayer(account.Player().id())) player->room->Refresh(*player);
  }
}

void AddStats(Account& account, std::vector<float>& stats) {
  const ResourceItem* row = ResourceItem::Get(ItemIDs::FOCUS_HUNT_TIME_HISTORY);
  if (row && IsFocused(account)) row->addStats.Apply(stats, 1, 1);
}

const OnSignIn onSignIn{Stop};
const OnSignOut onSignOut{Stop};
const OnServersSecond onServersSecond{Watch};
const StatSource statSource{AddStats};

}  // namespace

bool IsFocused(Account& account) { return StartedAt(account) != 0; }

void ToggleFocusHunt(EdgePlayer& player) {
  Account& me = player.Me();
  if (IsFocused(me))
    Stop(me);
  else if (MayFocus(me))
    me.Player().mutable_game()->set_focus_hunt_timer_started_at(ServerSeconds());
  player.Room().Refresh(player);
}

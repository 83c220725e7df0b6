#include "server/edge/FocusHunt.h"

#include "core/ItemIDs.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "net/messages/notices.pb.h"
#include "net/records/Parameters.h"
#include "rules/Bonuses.h"
#include "rules/Maps.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/Subjects.h"
#include "server/Words.h"
#include "server/edge/focus.pb.h"
#include "server/model/Items.h"
#include "server/model/Periods.h"

namespace {

uint32_t StartedAt(Account& account) { return account.Player().game().focus_hunt_timer_started_at(); }

// Of today, as it was at the last switch
network::TItem& Budget(Account& account) {
  const ResourceItem* row = ResourceItem::Get(ItemIDs::FOCUS_HUNT_TIME_HISTORY);
  const int minutes =
      (row ? row->minutes : 0) + BonusOf(account, Tag::BONUS_FOCUS_HUNT_MINUTES, &ResourceItem::minutes);
  network::TItem& budget = RecordOf(account, ItemIDs::FOCUS_HUNT_TIME_HISTORY);
  bool isOfToday = FocusDay(budget) == NumberOf(Period::DAY);
  FocusSecondsLeft.Set(budget, isOfToday
                                   ? std::max(FocusSecondsLeft(budget) + minutes * 60 - FocusSecondsADay(budget), 0)
                                   : minutes * 60);
  FocusSecondsADay.Set(budget, minutes * 60);
  FocusDay.Set(budget, NumberOf(Period::DAY));
  return budget;
}

// What was hunted today up to then is used up.
int SecondsLeft(Account& account, uint32_t until = ServerSeconds()) {
  const uint32_t now = ServerSeconds(), since = std::max(StartedAt(account), now - now % secondsOfDay);
  const int used = IsFocused(account) && until > since ? int(until - since) : 0;
  return std::max(FocusSecondsLeft(Budget(account)) - used, 0);
}

bool MayFocus(Account& account) {
  const ResourceMap* map = ResourceMap::Get(account.Player().public_().current_map_id());
  return SecondsLeft(account) > 0 && map && AllowsFocusHunt(*map);
}

void GoOn(Account& account) {
  account.Player().mutable_game()->set_focus_hunt_timer_started_at(ServerSeconds());
  account.Kept<network::TFocusHunt>().set_seen_at(ServerSeconds());
}

void Pause(Account& account, uint32_t at = ServerSeconds()) {
  const int left = SecondsLeft(account, at);
  FocusSecondsLeft.Set(Budget(account), left);
  account.Player().mutable_game()->set_focus_hunt_timer_started_at(0);
}

void Watch(LocalServers& servers, Account& account) {
  constexpr uint32_t noteEvery = 10, longestGap = 60;  // seconds
  auto& hunt = account.Kept<network::TFocusHunt>();
  if (ServerSeconds() > hunt.seen_at() + longestGap) Pause(account, hunt.seen_at());  // the servers' device slept
  if (ServerSeconds() >= hunt.seen_at() + noteEvery) hunt.set_seen_at(ServerSeconds());
  hunt.set_is_on(SecondsLeft(account) > 0);
  const bool goesOn = MayFocus(account);
  if (goesOn == IsFocused(account)) return;
  goesOn ? GoOn(account) : Pause(account);
  if (hunt.is_on())
    account.client->Send(ToastOf(WordsFor(&account, goesOn ? "Popup_FocusHunt_GoesOn" : "Popup_FocusHunt_Pauses")));
  if (EdgePlayer* player = servers.rooms.FindPlayer(account.Player().id())) player->room->Refresh(*player);
}

void WatchAll(LocalServers& servers) {
  for (Account& account : servers.accounts.All()) {
    if (account.client && account.Kept<network::TFocusHunt>().is_on()) Watch(servers, account);
  }
}

void Leave(Account& account) {
  auto& hunt = account.Kept<network::TFocusHunt>();
  if (!hunt.is_on()) return;
  hunt.set_seen_at(ServerSeconds());
  if (IsFocused(account)) Pause(account);
}

// A hunt is held for as long as a place in a game.
void ComeBack(Account& account) {
  constexpr uint32_t heldFor = 600;
  auto& hunt = account.Kept<network::TFocusHunt>();
  Pause(account, hunt.seen_at());  // the servers may have ended without a goodbye
  if (ServerSeconds() > hunt.seen_at() + heldFor) hunt.set_is_on(false);
}

void AddStats(Account& account, std::vector<float>& stats) {
  const ResourceItem* row = ResourceItem::Get(ItemIDs::FOCUS_HUNT_TIME_HISTORY);
  if (row && IsFocused(account)) row->addStats.Apply(stats, 1, 1);
}

const OnSignIn onSignIn{ComeBack};
const OnSignOut onSignOut{Leave};
const OnNewDay onNewDay{[](Account& account, const NewDay&) { Budget(account); }};
const OnEverySecond onEverySecond{[](Account& account) { Budget(account); }};  // a pass counts from today on
const OnServersSecond onServersSecond{WatchAll};
const StatSource statSource{AddStats};

}  // namespace

bool IsFocused(Account& account) { return StartedAt(account) != 0; }

void ToggleFocusHunt(EdgePlayer& player) {
  Account& me = player.Me();
  const bool isOn = !IsFocused(me) && MayFocus(me);
  if (isOn)
    GoOn(me);
  else if (IsFocused(me))
    Pause(me);
  me.Kept<network::TFocusHunt>().set_is_on(isOn);
  player.Room().Refresh(player);
}

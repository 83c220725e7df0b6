// What either server says about the player by itself.
#include "engine/frame/Time.h"
#include "net/PushHandlers.h"
#include "net/messages/account.pb.h"
#include "net/messages/progress.pb.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/News.h"

namespace {

// A push may have a single record and a list: the list is the newer.
template <class Record>
auto InOrder(const Record* single, const google::protobuf::RepeatedPtrField<Record>& list) {
  auto all = ToPointers(list);
  if (single) all.insert(all.begin(), std::make_shared<const Record>(*single));
  return all;
}

void UpdatePlayer(const network::PlayerUpdated& push) {
  newsCount++;
  if (push.has_player() && MyPlayer::Get()) MyPlayer::Get()->SetTPlayer(push.player());
}

void UpdatePart(const network::PlayerPartUpdated& push) {
  newsCount++;
  if (push.has_player() && MyPlayer::Get()) MyPlayer::Get()->HandlePartUpdated(push.player());
}

void UpdateItems(const network::CashItemUpdated& push) {
  newsCount++;
  auto* single = push.has_item() ? &push.item() : nullptr;
  if (MyPlayer* me = MyPlayer::Get()) me->HandleItemsUpdated(InOrder(single, push.items()));
}

void UpdateAchievements(const network::AchievementUpdated& push) {
  newsCount++;
  auto* single = push.has_achievement() ? &push.achievement() : nullptr;
  if (MyPlayer* me = MyPlayer::Get()) me->HandleAchievementsUpdated(InOrder(single, push.achievements()));
}

void CountLoot(const network::ShowGotItems& push) {
  bool isOnlyLogged = push.show_log() && !push.show_popup() && !push.show_conquer_rewards();
  if (isOnlyLogged && MyPlayer::Get()) MyPlayer::Get()->temporaryGotItems.Add(push);
}

const PushHandlers pushes{UpdatePlayer, UpdatePart, UpdateItems, UpdateAchievements, CountLoot};

}  // namespace

Routine News(int known) {
  constexpr double patience = 0.5, breath = 0.1;  // in which the rest of the same news comes
  const double until = Time().real + patience;
  co_await Until{[=] { return newsCount != known || Time().real >= until; }};
  if (newsCount != known) co_await RealSeconds(breath);
}

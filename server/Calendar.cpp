#include "server/Calendar.h"

#include <optional>

#include "core/DateManager.h"
#include "net/messages/notices.pb.h"
#include "server/LocalServers.h"
#include "server/Subjects.h"
#include "server/accounts.pb.h"
#include "server/model/Items.h"

using std::chrono::days;

static std::optional<NewDay> TurnPage(network::TCalendar& calendar) {
  std::chrono::sys_days today = std::chrono::floor<days>(Utility::FromSeconds(Utility::GetSystemTime()));
  std::chrono::sys_days last{days(calendar.day())};
  if (today == last) return std::nullopt;
  bool isFirst = !calendar.has_day();
  calendar.set_day(int(today.time_since_epoch().count()));
  return NewDay{.date = DateManager::GetDate(today),
                .daysSince = isFirst ? 0 : std::max(int((today - last).count()), 1),  // a clock may be set back
                .isNewWeek = DateManager::GetYearWeekInteger(today) != DateManager::GetYearWeekInteger(last),
                .isNewMonth = DateManager::GetYearMonthInteger(today) != DateManager::GetYearMonthInteger(last)};
}

void BeginDay(LocalServers& servers) {
  if (auto day = TurnPage(servers.accounts.Shared<network::TCalendar>())) OnServersNewDay::Call(servers, *day);
}

void BeginDay(Account& account) {
  RemoveExpired(account);  // what has ended before gives no share of this day
  auto day = TurnPage(account.Kept<network::TCalendar>());
  if (!day) return;
  OnNewDay::Call(account, *day);
  if (!account.client) return;
  account.Tell();
  account.client->Send(network::DayContinued());
}

void PassSecond(LocalServers& servers) {
  BeginDay(servers);
  OnServersSecond::Call(servers);
  for (Account& account : servers.accounts.All()) {
    if (!account.client) continue;
    BeginDay(account);
    OnEverySecond::Call(account);
  }
}

/*
 * Decides from the player's record of a sheet whether a gift can be had today; without a record no
 * day counts as attended.
 */
#include "rules/Attendance.h"

#include "core/DateManager.h"
#include "data/ResourceItem.h"
#include "net/messages/items.pb.h"
#include "net/records/Parameters.h"
#include "rules/Owner.h"
#include "rules/Periods.h"

int DaysLeft(const Owner& owner, const ResourceItem& sheet) {
  const network::TItem* own = owner.ItemRecord(sheet.id);
  return std::max(int(sheet.addItemGroups.size()) - (own ? DaysAttended(*own) : 0), 0);
}

Verdict MayAttend(const Owner& owner, const ResourceItem& sheet, DateTime now) {
  const bool isTheirs = sheet.initialOpen || AmountOf(owner, sheet.id) > 0;
  if (!Utility::IsWithinDates(sheet, now) || !isTheirs) return {StatusCode::CANNOT_DO_NOW, "Event_NotRunning"};
  const network::TItem* own = owner.ItemRecord(sheet.id);
  // Comes before the count of days left, so whoever took the last gift today hears that today is
  // done, not that the event is over.
  if (own && LastAttended(*own) == NumberOf(Period::DAY, now)) return {StatusCode::NOT_TODAY_ANYMORE};
  return DaysLeft(owner, sheet) > 0 ? Verdict() : Verdict{StatusCode::CANNOT_DO_NOW, "Event_NotRunning"};
}

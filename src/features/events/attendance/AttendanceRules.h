#pragma once
// Which attendance sheet is due.
#include "net/records/Records.h"

struct ResourceItem;
namespace network {
class ShowEventAttendance;
}

enum class Sheet { SevenDays, Regular, Event, Seasonal };  // in the order in which they come

// What the screen shows: one with days left before a full one. Null when the player has none.
const ResourceItem* GetResAttendance(Sheet sheet);
bool HasDaysLeft(const ResourceItem& sheet);  // and is the player's
bool IsClaimable(const ResourceItem& sheet);  // today, by the player
bool IsShowAttendance(Sheet sheet);

// Opens the first sheet that is due; with `isNotice` the event board, which calls this again when it closes.
void CheckAttendance(bool isNotice);
void ShowAttendance(Sheet sheet);

// A day that the server has given by itself waits for its sheet.
void KeepAttendance(const network::ShowEventAttendance& reward);
RecordPtr<network::ShowEventAttendance>& PendingAttendance(Sheet sheet);

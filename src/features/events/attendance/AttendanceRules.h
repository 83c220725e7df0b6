#pragma once
// Which attendance sheet is due.
#include "net/records/Records.h"

struct ResourceItem;
namespace network {
class ShowEventAttendance;
}

enum class Sheet { SevenDays, Regular, Event, Seasonal };  // in the order in which they come

// The first one in the table that is the player's, or null; with `isCheckComplete` only one that has days left.
const ResourceItem* GetResAttendance(Sheet sheet, bool isCheckComplete = true);
bool HasDaysLeft(const ResourceItem& sheet);  // and is the player's
bool IsClaimable(const ResourceItem& sheet);  // today, by the player
bool IsShowAttendance(Sheet sheet);           // it is due
bool CheckAttendance(Sheet sheet);            // it has something to show, now or later

// Opens the first sheet that is due; with `isNotice` the event board, which calls this again when it closes.
void CheckAttendance(bool isNotice);
void ShowAttendance(Sheet sheet, bool isCheckComplete);
std::string ScreenOf(Sheet sheet);

// A day that the server has given by itself waits for its sheet.
void KeepAttendance(const network::ShowEventAttendance& reward);
RecordPtr<network::ShowEventAttendance>& PendingAttendance(Sheet sheet);

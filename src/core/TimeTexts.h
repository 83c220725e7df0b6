#pragma once
// Durations as players read them.
#include <cstdint>
#include <string>

namespace Utility {

// Clocks
std::string BeautyTime(int seconds);     // "120:05" (minutes, not hours), from a day on "1d 1h"
std::string BeautyTime2(float seconds);  // "02:05.25"
std::string BeautyTime3(int seconds);    // "01:02:05", from a day on "1d 01:02"

// In words, the largest unit first: "1h 2m 5s". Units that are zero are left out. `count` limits how many are shown;
// 0 shows all. When the time is over: "0s" or, with `showEndText`, the text for that.
std::string BeautyTimeHHMMSS(int seconds, int count = 0, bool showEndText = false);
std::string BeautyTimeMMSS(int seconds, int count = 0, bool showEndText = false);
std::string BeautyTimeDDHHMM(int minutes, int count = 0, bool isZeroEnable = false);  // zeros too with `isZeroEnable`
std::string ToPrettyFormat3(int64_t seconds);  // " 2 days 0 hours 5 minutes": each part after a blank

// Only the largest unit
std::string ToPrettyFormatAgo(int64_t seconds);                        // "3d", "1h ", or "just now"
std::string ToPrettyFormat(int64_t seconds, bool showDigits = false);  // "3 days", "2 hours " or "2.5 hours "
std::string TimeHour(int seconds);                                     // "5h", "under 1h"
std::string ToLeftTimeFormat(int64_t seconds);                         // "3 days left", "02:05 left"; "" for 0

std::string ToRoomStateString(int roomState);  // "" for an unknown RoomState

}  // namespace Utility

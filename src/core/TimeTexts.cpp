#include "core/TimeTexts.h"

#include <algorithm>
#include <utility>

#include "core/Localization.h"

namespace {

constexpr int day = 24 * 3600, hour = 3600, minute = 60;

struct Unit {
  const char *key, *english, *korean;  // the words stand in for a text that is missing
};
constexpr Unit days{"TimeAgo_Day", "d", "일"}, hours{"TimeAgo_Hour", "h", "시간"}, minutes{"TimeAgo_Minute", "m", "분"},
    seconds{"TimeAgo_Second", "s", "초"};

std::string Word(const Unit& unit) {
  std::string word = L(unit.key);
  return word != unit.key ? word : IsKorean() ? unit.korean : unit.english;
}

// `units` come with how much of `amount` makes one, the largest first.
std::string InUnits(int amount, std::initializer_list<std::pair<int, Unit>> units, int count, bool showsZeros) {
  amount = std::max(amount, 0);
  std::string text;
  int shown = 0;
  for (auto& [size, unit] : units) {
    int value = std::exchange(amount, amount % size) / size;
    if (value == 0 && !showsZeros) continue;
    text += (shown > 0 ? " " : "") + std::to_string(value) + Word(unit);
    if (++shown == count) break;
  }
  return text;
}

std::string Over(bool showEndText) { return showEndText ? L("TextTimeLeft_End") : "0" + Word(seconds); }

}  // namespace

std::string Utility::BeautyTime(int seconds) {
  if (seconds >= day) return SFormat("{0}d {1}h", seconds / day, seconds % day / hour);
  return SFormat("{0:00}:{1:00}", seconds / minute, seconds % minute);
}

std::string Utility::BeautyTime3(int seconds) {
  int hours = seconds % day / hour, minutes = seconds % hour / minute;
  if (seconds >= day) return SFormat("{0}d {1:00}:{2:00}", seconds / day, hours, minutes);
  return SFormat("{0:00}:{1:00}:{2:00}", hours, minutes, seconds % minute);
}

std::string Utility::BeautyTimeHHMMSS(int time, int count, bool showEndText) {
  if (time <= 0) return Over(showEndText);
  return InUnits(time, {{day, days}, {hour, hours}, {minute, minutes}, {1, seconds}}, count, false);
}

std::string Utility::BeautyTimeMMSS(int time, int count, bool showEndText) {
  if (time <= 0) return Over(showEndText);
  return InUnits(time, {{minute, minutes}, {1, seconds}}, count, false);
}

std::string Utility::BeautyTimeDDHHMM(int time, int count, bool isZeroEnable) {
  return InUnits(time, {{day / minute, days}, {hour / minute, hours}, {1, minutes}}, count, isZeroEnable);
}

std::string Utility::ToPrettyFormat3(int64_t time) {
  time = std::max<int64_t>(time, 0);
  std::string text;
  auto add = [&](int64_t value, const char* key) { text += " " + std::to_string(value) + L(key); };
  if (time >= day) add(time / day, "TimeAgo_Days");
  if (time >= hour) add(time % day / hour, "TimeAgo_Hours");
  if (time >= minute) add(time % hour / minute, "TimeAgo_Minutes");
  if (time < day) add(time % minute, "TimeAgo_Seconds");
  return text;
}

std::string Utility::ToPrettyFormatAgo(int64_t time) {
  constexpr struct {
    int size;
    const char *one, *many, *end;
  } units[] = {{day, "TimeAgo_Day", "TimeAgo_Days", ""},
               {hour, "TimeAgo_Hour", "TimeAgo_Hours", " "},
               {minute, "TimeAgo_Minute", "TimeAgo_Minutes", " "}};
  for (auto& unit : units) {
    int64_t value = time / unit.size;
    if (value > 0) return std::to_string(value) + L(value == 1 ? unit.one : unit.many) + unit.end;
  }
  return L("TimeAgo_JustNow");
}

std::string Utility::TimeHour(int seconds) {
  return seconds < hour ? L("Under_F", "1" + L("Time_Hour")) : std::to_string(seconds / hour) + L("Time_Hour");
}

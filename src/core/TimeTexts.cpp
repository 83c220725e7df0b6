#include "core/TimeTexts.h"

#include <algorithm>
#include <utility>

#include "core/Localization.h"
#include "core/RoomMode.h"
#include "engine/base/Guard.h"

namespace {

constexpr int day = 24 * 3600, hour = 3600, minute = 60;

struct Unit {
  const char *key, *english, *korean;
};
constexpr Unit days{"TimeAgo_Day", "d", "일"}, hours{"TimeAgo_Hour", "h", "시간"}, minutes{"TimeAgo_Minute", "m", "분"},
    seconds{"TimeAgo_Second", "s", "초"};

std::string Word(const Unit& unit) { return L(unit.key); }

std::string WordOrLetter(const Unit& unit) {
  std::string word = Word(unit);
  return word != unit.key ? word : IsKorean() ? unit.korean : unit.english;
}

// `units` come with how much of `amount` makes one, the largest first.
std::string InUnits(int amount, std::initializer_list<std::pair<int, Unit>> units, int count, bool showsZeros,
                    std::string (*toWord)(const Unit&) = Word) {
  amount = std::max(amount, 0);
  std::string text;
  int shown = 0;
  for (auto& [size, unit] : units) {
    int value = std::exchange(amount, amount % size) / size;
    if (value == 0 && !showsZeros) continue;
    text += std::to_string(value) + toWord(unit) + " ";
    if (++shown == count) break;
  }
  text.erase(text.find_last_not_of(' ') + 1);
  return text;
}

std::string Over(bool showEndText) { return showEndText ? L("TextTimeLeft_End") : "0" + Word(seconds); }

}  // namespace

std::string Utility::BeautyTime(int seconds) {
  if (seconds >= day) return SFormat("{0}d {1}h", seconds / day, seconds % day / hour);
  return SFormat("{0:00}:{1:00}", seconds / minute, seconds % minute);
}

std::string Utility::BeautyTime2(float seconds) {
  constexpr double slack = 1e-7;  // 0.29f lies just below 0.29
  int hundredths = Saturate<int>(std::max(seconds, 0.0f) * 100.0 * (1 + slack));
  return SFormat("{0:00}:{1:00}.{2:00}", hundredths / 100 / minute, hundredths / 100 % minute, hundredths % 100);
}

std::string Utility::BeautyTime3(int seconds) {
  const int minutes = seconds / minute % 60;
  if (seconds >= day) return SFormat("{0}d {1:00}:{2:00}", seconds / day, seconds % day / hour, minutes);
  return SFormat("{0:00}:{1:00}:{2:00}", seconds / hour % 60, minutes, seconds % minute);
}

std::string Utility::BeautyTimeHHMMSS(int time, int count, bool showEndText) {
  if (time <= 0) return Over(showEndText);
  return InUnits(time, {{day, days}, {hour, hours}, {minute, minutes}, {1, seconds}}, count, false, WordOrLetter);
}

std::string Utility::BeautyTimeMMSS(int time, int count, bool showEndText) {
  if (time <= 0) return Over(showEndText);
  return InUnits(time, {{minute, minutes}, {1, seconds}}, count, false);
}

std::string Utility::BeautyTimeDDHHMM(int time, int count, bool isZeroEnable) {
  return InUnits(time, {{day / minute, days}, {hour / minute, hours}, {1, minutes}}, count, isZeroEnable);
}

std::string Utility::ToPrettyFormat3(int64_t time) {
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
    if (value < 1) continue;
    return std::to_string(value) + L(value == 1 ? unit.one : unit.many) + unit.end;
  }
  return L("TimeAgo_JustNow");
}

std::string Utility::TimeHour(int seconds) {
  return seconds < hour ? L("Under_F", "1" + L("Time_Hour")) : std::to_string(seconds / hour) + L("Time_Hour");
}

std::string Utility::ToPrettyFormat(int64_t time, bool showDigits) {
  if (time >= day) {
    int64_t days = time / day + (time % day >= day / 2);
    return SFormat("{0} {1}", days, L(days == 1 ? "Time_Day" : "Time_Days"));
  }
  int64_t hours = time / hour, minutes = time % hour / minute;
  if (hours > 0) {
    std::string word = L(hours == 1 ? "Time_Hour" : "Time_Hours");
    return showDigits ? SFormat("{0:n1} {1} ", float(hours) + float(minutes) / 60, word)
                      : SFormat("{0} {1} ", hours, word);
  }
  return minutes > 0 ? SFormat("{0} {1} ", minutes, L(minutes == 1 ? "Time_Minute" : "Time_Minutes"))
                     : L("Time_JustNow");
}

std::string Utility::ToLeftTimeFormat(int64_t seconds) {
  if (seconds == 0) return "";
  const int64_t time = seconds + 90;
  if (time >= day) return L("String_DayLeft", time / day);
  return L("String_TimeLeft", SFormat("{0:00}:{1:00}", time / hour, time % hour / minute));
}

std::string Utility::ToRoomStateString(int roomState) {
  constexpr std::pair<int, const char*> names[] = {{RoomState::IDLE, "RoomState_Idle"},
                                                   {RoomState::FINAL_READY, "RoomState_FinalReady"},
                                                   {RoomState::PLAYING, "RoomState_Playing"},
                                                   {RoomState::WILL_ENDED, "RoomState_WillEnded"},
                                                   {RoomState::ENDED, "RoomState_Ended"}};
  auto found = std::ranges::find(names, roomState, &std::pair<int, const char*>::first);
  return found == std::end(names) ? "" : L("RoomState", L(found->second));
}

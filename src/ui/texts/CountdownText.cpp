/*
 * Turns a number of seconds into a countdown's text, and a server moment into whole seconds.
 */
#include "ui/texts/CountdownText.h"

#include <cmath>

#include "core/Localization.h"
#include "core/TimeTexts.h"
#include "engine/base/Guard.h"

std::string CountdownFormat::ToText(int seconds) const {
  auto wrapped = [&](const std::string& text) { return formatKey.empty() ? text : L(formatKey, text); };
  switch (type) {
    case CountdownType::FORMAT_KEY:
      // A count other than 2, the default 0 included, takes the clock with hours.
      return wrapped(count == 2 ? Utility::BeautyTime(seconds) : Utility::BeautyTime3(seconds));
    case CountdownType::PRETTY_FORMAT_3:
      return Utility::ToPrettyFormat3(seconds);
    case CountdownType::HHMMSS:
      return wrapped(Utility::BeautyTimeHHMMSS(seconds, count));
    case CountdownType::NONE:
      break;
  }
  return std::to_string(seconds);
}

// With 0.2 seconds left this is 1; it turns -1 only a whole second after the end.
int SecondsUntil(ServerMoment end) { return Saturate<int>(std::ceil(end.Left())); }
int SecondsSince(ServerMoment start) { return Saturate<int>(std::ceil(-start.Left())); }

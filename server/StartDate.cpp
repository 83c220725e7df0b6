#include "server/StartDate.h"

#include <ctime>
#include <stdexcept>

double ReadStartDate(const std::string& text) {
  if (text == "now") return double(std::time(nullptr));
  for (const char* form : {"%Y-%m-%d", "%Y-%m-%d %H:%M", "%Y-%m-%dT%H:%M", "%Y-%m-%d %H:%M:%S"}) {
    std::tm date{.tm_hour = 12};
    const char* rest = strptime(text.c_str(), form, &date);
    if (rest && !*rest) return double(timegm(&date));
  }
  throw std::invalid_argument(text + " is no date like 2026-12-24 or 2026-12-24T18:30");
}

#pragma once
#include <string>

// What --at says, in seconds since 1970: "2026-12-24" (at noon), "2026-12-24 18:30" or "now". UTC; throws for the rest.
double ReadStartDate(const std::string& text);

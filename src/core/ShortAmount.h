#pragma once
// For branches that still write these; gone at the end of the session.
#include "core/NumberTexts.h"

std::string ShortAmount(auto amount, int digits = 4) { return AmountText(amount, digits + 1); }
std::string LongAmount(auto amount, int = 2) { return AmountText(amount); }

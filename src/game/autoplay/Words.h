#pragma once
// Roads and tests name what they look for in English. In another language they find what the same texts say there.
#include <string>
#include <vector>

const std::vector<std::string>& TranslationsOf(const std::string& english);  // none in English

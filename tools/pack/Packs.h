#pragma once
#include <string>

// Divides the content folder as `plan` (the text of content/packs.txt) says. Below `output`, start/ is what comes with
// the program and server/ what the content server offers. A pack without changes stays as it is, byte for byte.
void MakePacks(const std::string& content, const std::string& plan, const std::string& output);

#pragma once
#include <map>
#include <string>
#include <string_view>

// Decides which errors are reported. One that comes again and again passes less and less often: the 1st, 3rd, 7th, 15th
// time and so on.
class ErrorFilter {
 public:
  bool Passes(const std::string& message);

  // Known noise of systems, which never passes.
  static bool IsInvalidMessage(std::string_view message);

 private:
  struct Seen {
    int sinceSent = 0, threshold = 2;
  };
  std::map<std::string, Seen> seen;
};

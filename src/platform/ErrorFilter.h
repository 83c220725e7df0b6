#pragma once
#include <map>
#include <string>

// Decides which exceptions are reported. One that comes again and again passes less and less often: the 1st, 3rd, 7th,
// 15th time and so on.
class ErrorFilter {
 public:
  bool Passes(const std::string& message);

 private:
  struct Seen {
    int sinceSent = 0, threshold = 2;
  };
  std::map<std::string, Seen> seen;
};

/*
 * Reports names defined in Parameters.h that the code mentions nowhere else, except to set or
 * clear them. Read goes through each file without its comments and sorts words with a capital
 * first letter into `named` and `called`; CheckCalls compares the two only after both sets of
 * files, as a reader may stand in any of them.
 */
#include "checks/Checks.h"

#include <fmt/format.h>

#include <algorithm>
#include <regex>
#include <set>

namespace {

using Names = std::set<std::string, std::less<>>;

constexpr std::string_view parameters = "src/net/records/Parameters.h";

struct Calls {
  using Places = std::map<std::string, std::string, std::less<>>;

  Places named;
  Names called;

  void Read(const std::string& file, std::string_view text) {
    int line = 1;
    for (size_t at = 0; at < text.size(); at++) {
      if (text[at] == '\n') line++;
      if (text[at] == '"' && (at == 0 || text[at - 1] != '\'')) {  // words and the names of files call nothing
        while (++at < text.size() && text[at] != '"' && text[at] != '\n') at += text[at] == '\\';
        // Steps back so that the outer loop meets the line break and counts it; otherwise later
        // places would be a line short.
        if (at < text.size() && text[at] == '\n') at--;
        continue;
      }
      if (!std::isupper(text[at]) || (at > 0 && IsOfName(text[at - 1]))) continue;
      const size_t start = at;
      while (at + 1 < text.size() && IsOfName(text[at + 1])) at++;
      const std::string name(text.substr(start, at + 1 - start));
      const std::string_view after = text.substr(at + 1);
      const std::string place = fmt::format("{}:{}", file, line);
      if (after.starts_with(".Set(") || after.starts_with(".Clear(")) continue;  // such a number is not read here
      // A brace behind the name marks a definition. Any other mention counts as a read, even
      // within Parameters.h.
      if (file == parameters && (after.starts_with('{') || after.starts_with("[]{")))
        named.try_emplace(name, place);
      else
        called.insert(name);
    }
  }
};

}  // namespace

void CheckCalls(const Code& code, const Code& others, Faults& faults) {
  Calls calls;
  for (const Code* part : {&code, &others}) {
    for (auto& [file, text] : *part) calls.Read(file, WithoutComments(text));
  }
  for (auto& [name, place] : calls.named) {
    if (!calls.called.contains(name)) faults.push_back(fmt::format("{}: nobody reads {}", place, name));
  }
}

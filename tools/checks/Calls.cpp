#include "checks/Calls.h"

#include <fmt/format.h>

#include <algorithm>
#include <regex>
#include <set>

#include "checks/CodeRules.h"

namespace {

using Names = std::set<std::string, std::less<>>;

// Before the name in "int Foo::Bar(" stands a type, in "return Bar(" and "x = Bar(" none.
bool EndsWithType(std::string_view line) {
  while (line.ends_with("::")) {
    line.remove_suffix(2);
    if (line.ends_with('>')) line = line.substr(0, line.rfind('<'));
    while (!line.empty() && IsOfName(line.back())) line.remove_suffix(1);
  }
  if (!line.ends_with(' ')) return false;
  line.remove_suffix(1);
  while (line.ends_with('*') || line.ends_with('&')) line.remove_suffix(1);
  if (line.ends_with('>')) return !line.ends_with(" >");
  const size_t end = line.size();
  while (!line.empty() && IsOfName(line.back())) line.remove_suffix(1);
  const std::string_view word(line.data() + line.size(), end - line.size());
  static const Names callers{"return", "co_return", "co_await", "co_yield", "else", "throw", "new", "case", "do"};
  return !word.empty() && !callers.contains(word);
}

constexpr std::string_view parameters = "src/net/records/Parameters.h";

struct Calls {
  using Places = std::map<std::string, std::string, std::less<>>;

  Places declared, named;  // functions in headers; numbers of records
  Names called;

  void Read(const std::string& file, std::string_view text) {
    int line = 1;
    for (size_t at = 0, lineStart = 0; at < text.size(); at++) {
      if (text[at] == '\n') line++, lineStart = at + 1;
      if (text[at] == '"' && (at == 0 || text[at - 1] != '\'')) {  // words and the names of files call nothing
        while (++at < text.size() && text[at] != '"' && text[at] != '\n') at += text[at] == '\\';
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
      if (file == parameters && (after.starts_with('{') || after.starts_with("[]{")))
        named.try_emplace(name, place);
      else if (!after.starts_with('(') || !EndsWithType(text.substr(lineStart, start - lineStart)))
        called.insert(name);
      else if (file.ends_with(".h"))
        declared.try_emplace(name, place);
    }
  }
};

// What a file says that nothing calls
Names NotedIn(const std::string& text) {
  static const std::regex name(R"(\b[A-Z]\w+)");
  constexpr std::string_view begins = "Nothing in the game calls ";
  const size_t note = text.find(begins);
  if (note == text.npos) return {};
  const size_t start = note + begins.size();
  const std::string list = text.substr(start, text.find(" yet.", start) - start);
  Names names;
  for (std::sregex_iterator one(list.begin(), list.end(), name), end; one != end; ++one) names.insert(one->str());
  return names;
}

}  // namespace

void CheckCalls(const Code& code, const Code& others, Faults& faults) {
  Calls calls;
  for (const Code* part : {&code, &others}) {
    for (auto& [file, text] : *part) calls.Read(file, WithoutComments(text));
  }
  for (auto& [name, place] : calls.named) {
    if (!calls.called.contains(name)) faults.push_back(fmt::format("{}: nobody reads {}", place, name));
  }
  Names noted;
  for (auto& [file, text] : code) {
    for (const std::string& name : NotedIn(text)) {
      noted.insert(name);
      if (calls.called.contains(name) || !calls.declared.contains(name))
        faults.push_back(fmt::format("{}:2: {} is called by now: the note needs it no more", file, name));
    }
  }
  for (auto& [name, place] : calls.declared) {
    const std::string file = place.substr(0, place.find(':'));
    // The engine would serve another game too, and src/game/ has what tests play with.
    const bool mayWait = file.starts_with("src/engine/") || file.starts_with("src/game/") || !code.contains(file);
    if (!mayWait && !calls.called.contains(name) && !noted.contains(name))
      faults.push_back(fmt::format("{}: nothing in the game calls {}, and no note says so", place, name));
  }
}

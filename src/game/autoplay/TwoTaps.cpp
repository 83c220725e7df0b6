#include "game/autoplay/TwoTaps.h"

#include <fmt/format.h>
#include <google/protobuf/text_format.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <map>
#include <sstream>

#include "engine/files/Threads.h"
#include "engine/input/PushInput.h"
#include "game/autoplay/Elements.h"
#include "game/autoplay/Samples.h"
#include "game/autoplay/Steps.h"
#include "net/messages/packet.pb.h"
#include "server/Accounts.h"
#include "server/LocalServers.h"
#include "server/accounts.pb.h"
#include "shell/GameManager.h"
#include "shell/player/PlayState.h"

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

namespace {

using Lines = std::vector<std::string>;  // sorted
constexpr std::string_view passing = "passing: ";

// A line for each value and for each element of a list.
void Describe(const Message& record, const std::string& path, Lines& lines) {
  const auto& values = *record.GetReflection();
  std::vector<const FieldDescriptor*> fields;
  values.ListFields(record, &fields);
  for (const FieldDescriptor* field : fields) {
    const std::string name = path + field->name();
    if (!field->is_repeated() && field->cpp_type() == field->CPPTYPE_MESSAGE) {
      Describe(values.GetMessage(record, field), name + ".", lines);
      continue;
    }
    for (int i = 0; i < (field->is_repeated() ? values.FieldSize(record, field) : 1); i++) {
      google::protobuf::TextFormat::Printer printer;
      printer.SetSingleLineMode(true);
      std::string text;
      printer.PrintFieldValueToString(record, field, field->is_repeated() ? i : -1, &text);
      lines.push_back(name + " " + text);
    }
  }
}

int CountActive(const Node& node) {
  int count = 1;
  for (const Node* child : node.Children()) count += child->IsActive() ? CountActive(*child) : 0;
  return count;
}

// What comes and goes by itself is marked by `passing`.
Lines DescribeState() {
  Lines lines;
  Describe(MyAccount().Record(), "", lines);
  std::erase_if(lines, [](const std::string& line) { return line.starts_with("achievements"); });  // they count deeds
  for (const Ref<UIPopup>& screen : GameManager::Get().Popups()) {
    if (screen->blockRaycasts)
      lines.push_back(fmt::format("{}{} has {} parts", passing, screen->node->name, CountActive(*screen->node)));
    if (!screen->blockRaycasts) continue;
    lines.push_back("open " + screen->node->name);
    std::istringstream words(WordsOf(*screen->node));
    for (std::string line; std::getline(words, line);) lines.push_back("reads " + line);
  }
  for (auto [type, count] : TheServers().mishaps.heard) {
    const auto kind = network::Packet::Type(type);
    if (network::Packet::Type_IsValid(type))
      lines.push_back(fmt::format("{} x {}", network::Packet::Type_Name(kind), count));
  }
  return lines;
}

// What is over before the state is described
void NoteNotices(Lines& lines) {
  for (const Ref<UIPopup>& screen : GameManager::Get().Popups()) {
    if (!screen->blockRaycasts) lines.push_back(fmt::format("{}{}", passing, screen->node->name));
  }
}

// What a player then has, in a copy of this process that is gone afterwards.
Lines StateAfter(int taps, Vec2 place) {
  constexpr double between = 0.25, afterwards = 1.5;
  constexpr int mostSeconds = 30;
  int ends[2];
  if (pipe(ends) != 0) throw std::system_error(errno, std::generic_category(), "pipe");
  const pid_t child = fork();
  if (child < 0) throw std::system_error(errno, std::generic_category(), "fork");
  if (child == 0) {
    alarm(mostSeconds);
    hasThreads = false;
    Lines lines, notices;
    try {
      for (int i = 0; i < 2; i++) {
        if (i < taps) PushTap(place);
        Pass(between);
        NoteNotices(notices);
      }
      Pass(afterwards);
      lines = DescribeState();
      lines.insert(lines.end(), notices.begin(), notices.end());
    } catch (const std::exception& error) {
      lines = {std::string("failed: ") + error.what()};
    }
    FILE* out = fdopen(ends[1], "w");
    for (std::string& line : lines) fmt::print(out, "{}\n", (std::ranges::replace(line, '\n', ' '), line));
    std::fclose(out);
    _exit(0);
  }
  close(ends[1]);
  FILE* in = fdopen(ends[0], "r");
  std::string text;
  for (int letter; (letter = std::getc(in)) != EOF;) text += char(letter);
  std::fclose(in);
  waitpid(child, nullptr, 0);
  Lines lines;
  std::istringstream rows(text);
  for (std::string line; std::getline(rows, line);) lines.push_back(line);
  if (lines.empty()) lines.push_back("the game did not go on");
  std::ranges::sort(lines);
  return lines;
}

// False when the second tap has done nothing.
bool Compare(const std::string& path, Vec2 place, const Lines& untouched) {
  Lines once = StateAfter(1, place), twice = StateAfter(2, place);
  if (once == untouched) fmt::print("{}\n  a tap does nothing\n", path);
  for (Lines* lines : {&once, &twice}) std::erase_if(*lines, [](auto& line) { return line.starts_with(passing); });
  if (once == twice) return false;
  fmt::print("{}\n", path);
  for (const Lines& lines : {once, twice}) {
    if (lines.size() == 1) return fmt::print("  {}\n", lines[0]), true;  // why there is no state
  }
  auto print = [](const char* mark, const Lines& lines, const Lines& without) {
    Lines rest;
    std::ranges::set_difference(lines, without, std::back_inserter(rest));
    for (const std::string& line : rest) fmt::print("  {} {}\n", mark, line.substr(0, 200));
  };
  print("one tap: ", once, twice);
  print("two taps:", twice, once);
  return true;
}

}  // namespace

void TapAllTwice(const std::string& screen) {
  constexpr int mostAlike = 3, mostPages = 3;  // cells of one list, and half pages of it
  if (screen != "lobby") OpenSample(screen);
  Pass(1);
  int places = 0, effects = 0;
  std::map<std::string, int> tried;  // by path
  for (int page = 0; page < mostPages; page++) {
    const Lines untouched = StateAfter(0, {});
    for (const Node* target : TapTargets()) {
      const std::string path = PathOf(*target);
      if (tried[path]++ >= mostAlike * (page + 1)) continue;
      places++;
      effects += Compare(path, target->GlobalRect().Center(), untouched);
    }
    if (!TurnLists()) break;
    Pass(0.5);
  }
  fmt::print("{} places; at {} the second tap has done something\n", places, effects);
}

#include "game/autoplay/TwoTaps.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <sstream>

#include "engine/elements/Image.h"
#include "engine/input/PushInput.h"
#include "game/autoplay/Copies.h"
#include "game/autoplay/Elements.h"
#include "game/autoplay/Lines.h"
#include "game/autoplay/Samples.h"
#include "game/autoplay/ShownPrices.h"
#include "game/autoplay/Steps.h"
#include "net/messages/packet.pb.h"
#include "server/Accounts.h"
#include "server/LocalServers.h"
#include "server/accounts.pb.h"
#include "shell/GameManager.h"
#include "shell/player/PlayState.h"

namespace {

constexpr std::string_view passing = "passing: ", notice = "passing: notice ", refused = "refused: ";
constexpr std::string_view away = "passing: it has moved away from the finger";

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
    if (!screen->blockRaycasts) continue;
    lines.push_back(fmt::format("{}{} has {} parts", passing, screen->node->name, CountActive(*screen->node)));
    lines.push_back("open " + screen->node->name);
    std::istringstream words(WordsOf(*screen->node));
    for (std::string line; std::getline(words, line);) lines.push_back("reads " + line);
  }
  for (auto [type, count] : TheServers().mishaps.heard) {
    const auto kind = network::Packet::Type(type);
    if (network::Packet::Type_IsValid(type))
      lines.push_back(fmt::format("{} x {}", network::Packet::Type_Name(kind), count));
  }
  for (auto& [type, why] : TheServers().mishaps.refused) {
    const std::string& request = network::Packet::Type_Name(network::Packet::Type(type));
    lines.push_back(fmt::format("{}{} {} {}", refused, request, why.status, why.textKey));
  }
  return lines;
}

// What is over before the state is described
void NoteNotices(Lines& lines) {
  for (const Ref<UIPopup>& screen : GameManager::Get().Popups()) {
    if (!screen->blockRaycasts) lines.push_back(fmt::format("{}{}", notice, screen->node->name));
  }
}

// Who looks through several things taps an arrow again and again.
bool IsArrow(const Node& target) {
  constexpr float widest = 120;  // else it unfolds something
  return target.Width() < widest &&
         std::ranges::any_of(
             target.AllInChildren<Image>(),
             [](const Image* sign) { return sign->picture && sign->picture->name == "plain-arrow"; });
}

Lines StateAfter(int taps, Vec2 place, const Ref<Node>& arrow = {}) {
  constexpr double between = 0.2;
  const double afterwards = 1.5 + 2 * Session::Get().line.AnswerSeconds();  // to the second question, too
  Lines lines = InACopy(30, [&] {
    TheServers().mishaps.refused.clear();
    Lines notices;
    for (int i = 0; i < 2; i++) {
      if (i < taps) PushTap(place);
      Pass(between);
      NoteNotices(notices);
    }
    Pass(afterwards);
    Lines state = DescribeState();
    if (arrow && arrow->IsActive() && !arrow->GlobalRect().Contains(place)) state.emplace_back(away);
    state.insert(state.end(), notices.begin(), notices.end());
    return state;
  });
  if (lines.empty()) lines.push_back("the game did not go on");
  std::ranges::sort(lines);
  return lines;
}

// What only the second tap has done.
Lines Difference(Lines once, Lines twice) {
  for (Lines* lines : {&once, &twice}) std::erase_if(*lines, [](auto& line) { return line.starts_with(passing); });
  for (const Lines& lines : {once, twice}) {
    if (lines.size() == 1) return {lines[0]};  // why there is no state
  }
  constexpr size_t mostWords = 4;
  Lines all;
  auto add = [&](const char* mark, const Lines& lines, const Lines& without) {
    Lines rest;
    std::ranges::set_difference(lines, without, std::back_inserter(rest));
    size_t words = 0;
    for (const std::string& line : rest) {
      if (line.starts_with("reads ") && words++ >= mostWords) continue;
      all.push_back(fmt::format("{} {}", mark, line.substr(0, 200)));
    }
  };
  add("one tap: ", once, twice);
  add("two taps:", twice, once);
  return all;
}

// A screen may know beforehand what the servers refuse, and has to tell what they do all the same.
Lines RefusalsAt(const Lines& before, const Lines& after) {
  Lines news, refusals;
  std::ranges::set_difference(after, before, std::back_inserter(news));
  const bool isTold = std::ranges::any_of(news, [](const std::string& line) {
    return line.starts_with("open ") || line.starts_with("reads ") || line.starts_with(notice);
  });
  for (const std::string& line : news) {
    if (line.starts_with(refused)) refusals.push_back(line + (isTold ? "" : ", and nobody is told"));
  }
  return refusals;
}

// Another question is another place.
std::string NameOf(const Node& target) {
  std::string name = PathOf(target);
  if (auto* question = target.GetInParents<Popup_Alert>()) name += " (" + WordsOf(*question->node) + ")";
  std::ranges::replace(name, '\n', ' ');
  return name;
}

using Tried = std::map<std::string, int>;

constexpr std::string_view place = "at ", effect = "  ";  // how the lines of a report begin
constexpr std::string_view doesNothing = "a tap does nothing";

// Taps whatever can be tapped now and was not yet, and then what one tap on it leads to.
Lines TapAll(Tried& tried, int mostAlike, const std::string& way);

Lines Follow(Vec2 at, const Tried& tried, const std::string& way) {
  constexpr double untilItStands = 1;
  return InACopy(1000, [&] {
    PushTap(at);
    Pass(untilItStands);
    Tried here = tried;
    return TapAll(here, 1, way);
  });
}

Lines TapAll(Tried& tried, int mostAlike, const std::string& way) {
  Lines report;
  if (Session::Get().outset.line.isPlain) {
    for (const std::string& line : BuyAllTwice())
      report.push_back(fmt::format("{}{}the second time {}", effect, way, line));
  }
  const Lines before = StateAfter(0, {});
  for (Node* target : TapTargets()) {
    const std::string name = NameOf(*target);
    if (tried[name] >= mostAlike) continue;
    const bool isFirst = tried[name]++ == 0;
    const Vec2 at = target->GlobalRect().Center();
    const Lines once = StateAfter(1, at, IsArrow(*target) ? target : nullptr);
    report.push_back(fmt::format("{}{}{}", place, way, name));
    if (once == before) report.push_back(fmt::format("{}{}", effect, doesNothing));
    if (std::ranges::count(once, away)) report.push_back(fmt::format("{}{}", effect, away.substr(passing.size())));
    for (const std::string& line : RefusalsAt(before, once)) report.push_back(fmt::format("{}{}", effect, line));
    for (const std::string& line : Difference(once, StateAfter(2, at)))
      report.push_back(fmt::format("{}{}", effect, line));
    if (!way.empty() || !isFirst || Difference(before, once).empty()) continue;
    for (const std::string& line : Follow(at, tried, name + " > ")) {
      report.push_back(line);
      if (line.starts_with(place)) tried[line.substr(line.find(" > ") + 3)]++;
    }
  }
  return report;
}

}  // namespace

void TapAllTwice(const std::string& screen) {
  constexpr int mostAlike = 3, mostPages = 3;  // cells of one list, and half pages of it
  Tried tried;
  if (screen != "lobby") {
    for (const Node* target : TapTargets()) tried[NameOf(*target)] = mostAlike * mostPages;
    OpenSample(screen);
  }
  Pass(1);
  int places = 0, effects = 0;
  for (int page = 1; page <= mostPages; page++) {
    const Lines report = TapAll(tried, mostAlike * page, "");
    for (size_t i = 0; i < report.size(); i++) {
      const bool isPlace = report[i].starts_with(place);
      const bool hasMore = isPlace && i + 1 < report.size() && !report[i + 1].starts_with(place);
      places += isPlace;
      effects += hasMore && !report[i + 1].ends_with(doesNothing);
      if (!isPlace || hasMore) fmt::print("{}\n", report[i]);
    }
    if (!TurnLists()) break;
    Pass(0.5);
  }
  fmt::print("{} places; at {} the second tap has done something\n", places, effects);
}

#include "game/autoplay/OtherDevices.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/elements/Label.h"
#include "game/autoplay/Copies.h"
#include "game/autoplay/Elements.h"
#include "game/autoplay/Samples.h"
#include "game/autoplay/SignInAtOnce.h"
#include "game/autoplay/Steps.h"
#include "net/Client.h"
#include "rules/Dice.h"
#include "shell/GameManager.h"

namespace {

using Step = std::function<void()>;

constexpr double toOpen = 1.5, toRest = 1, toArrive = 5;  // seconds

void Upright() { Resize(720, 1280); }
void OnItsSide() { Resize(1280, 720); }

// Whoever starts the game takes the device's clock as it is.
Step StartWithClock(double ahead) {
  return [ahead] {
    SignOutAtOnce();
    WorldClient::Get().Close();
    EdgeClient::Get().Close();
    Session::Get().clockAhead = ahead;
    StartAgain();
    ArrivesIn(MapIDs::LOBBY);
    Pass(toArrive);
    CloseScreens();
  };
}

// Where each text stands, beside what it says
Lines DescribeWithPlaces(const std::string& screen) {
  const Node& shown = screen == "lobby" ? Sees("Hud") : *GameManager::Get().GetPopup(screen)->node;
  Lines lines = DescribeParts(shown);
  for (const Label* label : shown.AllInChildren<Label>()) {
    const Rect area = label->node->GlobalRect();
    if (!label->node->IsActive() || label->Text().empty()) continue;
    lines.push_back(fmt::format("{} lies at {:.0f} {:.0f}, {:.0f} by {:.0f}", PathOf(*label->node), area.x, area.y,
                                area.width, area.height));
  }
  return lines;
}

Lines SeenAfter(const std::string& screen, const std::vector<Step>& steps) {
  constexpr unsigned patience = 60;
  return InACopy(patience, [&] {
    for (const Step& step : steps) step();
    Pass(toRest);
    return DescribeWithPlaces(screen);
  });
}

}  // namespace

Lines TryOtherDevices(const std::string& screen) {
  const Step open = [&screen] {
    Dice::Seed(1);
    OpenSample(screen);
    Pass(toOpen);
  };
  const Step wait = [] { Pass(toArrive); };
  const std::vector<Step> onRightTime{StartWithClock(0), open};
  const struct {
    const char* name;
    std::vector<Step> one, usual;
  } ways[] = {{"", {Upright, wait, open, wait}, {Upright, wait, open}},  // what moves by itself
              {"turned while it is open", {Upright, open, OnItsSide}, {OnItsSide, open}},
              {"turned there and back", {Upright, open, OnItsSide, Upright}, {Upright, open}},
              {"a clock that is a year ahead", {StartWithClock(365 * oneDay), open}, onRightTime},
              {"a clock that is a day behind", {StartWithClock(-oneDay), open}, onRightTime}};
  Lines faults;
  Differences passing;
  for (auto& [name, one, usual] : ways) {
    const Lines usually = SeenAfter(screen, usual);
    if (usually.empty() || usually[0].starts_with("failed:"))
      return {screen + " was not seen: it has not opened, or has closed by itself"};
    const Differences differences = Compare(SeenAfter(screen, one), usually);
    if (passing.empty() && !*name) passing = differences;
    for (auto& [subject, lines] : differences) {
      if (*name && !passing.contains(subject))
        faults.push_back(fmt::format("{}: \"{}\", and else \"{}\"", name, lines.first, lines.second));
    }
  }
  return faults;
}

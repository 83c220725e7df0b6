#include "game/autoplay/CutLines.h"

#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <map>
#include <ranges>
#include <set>

#include "data/ResourceMap.h"
#include "engine/frame/Time.h"
#include "engine/input/PushInput.h"
#include "engine/stage/Stage.h"
#include "game/autoplay/Copies.h"
#include "game/autoplay/Elements.h"
#include "game/autoplay/Lines.h"
#include "game/autoplay/Samples.h"
#include "game/autoplay/SignInAtOnce.h"
#include "game/autoplay/Steps.h"
#include "net/Client.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/scenes/Connections.h"
#include "shell/scenes/SceneLoader.h"
#include "units/MyPlayerUnit.h"
#include "units/controls/DpadController.h"
#include "world/GameContainer.h"

namespace {

constexpr double forEver = 1e9;

constexpr struct {
  Cut which;
  double silence;
} cuts[] = {{Cut::World, 0}, {Cut::Edge, 1},        {Cut::Both, forEver}, {Cut::World, 1}, {Cut::Edge, forEver},
            {Cut::Both, 0},  {Cut::World, forEver}, {Cut::Edge, 0},       {Cut::Both, 1}};

struct Way {
  std::string name;
  std::function<void()> prepare, go;
};

const Way ways[] = {
    {"sign-in", [] {}, [] { SceneLoader::Get().GoToLogin(); }},
    {"travel",
     [] {
       GoTo(MapIDs::LOBBY);
       TapOn("Hud/Menu");
       TapOn("Popup_LobbyMenu/QuickMove");
       TapOn("Strip/Road~Frost Pass");
     },
     [] { TapOn("Popup_QuickMove/QuickPlay"); }},
    {"purchase",
     [] {
       constexpr int ink = 50702;
       Give(ink, 5);
       OpenLink("Popup_Shop");
       TapOn("Pages/Page~Goods");
       TapOn("Kinds/Kind~Exchange");
       TapOn("Offer~Handful of Coins");
     },
     [] { TapOn("Popup_Alert/Yes"); }},
};

bool TapsOn(const char* path) {
  for (Node* node : FindActive(path)) {
    if (!IsTappable(*node)) continue;
    PushTap(node->GlobalRect().Center());
    return true;
  }
  return false;
}

// What a player does who wants to go on, whatever lies in the way: at last anything that takes a tap.
void TapOnwards() {
  constexpr const char* ways[] = {"Popup_Alert/OK",      "Popup_Alert/Yes", "Popup_SelectEdgeServer/Words",
                                  "Scene_Login/Connect", "Close",           "CloseButton"};
  static size_t turn = 0;
  if (CountShown("Popup_Input") > 0) {  // a new player's name
    TypeInto("Popup_Input/Input", "Ember");
    TapOn("Popup_Input/OK");
  }
  if (Node* dark = AlwaysCanvas()->Find("PowerSavingManager")) dark->Destroy();  // which a tap doesn't end
  if (std::ranges::none_of(ways, TapsOn)) {
    std::vector<Vec2> places = {{0, TheScreen().size.y / 2 - 10}};  // beside a window, which may close it
    for (const Node* target : TapTargets()) places.push_back(target->GlobalRect().Center());
    PushTap(places[turn++ % places.size()]);
  }
  Pass(0.5);
}

bool Walks() {
  const Ref<MyPlayerUnit> me = MyPlayerUnit::Get();
  const GameContainer* field = GameContainer::Get();
  if (!me || !field || !field->dpadController || !IsTappable(*field->dpadController->node)) return false;
  const Vec2 from = me->position, stick = field->dpadController->node->GlobalRect().Center();
  for (Vec2 way : {Vec2{0, 90}, Vec2{0, -90}}) {
    PushTouch(1, TouchPhase::Began, stick);
    Pass(0.1);
    PushTouch(1, TouchPhase::Held, stick + way);
    Pass(0.4);
    PushTouch(1, TouchPhase::Ended, stick + way);
    Pass(0.1);
    if (!me) return false;
    if (Distance(me->position, from) > 0.1f) return true;
  }
  return false;
}

bool IsThere() {
  const bool hasLines = WorldClient::Get().IsConnected() && EdgeClient::Get().IsConnected();
  return hasLines && Connections::Get().Awaits() == Awaited::Nothing && !SceneLoader::Get().IsLoading() &&
         !Session::Get().line.IsCut();
}

bool PlaysOn() {
  constexpr double patience = 120;
  for (const double end = Time().real + patience; Time().real < end;) {
    if (IsThere() && Walks() && IsThere()) return true;
    TapOnwards();
  }
  return false;
}

std::string WhatIsSeen() {
  std::string seen = SceneLoader::Get().SceneName();
  for (const Ref<UIPopup>& screen : GameManager::Get().Popups())
    seen += fmt::format(", {} ({})", screen->node->name, WordsOf(*screen->node));
  std::ranges::replace(seen, '\n', ' ');
  return fmt::format("awaiting {} in {}", NameOf(Connections::Get().Awaits()), seen);
}

Lines CutAlong(const Way& way, Cut which, double silence) {
  SlowLine& line = Session::Get().line;
  Lines faults;
  bool wasCut = true;
  for (int messages = 1; wasCut; messages++) {
    line.CutAfter(0, which, 0);
    way.prepare();
    line.CutAfter(messages, which, silence);
    way.go();
    const bool playsOn = PlaysOn();
    wasCut = !line.cutAt.empty();
    if (playsOn) continue;
    faults.push_back(
        fmt::format("{}, {} cut at message {}, {}: {}", way.name, NameOf(which), messages, line.cutAt, WhatIsSeen()));
    line.CutAfter(0, which, 0);
    StartAgain();
    PlaysOn();
  }
  return faults;
}

// By their paths; of a list its first cells.
std::map<std::string, Vec2> PlacesToTap() {
  constexpr int mostAlike = 3;
  std::map<std::string, Vec2> places;
  for (const Node* target : TapTargets()) {
    for (int i = 1; i <= mostAlike; i++) {
      if (places.emplace(fmt::format("{}#{}", PathOf(*target), i), target->GlobalRect().Center()).second) break;
    }
  }
  return places;
}

void TapPlace(const std::string& path) {
  const auto places = PlacesToTap();
  if (auto place = places.find(path); place != places.end()) PushTap(place->second);
  Pass(1);
}

// Each tap on a screen, and each on what that leads to, is a way as well.
std::vector<Way> WaysFrom(const std::string& screen) {
  auto open = [screen] {
    if (!playState.map || playState.map->id != MapIDs::LOBBY) GoTo(MapIDs::LOBBY);
    CloseScreens();
    OpenSample(screen);
    Pass(1);
  };
  open();
  std::vector<Way> all;
  std::set<std::string> known;
  const auto places = PlacesToTap();
  for (auto& [path, place] : places) known.insert(path);
  for (auto& [path, place] : places) {
    all.push_back({fmt::format("{}, {}", screen, path), open, [path] { TapPlace(path); }});
    const Lines next = InACopy(30, [&] {
      TapPlace(path);
      Lines paths;
      for (auto& [next, place] : PlacesToTap()) paths.push_back(next);
      return paths;
    });
    for (const std::string& second : next) {
      if (!known.insert(second).second) continue;
      auto openSecond = [=] { open(), TapPlace(path); };
      all.push_back({fmt::format("{}, {}, {}", screen, path, second), openSecond, [=] { TapPlace(second); }});
    }
  }
  return all;
}

}  // namespace

std::vector<std::string> AllWays() {
  std::vector<std::string> names;
  for (const Way& way : ways) names.push_back(way.name);
  return names;
}

std::vector<std::string> CutAlong(const std::string& name, Cut which, double silence) {
  return CutAlong(*std::ranges::find(ways, name, &Way::name), which, silence);
}

std::vector<std::string> CutAfterTaps(const std::string& screen) {
  Lines faults;
  for (size_t turn = 0; const Way& way : WaysFrom(screen)) {
    const auto [which, silence] = cuts[turn++ % std::size(cuts)];
    std::ranges::copy(CutAlong(way, which, silence), std::back_inserter(faults));
  }
  return faults;
}

void CutLines(const std::string& from) {
  auto print = [](const Lines& faults) {
    for (const std::string& fault : faults) fmt::print("{}\n", fault);
  };
  if (std::ranges::count(ways, from, &Way::name) == 0) return print(CutAfterTaps(from));
  for (auto [which, silence] : cuts) print(CutAlong(from, which, silence));
}

#include "game/autoplay/CutLines.h"

#include <fmt/format.h>

#include <algorithm>
#include <ranges>

#include "engine/frame/Time.h"
#include "engine/input/PushInput.h"
#include "game/autoplay/Elements.h"
#include "game/autoplay/SignInAtOnce.h"
#include "game/autoplay/Steps.h"
#include "net/Client.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/Connections.h"
#include "shell/scenes/SceneLoader.h"
#include "units/MyPlayerUnit.h"
#include "units/controls/DpadController.h"
#include "world/GameContainer.h"

namespace {

struct Way {
  const char* name;
  void (*prepare)();
  void (*go)();
};

constexpr Way ways[] = {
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
  const std::vector<Node*> targets = TapTargets();
  if (std::ranges::none_of(ways, TapsOn) && !targets.empty())
    PushTap(targets[turn++ % targets.size()]->GlobalRect().Center());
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

}  // namespace

std::vector<std::string> AllWays() {
  std::vector<std::string> names;
  for (const Way& way : ways) names.emplace_back(way.name);
  return names;
}

std::vector<std::string> CutAlong(const std::string& name, Cut which, double silence) {
  const Way& way = *std::ranges::find(ways, name, &Way::name);
  SlowLine& line = Session::Get().line;
  std::vector<std::string> faults;
  for (int messages = 1; messages == 1 || !line.cutAt.empty(); messages++) {
    line.CutAfter(0, which, 0);
    way.prepare();
    line.CutAfter(messages, which, silence);
    way.go();
    if (PlaysOn()) continue;
    faults.push_back(
        fmt::format("{}, {} cut at message {}, {}: {}", name, NameOf(which), messages, line.cutAt, WhatIsSeen()));
    StartAgain();
    ArrivesIn(MapIDs::LOBBY);
  }
  return faults;
}

void CutLines(const std::string& way) {
  constexpr double forEver = 1e9;
  for (Cut which : {Cut::World, Cut::Edge, Cut::Both}) {
    for (double silence : {0.0, 1.0, forEver}) {
      for (const std::string& fault : CutAlong(way, which, silence)) fmt::print("{}\n", fault);
    }
  }
}

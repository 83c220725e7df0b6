#include "game/autoplay/Monkey.h"

#include <fmt/format.h>

#include <map>
#include <ranges>

#include "engine/base/Log.h"
#include "engine/controls/TextInput.h"
#include "engine/frame/Time.h"
#include "engine/input/PushInput.h"
#include "engine/stage/Stage.h"
#include "game/autoplay/Elements.h"
#include "game/autoplay/FrameWatch.h"
#include "game/autoplay/Samples.h"
#include "game/autoplay/SignInAtOnce.h"
#include "game/autoplay/Steps.h"
#include "platform/desktop/ServicePage.h"
#include "server/LocalServers.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/scenes/SceneLoader.h"
#include "shell/scenes/Scene_Base.h"

namespace {

constexpr const char* oddWords[] = {
    "Lantern",   "",  "0",    "-1", "99999999999999999999", "{0} {1} %s", "<color=red><size=900>x",
    "등불 마을", "/", "a:b:c"};

UIPopup* TopScreen() {
  for (auto open = GameManager::Get().Popups(); const Ref<UIPopup>& screen : open | std::views::reverse) {
    if (screen->blockRaycasts) return screen.Get();
  }
  return nullptr;
}

// The monkey may find the way out of the game, which is no fault: then it comes back.
bool IsSignedIn() {
  Ref<Scene_Base> scene = GameManager::Get().scene;
  return MyPlayer::Get() && !(scene && scene->node->name == "Scene_Login");
}

class Monkey {
 public:
  explicit Monkey(int seed) : dice(seed) {}

  Ref<UIPopup> home;  // it does not close this one on purpose

  void Act() {
    constexpr struct {
      int chance;
      void (Monkey::*act)();
    } habits[] = {{700, &Monkey::Tap},      {80, &Monkey::TapTwice},  {30, &Monkey::Hold},
                  {60, &Monkey::Drag},      {20, &Monkey::Back},      {50, &Monkey::Linger},
                  {35, &Monkey::BeRefused}, {20, &Monkey::LoseReply}, {5, &Monkey::LoseServers}};
    int roll = dice.Next(1000);
    for (auto [chance, act] : habits) {
      if ((roll -= chance) < 0) return (this->*act)();
    }
  }

  // By the back key, else by whatever the screen offers.
  void LeaveAllScreens() {
    home = nullptr;
    TheServers().mishaps = {};
    for (int tries = 0; IsSignedIn(); tries++) {
      LeaveServicePages();
      WaitFor("the loading indicator to go", [] { return !GameManager::Get().IsLoading(); }, 3 * replyTimeOut);
      Ref<UIPopup> top = TopScreen();
      if (!top) return;
      Expect(tries < 150, "a way out of " + top->node->name);
      Back();
      Pass(0.4);
      const bool mayBeAsked = tries % 5 == 4;  // whether to leave, to which the back key says no
      if (top && (top.Get() == TopScreen() || (mayBeAsked && TopScreen()))) Tap();
    }
  }

  int taps = 0;

 private:
  // They are not the game's, which waits for the player there.
  static void LeaveServicePages() {
    for (ServicePage* page : AlwaysCanvas()->AllInChildren<ServicePage>()) {
      if (page->chosen) page->Choose(0);
    }
  }

  // Of a few, the one that it has tried least: so a list of a hundred cells does not hide the button below it.
  Node* ChooseTarget() {
    std::vector<Node*> targets = TapTargets();
    std::erase_if(targets, [this](Node* one) { return home && one->name == "Close" && one->IsBelow(&*home->node); });
    std::map<std::string, std::vector<Node*>> alike;
    for (Node* target : targets) alike[PathOf(*target)].push_back(target);
    if (alike.empty()) return nullptr;
    auto draw = [&] { return std::next(alike.begin(), dice.Next(int(alike.size()))); };
    auto chosen = std::min({draw(), draw(), draw()}, [&](auto a, auto b) { return tried[a->first] < tried[b->first]; });
    tried[chosen->first] += chosen->first.ends_with("Close") ? 5 : 1;
    taps++;
    LogInfo("The monkey goes for {}", chosen->first);
    return At(chosen->second, dice.Next(int(chosen->second.size())));
  }

  Vec2 ChoosePlace() {
    Node* target = ChooseTarget();
    return target ? target->GlobalRect().Center() : AnyPlace();
  }

  Vec2 AnyPlace() { return Vec2{dice.NextFloat() - 0.5f, dice.NextFloat() - 0.5f} * TheScreen().size; }

  void Tap() {
    Node* target = ChooseTarget();
    const bool takesWords = target && target->Get<TextInput>();
    PushTap(target ? target->GlobalRect().Center() : AnyPlace());
    Pass(0.1);
    if (takesWords) {
      PushWords(At(oddWords, dice.Next(std::size(oddWords))));
      if (dice.Next(2)) PushKeyStroke(Key::Enter);
    }
    Pass(0.3 * dice.NextDouble());
  }

  // Before an answer can have come
  void TapTwice() {
    const Vec2 place = ChoosePlace();
    for (int i = 0; i < 2; i++) {
      PushTap(place);
      Session::Get().Frame();
    }
  }

  void Hold() {
    const Vec2 place = ChoosePlace();
    Stroke(place, place, 2);
  }

  void Drag() {
    const Vec2 from = ChoosePlace();
    Stroke(from, AnyPlace(), dice.Next(2) ? 0.6 : 0.01);
  }

  void Stroke(Vec2 from, Vec2 to, double heldFirst) {
    constexpr int steps = 5;
    PushTouch(0, TouchPhase::Began, from);
    Pass(heldFirst);
    for (int step = 1; step <= steps; step++) {
      PushTouch(0, step < steps ? TouchPhase::Held : TouchPhase::Ended, Lerp(from, to, float(step) / steps));
      Session::Get().Frame();
    }
  }

  void Back() {
    if (Node* dark = AlwaysCanvas()->Find("PowerSavingManager")) dark->Destroy();  // it holds nothing for so long
    if (home && home.Get() == TopScreen()) return;
    LogInfo("The monkey goes back");
    PressBack();
  }

  void Linger() { Pass(1.5); }

  void BeRefused() {
    LogInfo("The monkey will be refused");
    TheServers().mishaps.refusals[Mishaps::anyRequest] = {StatusCode::CANNOT_DO_NOW, "Not now."};
  }

  void LoseReply() {
    LogInfo("The monkey will lose a reply");
    TheServers().mishaps.losses.insert(Mishaps::anyRequest);
  }

  void LoseServers() {
    LogInfo("The monkey loses the servers");
    Session::Get().StopServers();
    Tap();
    Session::Get().StartServers();
  }

  SeededRandom dice;
  std::map<std::string, int> tried;  // by path
};

void SignInAgain() {
  LogInfo("The monkey signs in again");
  WaitFor("the login", [] { return !SceneLoader::Get().IsLoading(); });
  StartAgain();
  WaitFor("the field", [] { return IsSignedIn() && !SceneLoader::Get().IsLoading() && playState.map; });
}

}  // namespace

void MonkeyAround(double seconds, int seed, const std::string& screen) {
  Monkey monkey(seed);
  frameEnded = [](double) {
    Session::Get().allowedErrors.clear();
    if (!IsSignedIn()) AllowError("");  // the login misses its content server
  };
  if (screen != "lobby") {
    OpenSample(screen);
    monkey.home = GameManager::Get().GetPopup(screen);
  }
  int absences = 0;
  for (double end = Time().real + seconds; Time().real < end;) {
    if (!IsSignedIn()) absences++, SignInAgain();
    monkey.Act();
  }
  monkey.LeaveAllScreens();
  fmt::print("{} taps and strokes in {:.0f} s; signed in again {} times\n", monkey.taps, seconds, absences);
}

bool HasWayOut(const std::string& screen) {
  constexpr std::string_view endedByOthers[] = {"Popup_Guide_Mask",    "Popup_Loading",     "Popup_Mask",
                                                "Popup_Matching",      "Popup_SelectChain", "Popup_SelectCharacter",
                                                "Popup_UpdateRequired"};
  return std::ranges::count(endedByOthers, screen) == 0;
}

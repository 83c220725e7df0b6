#include "game/autoplay/Steps.h"

#include <fmt/format.h>

#include <optional>

#include "data/ResourceMap.h"
#include "engine/controls/BringIntoView.h"
#include "engine/controls/Control.h"
#include "engine/controls/ScrollRectEx.h"
#include "engine/frame/DeviceClock.h"
#include "engine/frame/Time.h"
#include "engine/input/PushInput.h"
#include "engine/input/ScreenChange.h"
#include "engine/input/TouchHandler.h"
#include "engine/program/Program.h"
#include "engine/stage/DrawList.h"
#include "game/autoplay/Bargain.h"
#include "game/autoplay/Elements.h"
#include "game/autoplay/Lines.h"
#include "net/Client.h"
#include "net/messages/packet.pb.h"
#include "server/LocalServers.h"
#include "server/Mishaps.h"
#include "server/model/Items.h"
#include "shell/Ask.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/rooms/QuickMove.h"
#include "shell/scenes/SceneLoader.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"

using google::protobuf::Message;

namespace {

constexpr double patience = 30;

void PassFrames(int count, Where where) {
  while (count-- > 0) Session::Get().Frame(where);
}

bool ComesTrue(const std::function<bool()>& condition, double seconds, Where where) {
  for (double end = Time().real + seconds; !condition(); PassFrames(1, where)) {
    if (Time().real > end) return false;
  }
  return true;
}

[[noreturn]] void FailWaiting(const std::string& what, Where where) {
  std::string open;
  for (const Ref<UIPopup>& screen : GameManager::Get().Popups()) {
    open += " " + screen->node->name;
    if (dynamic_cast<Popup_Alert*>(screen.Get())) open += " (" + WordsOf(*screen->node) + ")";
  }
  std::ranges::replace(open, '\n', ' ');
  Fail("waited in vain for " + what + "; open:" + (open.empty() ? " no screen" : open), where);
}

std::string WhyNoTap(const std::string& path) {
  std::vector<Node*> found = FindActive(path);
  if (found.empty()) return "which is not there";
  if (IsTappable(*found[0])) return "which keeps moving";
  Node* above = TouchedAt(found[0]->GlobalRect().Center());
  return above ? "where a finger meets " + PathOf(*above) : "where a finger meets nothing";
}

// As a player does who does not find it at the first glance.
void LookFor(const std::string& path, double since) {
  constexpr double glance = 1;
  if (std::vector<Node*> found = FindActive(path); !found.empty())
    BringIntoView(*found[0]);
  else if (Time().real - since > glance)
    TurnLists();
}

Vec2 PlaceOf(const std::string& path, Where where) {
  std::optional<Vec2> place;
  const double begun = Time().real;
  auto standsStill = [&] {
    std::vector<Node*> found = FindActive(path);
    auto free = std::ranges::find_if(found, [](Node* node) { return IsTappable(*node); });
    if (free == found.end()) {
      LookFor(path, begun);
      return false;
    }
    std::optional<Vec2> before = std::exchange(place, (*free)->GlobalRect().Center());
    return before && Distance(*before, *place) < 1 && !IsTooEarlyAt(*place);
  };
  if (!ComesTrue(standsStill, patience, where)) FailWaiting(path + ", " + WhyNoTap(path), where);
  return *place;
}

bool IsAnyScreenWaiting() {
  auto isAsking = [](const Ref<UIPopup>& screen) { return screen && IsAsking(screen.Get()); };
  return std::ranges::any_of(GameManager::Get().Popups(), isAsking) || !FindActive("Popup_Loading").empty();
}

// One frame for the finger, one for the request, one for the redraw, one to spare. On a slow line one answer may lead
// to the next question.
void AwaitAnswer(Where where) {
  PassFrames(4, where);
  const double seconds = Session::Get().line.AnswerSeconds();
  if (seconds <= 0 || !MyPlayer::Get() || Session::Get().outset.begin == Begin::InGallery) return;
  Pass(seconds, where);
  ComesTrue(std::not_fn(IsAnyScreenWaiting), replyTimeOut, where);
  PassFrames(4, where);
}

std::optional<Bargain> BargainAt(Vec2 place) {
  Node* touched = MyPlayer::Get() && Session::Get().servers ? TouchedAt(place) : nullptr;
  Control* button = touched ? touched->GetInParents<Control>() : nullptr;
  return button ? std::optional<Bargain>(*button->node) : std::nullopt;
}

class Runner : public Component {
 public:
  Routine Watch(Routine routine) {
    try {
      co_await std::move(routine);
    } catch (const std::exception& error) {
      problem = error.what();
    }
  }
  std::optional<std::string> problem;
};

}  // namespace

// --- Fingers and keys

void TapOn(const std::string& path, Where where) {
  const Vec2 place = PlaceOf(path, where);
  const std::optional<Bargain> bargain = BargainAt(place);
  PushTap(place);
  AwaitAnswer(where);
  for (const std::string& fault : bargain ? bargain->Broken() : Lines()) Fail(fault, where);
}

void HoldOn(const std::string& path, double seconds, Where where) {
  Vec2 place = PlaceOf(path, where);
  PushTouch(0, TouchPhase::Began, place);
  Pass(seconds, where);
  PushTouch(0, TouchPhase::Ended, place);
  AwaitAnswer(where);
}

void DragTo(const std::string& from, const std::string& to, double heldFirst, Where where) {
  constexpr int steps = 10;
  BringIntoView(Sees(to, where));
  Vec2 start = PlaceOf(from, where);
  PushTouch(0, TouchPhase::Began, start);
  Pass(heldFirst, where);
  Vec2 end = Sees(to, where).GlobalRect().Center();
  for (int step = 1; step <= steps; step++) {
    PushTouch(0, TouchPhase::Held, Lerp(start, end, float(step) / steps));
    PassFrames(1, where);
  }
  PassFrames(2, where);
  for (int frames = 0; frames < 30; frames++) {  // near the edge of a list that scrolls on
    const Vec2 before = std::exchange(end, Sees(to, where).GlobalRect().Center());
    if (Distance(before, end) < 1) break;
    PushTouch(0, TouchPhase::Held, end);
    PassFrames(1, where);
  }
  PushTouch(0, TouchPhase::Ended, end);
  AwaitAnswer(where);
}

void TypeInto(const std::string& path, const std::string& words, Where where) {
  TapOn(path, where);
  PushWords(words);
  AwaitAnswer(where);
}

void PressBack(Where where) {
  constexpr double longestNotice = 10;
  auto isFree = [] {  // what is said in passing keeps the key to itself
    const auto open = GameManager::Get().Popups();
    return open.empty() || open.back()->blockRaycasts || open.back()->cancelable;
  };
  ComesTrue(isFree, longestNotice, where);
  PushKeyStroke(Key::Back);
  AwaitAnswer(where);
}

// --- Eyes

Node& Sees(const std::string& path, Where where) {
  const double begun = Time().real;
  auto isShown = [&] {
    if (CountShown(path) == 0) LookFor(path, begun);
    return CountShown(path) > 0;
  };
  WaitFor(path, isShown, patience, where);
  return *FindShown(path)[0];
}

bool Finds(const std::string& path, Where where) {
  while (FindActive(path).empty() && TurnLists()) PassFrames(2, where);
  return !FindActive(path).empty();
}

void SeesNoMore(const std::string& path, Where where) {
  WaitFor("the end of " + path, [&] { return CountShown(path) == 0; }, patience, where);
}

int CountShown(const std::string& path) { return int(FindShown(path).size()); }

std::string TextOf(const std::string& path, Where where) { return WordsOf(Sees(path, where)); }

bool IsSwitchedOff(const std::string& path, Where where) {
  const Control* control = Sees(path, where).GetInParents<Control>();
  if (!control) Fail(path + " is no control", where);
  return !control->IsInteractable();
}

void Expect(bool holds, const std::string& what, Where where) {
  if (!holds) Fail("expected " + what, where);
}

void TakePicture(const std::string& name, double seconds, Where where) {
  static int count = 0;
  Pass(seconds, where);
  Session::Get().SaveFrame(fmt::format("{:02}-{}", ++count, name), where);
}

// --- Time

void Pass(double seconds, Where where) {
  for (double end = Time().real + seconds; Time().real < end;) PassFrames(1, where);
}

void WaitFor(const std::string& what, const std::function<bool()>& condition, double seconds, Where where) {
  if (!ComesTrue(condition, seconds, where)) FailWaiting(what, where);
}

void Await(Routine routine, Where where) {
  std::unique_ptr<Runner, void (*)(Runner*)> runner(Always()->Add<Runner>(), [](Runner* one) { one->Destroy(); });
  RoutineHandle running = runner->Run(runner->Watch(std::move(routine)));
  WaitFor("the end of a routine", [&] { return !running.IsRunning(); }, 10 * patience, where);
  if (runner->problem) Fail(*runner->problem, where);
}

void SkipTime(double seconds, Where where) {
  StopClock(DeviceTime() + seconds);
  Pass(1.1, where);  // those who look once a second have noticed
}

// --- Short cuts

void OpenLink(const std::string& link, Where where) {
  if (!GameManager::Get().ShowPopup(link)) Fail(link + " does not open", where);
  AwaitAnswer(where);
}

void CloseScreens(Where where) {
  GameManager::Get().HideAllPopups();
  Pass(0.4, where);
}

void GoTo(int mapID, Where where) {
  Ref<MyPlayerUnit> before = MyPlayerUnit::Get();
  QuickMove::JoinField(mapID, "");
  WaitFor("the way to map " + std::to_string(mapID), [&] { return !before; }, patience, where);
  ArrivesIn(mapID, where);
}

void ArrivesIn(int mapID, Where where) {
  auto isThere = [mapID] {
    return playState.map && playState.map->id == mapID && MyPlayerUnit::Get() && !QuickMove::IsLoading() &&
           !SceneLoader::Get().IsLoading() && !GameContainer::Get()->IsLoadingMap();
  };
  WaitFor("map " + std::to_string(mapID), isThere, patience, where);
}

void Resize(int width, int height, Where where) {
  if (HasProgram())
    TheProgram().window.Resize(width, height);
  else
    SetScreen({float(width), float(height)});
  PassFrames(2, where);
}

// --- Behind the scenes

LocalServers& TheServers() {
  if (!Session::Get().servers) throw std::logic_error("the servers are stopped");
  return *Session::Get().servers;
}

Account& MyAccount() {
  Account* account = MyPlayer::Get() ? TheServers().accounts.Find(MyPlayer::Get()->ID()) : nullptr;
  if (!account) throw std::logic_error("nobody is signed in");
  return *account;
}

void AwaitNews(Where where) {
  constexpr double untilTold = 0.2;
  Pass(untilTold + Session::Get().line.AnswerSeconds(), where);
}

void Give(int dataID, int64_t count, Where where) {
  if (count < 0)
    Pay(MyAccount(), dataID, -count);
  else
    Give(MyAccount(), dataID, count);
  MyAccount().Tell();
  AwaitAnswer(where);
}

int64_t Owned(int dataID) { return CountOf(MyAccount(), dataID); }

void AllowError(const std::string& words) { Session::Get().allowedErrors.push_back(words); }

void Ask(const Message& request, Message& result, Where where) {
  auto reply = WorldClient::Get().Ask<network::Packet>(request);
  WaitFor("the reply to " + request.GetTypeName(), reply, patience, where);
  if (!reply || !Utility::Read(*reply.operator->(), result)) Fail(request.GetTypeName() + " has no reply", where);
}

void RefuseNext(const Message& request, int status, const std::string& message) {
  TheServers().mishaps.refusals[Utility::TypeOf(request)] = {status, message};
}

void LoseNextReply(const Message& request) { TheServers().mishaps.losses.insert(Utility::TypeOf(request)); }

int CountSent(const Message& request) { return TheServers().mishaps.heard[Utility::TypeOf(request)]; }

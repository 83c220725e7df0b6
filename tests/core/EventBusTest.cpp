#include <gtest/gtest.h>

#include "core/EventBehaviour.h"
#include "engine/frame/Frame.h"
#include "engine/object/Node.h"

namespace {

using enum GameEventType;

struct Listener : EventListener {
  std::vector<GameEventType> heard;
  std::function<void(const GameEvent&)> then;
  void HandleEvent(const GameEvent& event) override {
    heard.push_back(event.type);
    if (then) then(event);
  }
};

class Board : public EventBehaviour {
  FIELDS(EventBehaviour)
  REDRAWS_ON(MY_PLAYER_UPDATED, MAP_LOADED)
  int refreshed = 0, heard = 0;
  bool isBusy = false;
  void Refresh() override { refreshed++; }
  void HandleEvent(const GameEvent&) override { heard++; }
  bool ListenEdgeEvents() const override { return false; }
  bool IsBusy() const override { return isBusy; }
};

}  // namespace

TEST(EventBus, ListenersChooseWhatTheyHear) {
  EventPublisher publisher;
  Listener all, some;
  publisher.AddListener(&all);
  publisher.AddListener(&all);
  publisher.AddListener(&some);
  publisher.AddGameEventListener(MAP_LOADED, &some);
  publisher.AddGameEventListener(GUIDE_ENDED, &some);
  for (auto type : {MAP_LOADED, POPUP_SHOWN, GUIDE_ENDED}) publisher.DispatchEvent(type);
  EXPECT_EQ(all.heard, (std::vector{MAP_LOADED, POPUP_SHOWN, GUIDE_ENDED}));
  EXPECT_EQ(some.heard, (std::vector{MAP_LOADED, GUIDE_ENDED}));

  publisher.RemoveListener(&some);
  publisher.DispatchEvent(MAP_LOADED);
  EXPECT_EQ(some.heard.size(), 2u);
}

TEST(EventBus, SurvivesWhatListenersDo) {
  EventPublisher publisher;
  Listener first, last;
  auto replaced = std::make_unique<Listener>();
  for (auto* one : {&first, replaced.get(), &last}) publisher.AddListener(one);
  first.then = [&](auto&) {
    replaced.reset();
    publisher.RemoveListener(&last);
    throw std::runtime_error("a listener that fails");
  };
  publisher.DispatchEvent(MAP_LOADED);
  publisher.DispatchEvent(POPUP_SHOWN);
  EXPECT_EQ(last.heard, std::vector{MAP_LOADED});  // was still told of the event in which it was removed
}

TEST(EventBus, ArgumentsOutliveTheEvent) {
  EventPublisher publisher;
  Listener listener;
  publisher.AddListener(&listener);
  GameEvent kept;
  listener.then = [&](const GameEvent& event) { kept = event; };
  publisher.DispatchEvent(SHOW_CENTER_LABEL, 7u, std::string("hot time").c_str());
  EXPECT_EQ(kept.args[0].Number(), 7);
  EXPECT_EQ(*kept.args[1].As<std::string>(), "hot time");
  EXPECT_EQ(kept.args[1].Number(-1), -1);
  publisher.DispatchEvent(DIALOG_ENDED, 5, std::map<int, int>{{1, 2}});
  EXPECT_EQ((kept.args[1].As<std::map<int, int>>()->at(1)), 2);
  publisher.DispatchEvent(GUIDE_ENDED);
  EXPECT_EQ(kept.args[0].As<int64_t>(), nullptr);
}

TEST(EventBus, ComponentsHearFromStartToDestroy) {
  Board* board = Scene()->Add("board")->Add<Board>();
  gameEvents.DispatchEvent(MAP_LOADED);
  EXPECT_EQ(board->heard, 0);
  RunFrame();
  EXPECT_EQ(board->refreshed, 1);
  board->node->SetActive(false);
  for (auto* publisher : {&gameEvents, &worldEvents, &edgeEvents}) publisher->DispatchEvent(MAP_LOADED);
  EXPECT_EQ(board->heard, 2);
  board->node->Destroy();
  gameEvents.DispatchEvent(MAP_LOADED);
  EXPECT_EQ(board->heard, 2);
  RunFrame();
  worldEvents.DispatchEvent(MAP_LOADED);
}

TEST(EventBus, ComponentsAreDrawnAgainOnceAFrame) {
  Board* board = Scene()->Add("board")->Add<Board>();
  RunFrame();
  auto hear = [&](GameEventType type) {
    for (int i = 0; i < 3; i++) gameEvents.DispatchEvent(type);
    RunFrame();
    return std::exchange(board->refreshed, 0);
  };
  EXPECT_EQ(std::exchange(board->refreshed, 0), 1);
  EXPECT_EQ(hear(MY_PLAYER_LEVEL_UP), 0);
  EXPECT_EQ(hear(MY_PLAYER_UPDATED), 1);
  RunFrame();
  EXPECT_EQ(board->refreshed, 0);

  board->node->SetActive(false);
  EXPECT_EQ(hear(MY_PLAYER_UPDATED), 0);
  board->node->SetActive(true);
  board->isBusy = true;
  EXPECT_EQ(hear(MAP_LOADED), 0);
  board->isBusy = false;
  EXPECT_EQ(hear(MY_PLAYER_LEVEL_UP), 1);  // what it has missed

  board->Redraw();
  EventBehaviour::ForgetRedraws();
  EXPECT_EQ(hear(MY_PLAYER_LEVEL_UP), 0);
  EXPECT_EQ(hear(MAP_LOADED), 1);
  board->node->Destroy();
}

TEST(EventBus, TimesSomeDispatchesButNeverPackets) {
  static std::vector<GameEventType> timed;
  EventPublisher::trace = [](GameEventType type, double) { timed.push_back(type); };
  float share = std::exchange(EventPublisher::traceShare, 2);
  for (auto type : {GameEventType::SOCKET_GOT_PACKET, GameEventType::MAP_LOADED}) EventPublisher().DispatchEvent(type);
  EventPublisher::traceShare = share;
  EventPublisher::trace = nullptr;
  EXPECT_EQ(timed, std::vector{GameEventType::MAP_LOADED});
}

#include "FieldTest.h"
#include "net/messages/field.pb.h"
#include "world/Popup_UnitDialog.h"

namespace {

struct SpeechTest : FieldTest {
  SpeechTest()
      : FieldTest({{"Maps", R"(<Map ID="1" FileNames="ReedBank"/>
                               <Map ID="2" FileNames="ReedBank" DialogID="10"><Wave DialogID="11"/><Wave/></Map>)"},
                   {"Units", R"(<Unit ID="7" Name="Ferryman" Prefab="Blot"/>)"},
                   {"Dialogs", R"(<Dialog ID="10" Name="A" Desc="Soon"/><Dialog ID="11" Name="B" Desc="Now"/>)"}}) {}

  static void Say(int64_t unitID, int unitDataID, const std::string& text, float duration = 0) {
    network::Say line;
    line.set_unit_id(unitID);
    line.set_unit_data_id(unitDataID);
    line.set_text(text);
    line.set_duration(duration);
    edgeEvents.DispatchEvent(GameEventType::SOCKET_GOT_PACKET, Utility::MakePacket(line));
  }
  static std::string Shown() {
    std::string all;
    for (auto& panel : GameManager::Get().GetPopups<Popup_UnitDialog>()) {
      all += panel->node->Find<Label>("Name")->Text() + ": " + panel->node->Find<Label>("Chat")->Text();
    }
    return all;
  }
};

}  // namespace

TEST_F(SpeechTest, WhatOpensThePanel) {
  Enter(1);
  field->CreateUnit(Unit(20, 7), false);
  struct {
    int64_t unitID;
    int unitDataID;
    const char *text, *shown;
  } const cases[] = {
      {0, 7, "Step in", "Ferryman: Step in"},
      {20, 0, "/dialog Step in", "Ferryman: Step in"},
      {20, 0, "Step in", ""},
      {20, 0, "/dialog", ""},
      {21, 0, "/dialog Nobody", ""},
      {20, 99, "Of a newer version", ""},
  };
  for (auto& c : cases) {
    Say(c.unitID, c.unitDataID, c.text);
    EXPECT_EQ(Shown(), c.shown) << c.text;
    EXPECT_FALSE(GameManager::Get().IsPopupOpening()) << "the play goes on";
    GameManager::Get().HideAllPopups();
  }
}

TEST_F(SpeechTest, ANewLineHasItsOwnTime) {
  Enter(1);
  Say(0, 7, "First", 1);
  Pass(0.8);
  Say(0, 7, "Second");
  Pass(4.8);
  EXPECT_EQ(Shown(), "Ferryman: Second");
  Pass(0.4);
  EXPECT_EQ(Shown(), "");
}

TEST_F(SpeechTest, EachWaveHasItsLineOnce) {
  using namespace RoomState;
  SetRoom(IDLE);
  Enter(2);
  EXPECT_EQ(Shown(), "A: Soon");
  struct {
    int state, wave;
    const char* shown;
  } const steps[] = {{PLAYING, 0, ""}, {PLAYING, 1, "B: Now"}, {PLAYING, 1, ""},
                     {PLAYING, 2, ""}, {PLAYING, 3, ""},       {IDLE, 0, "A: Soon"}};
  for (auto& step : steps) {
    GameManager::Get().HideAllPopups();
    SetRoom(step.state, step.wave);
    EXPECT_EQ(Shown(), step.shown) << step.wave;
  }
}

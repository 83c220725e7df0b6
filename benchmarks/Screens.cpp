// From the call that opens a screen to its first picture: an alert, and a full window with tabs and forty items.
#include "Bench.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Time.h"
#include "engine/stage/DrawList.h"
#include "engine/stage/Stage.h"
#include "engine/template/Template.h"
#include "engine/window/Window.h"
#include "shell/GameManager.h"

namespace {

double Opening(void (*open)()) {
  Window window("bench", 1080, 1920);
  StopClock(1e9);
  double milliseconds = MeasureFrames(100, [&] {
                          ResetScene();
                          open();
                          AdvanceClock(1 / 60.);
                          RunFrame();
                          DrawStage(ActiveRenderer());
                        }).milliseconds;
  ResetScene();
  FreeDestroyed();
  return milliseconds;
}

}  // namespace

BENCH(OpenAlert, "ms", 16) {
  return Opening([] { GameManager::Get().ShowAlert("The tea is ready."); });
}
BENCH(OpenWindow, "ms", 16) {
  return Opening([] { Instantiate("Gallery_Bag", SceneCanvas()); });
}

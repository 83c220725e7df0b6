// A list of 1,000 rows in a window of 1080 by 1920: its opening, and a frame of fast scrolling.
#include <fmt/format.h>

#include "Bench.h"
#include "engine/elements/Label.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Time.h"
#include "engine/stage/DrawList.h"
#include "engine/stage/Stage.h"
#include "engine/template/Template.h"
#include "engine/window/Window.h"
#include "ui/lists/UITableView.h"

namespace {

// Holds the window and the list for both benchmarks. The destructor empties the scene in its body,
// which runs before the members are destroyed, so the nodes go while the window is still there.
class Letters {
 public:
  Letters() : window("bench", 1080, 1920) { StopClock(1e9); }
  ~Letters() {
    ResetScene();
    FreeDestroyed();
  }

  // Starts by clearing the scene, so it can be called again and again. From the second call on,
  // its cost includes taking down the list before.
  void Open() {
    ResetScene();
    Node* box = Node::New("box");
    box->Stretch();
    table = Instantiate<UITableView>("Table", box);
    table->node->Stretch();
    Instantiate("ListRow", table->content.Get());
    box->SetParent(SceneCanvas());
    table->Initialize(table.Get(), 1000, [](int row, Node& cell) {
      cell.Find<Label>("Title")->SetText(fmt::format("Letter {}", row));
      cell.Find<Label>("Text")->SetText("From Lantern Town, with 100 coins");
    });
  }
  // At 60 frames a second this is 12000 / 60 = 200 units a frame. It is set anew before each
  // frame, so the speed is the same at the start of each.
  void Scroll() { table->SetVelocity({0, 12000}); }  // a row and more each frame
  void ShowFrame() {
    AdvanceClock(1 / 60.);
    RunFrame();
    DrawStage(ActiveRenderer());
  }

 private:
  Window window;
  Ref<UITableView> table;
};

}  // namespace

BENCH(OpenList, "ms", 1) {
  Letters letters;
  return MeasureFrames(100,
                       [&] {
                         letters.Open();
                         letters.ShowFrame();
                       })
      .milliseconds;
}
BENCH(ScrollList, "ms", 0.2) {
  Letters letters;
  // Opened outside the measured function, so that the figure holds scrolling alone.
  letters.Open();
  return MeasureFrames(700,
                       [&] {
                         letters.Scroll();
                         letters.ShowFrame();
                       })
      .milliseconds;
}

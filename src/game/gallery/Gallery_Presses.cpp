/*
 * Shows a counter whose buttons depend on its value, and a row of things that can be swapped or
 * dropped away. Each press goes through Count, which updates the number and the state of the
 * buttons together. Each drag changes the order of the things and then draws them all again, since
 * the cells carry their places in that order.
 */
#include "engine/controls/DragDrop.h"
#include "engine/elements/Label.h"
#include "engine/elements/Surface.h"
#include "game/gallery/GalleryPage.h"
#include "ui/controls/AnimatedButton.h"
#include "ui/lists/GameObjectGenerator.h"

// Buttons that are held, that wait for each other and that say why they are off; things to drag.
class Gallery_Presses : public GalleryPage {
  FIELDS(GalleryPage, btLess, btMore, btBuy, btLocked, txtCount, things, drop)
 public:
  Ref<AnimatedButton> btLess, btMore, btBuy, btLocked;
  Ref<Label> txtCount;
  Ref<GameObjectGenerator> things;
  Ref<DragDropObject> drop;

  void Created() override {
    GalleryPage::Created();
    btLess->onAutoClick.Add(this, [this] { Count(-1); });
    btMore->onAutoClick.Add(this, [this] { Count(1); });
    btLocked->SetLocked(true);
    // Adds nothing, but shows the first value, 3, and sets the buttons to match: less is on, buy
    // is still off.
    Count(0);

    // Both numbers are places in order, not things.
    things->node->Get<DragDropParent>()->onSwapIndex.Add(this, [this](int target, int dragged) {
      std::swap(At(order, target), At(order, dragged));
      ShowThings();
    });
    drop->onDrop.Add(this, [this](int dragged) {
      // Later things move up by one, so their cells need new places before the next drag.
      order.erase(order.begin() + dragged);
      ShowThings();
    });
    ShowThings();
  }

 private:
  void Count(int by) {
    count += by;
    txtCount->SetText(std::to_string(count));
    // Switching the button off at 0 keeps the count from going below it.
    btLess->GetInteractor().Update(count > 0, "None left to take away").Apply();
    // Buying is possible from 5 to 50, both included; 4 fails the first condition and 51 the
    // second.
    btBuy->GetInteractor()
        .Update(count >= 5, "Five at least")
        .Update(count <= 50, "So many do not fit into a bag")
        .Apply();
  }

  void ShowThings() {
    constexpr const char* icons[] = {"teapot-ink", "lantern-flame-ink", "feather-ink", "key-ink",   "gems-ink",
                                     "ticket-ink", "sandal-ink",        "gloves-ink",  "cloak-ink", "ginkgo-leaf-ink"};
    constexpr const char* tones[] = {"green", "amber", "cream", "violet", "blue"};
    things->Initialize(int(order.size()), [&](int i, Node& cell) {
      // The place goes into the cell's index, while look, icon and tone follow the thing and so
      // travel with it. Thing 9 has look 2 and the tone "blue" wherever it stands. The icons are
      // not wrapped, so each thing needs one of its own.
      int thing = order[size_t(i)];
      cell.Get<DragDropObject>()->index = i;
      cell.Get<Surface>()->SetLook(std::to_string(thing % 8 + 1));
      auto icon = cell.Find<Image>("Icon");
      icon->SetPicture(FindPicture(icons[thing]));
      ReadText(tones[thing % 5], icon->tones);
    });
  }

  int count = 3;
  std::vector<int> order{0, 1, 2, 3, 4, 5, 6, 7, 8, 9};
};
REGISTER(Gallery_Presses)

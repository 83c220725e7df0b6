#include "game/gallery/Gallery_Presses.h"

#include "engine/elements/Surface.h"

REGISTER(Gallery_Presses)

void Gallery_Presses::Created() {
  GalleryPage::Created();
  btLess->onAutoClick.Add(this, [this] { Count(-1); });
  btMore->onAutoClick.Add(this, [this] { Count(1); });
  btLocked->SetLocked(true);
  Count(0);

  things->node->Get<DragDropParent>()->onSwapIndex.Add(this, [this](int target, int dragged) {
    std::swap(At(order, target), At(order, dragged));
    ShowThings();
  });
  drop->onDrop.Add(this, [this](int dragged) {
    order.erase(order.begin() + dragged);
    ShowThings();
  });
  ShowThings();
}

void Gallery_Presses::Count(int by) {
  count += by;
  txtCount->SetText(std::to_string(count));
  btLess->GetInteractor().Update(count > 0, "None left to take away").Apply();
  btBuy->GetInteractor()
      .Update(count >= 5, "Five at least")
      .Update(count <= 50, "So many do not fit into a bag")
      .Apply();
}

void Gallery_Presses::ShowThings() {
  constexpr const char* icons[] = {"teapot-ink", "lantern-flame-ink", "feather-ink", "key-ink",   "gems-ink",
                                   "ticket-ink", "sandal-ink",        "gloves-ink",  "cloak-ink", "ginkgo-leaf-ink"};
  constexpr const char* tones[] = {"green", "amber", "cream", "violet", "blue"};
  things->Initialize(int(order.size()), [&](int i, Node& cell) {
    int thing = order[size_t(i)];
    cell.Get<DragDropObject>()->index = i;
    cell.Get<Surface>()->SetLook(std::to_string(thing % 8 + 1));
    auto icon = cell.Find<Image>("Icon");
    icon->SetPicture(FindPicture(icons[thing]));
    ReadText(tones[thing % 5], icon->tones);
  });
}

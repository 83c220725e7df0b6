// Received items in a small window: the common case. See Received.h.
#include "core/Localization.h"
#include "engine/elements/Label.h"
#include "items/received/ReceivedGrid.h"

class Popup_GotItems_Simple : public ReceivedScreen {
  FIELDS(ReceivedScreen, txtHeader, txtDesc, grid)

  void Present() override {
    txtHeader->SetText(options.title.empty() ? L("Popup_GotItems") : options.title);
    txtDesc->SetText(options.desc);
    Arrange();
    PlayFX("getReward");
  }

  void Arrange() override { grid->Show(items, items.size() < 4 ? 250 : 200); }

  Ref<Label> txtHeader, txtDesc;
  Ref<ReceivedGrid> grid;
};
REGISTER(Popup_GotItems_Simple)

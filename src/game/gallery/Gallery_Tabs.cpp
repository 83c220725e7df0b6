#include "game/gallery/Gallery_Tabs.h"

REGISTER(Gallery_Tabs)

void Gallery_Tabs::Created() {
  GalleryPage::Created();
  tabMain->SetLocked(this, 3, [this] { Say("Opens at level 30."); });

  constexpr const char* towns[] = {"Lantern Town", "Reed Bay", "Ink Hill", "The Folded Forest", "Mill", "Old Harbour"};
  tabTowns->AllocateTabs(std::size(towns));
  for (int i = 0; i < tabTowns->Count(); i++) tabTowns->GetTab(i)->label->SetText(towns[i]);
  tabTowns->onChanged.Add(this, [this] { Say(tabTowns->GetTab(tabTowns->Selected())->label->Text()); });

  tableNobody->Initialize(this, 0, [](int, Node&) {});

  tabLocks->onChanged.Add(this, [this] {
    constexpr int modes[] = {-1, 2, 1};
    pages->SetLockMode(modes[tabLocks->Selected()]);
  });
}

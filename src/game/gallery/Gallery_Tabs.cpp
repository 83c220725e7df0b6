/*
 * Sets up the tab bars when the page is created: one with a locked tab, one with tabs made from a
 * list of names, and one whose choice sets the lock mode of the pages.
 */
#include "game/gallery/GalleryPage.h"
#include "ui/lists/TabView.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/lists/UITableView.h"

// Every kind of tab bar.
class Gallery_Tabs : public GalleryPage {
  FIELDS(GalleryPage, tabMain, tabTowns, pages, tabLocks, tableNobody)
 public:
  Ref<UITabBar_Old> tabMain, tabTowns;
  Ref<TabView> pages;
  Ref<UITableView> tableNobody;
  Ref<UITabBar_Old> tabLocks;  // how many pages can be reached

  void Created() override {
    GalleryPage::Created();
    tabMain->SetLocked(this, 3, [this] { Say("Opens at level 30."); });

    constexpr const char* towns[] = {"Lantern Town",      "Reed Bay", "Ink Hill",
                                     "The Folded Forest", "Mill",     "Old Harbour"};
    tabTowns->AllocateTabs(std::size(towns));
    // The tabs must have been allocated by now, exactly one for each name, because the loop runs
    // over the tabs and reads the names.
    for (int i = 0; i < tabTowns->Count(); i++) tabTowns->GetTab(i)->label->SetText(towns[i]);
    tabTowns->onChanged.Add(this, [this] { Say(tabTowns->GetTab(tabTowns->Selected())->label->Text()); });

    // No rows, so there is nothing to fill.
    tableNobody->Initialize(this, 0, [](int, Node&) {});

    tabLocks->onChanged.Add(this, [this] {
      // Indexed by the chosen tab, so the bar may have three tabs at most.
      constexpr int modes[] = {-1, 2, 1};
      pages->SetLockMode(modes[tabLocks->Selected()]);
    });
  }
};
REGISTER(Gallery_Tabs)

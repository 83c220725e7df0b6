#pragma once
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

  void Created() override;
};

#include <unistd.h>

#include "../engine/InputTools.h"
#include "engine/elements/Bar.h"
#include "engine/storage/PreferenceStore.h"
#include "engine/storage/UserFolder.h"
#include "ui/lists/TabView.h"
#include "ui/lists/UITabBar.h"
#include "ui/lists/UITabBarEx.h"
#include "ui/lists/UITabBar_Old.h"

namespace {

ENUM(Fruit, APPLE, PEAR, PLUM)

// Three tabs of 100 beside each other, with a page each.
class TabsTest : public InputTest {
 protected:
  TabsTest() {
    for (int i = 0; i < 3; i++) {
      auto* tab = Make<UITabElement>(std::to_string(i), {100.0f * float(i), 0, 100, 100}, bar->node);
      tab->pageObjects = {SceneCanvas()->Add("page " + std::to_string(i))};
    }
  }
  void Open(const std::string& key = "") {
    bar->saveSelected = true;
    bar->saveSelectedKey = key;
    bar->node->SetParent(SceneCanvas());
    bar->onChanged.Add(bar, [this] { heard.push_back(std::to_string(bar->Selected())); });
    Pass();
  }
  Node* AddMarker() {
    Node* marker = bar->node->Add("marker");
    marker->SetLayoutShare({.ignored = true});
    bar->rtTabHandle = marker;
    Pass();
    return marker;
  }
  static void TapTab(int index) { Tap({100.0f * float(index) + 50, 50}); }
  static std::string Page() {
    std::string pages;
    for (Node* child : SceneCanvas()->Children()) {
      if (child->IsActive() && child->name.starts_with("page")) pages += child->name;
    }
    return pages;
  }
  // The two kinds that say which tab it is.
  template <class Bar>
  Bar* MakeBar() {
    this->bar->node->Destroy();
    auto* bar = Node::New("bar")->Add<Bar>();
    for (int i = 0; i < 3; i++) Make<UITabElement>(std::to_string(i), {100.0f * float(i), 0, 100, 100}, bar->node);
    bar->onTabSelected.Add(bar, [this](int index) { heard.push_back(std::to_string(index)); });
    bar->node->SetParent(SceneCanvas());
    Pass();
    heard.clear();
    return bar;
  }
  // Pages as wide as the view, with their buttons above it.
  TabView* MakePager(int pages, int defaultSet) {
    bar->node->Destroy();
    Node* box = Node::New("box");
    auto* pager = Make<TabView>("pager", {0, 0, 300, 400}, box);
    pager->content = pager->node->Add("content");
    pager->defaultSet = defaultSet;
    for (int i = 0; i < pages; i++) {
      pager->content->Add("page")->Add<Plate>();
      pager->buttons.push_back(Make<Button>(std::to_string(i), {200.0f * float(i), 600, 200, 100}, box));
    }
    pager->onChanged.Add(pager, [this, pager] { heard.push_back(std::to_string(pager->Selected())); });
    box->SetParent(SceneCanvas());
    Pass();
    heard.clear();
    return pager;
  }
  Lines Heard() { return std::exchange(heard, {}); }

  UITabBar_Old* bar = Node::New("bar")->Add<UITabBar_Old>();
  Lines heard;
};

TEST_F(TabsTest, TapsAndCodeSelectAndShowThePage) {
  Open();
  EXPECT_EQ(Page(), "page 0");
  TapTab(2);
  EXPECT_EQ(Page(), "page 2");
  TapTab(2);
  EXPECT_EQ(Heard(), Lines{"2"}) << "a selected tab has nothing to do";
  bar->SetSelected(-1);
  bar->SetSelected(7);
  EXPECT_EQ(bar->PrevSelected(), 0);
  bar->SelectSilently(1);
  EXPECT_EQ(Heard(), (Lines{"0", "2"}));
  EXPECT_EQ(Page(), "page 1");
}

TEST_F(TabsTest, ATabIsKnownByItsNameWhereverItStands) {
  const char* names[] = {"PEAR", "APPLE", "PLUMM"};
  for (int i = 0; i < 3; i++) bar->GetTab(i)->value = names[i];
  Open();
  bar->SetSelected(Fruit::APPLE);
  EXPECT_EQ(bar->Selected(), 1);
  EXPECT_EQ(bar->Value<Fruit>(), Fruit::APPLE);
  EXPECT_THROW(bar->GetTab(Fruit::PLUM), std::logic_error);
  bar->SetSelected(Fruit(7));  // of a link
  EXPECT_EQ(bar->Selected(), 2);
  EXPECT_THROW(bar->Value<Fruit>(), std::logic_error);
}

TEST_F(TabsTest, OneThatOpensOnAnotherTabComesFromTheFirst) {
  bar->defaultSet = 2;
  Open();
  EXPECT_EQ(bar->Selected(), 2);
  EXPECT_EQ(bar->PrevSelected(), 0);
}

TEST_F(TabsTest, AListenerMayGoBack) {
  Open();
  Node* marker = AddMarker();
  bar->onChanged.Add(bar, [this] {
    if (bar->Selected() == 1) bar->SetSelected(bar->PrevSelected());
  });
  TapTab(1);
  Pass(1);
  EXPECT_EQ(bar->Selected(), 0);
  EXPECT_EQ(Page(), "page 0");
  EXPECT_EQ(marker->GlobalRect(), (Rect{0, 0, 100, 100}));
  TapTab(2);
  Pass(1);
  EXPECT_EQ(marker->GlobalRect(), (Rect{200, 0, 100, 100}));
}

TEST_F(TabsTest, TheMarkerSlidesUnlessTheTabsAreOthers) {
  Open();
  Node* marker = AddMarker();
  bar->SetSelected(1);
  Pass();
  EXPECT_LT(marker->GlobalRect().x, 100);
  Pass(1);
  bar->AllocateTabs(3);
  bar->SetSelected(2);
  Pass();
  EXPECT_EQ(marker->GlobalRect().x, 200);
}

TEST_F(TabsTest, ALockedTabRefusesFingersAndCode) {
  Open();
  bar->SetLocked(bar, 1, [this] { heard.push_back("locked"); });
  TapTab(1);
  bar->SetSelected(1);
  bar->SelectSilently(1);
  EXPECT_EQ(Heard(), (Lines{"locked", "locked", "locked"}));
  EXPECT_EQ(bar->Selected(), 0);
  bar->SetTabLock(1, false);
  TapTab(1);
  EXPECT_EQ(Heard(), Lines{"1"});
}

TEST_F(TabsTest, ASharedLockIsShownWhileOneOfItsTabsIsLocked) {
  Open();
  Node* sign = SceneCanvas()->Add("sign");
  for (int i : {1, 2}) bar->GetTab(i)->lockedObjects = {sign};
  bar->SetTabLock(1, true);
  bar->Refresh();
  EXPECT_TRUE(sign->IsActive());
  bar->SetTabLock(1, false);
  bar->Refresh();
  EXPECT_FALSE(sign->IsActive());
}

TEST_F(TabsTest, ValidatorsMayRefuse) {
  Open();
  bool isFree = false;
  bar->SetTabEnableGeneralValidator(bar, [&] { return isFree; }, [this] { heard.push_back("busy"); });
  bar->SetTabEnableValidator(bar, 2, [] { return false; });
  bar->AddTabDisableCallback(bar, 2, [this] { heard.push_back("never"); });
  TapTab(2);
  isFree = true;
  TapTab(2);
  TapTab(1);
  bar->RemoveTabEnableValidator(2);
  TapTab(2);
  EXPECT_EQ(Heard(), (Lines{"busy", "never", "1", "2"}));
}

TEST_F(TabsTest, ABarWorksBeforeItIsFirstShown) {
  bar->SetLocked(bar, 1, [this] { heard.push_back("locked"); });
  bar->SetSelected(2);
  Open();
  EXPECT_EQ(Page(), "page 2");
  TapTab(1);
  EXPECT_EQ(Heard(), Lines{"locked"});
}

TEST_F(TabsTest, APageHearsThatItsTabWasSelected) {
  struct Page : Component, IUITabBarPage {
    void OnTabEnabled() override { times++; }
    int times = 0;
  };
  Open();
  auto* page = bar->GetTab(1)->pageObjects[0]->Add<Page>();
  TapTab(1);
  TapTab(2);
  EXPECT_EQ(page->times, 1);
}

TEST_F(TabsTest, TabsAreMadeAndReused) {
  Open();
  bar->AllocateTabs(5);
  bar->SetSelected(4);
  bar->AllocateTabs(1);
  EXPECT_EQ(bar->Selected(), 0);
  bar->AllocateTabs(4);
  EXPECT_EQ(bar->node->Children().size(), 5u);
  bar->Reset();
  EXPECT_EQ(Heard(), (Lines{"4", "0"}));
}

TEST_F(TabsTest, TheSelectionIsKeptFromRunToRun) {
  ChooseUserFolder("test", std::filesystem::temp_directory_path() / ("tabs_" + std::to_string(getpid())));
  Open("TAB");
  TapTab(2);
  auto* again = Node::New("again")->Add<UITabBar_Old>();
  again->saveSelected = true;
  again->saveSelectedKey = "TAB";
  again->node->Add("tab")->Add<UITabElement>();
  again->node->SetParent(SceneCanvas());
  again->AllocateTabs(3);
  again->Reset();
  EXPECT_EQ(again->Selected(), 2);
  Preferences().DeleteAll();
  Preferences().WriteNow();
  std::filesystem::remove_all(UserFolder());
}

TEST_F(TabsTest, ATabThatIsNotThereIsIgnored) {
  auto* one = MakeBar<UITabBarEx>();
  one->SetSelectedTabIndex(7);
  one->SetSelectedTabIndex(2);
  one->SetSelectedTabIndex(2);
  one->OnSelectTab(1, {.silently = true});
  one->RefreshTab();
  for (int times = 0; times < 2; times++) one->SetTabLock(one, 0, true, [this] { heard.push_back("locked"); });
  one->Reset();
  TapTab(0);
  one->SetTabLock(0, false);
  TapTab(0);
  one->GetRecycleTabs(4, [](UITabElement& tab, int index) { tab.node->name = std::to_string(index); });
  EXPECT_EQ(Heard(), (Lines{"2", "1", "locked", "locked", "locked", "locked", "0", "0"}))
      << "another number begins anew";
}

TEST_F(TabsTest, ABarOfOneTabIsNotSeen) {
  auto* one = MakeBar<UITabBar>();
  one->AllocateTabs(1);
  EXPECT_FALSE(one->node->IsActive());
  one->AllocateTabs(1);
  one->AllocateTabs(2);
  EXPECT_TRUE(one->node->IsActive());
  EXPECT_EQ(Heard(), (Lines{"0", "0"}));
}

TEST_F(TabsTest, APagerIsSwiped) {
  TabView* pager = MakePager(3, 1);
  auto seen = [&] { return int(std::round(-pager->content->Children()[0]->GlobalRect().x)); };
  auto swipe = [&](float from, float to, double seconds) {
    MoveFinger(TouchPhase::Began, {from, 200});
    MoveFinger(TouchPhase::Held, {(from + to) / 2, 200});
    Pass(seconds);
    MoveFinger(TouchPhase::Ended, {to, 200});
    for (int i = 0; i < 100; i++) Pass();
  };
  EXPECT_EQ(seen(), 300);
  swipe(200, 120, 0.1);
  EXPECT_EQ(seen(), 600) << "a flick";
  swipe(120, 200, 0.5);
  EXPECT_EQ(seen(), 600) << "too slow and too short";
  swipe(20, 290, 0.5);
  EXPECT_EQ(seen(), 300);
  EXPECT_EQ(Heard(), (Lines{"2", "2", "1"})) << "also when it stays";
  Tap({100, 650});
  Tap({100, 650});
  EXPECT_EQ(Heard(), Lines{"0"}) << "a selected button has nothing to do";
}

TEST_F(TabsTest, APagerMayBeLocked) {
  TabView* pager = MakePager(5, 0);
  pager->SetLockMode(2);
  Pass();
  Pass();
  EXPECT_EQ(pager->Selected(), 2) << "from wherever one was";
  pager->Move(3);
  Tap({700, 650});
  pager->MovePrev();
  pager->MovePrev();
  EXPECT_EQ(pager->Selected(), 1);
  pager->SetLocked(true);
  pager->Move(2);
  EXPECT_EQ(pager->Selected(), 1);
  pager->SetLockMode(1);
  Pass();
  Pass();
  EXPECT_EQ(pager->Selected(), 2) << "another mode leads there all the same";
}

}  // namespace

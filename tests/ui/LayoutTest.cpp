/*
 * Changes the screen's size and insets and checks where nodes end up. Most tests build a few
 * nodes, call SetScreen and then Pass, and read the places only after that. Several turn the
 * screen back again, since a layout must also restore what it has changed. Places are often
 * gathered into one string, so that a failure shows all of them at once.
 */
#include <fmt/format.h>

#include "../engine/InputTools.h"
#include "engine/elements/Label.h"
#include "engine/elements/Rows.h"
#include "engine/elements/ScreenColumn.h"
#include "engine/elements/Surface.h"
#include "engine/template/NodeAttributes.h"
#include "ui/Nodes.h"
#include "ui/layout/ScreenLayer.h"
#include "ui/layout/Subjects.h"
#include "ui/layout/SuperLayoutElement.h"
#include "ui/offered/CanvasPropertyOverrider.h"
#include "ui/offered/RadialLayoutEx.h"
#include "ui/offered/UISpriteRenderer.h"

namespace {

using LayoutTest = InputTest;

TEST_F(LayoutTest, AWideScreenHasItsOwnPlaces) {
  // The node gets its own position and its settings before its parent joins the scene, so the
  // layout finds both complete.
  auto make = [](auto set) {
    Node* parent = Node::New("parent");
    Node* node = parent->Add("node");
    node->SetPosition({5, 6});
    set(*node->Add<SuperLayoutElement>());
    parent->SetParent(SceneCanvas());
    return node;
  };
  Node* moved = make([](SuperLayoutElement& one) { one.landscapeData = {.anchor = "right", .position = "-24 0"}; });
  Node* hidden = make([](SuperLayoutElement& one) { one.showInLandscape = false; });
  Node* last = make([](SuperLayoutElement& one) { one.landscapeData.place = 1; });
  // Added after the node, so the node has index 0 at first and moves behind this one when it is
  // given place 1.
  last->Parent()->Add("neighbour");
  Node* onTablets = Node::New("on tablets");
  onTablets->Add<SuperLayoutElement>()->landscapeData2.position = "7 8";
  onTablets->SetParent(SceneCanvas());
  // At 1280 by 800 the second set of data applies, at 1920 by 1080 the first. A node with only the
  // second set goes back to its own place on the latter.
  SetScreen({1280, 800});
  Pass();
  EXPECT_EQ(onTablets->Position(), (Vec2{7, 8}));
  SetScreen({1920, 1080});
  Pass();
  EXPECT_EQ(moved->Position(), (Vec2{-24, 0}));
  EXPECT_EQ(moved->Pivot(), (Vec2{1, 0.5f}));
  EXPECT_FALSE(hidden->IsActive());
  EXPECT_EQ(last->SiblingIndex(), 1);
  EXPECT_EQ(onTablets->Position(), Vec2());
  // A square screen counts as upright here. Each round starts from a wide screen again, so that
  // there is something to restore.
  for (Vec2 upright : {Vec2{1080, 1920}, {1536, 1536}}) {
    SetScreen({1920, 1080});
    Pass();
    SetScreen(upright);
    Pass();
    EXPECT_EQ(moved->Position(), (Vec2{5, 6}));
    EXPECT_EQ(moved->Pivot(), (Vec2{0.5f, 0.5f}));
    EXPECT_TRUE(hidden->IsActive());
    EXPECT_EQ(last->SiblingIndex(), 0);
  }
}

TEST_F(LayoutTest, PlacesForPhonesAndForTabletsStandOnOneNode) {
  Node* node = Node::New("node");
  node->SetPosition({5, 6});
  node->Add<Landscape>()->landscapeData.position = "1 2";
  node->Add<Tablet>()->landscapeData2.position = "3 4";
  node->SetParent(SceneCanvas());
  // The first step leads straight from the tablet's place to the phone's. Had one component taken
  // the other's place for the node's own, the upright screen would not bring back 5, 6.
  for (auto [screen, place] : {std::pair(Vec2{1280, 800}, Vec2{3, 4}),
                               {{1920, 1080}, {1, 2}},
                               {{1080, 1920}, {5, 6}},
                               {{1920, 1080}, {1, 2}}}) {
    SetScreen(screen);
    Pass();
    EXPECT_EQ(node->Position(), place);
  }
}

TEST_F(LayoutTest, WhatHasPoppedUpKeepsItsSizeWhenThePhoneIsTurned) {
  SetScreen({1080, 1920});
  Pass();
  Node* button = Node::New("button");
  button->Add<SuperLayoutElement>()->landscapeData.position = "7 8";
  button->SetActive(false);
  button->SetParent(SceneCanvas());
  // The button becomes active at scale 0, as something about to pop up does. If that scale were
  // remembered as its own, turning the screen would make it vanish.
  button->SetScale(0);
  button->SetActive(true);
  button->SetScale(1);
  for (Vec2 turned : {Vec2{1920, 1080}, {1080, 1920}}) {
    SetScreen(turned);
    Pass();
    EXPECT_EQ(button->Scale(), (Vec2{1, 1}));
  }
}

TEST_F(LayoutTest, AWindowKeepsOutFromUnderTheCameraWhenThePhoneIsTurnedOver) {
  Node* column = SceneCanvas()->Add("column");
  column->Add<ScreenColumn>();
  // The size in pixels is the same both times and only the inset changes its border, so a layout
  // that waits for a new size would miss it.
  for (Borders camera : {Borders{0, 90, 0, 0}, {0, 0, 0, 90}}) {
    SetScreen({1080, 1920}, camera);
    Pass();
    EXPECT_EQ(column->GlobalRect(), TheScreen().SafeArea());
  }
}

TEST_F(LayoutTest, ANodeIsFittedToTheSafeAreaOrAsFarBeyondTheScreen) {
  Node* canvas = SceneCanvas()->Add("canvas");
  auto* fitter = canvas->Add<CanvasPropertyOverrider>();
  auto anchorsOn = [&](Vec2 pixels, Borders insets) {
    SetScreen(pixels, insets);
    Pass();
    // Anchors are fractions of the screen, so multiplying them by its size gives pixels, counted
    // from the bottom.
    const Vec2 min = canvas->AnchorMin() * pixels, max = canvas->AnchorMax() * pixels;
    return fmt::format("{:.0f},{:.0f} {:.0f},{:.0f}", min.x, min.y, max.x, max.y);
  };
  EXPECT_EQ(anchorsOn({1080, 2400}, {.top = 100}), "0,0 1080,2300");
  EXPECT_EQ(anchorsOn({2400, 1080}, {.left = 50, .right = 50}), "0,0 2400,1080") << "only upright";
  // Reversed, the insets push the edges outwards: 0 - 50 on the left and 2400 + 50 on the right.
  fitter->onlyLandscape = fitter->reverse = true;
  EXPECT_EQ(anchorsOn({2400, 1080}, {.left = 50, .right = 50}), "-50,0 2450,1080");
}

TEST_F(LayoutTest, ScreensAreAsLargeOnAPhonesSideAsUpright) {
  Node* layer = SceneCanvas()->Add("layer");
  layer->Add<ScreenLayer>();
  auto seenOn = [&](Vec2 pixels) {
    SetScreen(pixels);
    Pass();
    return Vec2{std::round(layer->Width()), std::round(layer->Height())};
  };
  EXPECT_EQ(seenOn({1080, 2400}), (Vec2{1080, 2400}));
  EXPECT_EQ(seenOn({2400, 1080}), (Vec2{2400, 1080}));
  EXPECT_EQ(seenOn({1280, 800}), (Vec2{1920, 1200}));  // a tablet uses its width, too
  // The width becomes 1920, which is 1.875 times 1024, so the height is 768 * 1.875 = 1440. The
  // square below is widened in the same way.
  EXPECT_EQ(seenOn({1024, 768}), (Vec2{1920, 1440}));
  EXPECT_EQ(seenOn({720, 720}), (Vec2{1920, 1920}));
}

TEST_F(LayoutTest, OnAPhonesSideTheSubjectStandsBesideWhatFollows) {
  auto* ground = SceneCanvas()->Add("frame")->Add<Surface>();
  Node* window = ground->node->Add("window");
  window->Add<Column>();
  window->SetSize({1216, 800});
  auto part = [&](float height) {
    Node* child = window->Add("part");
    child->SetHeight(height);
    return child;
  };
  Node *goods = part(100), *boss = part(300), *words = part(200), *button = part(100);
  boss->Add<Subject>();
  auto placesOn = [&](Vec2 pixels) {
    SetScreen(pixels);
    window->LayoutChanged();  // a real one gets another size
    Pass();
    std::string places;
    for (const Node* child : {goods, boss, words, button}) {
      if (!child->IsActive()) continue;
      // Each entry is the distance from the window's left, the distance from its top and the
      // width. The y axis points up, so the upper edges are compared.
      const Rect at = child->GlobalRect(), all = window->GlobalRect();
      places += fmt::format("{:.0f},{:.0f},{:.0f} ", at.x - all.x, all.Max().y - at.Max().y, at.width);
    }
    return places;
  };
  EXPECT_EQ(placesOn({1080, 1920}), "0,0,1216 0,100,1216 0,400,1216 0,600,1216 ");
  // The columns of 546 and 654 and a gap of 16 make up 1216. The goods are centred over the boss,
  // (546 - 490) / 2 = 28. Words and button, together 300 high, are centred in 800 and start at
  // 250. The boss is centred in the 700 below the goods and starts at 100 + 200 = 300.
  EXPECT_EQ(placesOn({1280, 720}), "28,0,490 0,300,546 562,250,654 562,450,654 ");
  ground->paper = true;
  EXPECT_EQ(placesOn({1280, 720}), "28,0,490 0,100,546 562,0,654 562,200,654 ") << "where one reads from the top";
  // Without an active subject the window is one plain column, even on a wide screen.
  boss->SetActive(false);
  EXPECT_EQ(placesOn({1280, 720}), "0,0,1216 0,100,1216 0,300,1216 ");
}

TEST_F(LayoutTest, WordsStandBelowTheirPictureOnASideAndBesideItAgain) {
  Node* row = SceneCanvas()->Add("row");
  row->Add<Row>()->align = Align::Center;
  row->SetSize({600, 200});
  Node *picture = row->Add("picture"), *words = row->Add("words");
  picture->SetSize({100, 100});
  words->Add<Column>();
  SetNodeAttribute(*words, "width", "0");
  SetNodeAttribute(*words, "growWidth", "1");
  auto* name = words->Add("name")->Add<Label>();
  name->SetText("Mochi");
  row->Add(*ComponentType::Find("StandsTall"));
  auto places = [&](Vec2 pixels) {
    SetScreen(pixels);
    Pass();
    const Rect all = row->GlobalRect(), at = picture->GlobalRect(), below = words->GlobalRect();
    // The flag before the width tells whether the words begin at least the picture's height of 100
    // below the row's top, the last one whether the name is centred.
    return fmt::format("{:.0f},{:.0f} {:.0f},{},{:.0f} {}", at.x - all.x, all.Max().y - at.Max().y, below.x - all.x,
                       all.Max().y - below.Max().y >= 100, below.width, name->align == TextAlign::Center);
  };
  const std::string upright = "0,50 100,false,500 false";
  EXPECT_EQ(places({1080, 1920}), upright);
  // Both are centred in the row's 600: (600 - 100) / 2 = 250 for the picture and (600 - 520) / 2 =
  // 40 for the words.
  EXPECT_EQ(places({1920, 1080}), "250,0 40,true,520 true");
  // The screen turns while the row is hidden, so it has to catch up once it is shown again.
  row->SetActive(false);
  SetScreen({1080, 1920});
  Pass();
  row->SetActive(true);
  EXPECT_EQ(places({1080, 1920}), upright);
}

TEST_F(LayoutTest, ChildrenShareACircle) {
  Node* ring = SceneCanvas()->Add("ring");
  ring->Add<RadialLayoutEx>()->fDistance = 100;
  // The hidden child takes no share: four remain, 90 degrees apart, from the top by way of the
  // left.
  for (int i = 0; i < 5; i++) ring->Add("child")->SetActive(i != 1);
  std::string places;
  for (Node* child : ring->Children()) {
    Vec2 at = child->GlobalPosition();
    if (child->IsActive())
      places += std::to_string(int(std::round(at.x))) + "," + std::to_string(int(std::round(at.y))) + " ";
  }
  EXPECT_EQ(places, "0,100 -100,0 0,-100 100,0 ");
}

TEST_F(LayoutTest, AMirroredSpriteCoversTheOneInTheWorld) {
  static const Picture picture{.size = {100, 50}};
  auto* sprite = Scene()->Add("sprite")->Add<Sprite>();
  sprite->picture = &picture;
  auto* mirror = SceneCanvas()->Add("mirror")->Add<UISpriteRenderer>();
  mirror->image = mirror->node->Add<Image>();
  mirror->spriteRenderer = sprite;
  mirror->Init();
  // The view's height changes the sprite's size on the canvas, so the mirror has to follow in each
  // frame and not only at Init.
  for (float halfHeight : {12.5f, 20.0f}) {
    fieldView.halfHeight = halfHeight;
    Pass();
    const Rect area = sprite->Bounds();
    const Vec2 size = ToCanvas(area.Max()) - ToCanvas(area.Min());
    // The product is compared, so it does not matter whether the mirror uses its size or its
    // scale.
    EXPECT_NEAR(mirror->node->Size().x * mirror->node->Scale().x, size.x, 0.1f);
  }
  // The view is shared with other tests.
  fieldView = {};
}

TEST_F(LayoutTest, ACopyOfACellFliesToItsTarget) {
  Node *cell = SceneCanvas()->Add("cell"), *target = SceneCanvas()->Add("target");
  cell->SetPosition({-100, 0});
  target->SetPosition({300, 200});
  bool isThere = false;
  Ref<Node> copy = Utility::DOMoveCell(cell, target, {.onComplete = {nullptr, [&] { isThere = true; }}});
  EXPECT_EQ(copy->GlobalPosition(), cell->GlobalPosition());
  // After 24 passes the copy is nearly there. Within three more the callback has run and the copy
  // is destroyed, which empties the Ref.
  for (int i = 0; i < 24; i++) Pass();
  EXPECT_NEAR(copy->GlobalPosition().x, target->GlobalPosition().x, 20);
  for (int i = 0; i < 3; i++) Pass();
  EXPECT_TRUE(isThere && !copy);
}

}  // namespace

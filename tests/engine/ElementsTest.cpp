/*
 * Builds interface parts on nodes of their own, changes their fields or words, and reads back
 * sizes, colours, shares and text. Sizes and colours are read right after a change with no frame
 * between, so they have to be up to date whenever they are asked for. What moves over time is
 * stepped with Pass and looked at during the movement as well as at its end.
 */
#include "InputTools.h"
#include "engine/controls/Button.h"
#include "engine/elements/Bar.h"
#include "engine/elements/Entrance.h"
#include "engine/elements/RollingNumber.h"
#include "engine/elements/Rows.h"
#include "engine/elements/Surface.h"

namespace {

struct ElementsTest : InputTest {
  // Gives the component a child node of its own, so that parts below one parent keep separate
  // sizes and places.
  template <class T>
  static T* Add(Node* parent, const char* name = "part") {
    return parent->Add(name)->Add<T>();
  }
};

TEST_F(ElementsTest, ALabelIsAsLargeAsItsWordsAtOnce) {
  auto* label = Add<Label>(SceneCanvas());
  label->SetText("Lantern");
  Vec2 one = label->node->Size();
  label->SetText("Lantern Lantern");
  EXPECT_GT(label->node->Width(), 2 * one.x);
  EXPECT_EQ(label->node->Height(), one.y);
  label->wrap = true;
  // One unit more than a single word has room for either word but not for both, so they take two
  // lines.
  label->node->SetWidth(one.x + 1);
  EXPECT_FLOAT_EQ(label->node->Height(), 2 * one.y);

  // The stub would translate both words used below, since both start with Greeting. That the plain
  // one comes back unchanged is therefore the label's decision.
  TranslateText = [](std::string_view key) { return std::string(key.starts_with("Greeting") ? "Hello there" : key); };
  label->wrap = false;
  label->SetText("Greeting_F");
  EXPECT_EQ(label->Words().Text(), "Hello there");
  label->SetText("Greeting");
  EXPECT_EQ(label->Words().Text(), "Greeting") << "a finished word is no key";
  label->SetLiteralText("Greeting");
  EXPECT_EQ(label->Words().Text(), "Greeting") << "a player may be called so";
  TranslateText = [](std::string_view text) { return std::string(text); };
}

TEST_F(ElementsTest, WordsWithoutRoomGoDownOneSizeAndAreCut) {
  auto* label = Add<Label>(SceneCanvas());
  label->font = {42};
  label->SetText("Reinforcement scroll");
  Vec2 whole = label->node->Size();
  // 42 * 0.9 is 37.8, so 37 is the largest whole size that fits. Half the width would need about
  // 21, but shrinking stops at 36 and the rest is cut.
  label->node->SetSize({whole.x * 0.9f, whole.y});
  EXPECT_FLOAT_EQ(label->Words().FontSize(), 37) << "no smaller than it must be";
  EXPECT_FALSE(label->Words().IsCut());
  label->node->SetWidth(whole.x / 2);
  EXPECT_FLOAT_EQ(label->Words().FontSize(), 36);
  EXPECT_TRUE(label->Words().IsCut());
}

TEST_F(ElementsTest, WhatIsEmptyAndOptionalLeavesNoGap) {
  auto* row = Add<Row>(SceneCanvas());
  row->gap = 10;
  auto* label = Add<Label>(row->node);
  label->optional = true;
  row->node->Add("fixed")->SetSize({100, 20});
  EXPECT_EQ(row->node->Width(), 100);
  label->SetText("x");
  // 100 for the fixed node, 10 for the gap, and the letter on top. An empty label takes its gap
  // away with it.
  EXPECT_GT(row->node->Width(), 110);
  label->SetText("");
  EXPECT_EQ(row->node->Width(), 100);
}

TEST_F(ElementsTest, ASurfaceShowsTheStateOfItsControlAndColoursItsWords) {
  auto* surface = Make<Surface>("Button", {0, 0, 200, 100});
  auto* label = Add<Label>(surface->node);
  auto* button = surface->node->Add<Button>();
  const Color ink{0x1E / 255.0f, 0x17 / 255.0f, 0x29 / 255.0f, 1};
  surface->paper = true;
  EXPECT_EQ(label->WordsColor(), ink);
  label->color = {0.4f, 0, 0, 1};
  EXPECT_EQ(label->WordsColor(), label->color) << "what can be read there stays";
  surface->paper = false;
  EXPECT_GT(label->WordsColor().r, 0.7f) << "on night it gets lighter";
  button->SetInteractable(false);
  EXPECT_EQ(surface->node->grey, 1);
  button->SetInteractable(true);
  EXPECT_EQ(surface->node->grey, 0);
}

TEST_F(ElementsTest, ABarGlidesAndWhatWasLostStaysForAMoment) {
  auto* bar = Make<Bar>("Bar", {0, 0, 200, 40});
  bar->level = Add<Image>(bar->node);
  bar->pale = Add<Image>(bar->node);
  bar->Set(0.9f);
  EXPECT_FLOAT_EQ(bar->level->share, 0.9f) << "it opens as it is";
  Pass();
  bar->Set(1);
  EXPECT_FLOAT_EQ(bar->level->share, 1) << "also when its screen starts after it";
  bar->Set(0.9f);
  Pass();
  // From here the bar glides: after 0.22 seconds the level has passed the middle while the pale
  // part still marks 0.9.
  bar->Set(0.1f);
  Pass(0.02);
  Pass(0.2);
  EXPECT_LT(bar->level->share, 0.5f);
  EXPECT_FLOAT_EQ(bar->pale->share, 0.9f);
  Pass(0.5);
  Pass(0.5);
  EXPECT_FLOAT_EQ(bar->level->share, 0.1f);
  EXPECT_FLOAT_EQ(bar->pale->share, 0.1f);
  bar->node->SetActive(false);
  bar->node->SetActive(true);
  bar->Set(0.8f);
  EXPECT_FLOAT_EQ(bar->level->share, 0.8f) << "a kept screen opens as it is, too";
}

TEST_F(ElementsTest, WhatComesEndsWhereItStoodAndWhatGoesIsGone) {
  Node* node = Node::New("Toast");
  // Everything is set before the node has a parent, because joining the scene starts the entrance:
  // 20 - 24 puts it at -4.
  node->SetPosition({10, 20});
  auto* entrance = node->Add<Entrance>();
  entrance->shift = {0, -24};
  entrance->fade = 0.1f;
  entrance->stays = 1;
  node->SetParent(SceneCanvas());
  EXPECT_EQ(node->Position(), (Vec2{10, -4}));
  EXPECT_EQ(node->opacity, 0);
  // The node goes away by itself, so its end is read from the Ref, which then turns false.
  Ref<Node> toast = node;
  for (int i = 0; i < 30; i++) Pass();
  EXPECT_EQ(toast->Position(), (Vec2{10, 20}));
  EXPECT_EQ(toast->opacity, 1);
  for (int i = 0; i < 60; i++) Pass();
  EXPECT_FALSE(toast);
}

TEST_F(ElementsTest, ANumberRollsToItsValue) {
  auto* number = Add<RollingNumber>(SceneCanvas());
  EXPECT_EQ(number->Text(), "0");
  number->SetNumber(-1234567);
  Pass();
  Pass(0.1);
  EXPECT_NE(number->Text(), "0");
  EXPECT_NE(number->Text(), "-1,234,567");
  Pass(1);
  EXPECT_EQ(number->Text(), "-1,234,567");
}

}  // namespace

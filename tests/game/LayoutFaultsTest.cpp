#include "game/autoplay/LayoutFaults.h"

#include "engine/controls/Button.h"
#include "engine/elements/Label.h"
#include "engine/elements/Rows.h"
#include "engine/elements/Surface.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/Stage.h"
#include "engine/template/NodeAttributes.h"
#include "game/autoplay/PaleWords.h"
#include "game/autoplay/Samples.h"
#include "tests/Playing.h"

namespace {

bool IsNamed(std::string_view fault) {
  Pass(0.1);
  return std::ranges::any_of(LayoutFaults(), [&](const std::string& one) { return one.starts_with(fault); });
}

Surface& Put(Node& parent, const char* picture, Vec2 size) {
  Node* node = parent.Add("Wrong");
  SetNodeAttribute(*node, "floating", "true");
  node->SetSize(size);
  Surface* surface = node->Add<Surface>();
  surface->SetPicture(FindPicture(picture));
  return *surface;
}

Node* LineOf(Node& parent, const char* words) {
  Node* line = parent.Add("Wrong");
  SetNodeAttribute(*line, "floating", "true");
  line->SetSize({600, 100});
  Node* text = line->Add("Words");
  text->SetSize({600, 50});
  text->Add<Label>()->SetLiteralText(words);
  return line;
}

}  // namespace

// Each of these was found by eye in a picture of the game before the check knew of it.
TEST(LayoutFaults, NamePicturesAndWordsThatLookWrong) {
  Session game;
  Resize(1280, 720);
  OpenLink("Popup_ContentsGuide");
  Node& window = Sees("Popup_ContentsGuide/Frame");
  Node& evening = Sees("Popup_ContentsGuide/SubjectGround");

  const std::pair<const char*, std::function<Node*()>> cases[] = {
      {"stretched",
       [&] {
         Surface& banner = Put(window, "banner-dusk", {400, 400});
         banner.fills = true;
         return banner.node;
       }},
      {"picture on a picture",
       [&] { return Put(evening, "panel-night", evening.LaidRect().Size() * Vec2{1, 0.4f}).node; }},
      {"on its card's frame",
       [&] {
         Surface& card = Put(window, "shop-card", {176, 224});
         Node* words = card.node->Add("Name");
         words->SetSize({174, 40});
         Label* label = words->Add<Label>();
         label->align = TextAlign::Center;
         label->bold = false;
         label->font = FontSize{28};
         label->SetLiteralText("Festival Tags");
         return card.node;
       }},
      {"deaf",
       [&] {
         Node* tab = window.Add("Wrong");  // only its words can be touched
         SetNodeAttribute(*tab, "floating", "true");
         tab->SetSize({200, 80});
         tab->Add<Button>();
         tab->Add("Words")->Add<Label>()->SetLiteralText("Near");
         return tab;
       }},
      {"covered",  // the first words, by a button on their end
       [&] {
         Node* line = LineOf(window, "Four gifts wait here");
         Node* button = line->Add("Collect");
         button->SetSize({300, 100});
         button->SetPosition({-100, 0});
         button->Add<Surface>()->SetPicture(FindPicture("button-plain"));
         return line;
       }},
      {"fills its button",
       [&] {
         Surface& button = Put(window, "button-plain", {258, 136});
         button.node->Add<Button>();
         Put(*button.node, "pill", {250, 48});
         return button.node;
       }},
      {"cut by an edge",
       [&] {
         Node* line = LineOf(window, "Five of these and a coin");
         line->SetSize({200, 12});
         line->Add<Mask>();
         return line;
       }},
      {"bare",
       [&] {
         Surface& card = Put(window, "row", {400, 100});
         card.node->Add<Row>();
         return card.node;
       }},
      {"leaves the screen",
       [&] {
         Surface& plate = Put(window, "tooltip", {400, 200});
         plate.node->SetPosition({0, 560});
         return plate.node;
       }},
  };
  for (const auto& [fault, make] : cases) {
    EXPECT_FALSE(IsNamed(fault)) << fault;
    Node* wrong = make();
    EXPECT_TRUE(IsNamed(fault)) << fault;
    wrong->Destroy();
  }
  CloseScreens();
  Pass(1);
  EXPECT_FALSE(IsNamed("faded"));
  Sees("Guidance").opacity = 0.35f;
  EXPECT_TRUE(IsNamed("faded"));
}

// A panel that stands beside a list lay on half of the next page.
TEST(LayoutFaults, NameWhatAScreenCoversOfTheOneThatItLeavesInUse) {
  Session game;
  Resize(1280, 720);
  OpenLink("Popup_Inventory:1");
  TapOn("Equipments/Decompose");
  EXPECT_FALSE(IsNamed("covered"));
  Node& sort = Sees("Equipments/Sort");
  Surface& panel = Put(Sees("Popup_DecomposeEquipment"), "tooltip", {400, 200});
  panel.node->SetGlobalPosition(sort.GlobalRect().Min());
  EXPECT_TRUE(IsNamed("covered"));
}

// On a phone's side it lay below the end of the sheet, which scrolls.
TEST(LayoutFaults, NameAPriceThatNobodySees) {
  Session game;
  Resize(1560, 720);
  OpenSample("Popup_EquipmentInfo");
  TapOn("UpgradeTab");
  Node& costs = Sees("Costs");
  EXPECT_FALSE(IsNamed("unseen price"));
  costs.Add<Mask>();
  costs.SetHeight(60);
  EXPECT_TRUE(IsNamed("unseen price"));
}

TEST(LayoutFaults, KnowWhichWordsCanBeRead) {
  Session game;
  Node* text = SceneCanvas()->Add("Words");
  text->SetSize({200, 50});
  Label* label = text->Add<Label>();
  label->SetLiteralText("Wick");
  auto contrast = [&](Color words, Color32 ground) {
    label->color = words;
    return ContrastOf(*label, label->Words().Lines()[0], {-50, -20, 100, 40}, Pixels(1080, 1920, ground));
  };
  EXPECT_LT(contrast({0.31f, 0.64f, 0.95f}, {85, 170, 100, 255}), 2);  // blue on green
  EXPECT_GT(contrast(Surface::paperLit, {27, 31, 72, 255}), 10);
  label->outline = 4;
  EXPECT_GT(contrast({0.31f, 0.64f, 0.95f}, {85, 170, 100, 255}), 4.5);
}

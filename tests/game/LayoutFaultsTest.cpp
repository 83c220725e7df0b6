#include "game/autoplay/LayoutFaults.h"

#include "engine/controls/Button.h"
#include "engine/elements/Label.h"
#include "engine/elements/Surface.h"
#include "engine/template/NodeAttributes.h"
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

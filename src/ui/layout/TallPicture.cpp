// On a banner, which is drawn wide: where its node has another shape, as beside a sheet or on a tablet, it shows a
// landscape of about that shape in its place: NAME-flat, NAME-low, NAME-tall or NAME-tallest.
//   <Image picture="banner-dusk" anchor="fill" fills="true" TallPicture=""/>
#include "engine/base/Guard.h"
#include "engine/elements/Image.h"
#include "engine/template/Template.h"

class TallPicture : public Component {
 public:
  void Follow() override {
    auto* banner = node->Get<Image>();
    if (!banner->picture) return;
    const std::string fitting = banner->picture->name + std::string(MarkFor(node->LaidRect().Size()));
    const bool isWide = fitting == banner->picture->name || !HasPicture(fitting);
    banner->color.a = isWide ? 1 : 0;
    if (!isWide && !scene) {
      scene = Instantiate("FramedScene", node);
      scene->SetSiblingIndex(0);
    }
    if (scene) scene->SetActive(!isWide);
    if (!isWide) scene->Find<Image>("Scene")->SetPicture(FindPicture(fitting));
  }

 private:
  static std::string_view MarkFor(Vec2 size) {
    constexpr std::pair<float, std::string_view> marks[] = {
        {1.2f, "-tallest"}, {0.8f, "-tall"}, {0.53f, "-low"}, {0.39f, "-flat"}};
    const float height = Ratio(size.y, size.x);
    for (auto [least, mark] : marks) {
      if (height > least) return mark;
    }
    return "";
  }

  Ref<Node> scene;
};
REGISTER(TallPicture)

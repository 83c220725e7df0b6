// On a picture that is drawn wide: where its node is nearly as high, as beside a sheet, it shows NAME-tall.
//   <Image picture="banner-dusk" anchor="fill" fills="true" TallPicture=""/>
#include "engine/elements/Image.h"

class TallPicture : public Component {
 public:
  void Follow() override {
    constexpr std::string_view mark = "-tall";
    constexpr float nearly = 0.6f;
    auto* image = node->Get<Image>();
    if (!image->picture) return;
    std::string name = image->picture->name;
    const Vec2 size = node->LaidRect().Size();
    const bool isTall = name.ends_with(mark), wantsTall = size.y > size.x * nearly;
    if (isTall == wantsTall) return;
    name = wantsTall ? name + std::string(mark) : name.substr(0, name.size() - mark.size());
    if (HasPicture(name)) image->SetPicture(FindPicture(name));
  }
};
REGISTER(TallPicture)

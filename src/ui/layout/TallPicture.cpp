// On a picture that is drawn wide: where its node is nearly as high, as beside a sheet, it shows NAME-tall, and where
// it is much higher, as on a tablet, NAME-tallest.
//   <Image picture="banner-dusk" anchor="fill" fills="true" TallPicture=""/>
#include "engine/elements/Image.h"

class TallPicture : public Component {
 public:
  void Follow() override {
    auto* image = node->Get<Image>();
    if (!image->picture) return;
    const std::string& shown = image->picture->name;
    std::string fitting = shown;
    for (std::string_view mark : {tallest, tall}) {
      if (fitting.ends_with(mark)) fitting.resize(fitting.size() - mark.size());
    }
    fitting += MarkFor(node->LaidRect().Size());
    if (fitting != shown && HasPicture(fitting)) image->SetPicture(FindPicture(fitting));
  }

 private:
  static constexpr std::string_view tall = "-tall", tallest = "-tallest";

  static std::string_view MarkFor(Vec2 size) {
    if (size.y > size.x * 1.2f) return tallest;
    return size.y > size.x * 0.6f ? tall : "";
  }
};
REGISTER(TallPicture)

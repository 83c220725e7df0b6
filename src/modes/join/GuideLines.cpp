// The texts STEM_1, STEM_2 ... below each other: <GuideLines stem="Popup_JoinRealm_Guide"/>
#include "data/Localizer.h"
#include "engine/elements/Label.h"
#include "ui/lists/GameObjectGenerator.h"

class GuideLines : public GameObjectGenerator {
  FIELDS(GameObjectGenerator, stem)
 public:
  void Started() override {
    Initialize(Localizer::Get().GetList(stem),
               [](const std::string& line, Node& cell) { cell.Find<Label>("Text")->SetText(line); });
  }

 private:
  std::string stem;
};
REGISTER(GuideLines)

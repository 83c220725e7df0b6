#include "engine/base/Log.h"
#include "engine/files/Content.h"
#include "engine/template/Template.h"
#include "game/autoplay/Samples.h"
#include "tests/Playing.h"

TEST(Screens, FindTheirElements) {
  Session game;
  for (const std::string& file : ListContent("screens")) {
    for (const std::string& problem : TemplateProblems(std::filesystem::path(file).stem().string()))
      ADD_FAILURE() << problem;
  }
}

TEST(Screens, HaveFiles) {
  Session game;
  for (const ComponentType* type : ComponentType::All()) {
    if (type->name.starts_with("Popup_")) EXPECT_TRUE(HasTemplate(type->name)) << type->name;
  }
}

// Each for a veteran of its own, since a sample may play its way there.
TEST(EveryScreen, OpensAndCloses) {
  std::vector<std::string> screens = (Session(), AllScreens());
  EXPECT_GT(screens.size(), 20u);
  for (const std::string& screen : screens) {
    LogInfo("Opening {}", screen);  // the last line before a crash
    EXPECT_NO_THROW({
      Session game;
      OpenSample(screen);
      Pass(0.5);
      CloseScreens();
    }) << screen;
  }
}

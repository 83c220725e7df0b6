// Every part of the kit and every page of the gallery, as the game gets them: tools/content has packed them.
#include <gtest/gtest.h>

#include "../shell/ShellTest.h"  // chooses the user's folder
#include "engine/base/Log.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Renderer.h"
#include "engine/files/Content.h"
#include "engine/frame/Frame.h"
#include "engine/stage/DrawList.h"
#include "engine/stage/Stage.h"
#include "engine/template/Template.h"
#include "features/shop/PurchaseManager.h"

namespace {

std::vector<std::string> complaints;

struct GalleryTest : testing::Test {
  void SetUp() override {
    SetContentFolder("build/content");
    for (const std::string& name : ListContent("art")) {
      if (name.ends_with(".atlas")) LoadAtlas(name);
    }
    SetScreen({1080, 1920});
    complaints.clear();
    SetLogListener([](LogLevel level, const std::string& line) {
      if (level != LogLevel::Info) complaints.push_back(line);
    });
  }
  void TearDown() override {
    SetLogListener(nullptr);
    ForgetTemplates();
    ResetScene();
    PurchaseManager::Get().node->Destroy();  // the store tells the gallery now: the next one starts it again
    RunFrame();
    SetContentFolder("build/content");
  }
};

TEST_F(GalleryTest, EveryFileIsWholeAndOpens) {
  int opened = 0;
  for (const char* folder : {"kit", "screens"}) {
    for (const std::string& file : ListContent(folder)) {
      std::string name = file.substr(0, file.rfind('.'));
      if (name.starts_with("screens/") && !name.starts_with("screens/Gallery")) continue;
      EXPECT_EQ(TemplateProblems(name), std::vector<std::string>{});
      Node* shown = Instantiate(name, SceneCanvas());
      for (int i = 0; i < 3; i++) {
        RunFrame();
        DrawStage(ActiveRenderer());
      }
      shown->Destroy();
      EXPECT_EQ(complaints, std::vector<std::string>{}) << name;
      complaints.clear();
      opened++;
    }
  }
  EXPECT_GT(opened, 40);
}

}  // namespace

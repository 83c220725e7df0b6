#include <gtest/gtest.h>

#include <filesystem>

#include "engine/files/Content.h"
#include "engine/frame/Frame.h"
#include "engine/template/Template.h"
#include "shell/GameManager.h"

namespace {

class Screens : public testing::Test {
 protected:
  static void TearDownTestSuite() {
    ForgetTemplates();
    FreeDestroyed();
  }
};

}  // namespace

// Every screen finds its elements, and opens.
TEST_F(Screens, AreWhole) {
  for (const std::string& file : ListContent("screens")) {
    std::string name = std::filesystem::path(file).stem();
    for (const std::string& problem : TemplateProblems(name)) ADD_FAILURE() << problem;
    const Node* description = FindTemplate(name);
    if (!description || !description->Get<UIPopup>()) continue;
    GameManager::Get().ShowPopup(name);
    RunFrame();
    ResetScene();
    RunFrame();
  }
}

TEST_F(Screens, HaveFiles) {
  for (const ComponentType* type : ComponentType::All()) {
    if (type->name.starts_with("Popup_")) EXPECT_TRUE(FindTemplate(type->name)) << type->name;
  }
}

#include <gtest/gtest.h>

#include "engine/files/Content.h"
#include "engine/frame/Frame.h"
#include "engine/template/Template.h"
#include "shell/GameManager.h"

class Screens : public testing::Test {
 protected:
  static void TearDownTestSuite() {
    ForgetTemplates();
    FreeDestroyed();
  }
};

// Opens everything that content/screens describes, and says which elements are missing.
TEST_F(Screens, AreWhole) {
  for (const std::string& file : ListContent("screens")) {
    std::string name = std::filesystem::path(file).stem();
    for (const std::string& problem : TemplateProblems(name)) ADD_FAILURE() << problem;
    const Node* screen = FindTemplate(name);
    if (!screen || !screen->Get<UIPopup>()) continue;
    EXPECT_TRUE(GameManager::Get().ShowPopup(name)) << name;
    RunFrame();
    ResetScene();
    RunFrame();
  }
}

// A screen without a file can't be opened.
TEST_F(Screens, HaveFiles) {
  for (const ComponentType* type : ComponentType::All()) {
    if (type->name.starts_with("Popup_")) EXPECT_TRUE(FindTemplate(type->name)) << type->name;
  }
}

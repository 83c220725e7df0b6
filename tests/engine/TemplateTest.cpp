#include "engine/template/Template.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/files/Content.h"
#include "engine/frame/Frame.h"
#include "engine/object/Event.h"

namespace {

class Caption : public Component {
  FIELDS(Component, text, color)
  std::string text;
  Color color;
};
REGISTER(Caption)

class Press : public Component {
  FIELDS(Component, onClick)
  Event<> onClick;
};
REGISTER(Press)

struct Page {
  std::string title;
  Ref<Node> content;
  RECORD(title, content)
};

class Popup_Sample : public Component {
  FIELDS(Component, txtName, btOpen, txtOpen, goHint, cells, pages, count)
  ACTIONS(OnOpen, OnCount)
  Ref<Caption> txtName;
  Ref<Press> btOpen;
  Ref<Caption> txtOpen;
  Maybe<Node> goHint;
  std::vector<Ref<Caption>> cells;
  std::vector<Page> pages;
  int count = 0;
  void OnOpen() { count = 100; }
  void OnCount(int by) { count += by; }
};
REGISTER(Popup_Sample)

class TemplateTest : public testing::Test {
 protected:
  void SetUp() override {
    folder = std::filesystem::temp_directory_path() / ("template-test-" + std::to_string(getpid()));
    SetContentFolder(folder);
    Write("kit/Knob.xml", R"(<Press exposes="text=Label.text"><Caption name="Label"/></Press>)");
    Write("kit/Frame.xml", R"(
      <Node exposes="title=Head.text">
        <Caption name="Head"/>
        <Node name="Sheet" slot="true" size="100 200"/>
      </Node>)");
  }
  void TearDown() override {
    ForgetTemplates();
    ResetScene();
    RunFrame();
    std::filesystem::remove_all(folder);
    SetContentFolder("content");
  }
  void Write(const std::string& name, const std::string& text) const {
    std::filesystem::create_directories((folder / name).parent_path());
    std::ofstream(folder / name) << text;
  }
  std::filesystem::path folder;
};

TEST_F(TemplateTest, AVariantOfTheSameClassHasItOnce) {
  Write("kit/Plain.xml", R"(<Caption text="plain"/>)");
  Write("kit/Variant.xml", R"(<Caption use="kit/Plain" text="variant"/>)");
  auto* made = Instantiate<Caption>("kit/Variant", Scene());
  EXPECT_EQ(made->node->Components().size(), 1u);
  EXPECT_EQ(made->text, "variant");
}

TEST_F(TemplateTest, AScreenFindsItsElementsInItsFrame) {
  Write("screens/Popup_Sample.xml", R"xml(
    <Popup_Sample use="kit/Frame" title="Hello" cells="Sheet/Text_Name Head" count="3">
      <at path="Head" color="gold"/>
      <Caption name="Text_Name" text="Wick" anchor="fill top" inset="1 2 3 4"/>
      <Knob name="Open" text="Open it" onClick="OnCount(-2)"/>
      <pages title="one" content="Sheet"/>
      <pages title="two" content="Sheet/Open"/>
    </Popup_Sample>)xml");
  EXPECT_EQ(TemplateProblems("Popup_Sample"), std::vector<std::string>{});
  auto* screen = Instantiate<Popup_Sample>("Popup_Sample", Scene());
  EXPECT_EQ(screen->txtName->text, "Wick");
  EXPECT_EQ(screen->txtOpen->text, "Open it") << "a text named after a button is that button's label";
  EXPECT_EQ(screen->cells.at(1)->text, "Hello");
  EXPECT_FALSE(screen->goHint);
  screen->goHint->SetActive(false);  // reaches nobody
  EXPECT_EQ(screen->pages.at(1).content.Get(), screen->btOpen->node);
  EXPECT_EQ(screen->btOpen->node->Parent()->name, "Sheet");
  EXPECT_EQ(screen->txtName->node->Size(), (Vec2{96, 194}));
  screen->btOpen->onClick();
  EXPECT_EQ(screen->count, 1);
  EXPECT_NE(screen->btOpen.Get(), Instantiate<Popup_Sample>("Popup_Sample", Scene())->btOpen.Get());
}

TEST_F(TemplateTest, AFileOffersWhatItsPartsOffer) {
  Write("kit/Pair.xml",
        R"(<Node exposes="text=Right.text left=Left.text"><Knob name="Left"/><Knob name="Right"/></Node>)");
  Write("kit/Titled.xml", R"(<Node use="kit/Pair" exposes="text=Head.text"><Caption name="Head"/></Node>)");
  Write("cells/Samples.xml",
        R"(<Node><Titled text="new" left="old"><at path="Right" text="changed"/></Titled></Node>)");
  EXPECT_EQ(TemplateProblems("Samples"), std::vector<std::string>{});
  Node* sample = Instantiate("Samples", Scene())->Find("Titled");
  EXPECT_EQ(sample->Find<Caption>("Head")->text, "new") << "the nearer file's offer counts";
  EXPECT_EQ(sample->Find("Left")->Find<Caption>("Label")->text, "old");
  EXPECT_EQ(sample->Find("Right")->Find<Caption>("Label")->text, "changed");
}

TEST_F(TemplateTest, SaysWhatIsWrongAndWhere) {
  Write("screens/Popup_Sample.xml", R"(<Popup_Sample size="wide" colour="red">
      <Caption name="Name"/>
      <Caption name="Name"/>
      <Missing/>
      <Knob name="Open" onClick="OnNothing"/>
      <Node><Popup_Sample/></Node>
    </Popup_Sample>)");
  std::vector<std::string> problems = TemplateProblems("Popup_Sample");
  for (std::string expected : {
           ":1: size=\"wide\" can't be read",
           ":1: <Popup_Sample> has no attribute \"colour\"",
           ":1: Popup_Sample.txtName has 2 elements",
           ":4: there is neither a file nor a class called \"Missing\"",
           ":5: nobody here has the action \"OnNothing\"",
       }) {
    EXPECT_TRUE(std::ranges::count(problems, "screens/Popup_Sample.xml" + expected)) << expected;
  }
  Write("cells/Broken.xml", "<Node>\n<Node></Nod>");
  EXPECT_EQ(TemplateProblems("Broken").size(), 1u);
  EXPECT_TRUE(Instantiate("Broken", Scene())->IsActive()) << "a placeholder stands for it";
}

}  // namespace

#include "core/EventBehaviour.h"
#include "engine/base/Log.h"
#include "engine/elements/Label.h"
#include "engine/elements/Surface.h"
#include "engine/figures/FollowCamera.h"
#include "engine/files/Content.h"
#include "engine/frame/Time.h"
#include "engine/input/PushInput.h"
#include "engine/stage/Stage.h"
#include "engine/template/Template.h"
#include "features/progression/conversations/Conversations.h"
#include "game/autoplay/Elements.h"
#include "game/autoplay/LayoutFaults.h"
#include "game/autoplay/Samples.h"
#include "game/autoplay/ShownPrices.h"
#include "lobby/display/LobbyHud.h"
#include "lobby/popups/Popup_PowerUp.h"
#include "shell/GameManager.h"
#include "shell/Sounds.h"
#include "tests/Playing.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"
#include "world/Popup_UnitDialog.h"

TEST(Screens, FindTheirElements) {
  Session game;
  for (const std::string& file : ListContent("screens")) {
    for (const std::string& problem : TemplateProblems(std::filesystem::path(file).stem().string()))
      ADD_FAILURE() << problem;
  }
}

TEST(Screens, MapsHaveNoFaults) {
  Session game;
  EXPECT_GT(ListContent("maps").size(), 5u);
  for (const std::string& file : ListContent("maps")) {
    if (!file.ends_with(".xml")) continue;
    for (const std::string& problem : TemplateProblems(file.substr(0, file.size() - 4))) ADD_FAILURE() << problem;
  }
}

TEST(Screens, HaveFiles) {
  Session game;
  for (const ComponentType* type : ComponentType::All()) {
    const bool isScreen = type->name.starts_with("Popup_") && !type->name.ends_with("_Cell");
    if (isScreen) EXPECT_TRUE(HasTemplate(type->name)) << type->name;
  }
}

TEST(Screens, ScrollWhereAPhoneOnItsSideHasNoRoom) {
  Session game;
  Resize(1280, 720);
  OpenLink("Popup_Menu");
  TapOn("Popup_Menu/SocialTab");
  for (int more = 0; more < 4; more++) Sees("Popup_Menu/BottomBadge").Parent()->Clone();
  Pass(0.5);
  const Rect foot = Sees("Popup_Menu/ExitGame").GlobalRect();
  EXPECT_NEAR(Sees("Popup_Menu/ExitGame").GlobalMatrix().right.x, 16 / 9.0f, 0.01f);
  const float before = Sees("Popup_Menu/Instagram").GlobalRect().y;
  DragTo("Popup_Menu/~Friends may follow me", "Popup_Menu/~Notifications", 0);
  TapOn("Popup_Menu/BottomBadge");
  EXPECT_GT(Sees("Popup_Menu/Instagram").GlobalRect().y, before);
  EXPECT_EQ(Sees("Popup_Menu/ExitGame").GlobalRect(), foot);
}

TEST(Screens, StayOpenWhileThePhoneIsTurned) {
  Session game;
  OpenLink("Popup_Gacha");
  Pass(0.5);
  auto places = [] {
    std::vector<Rect> all;
    for (const char* part : {"Lots", "LevelBar", "Weapons", "Close"}) {
      all.push_back(Sees("Popup_Gacha/" + std::string(part)).GlobalRect());
    }
    return all;
  };
  const std::vector<Rect> upright = places();
  EXPECT_GT(upright[0].y, upright[1].y);  // the altar above what is known of it
  Resize(1280, 720);
  Pass(0.5);
  const std::vector<Rect> onItsSide = places();
  EXPECT_LT(onItsSide[0].Max().x, onItsSide[1].x);  // or left of it
  Resize(720, 1280);
  Pass(0.5);
  EXPECT_EQ(places(), upright);
}

// What stands on paper upright stands on the night beside it on a phone's side.
TEST(Screens, WordsFitTheirGroundWhileThePhoneIsTurned) {
  Session game;
  OpenLink("Popup_JoinFireGodRoom");
  const Label& words = *Sees("Popup_JoinFireGodRoom/Desc").Get<Label>();
  const Color onPaper = words.WordsColor();
  Resize(1280, 720);
  const Color onNight = words.WordsColor();
  EXPECT_NE(onNight, onPaper);
  Resize(720, 1280);
  EXPECT_EQ(words.WordsColor(), onPaper);
  CloseScreens();
  Resize(1280, 720);
  OpenLink("Popup_JoinFireGodRoom");
  EXPECT_EQ(Sees("Popup_JoinFireGodRoom/Desc").Get<Label>()->WordsColor(), onNight);
}

TEST(Screens, WhatFloatsStaysInSightWhileThePhoneIsTurned) {
  Session game;
  auto isInSight = [](const std::string& path) {
    const Rect screen = TheScreen().SafeArea(), area = Sees(path).GlobalRect();
    return screen.Contains(area.Min() + Vec2{1, 1}) && screen.Contains(area.Max() - Vec2{1, 1});
  };
  OpenLink("Popup_Ranking");
  GameManager::Get().ShowToast("The ferryman has left his lamp at the Reed Bank.", 9);
  Pass(0.7);
  Resize(1280, 720);
  Pass(0.7);
  EXPECT_TRUE(isInSight("Popup_Toast/Contents"));
  CloseScreens();

  OpenLink("Popup_Inventory");
  ShowConversation(1011);
  Resize(720, 1280);
  Pass(0.3);
  EXPECT_TRUE(isInSight("Popup_Dialog2/Speech"));
  CloseScreens();

  for (const std::string menu : {"Popup_PlayerMenu/Buttons", "Popup_ItemTooltip/Plate"}) {
    for (auto [width, height, finger] : {std::tuple{720, 1280, Vec2{500, 900}}, {1280, 720, Vec2{1600, 0}}}) {
      Resize(width, height);
      PushTouch(0, TouchPhase::Began, finger);
      PushTouch(0, TouchPhase::Ended, finger);
      Pass(0.5);
      OpenSample(menu.substr(0, menu.find('/')));
      Resize(height, width);
      Pass(0.3);
      EXPECT_TRUE(isInSight(menu)) << menu << " beside a finger, at first " << width;
      CloseScreens();
    }
  }
}

TEST(Screens, AnAnswerIsNoTapOnWhoStandsBehindTheQuestion) {
  Session game;
  GameManager::Get().ShowAlert(nullptr, AlertType::YES_NO, "Plant your flag here?", [](int) {});
  Pass(0.5);
  const Vec2 answer = Sees("Popup_Alert/Yes").GlobalRect().Center();
  FollowCamera& camera = *GameContainer::Get()->camera;
  camera.target = nullptr;
  camera.SetPosition(camera.Position() + MyPlayerUnit::Get()->position + Vec2{0, 0.5f} - ToWorld(answer));
  Pass(0.1);
  for (const char* opened : {"", "Popup_SayEmotion"}) {
    PushTouch(0, TouchPhase::Began, answer);
    Pass(0.1);
    PushTouch(0, TouchPhase::Ended, answer);
    Pass(0.7);
    const auto open = GameManager::Get().Popups();
    EXPECT_EQ(open.empty() ? "" : open.front()->node->name, opened);
  }
}

TEST(Screens, GrowthSaysBesideTheNamesWhatIsMissing) {
  for (const char* player : {"new", "beginner"}) {
    Session game({.as = player});
    OpenLink("Popup_Stats");
    TapOn("Popup_Stats/ChangeStat");
    Pass(0.7);
    EXPECT_EQ(LayoutFaults(), std::vector<std::string>()) << player;
  }
}

TEST(Screens, NoticesThatComeAtOnceCanAllBeRead) {
  Session game;
  for (auto [width, height] : {std::pair{720, 1280}, {1280, 720}}) {
    Resize(width, height);
    GameManager::Get().ShowToast("A full inkwell", 2);
    GameManager::Get().ShowCenterLabel("Not enough mana");
    GameManager::Get().ShowPopup<Popup_PowerUp>()->Initialize(1000, 1250);
    OpenLink("Popup_PlayerLevelUp");
    Node& wave = *LobbyHud::Get()->node->Find("WaveBanner");
    wave.Get<WaveBanner>()->Show(3);
    for (int moment = 0; moment < 25; moment++) {
      Pass(0.1);
      std::vector<Rect> plates{wave.Find("Stroke")->GlobalRect()};
      for (const Ref<UIPopup>& notice : GameManager::Get().Popups()) {
        for (const Surface* plate : notice->node->AllInChildren<Surface>()) {
          if (!plate->node->IsActive()) continue;
          const Rect area = plate->node->GlobalRect();
          EXPECT_TRUE(std::ranges::none_of(plates, [&](const Rect& other) { return other.Overlaps(area); }))
              << notice->node->name << " after " << moment << " on " << width;
          plates.push_back(area);
        }
      }
    }
    CloseScreens();
  }
}

TEST(Screens, MorePowerCoversNoWordsOfSomebodyWhoSpeaks) {
  Session game;
  for (auto [width, height] : {std::pair{540, 1170}, {1170, 540}, {1280, 720}}) {
    Resize(width, height);
    for (bool isFirst : {false, true}) {
      auto speak = [] { Popup_UnitDialog::Open()->Initialize(1006, "That glow is my lamp. Mind the claws!", 5); };
      if (!isFirst) speak();
      GameManager::Get().ShowPopup<Popup_PowerUp>()->Initialize(1000, 1250);
      if (isFirst) speak();
      Pass(1);
      const Rect notice = Sees("Popup_PowerUp/Toast").GlobalRect();
      EXPECT_FALSE(notice.Overlaps(Sees("Popup_UnitDialog/Panel").GlobalRect())) << width;
      CloseScreens();
    }
  }
}

// It lay on the button that one was pressing.
TEST(Screens, MorePowerIsToldOnTheTitleOfAWindow) {
  Session game;
  for (auto [width, height] : {std::pair{720, 1280}, {1280, 720}, {1024, 768}}) {
    Resize(width, height);
    for (bool isFirst : {false, true}) {
      if (!isFirst) OpenLink("Popup_Stats");
      GameManager::Get().ShowPopup<Popup_PowerUp>()->Initialize(1000, 1250);
      if (isFirst) OpenLink("Popup_Stats");
      Pass(1.2);
      const Rect notice = Sees("Popup_PowerUp/Toast").GlobalRect();
      EXPECT_LT((notice.Center() - Sees("Popup_Stats/Title").GlobalRect().Center()).Length(), 12) << width;
      for (const Node* button : TapTargets()) EXPECT_FALSE(button->GlobalRect().Overlaps(notice)) << PathOf(*button);
      CloseScreens();
    }
  }
}

// What a finger lies on stays while its screen is drawn again, as at each find in a hunt: else the tap is lost.
static void ExpectToStayWhileDrawnAgain(const std::string& screen) {
  struct Witness : Component {
    bool wasHidden = false;
    void Deactivated() override { wasHidden = true; }
  };
  std::vector<Ref<Witness>> all;
  for (Node* target : TapTargets()) all.push_back(target->Add<Witness>());
  for (EventBehaviour* part : Scene()->AllInChildren<EventBehaviour>()) part->Redraw();
  Pass(0.1);
  for (auto& one : all) {
    if (one && one->IsActive()) EXPECT_FALSE(one->wasHidden) << screen << " hides " << PathOf(*one->node);
  }
}

// Each for a veteran of its own, since a sample may play its way there. What a clan buys is bought by its master. Links
// come from tables and servers too.
static void OpenEveryEighth(size_t first) {
  constexpr Borders edge{.top = 90, .bottom = 36};  // of a phone with a camera in it
  std::vector<std::string> screens = (Session(), AllScreens());
  EXPECT_GT(screens.size(), 20u);
  for (size_t i = first; i < screens.size(); i += 8) {
    EXPECT_NO_THROW({
      const bool isOfClan = screens[i].find("Clan") != std::string::npos;
      Session game({.as = isOfClan ? "veteran+clanMaster" : "veteran"});
      SetScreen(smallestCanvas, edge);
      LogInfo("Opening {}", screens[i]);  // so that a crash has a name
      const float pace = Time().scale;
      OpenSample(screens[i]);
      Pass(0.5);
      for (const std::string& fault : LayoutFaults())
        EXPECT_FALSE(fault.starts_with("under") || fault.starts_with("deaf")) << screens[i] << " " << fault;
      ShownPrices all;
      OnEachPage([&] {
        Pass(0.5);
        ExpectToStayWhileDrawnAgain(screens[i]);
        const ShownPrices prices = TryShownPrices();
        for (const std::string& fault : prices.wrong) ADD_FAILURE() << screens[i] << ": " << fault;
        all.hasCount |= prices.hasCount;
        all.bought += prices.bought;
      });
      EXPECT_TRUE(all.bought > 0 || !all.hasCount) << screens[i] << ": nothing can be bought in its SAMPLE";
      CloseScreens();
      EXPECT_TRUE(IsSceneMusicOn() && Time().scale == pace) << screens[i] << " leaves its music or its pace behind";
      for (const char* nonsense : {"", ":", ":x:y:z", ":0:0", ":-2147483648:-1", ":99999999999999999999:2147483647"}) {
        LogInfo("Opening {}{}", screens[i], nonsense);
        GameManager::Get().ShowPopup(screens[i] + nonsense);
        Pass(0.2);
        GameManager::Get().HideAllPopups();
      }
    }) << screens[i];
  }
}

// What costs more each time, beside servers that tell the news after their reply
TEST(EveryScreen, LivesAgainWithTheNextPrice) {
  Session game({.line = {.isPlain = true}});
  OpenSample("Popup_RankHonor_Matching");
  Pass(0.5);
  for (const std::string& fault : BuyAllTwice()) ADD_FAILURE() << fault;
}

// Suites run side by side.
TEST(EveryScreen1, OpensAndCloses) { OpenEveryEighth(0); }
TEST(EveryScreen2, OpensAndCloses) { OpenEveryEighth(1); }
TEST(EveryScreen3, OpensAndCloses) { OpenEveryEighth(2); }
TEST(EveryScreen4, OpensAndCloses) { OpenEveryEighth(3); }
TEST(EveryScreen5, OpensAndCloses) { OpenEveryEighth(4); }
TEST(EveryScreen6, OpensAndCloses) { OpenEveryEighth(5); }
TEST(EveryScreen7, OpensAndCloses) { OpenEveryEighth(6); }
TEST(EveryScreen8, OpensAndCloses) { OpenEveryEighth(7); }

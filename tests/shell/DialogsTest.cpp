/*
 * Opens the shell's popups through the GameManager and checks their texts, their buttons and the
 * answers they give. The clock stands still, and time moves when a test calls Pass, which runs the
 * frames in between. Callbacks write into one list of answers, so a test can check their order and
 * that none comes twice. The GameManager is shared by all tests, so each one leaves an empty scene
 * behind.
 */
#include <gmock/gmock.h>

#include "core/Localization.h"
#include "core/TimedCalls.h"
#include "data/ResourceItem.h"
#include "engine/files/Content.h"
#include "engine/files/ContentPack.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Time.h"
#include "engine/input/KeyboardHandler.h"
#include "engine/stage/DrawList.h"
#include "engine/storage/PreferenceStore.h"
#include "engine/template/Template.h"
#include "engine/text/Markup.h"
#include "net/StatusCode.h"
#include "net/messages/items.pb.h"
#include "net/records/Parameters.h"
#include "platform/PlatformManager.h"
#include "shell/GameManager.h"
#include "shell/login/LoginTexts.h"
#include "shell/login/Popup_Policy.h"
#include "shell/login/Popup_ServerInspection.h"
#include "shell/scenes/Scene_Base.h"
#include "tests/data/Rows.h"
#include "tests/engine/TestTools.h"
#include "ui/popups/Popup_CenterLabel.h"
#include "ui/popups/Popup_Input.h"
#include "ui/popups/Popup_Mask.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

class Dialogs : public testing::Test {
 protected:
  Dialogs() { StopClock(1000); }
  ~Dialogs() override {
    // The frame after the reset lets the popups go before the next test starts.
    ResetScene();
    RunFrame();
  }
  static void TearDownTestSuite() {
    ForgetTemplates();
    FreeDestroyed();
  }

  // Goes in frames of at most 0.05 s, so that animations and timers run as in the game and not in
  // one leap: 0.12 s makes frames of 0.05, 0.05 and 0.02.
  static void Pass(double seconds) {
    for (; seconds > 0; seconds -= 0.05) {
      AdvanceClock(std::min(seconds, 0.05));
      RunFrame();
      CollectStage();
    }
  }
  static std::string TextOf(UIPopup& popup, std::string_view label) { return popup.node->Find<Label>(label)->Text(); }

  GameManager& game = GameManager::Get();
  std::vector<std::string> answers;
  UIPopup::Callback note = [this](int answer) { answers.push_back(answer == UIPopup::OK ? "yes" : "no"); };
};

}  // namespace

TEST_F(Dialogs, AlertsShowWhatFits) {
  struct Case {
    AlertType type;
    AlertOptions options;
    std::string buttons, text;
  };
  for (auto [type, options, buttons, text] :
       {Case{AlertType::OK, {}, "OK ", ""},
        {AlertType::YES_NO, {}, "No Yes ", ""},
        {AlertType::YES_BUY_NO, {.price = 1500}, "No YesBuy ", "1,500"},
        {AlertType::YES_BUY_NO, {.price = 1500, .cashPrice = 30}, "No YesBuy ", "30"},
        {AlertType::YES_SHOP_NO, {}, "No YesShop ", ""}}) {
    auto alert = game.ShowAlert(nullptr, type, "Really?", note, options);
    std::string shown;
    // Lists the visible buttons in their order on the screen, each followed by a space.
    for (Node* button : alert->node->Find("Buttons")->Children()) {
      if (button->IsActiveSelf()) shown += button->name + " ";
    }
    EXPECT_EQ(shown, buttons);
    EXPECT_EQ(alert->node->Find("btCurrency")->IsActiveSelf() ? TextOf(*alert, "Price") : "", text);
    alert->Hide();
  }
  // Hiding an alert is no answer, so the callback must not have been called.
  EXPECT_TRUE(answers.empty());
}

TEST_F(Dialogs, AnAlertSellsAnItemAtItsOwnPriceAlsoOnPaper) {
  ResourceItem item;
  item.cashPrice = 100;
  auto alert = Popup_Alert::Show<Popup_Alert_Realm>();
  EXPECT_EQ(alert->node->name, "Popup_Alert_Realm");
  // The button to buy appears once SetBuyInfo has given it a price.
  EXPECT_FALSE(alert->node->Find("YesBuy")->IsActive());
  alert->SetBuyInfo(item).SetCallback(nullptr, note);
  EXPECT_EQ(TextOf(*alert, "Price"), "100");
  alert->OnOK();
  EXPECT_THAT(answers, ElementsAre("yes"));
}

TEST_F(Dialogs, AnAlertListsTicketsWithTheExtraOnes) {
  LoadTables({{"Items", R"(<Item ID="6" Type="TICKET"/>)"}});
  network::TItem tickets;
  tickets.set_data_id(6);
  tickets.set_count(2);
  ExtraTickets.Set(tickets, 3);
  auto alert = game.ShowAlert("");
  alert->SetItems({tickets});
  // The 2 tickets in the bag and the 3 extra ones.
  EXPECT_EQ(TextOf(*alert, "Count"), "5");
}

TEST_F(Dialogs, AQuestionBringsItsAnswerAlongAndAPlayersNameDoesNot) {
  // Escaped, the tag in the name stays plain text. If it were read as a tag, a player could label
  // the button by his name.
  const std::string name = EscapeTags("<yes=Pay>");
  auto alert = game.ShowAlert(nullptr, AlertType::YES_NO, "Leave " + name + "?<yes=Leave>", note);
  EXPECT_EQ(TextOf(*alert, "Text_Desc"), "Leave " + name + "?");
  EXPECT_EQ(alert->node->Find("Yes")->Find<Label>("Label")->Text(), "Leave");
  alert->OnOK();
  EXPECT_THAT(answers, ElementsAre("yes"));

  alert = game.ShowAlert(nullptr, AlertType::YES_BUY_NO, "Raise Oil?<yes=Raise>", note);
  EXPECT_EQ(alert->node->Find("YesBuy")->Find<Label>("Label")->Text(), "Raise");
}

TEST_F(Dialogs, ADamagedScreenIsToldAndOffersToFetchItAnew) {
  TempFolder folder;
  // The XML breaks off in the middle of its first tag, so the template can't be read.
  WriteTestFile(folder / "pack", BuildContentPack({{"screens/Popup_Damaged.xml", "<Popup_Da"}}));
  SetContentPacks({std::make_shared<ContentPack>(folder / "pack")});
  // Templates read earlier are dropped, so that the screens are looked up again with this pack in
  // place.
  ForgetTemplates();
  EXPECT_FALSE(game.ShowPopup("Popup_Damaged"));
  SetContentPacks({});
  // In place of the damaged screen an alert has come up, while ShowPopup itself gave null.
  EXPECT_TRUE(game.GetPopup("Popup_Alert"));
  EXPECT_FALSE(game.ShowPopup("Popup_OfNobody"));
  game.BackPopup();
  // One step back leaves no alert, so the screen that doesn't exist has added none.
  EXPECT_FALSE(game.GetPopup("Popup_Alert"));
}

TEST_F(Dialogs, AlertsAnswerOnce) {
  // Each alert gets these callbacks besides note, and both kinds are called for one answer, note
  // first.
  auto both = [&](auto& alert) {
    alert.SetOkCallback(nullptr, [&] { answers.push_back("ok"); }).SetNoCallback(nullptr, [&] {
      answers.push_back("not ok");
    });
  };
  auto ask = [&](float timer = -1) {
    auto alert = game.ShowAlert(nullptr, AlertType::YES_NO, "Really?", note, {.timer = timer});
    both(*alert);
    return alert;
  };
  ask()->OnOK();
  game.BackPopup();  // nothing is open any more
  ask();
  // Going back counts as a No.
  game.BackPopup();
  EXPECT_THAT(std::exchange(answers, {}), ElementsAre("yes", "ok", "no", "not ok"));

  auto alert = ask(2);
  // The title shows the seconds left, rounded up: 1.1 are left here and read as 2, then 0.9 read
  // as 1. When they run out, the alert answers No by itself.
  Pass(0.9);
  EXPECT_EQ(TextOf(*alert, "Title"), "Alert (2)");
  Pass(0.2);
  EXPECT_EQ(TextOf(*alert, "Title"), "Alert (1)");
  Pass(1);
  EXPECT_THAT(answers, ElementsAre("no", "not ok"));
}

TEST_F(Dialogs, RepliesAreTold) {
  struct Case {
    int status;
    std::string message;
    GameManager::Notice notice;
    bool succeeds;
    std::string shows;
  };
  using enum GameManager::Notice;
  // A failure without a message shows nothing, and with None even a message stays unseen. Too
  // little cash is the case that offers the shop.
  for (auto& [status, message, notice, succeeds, shows] :
       {Case{0, "Done", Alert, true, "Popup_Alert"}, Case{-10, "", Alert, false, ""},
        Case{-10, "No", CenterLabel, false, "Popup_CenterLabel"}, Case{-10, "No", None, false, ""},
        Case{StatusCode::NOT_ENOUGH_CASH_MONEY, L("-2"), Alert, false, "Popup_Alert"}}) {
    EXPECT_EQ(game.HandleCommonStatus(status, message, notice), succeeds);
    auto open = game.Popups();
    EXPECT_EQ(open.empty() ? "" : open[0]->node->name, shows) << message;
    if (shows == "Popup_Alert") {
      bool offersShop = open[0]->node->Find("YesShop")->IsActiveSelf();
      EXPECT_EQ(offersShop, status == StatusCode::NOT_ENOUGH_CASH_MONEY);
    }
    game.HideAllPopups();
  }
}

// Who loses two of power by a coat isn't told that he needs more rubies.
TEST_F(Dialogs, TakeNoNumberForTheKeyOfAnAnswer) {
  // Has a text for each key that is asked for, even for a number, so the number below stays as it
  // is by the choice of TranslateText alone.
  SetTexts([](std::string_view, bool) -> const std::string* {
    static const std::string answer = "You need more rubies.";
    return &answer;
  });
  EXPECT_EQ(TranslateText("-2"), "-2");
  EXPECT_EQ(TranslateText("Rubies"), "You need more rubies.");
  // The texts are global and would otherwise speak in the tests that follow.
  SetTexts(nullptr);
}

TEST_F(Dialogs, AToastRisesFor2SecondsAndGivesWayToTheNext) {
  game.ShowToast("First", 2);
  // A toast doesn't count as an open popup.
  EXPECT_FALSE(game.IsPopupOpening());
  Ref<Popup_Toast> first = game.GetPopup<Popup_Toast>();
  const float y = first->contents->Position().y;
  // At 1.9 s it is still fully visible, at 2.05 s it has risen by 100, and at 2.25 s it is gone,
  // which empties the Ref.
  Pass(1.9);
  EXPECT_FLOAT_EQ(first->node->opacity, 1);
  Pass(0.15);
  EXPECT_NEAR(first->contents->Position().y, y + 100, 1);
  Pass(0.2);
  EXPECT_FALSE(first);

  game.ShowToast("Second", 2);
  Pass(0.5);
  game.ShowToast("Third", 2);
  Pass(0.3);
  // The second toast had more than a second left, but the third has taken its place.
  EXPECT_EQ(game.GetPopups<Popup_Toast>().size(), 1u);
  EXPECT_EQ(TextOf(*game.GetPopup<Popup_Toast>(), "Text"), "Third");
}

TEST_F(Dialogs, CentreLabelsOpenAtOnceDriftUpwardsAndGo) {
  game.ShowToast("Raised", 2);
  for (int wave : {3, 4}) game.ShowCenterLabel("Wave " + std::to_string(wave));
  Pass(0.25);
  auto labels = game.GetPopups<Popup_CenterLabel>();
  // Unlike toasts, centre labels don't replace each other, and the open toast doesn't hold them
  // up.
  ASSERT_EQ(labels.size(), 2u);
  const float y = labels[0]->contents->Position().y;
  EXPECT_NEAR(y, -500 + 60, 2);
  Pass(1);
  // They rise by 15 in a second. At 2.15 s they are still there, at 2.5 s both have gone.
  EXPECT_NEAR(labels[0]->contents->Position().y, y + 15, 1);
  Pass(0.9);
  EXPECT_TRUE(labels[0]);
  Pass(0.35);
  EXPECT_FALSE(labels[0] || labels[1]);
}

TEST_F(Dialogs, MasksCoverAndUncover) {
  auto mask = game.ShowPopup<Popup_Mask>();
  // One second to cover and one to uncover: the mask is nearly opaque at 1.05 s and has removed
  // itself by 2.15 s.
  mask->Initialize(1, 1, 0);
  Pass(1.05);
  EXPECT_GT(mask->node->Find("Mask")->opacity, 0.9f);
  Pass(1.1);
  EXPECT_FALSE(mask);
}

TEST_F(Dialogs, LoadingIsOne) {
  SceneCanvas()->Add<Scene_Base>();
  game.ShowLoading("AlertServerConnecting");
  game.SetLoadingProgress(0.999f);
  auto loading = game.GetPopup<Popup_Loading>();
  // Cut off and not rounded, so that 100% isn't shown before the end.
  EXPECT_EQ(TextOf(*loading, "Progress"), "99%");
  game.ShowLoading("AlertServerDisconnected");
  // A second call while loading is open leaves the first text in place.
  EXPECT_EQ(TextOf(*loading, "Text"), "AlertServerConnecting");
  // The step back is used up by the loading screen, which stays open.
  EXPECT_TRUE(game.BackPopup());
  EXPECT_TRUE(game.IsLoading());
  game.HideLoading();
  EXPECT_FALSE(game.IsLoading());
  EXPECT_FALSE(game.BackPopup());
}

TEST_F(Dialogs, InputIsTrimmed) {
  auto input = game.ShowPopup<Popup_Input>();
  // U+3000 is the wide space of East Asian text and must be trimmed too; what is left is empty, so
  // OK neither answers nor closes.
  input->Initialize(nullptr, "Name?", " \u3000 ", [&](auto& text) { answers.push_back(text); });
  input->OnOK();
  EXPECT_TRUE(input->IsOpen());
  input->node->GetInChildren<TextInput>()->Set("  Wick of the night ");
  input->OnOK();
  EXPECT_THAT(answers, ElementsAre("Wick of the night"));
  EXPECT_FALSE(input->IsOpen());
}

TEST_F(Dialogs, CallsComeAtTheirTime) {
  // The server's clock is half a second ahead, so the rounds run at 1000.5, 1001.5 and so on.
  worldClock = {.ahead = 0.5};
  auto at = [&](int64_t time, const char* text) {
    untilAtCallbacks["shop"] = {time, [this, text] { answers.push_back(text); }};
  };
  at(1001, "replaced");
  at(1002, "first");
  // Sets a new call under another key while the calls are being run.
  untilAtCallbacks["again"] = {1002, [&] { at(1003, "from a call"); }};
  for (int second = 0; second < 6; second++) {
    answers.push_back(std::to_string(int(worldClock.ServerTime())));
    RunUntilAtCallbacks();
    Pass(1);
  }
  // A call for 1002 doesn't come at 1002.5 but at 1003.5, when its second is over. The one for
  // 1001 never comes, because a later one took its key.
  EXPECT_THAT(answers, ElementsAre("1000", "1001", "1002", "1003", "first", "1004", "from a call", "1005"));
}

// What comes before any text is downloaded speaks two languages by itself.
TEST_F(Dialogs, SystemNoticesSpeakForThemselves) {
  struct Case {
    SystemLanguage language;
    std::string update, store, closed;
  };
  for (auto& [language, update, store, closed] :
       {Case{SystemLanguage::Korean, "앱 업데이트가 필요합니다", "스토어로 이동", "점검 진행 안내"},
        {SystemLanguage::French, "App Update is Required", "Move to Store", "Server Under Maintenance"}}) {
    Preferences().SetInt("Popup_Language_Selected", int(language));
    // The language is remembered once it is known, so it has to be forgotten before the new
    // preference counts.
    PlatformManager::ClearLanguage();
    auto needed = game.ShowPopup("Popup_UpdateRequired");
    Pass(0.1);
    EXPECT_EQ(TextOf(*needed, "Desc"), update);
    EXPECT_EQ(needed->node->Find("Yes")->Find<Label>("Label")->Text(), store);
    game.BackPopup();  // there is no way back into the game
    EXPECT_TRUE(needed->IsOpen());
    needed->node->Find<Button>("No")->onClick();
    auto help = game.GetPopup<Popup_Alert>();
    ASSERT_TRUE(help);
    // The later sibling is drawn on top, and the help would be hidden behind the notice otherwise.
    EXPECT_GT(help->node->SiblingIndex(), needed->node->SiblingIndex());
    game.HideAllPopups();

    auto maintenance = game.ShowPopup<Popup_ServerInspection>();
    // 3,725 s are 1 hour, 2 minutes and 5 seconds; the notice gives the hours and minutes and
    // leaves out the seconds.
    maintenance->Initialize(uint32_t(Time().utc) + 3725);
    EXPECT_EQ(TextOf(*maintenance, "Title"), closed);
    EXPECT_THAT(TextOf(*maintenance, "Desc"), AllOf(HasSubstr("1"), HasSubstr("2"), Not(HasSubstr("5"))));
    maintenance->Hide();
  }
  Preferences().Delete("Popup_Language_Selected");
  PlatformManager::ClearLanguage();
}

TEST_F(Dialogs, TermsNeedBothToggles) {
  auto policy = game.ShowPopup<Popup_Policy>();
  auto& terms = *policy->node->Find<CustomToggle>("Terms");
  auto& privacy = *policy->node->Find<CustomToggle>("Privacy");
  auto& confirm = *policy->node->Find<Button>("Confirm");
  policy->Initialize(true);
  std::vector<bool> canConfirm = {confirm.IsInteractable()};
  for (auto [toggle, isOn] : {std::pair(&terms, true), {&privacy, true}, {&terms, false}}) {
    toggle->Set(isOn);
    canConfirm.push_back(confirm.IsInteractable());
  }
  // The first value is from before any toggle was set. Taking back one consent must lock the
  // button again.
  EXPECT_THAT(canConfirm, ElementsAre(false, false, true, false));

  policy->Initialize(false);  // only to be read
  // Both toggles are on and can't be touched, so the button does no more than close the popup.
  EXPECT_TRUE(terms.IsOn() && privacy.IsOn() && confirm.IsInteractable());
  EXPECT_FALSE(terms.node->touchable);
  policy->OnOK();
  EXPECT_FALSE(game.GetPopup<Popup_Policy>());
}

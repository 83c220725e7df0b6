/*
 * Opens sample popups, toasts and loading screens by name, so that each can be looked at with
 * awkward contents. Show looks the name up in a table of small functions and calls the one it
 * finds with the page as owner and the GameManager. Most samples are fixed calls with made-up
 * texts, and the questions share one answer function that reports the choice in a toast. Apart
 * from that, starting the page runs a routine that waits for the data tables and then sets the
 * countdowns that stand on the page itself.
 */
#include <map>

#include "data/LoadData.h"
#include "engine/frame/Routine.h"
#include "features/closet/Closet.h"
#include "game/gallery/GalleryPage.h"
#include "net/messages/notices.pb.h"
#include "shell/GameManager.h"
#include "shell/login/Popup_Policy.h"
#include "shell/login/Popup_ServerInspection.h"
#include "ui/popups/Popup_CenterLabel.h"
#include "ui/popups/Popup_CenterToast.h"
#include "ui/popups/Popup_Input.h"
#include "ui/popups/Popup_Mask.h"
#include "ui/popups/Popup_Text.h"
#include "ui/texts/TextTimeLeft.h"
#include "ui/texts/TextTimer.h"

// The page that opens every dialog with samples, each with the longest texts that it must bear.
class Gallery_Dialogs : public GalleryPage {
  FIELDS(GalleryPage)
  ACTIONS(Show)

  void Show(std::string_view sample);

  void Started() override;

 private:
  Routine Load();
};
REGISTER(Gallery_Dialogs)

using Sample = void (*)(Component* owner, GameManager& game);

// The pieces are joined into one string without a line break, so a popup has to wrap it by itself.
constexpr const char* longText =
    "The tea house closes at midnight, and whoever is still inside pays for the lamps. What you carry is kept, what "
    "you "
    "have ordered is not. The cook asks you to tell her early, so that nothing burns.";

// The first copy is there before the loop and the counter goes down before it is tested, so times
// is the total: 8 gives the first copy and seven more, with an empty line between them. Zero or
// less still gives one copy.
static std::string Repeated(const std::string& text, int times) {
  std::string all = text;
  while (--times > 0) all += "\n\n" + text;
  return all;
}

// Any answer other than OK counts as a refusal.
static void Answer(int answer) { GameManager::Get().ShowToast(answer == UIPopup::OK ? "Yes, then" : "Rather not"); }

// The transparent std::less<> lets Show search with a string_view without building a std::string.
// Sample is a plain function pointer, so these lambdas can capture nothing: what they need comes
// in as owner and game, or through GameManager::Get() in callbacks that run later.
const std::map<std::string, Sample, std::less<>> samples = {
    {"message", [](Component*, GameManager& game) { game.ShowAlert("The tea is ready."); }},
    {"long message", [](Component*, GameManager& game) { game.ShowAlert(longText); }},
    {"question",
     [](Component* owner, GameManager& game) {
       game.ShowAlert(owner, AlertType::YES_NO, "Leave the field? What you carry is kept.", Answer);
     }},
    {"countdown",
     [](Component* owner, GameManager& game) {
       game.ShowAlert(owner, AlertType::YES_NO, "Wick invites you to a duel.", Answer, {.timer = 5});
     }},
    {"price",
     [](Component* owner, GameManager& game) {
       game.ShowAlert(owner, AlertType::YES_BUY_NO, "Light the great lantern for everybody?", Answer,
                      {.price = 12'408'350});
     }},
    {"shop",
     [](Component* owner, GameManager& game) {
       game.ShowAlert(owner, AlertType::YES_SHOP_NO, "There are not enough rubies.", Answer);
     }},
    {"sections",
     [](Component*, GameManager& game) {
       std::vector<Popup_Alert::Section> sections;
       // Each of the four sections carries the whole long text, so that there is far more than the
       // four lines set below.
       for (const char* title : {"By day", "At dusk", "By night", "In the rain"}) sections.push_back({title, longText});
       game.ShowAlert("")->SetTitle("House rules").SetDescriptions(sections).SetDescScrollEnableLineCount(4);
     }},
    {"toast", [](Component*, GameManager& game) { game.ShowToast("The tea is ready", 2); }},
    {"long toast", [](Component*, GameManager& game) { game.ShowToast(longText, 2); }},
    {"label", [](Component*, GameManager& game) { game.ShowCenterLabel("The lantern moth wakes"); }},
    {"event label",  // not by ShowCenterLabel, which keeps events from those who are still in the tutorial
     [](Component*, GameManager& game) {
       game.ShowPopup<Popup_CenterLabel>()->Initialize("The festival of paper begins", true);
     }},
    {"gift",
     [](Component*, GameManager& game) {
       // The popup takes the server's message itself, so one is filled in by hand here.
       network::ShowCenterToast given;
       given.set_icon_id(1);
       given.set_text("Wick of the long night has brought something for the clan");
       given.set_add_clan_money(1200);
       game.ShowPopup<Popup_CenterToast>()->Initialize(given);
     }},
    {"loading",
     [](Component* owner, GameManager& game) {
       game.ShowLoading("Loading");
       game.SetLoadingProgress(0.42f);
       // Nothing else in this sample takes the loading screen away, and its progress stays at
       // 0.42.
       After(owner, 2, [] { GameManager::Get().HideLoading(); });
     }},
    {"colour", [](Component*, GameManager&) { ShowColorPicker("Popup_ChangeColor", [](Color) { return true; }); }},
    {"input",
     [](Component* owner, GameManager& game) {
       // The typed text goes through EscapeTags before the toast, so that a tag in it is shown as
       // typed and not read as markup.
       game.ShowPopup<Popup_Input>()->Initialize(
           owner, "What shall the clan be called?", "",
           [](const std::string& text) { GameManager::Get().ShowToast(EscapeTags(text)); }, {.maxLength = 11});
     }},
    {"help",
     [](Component*, GameManager& game) {
       // Titles and texts belong together by position, so both lists need the same length. The
       // second text is eight times as long as the first.
       game.ShowPopup<Popup_Text>()->Initialize("House rules", {"Tea", "Lamps", "Guests"},
                                                {longText, Repeated(longText, 8), "Be kind."});
     }},
    {"language", [](Component*, GameManager& game) { game.ShowPopup("Popup_Language"); }},
    {"mask", [](Component*, GameManager& game) { game.ShowPopup<Popup_Mask>()->Initialize(0.6f, 0.6f, 0); }},
    {"terms", [](Component*, GameManager& game) { game.ShowPopup<Popup_Policy>()->Initialize(false); }},
    {"delete account", [](Component*, GameManager& game) { game.ShowPopup("Popup_DeleteAccount"); }},
    // These two end the program.
    {"update", [](Component*, GameManager& game) { game.ShowPopup("Popup_UpdateRequired"); }},
    {"maintenance",
     [](Component*, GameManager& game) {
       // 3725 seconds are 1 hour, 2 minutes and 5 seconds, so hours, minutes and seconds all have
       // something to show.
       game.ShowPopup<Popup_ServerInspection>()->Initialize(uint32_t(Time().utc) + 3725);
     }},
};

void Gallery_Dialogs::Started() { Run(Load()); }

Routine Gallery_Dialogs::Load() {
  // The clock is read after this wait, so the time spent on loading is not taken off the
  // countdowns.
  co_await LoadData();
  for (auto* left : node->AllInChildren<TextTimeLeft>())
    left->SetTargetTimeAt({edgeClock, edgeClock.ServerTime() + 3725});
  // 150 seconds are two and a half minutes. The target comes with the clock that it was reckoned
  // on, so both must be the same one.
  for (auto* timer : node->AllInChildren<TextTimer>())
    timer->SetTargetTimeAt({edgeClock, edgeClock.ServerTime() + 150});
}

// The name must match a key exactly, capitals included. An unknown one does nothing.
void Gallery_Dialogs::Show(std::string_view sample) {
  auto found = samples.find(sample);
  if (found != samples.end()) found->second(this, GameManager::Get());
}

// The focus hunt: its button on the field, and the screen that switches it.
#include "core/ItemIDs.h"
#include "core/TimeTexts.h"
#include "data/GameData.h"
#include "data/ItemType.h"
#include "data/ResourceItem.h"
#include "engine/controls/CustomToggle.h"
#include "engine/elements/Bar.h"
#include "lobby/FocusHunt.h"
#include "net/AchIDs.h"
#include "net/Client.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "prefs/GameSettings.h"
#include "rules/Maps.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/player/ProgressReports.h"
#include "ui/controls/AnimatedButton.h"
#include "world/Room.h"

namespace {

GamePrefs<double> toggleAvailableAt("Popup_FocusHunt_ToggleAvailableAt", 0, {.autoSave = true, .eachChain = true});

bool IsFocused() { return Room::Get() && Room::Get()->MyTRoomPlayer().game().focus_hunt_timer_started_at() != 0; }
bool MayFocusOn(const ResourceMap* map) { return map && AllowsFocusHunt(*map); }
int SecondsOfADay() { return FocusSecondsADay(*MyPlayer::Get()->GetOrCreateItem(ItemIDs::FOCUS_HUNT_TIME_HISTORY)); }

// What both show. It changes by pushes, with each second and at midnight, so they ask for it every frame.
struct FocusState {
  bool isOn = false;
  int seconds = -1;

  bool Update() {
    if (!MyPlayer::Get()) return false;
    const FocusState now{IsFocused(), std::max(GetRemainFocusHuntSecond(), 0)};
    return std::exchange(*this, now) != now;
  }
  bool operator==(const FocusState&) const = default;
};

}  // namespace

class Panel_FocusHunt : public EventBehaviour {
  FIELDS(EventBehaviour, panelOn, txtTime)
 public:
  void Update() override {
    if (!state.Update()) return;
    panelOn->SetActive(state.isOn);
    txtTime->SetText(Utility::BeautyTimeMMSS(state.seconds, 1));
  }

 private:
  Ref<Node> panelOn;
  Ref<Label> txtTime;
  FocusState state;
};
REGISTER(Panel_FocusHunt)

class Popup_FocusHunt : public UIPopup {
  FIELDS(UIPopup, txtTime, txtPremium, sliderTime, goGlow, btEnable, btDisable, toggleAFKAutoMove)
  ACTIONS(OnToggle)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED)
 public:
  void Started() override {
    UIPopup::Started();
    if (!MyPlayer::Get()->IsAchievementCompletedOrGotReward(AchIDs::FIRST_TOUCH_FOCUS_HUNT))
      ReportProgress(AchIDs::FIRST_TOUCH_FOCUS_HUNT);
    toggleAFKAutoMove->SetIsOnWithoutNotify(gameSettings.afkAutoMove.Get());
    toggleAFKAutoMove->onValueChanged.Set(this, [](bool isOn) { gameSettings.afkAutoMove.Set(isOn); });
  }

  void Update() override {
    if (state.Update()) Refresh();
  }

  void Refresh() override {
    state.Update();
    auto isPass = [](const ItemPtr& item) {
      return GetData(*item)->type == ItemType::BONUS && GetItemCount(*item) > 0;
    };
    const bool hasPass = std::ranges::any_of(MyPlayer::Get()->GetItemsByTag(Tag::BONUS_FOCUS_HUNT_MINUTES), isPass);
    txtPremium->SetText(hasPass ? L("Popup_FocusHunt_Premium_Enabled") : L("Popup_FocusHunt_Premium_Disabled"));
    txtTime->SetText(Utility::BeautyTimeMMSS(state.seconds, 1) + " / " + Utility::BeautyTimeMMSS(SecondsOfADay(), 1));
    sliderTime->Set(Ratio(float(state.seconds), SecondsOfADay()));
    goGlow->SetActive(state.isOn);
    btEnable->node->SetActive(!state.isOn);
    btEnable->SetInteractable(state.seconds > 0);
    btDisable->node->SetActive(state.isOn);
  }

 private:
  // A time further ahead than the delay comes from a clock that was turned back, and does not count.
  void OnToggle() {
    GameManager& game = GameManager::Get();
    if (!MayFocusOn(playState.map)) return game.ShowToast(L("Popup_FocusHunt_Alert"));
    const double delay = GameData::Get().GetFloat("FocusHuntToggleDelaySecond", 0), now = Utility::GetSystemTime();
    if (const double wait = toggleAvailableAt.Get() - now; wait > 0 && wait <= delay) {
      const int seconds = int(std::ceil(wait));
      if (seconds > delay) return;
      return game.ShowToast(state.isOn ? L("Popup_FocusHunt_Disable_F", seconds)
                                       : L("Popup_FocusHunt_Enable_F", seconds));
    }
    toggleAvailableAt.Set(now + delay);
    game.ShowToast(state.isOn ? L("Popup_FocusHunt_Disabled") : L("Popup_FocusHunt_Enabled"));
    network::UseEdgeCashItem request;
    request.set_data_id(ItemIDs::FOCUS_HUNT_TIME_HISTORY);
    EdgeClient::Get().SendPacket(request);
    Hide();
  }

  Ref<Label> txtTime, txtPremium;
  Ref<Bar> sliderTime;
  Ref<Node> goGlow;
  Ref<AnimatedButton> btEnable, btDisable;
  Ref<CustomToggle> toggleAFKAutoMove;
  FocusState state;
};
REGISTER(Popup_FocusHunt)

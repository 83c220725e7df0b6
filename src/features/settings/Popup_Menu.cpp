// The settings. Two parts of its last page look after themselves: Panel_Login and Panel_Wallet.
#include "core/ItemIDs.h"
#include "core/RoomMode.h"
#include "data/GameData.h"
#include "data/ResourceAchievement.h"
#include "engine/controls/CustomDropdown.h"
#include "engine/controls/Slider.h"
#include "engine/frame/Routine.h"
#include "features/settings/Addresses.h"
#include "features/shop/PurchaseManager.h"
#include "features/shop/Shop.h"
#include "lobby/display/LobbyHud.h"
#include "net/AchIDs.h"
#include "net/messages/account.pb.h"
#include "platform/InAppReviewManager.h"
#include "platform/PlatformManager.h"
#include "prefs/GameSettings.h"
#include "rules/ItemParams.h"
#include "shell/GameManager.h"
#include "shell/login/Popup_Policy.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/ProgressReports.h"
#include "ui/popups/Popup_Input.h"
#include "world/Popup_PlayerDead.h"
#include "world/Room.h"

// A setting that lies outside of what the control allows becomes the nearest that it does.
template <class T>
static void Bind(Component* owner, ValueControl<T>& control, GamePrefs<T>& setting) {
  // The control takes the stored value first, and then the setting takes back what the control has
  // made of it. A stored 1.4 on a control that ends at 1 leaves both at 1. Being silent, this
  // calls no listener.
  control.SetSilently(setting.Get());
  setting.Set(control.Value());
  // The setting is held by address and must outlive the control, as the global game settings do.
  control.onValueChanged.Add(owner, [setting = &setting](T value) { setting->Set(value); });
}

class Popup_Menu : public UIPopup {
  FIELDS(UIPopup, sliderBGM, sliderFX, sliderFOV, sliderSkillTransparency, toggleTopBadge, toggleBottomBadge,
         togglePush, toggleInvitation, toggleFollow, toggleChatAlarm, toggleClanChatAlarm, dropdownDamageSkinMode,
         toggleLandscapeOrientation, toggleEmotionAvailable, toggleHideAllySkillPrefabs, toggleAutoUseReviveTicket,
         btFacebookLike, btInstagram, btCafe, btCoupon)
  ACTIONS(OnLanguage, OnPolicy, OnDeleteAccount, OnReview, OnRestore, OnExitGame, OnLeaveRoom, OnFacebookLike,
          OnInstagram, OnWebpage, OnDiscord, OnCafe, OnCoupon, OnEmail)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED, MY_PLAYER_ITEM_UPDATED)
 public:
  void Created() override {
    UIPopup::Created();
    BindSliders();
    BindToggles();
    BindDamageSkinMode();
    // What is bound above lives on the device and works without a player. What follows reads the
    // player's data.
    if (!MyPlayer::Get()) return;
    BindServerToggles();
    ShowCoupon();
  }

  void Refresh() override {
    // A redraw may come when the player has gone. The menu then closes, since the pages below
    // depend on one.
    if (!MyPlayer::Get()) return Hide();
    ShowReviveTickets();
    ShowPages();
  }

  void SetFacebookGotReward(bool isFacebookGotReward) {
    const ResourceAchievement* like = ResourceAchievement::Get(AchIDs::FACEBOOK_LIKE);
    // The reward is promised only if the achievement exists, gives something and has not been
    // collected. The first item is read only when this holds, so neither a null nor an empty list
    // is touched.
    const bool hasReward = like && !like->addItems.empty() && !isFacebookGotReward;
    btFacebookLike->node->Find<Label>("Label")->SetText(
        hasReward ? L("Popup_Menu_FacebookLike", like->addItems[0].count) : L("Popup_Menu_FacebookLike_GotReward"));
  }

 private:
  void BindSliders() {
    // The range comes before the value. With a minimum of 0.2, a stored 0.1 is then raised to 0.2
    // and written back by OnSliderUpdated below.
    sliderSkillTransparency->SetRange(GameData::Get().GetFloat("SkillTransparencyMinValue", 0), 1);
    for (auto& [slider, setting] : Sliders()) {
      // This has to be silent: OnSliderUpdated stores all the sliders, so a call in the middle of
      // the loop would overwrite settings whose sliders have not been filled yet.
      slider->SetSilently(setting->Get());
      slider->onValueChanged.Add(this, [this](float) { OnSliderUpdated(); });
    }
    OnSliderUpdated();
    sliderFOV->pressed.Add(this, [this] { OnFOVSliderDrag(false); });
    sliderFOV->released.Add(this, [this] { OnFOVSliderDrag(true); });
  }

  // Loading and storing both walk through this list, so a further slider of this kind needs only a
  // pair here.
  std::vector<std::pair<Slider*, GamePrefs<float>*>> Sliders() const {
    return {{sliderBGM.Get(), &gameSettings.bgmVolume},
            {sliderFX.Get(), &gameSettings.fxVolume},
            {sliderFOV.Get(), &gameSettings.FOV},
            {sliderSkillTransparency.Get(), &gameSettings.skillTransparency}};
  }

  void OnSliderUpdated() {
    // Whichever slider moved, all are stored. The others just write the value that they already
    // had.
    for (auto& [slider, setting] : Sliders()) setting->Set(slider->Value());
  }

  void BindToggles() {
    Bind(this, *toggleTopBadge, gameSettings.topBadge);
    Bind(this, *toggleBottomBadge, gameSettings.bottomBadge);
    Bind(this, *toggleChatAlarm, gameSettings.chatAlarm);
    Bind(this, *toggleClanChatAlarm, gameSettings.clanChatAlarm);
    Bind(this, *toggleLandscapeOrientation, gameSettings.landscapeOrientation);
    Bind(this, *toggleEmotionAvailable, gameSettings.emotionAvailable);
    Bind(this, *toggleHideAllySkillPrefabs, gameSettings.hideAllySkillPrefabs);
    Bind(this, *toggleAutoUseReviveTicket, Popup_PlayerDead::autoUseReviveTicket);
    // Comes in addition to the listener from Bind. As the toggle was loaded silently, opening the
    // menu with landscape on asks nothing, and neither does turning it off.
    toggleLandscapeOrientation->onValueChanged.Add(this, [this](bool isOn) {
      if (isOn) AskToKeepLandscape();
    });
  }

  void BindServerToggles() {
    const network::TPlayerPublic& known = MyPlayer::Get()->Public();
    for (auto [toggle, isOn] : {std::pair(togglePush, known.push_enabled()),
                                {toggleInvitation, known.allow_invite()},
                                {toggleFollow, known.allow_follow()}}) {
      // Without notice, since filling in what the server already knows would otherwise send it
      // straight back.
      toggle->SetIsOnWithoutNotify(isOn);
      toggle->onValueChanged.Add(this, [this](bool) { UpdatePlayerSettings(); });
    }
  }

  void BindDamageSkinMode() {
    constexpr int modes = 4;
    std::vector<CustomDropdown::Option> options(modes);
    for (int mode = 0; mode < modes; mode++)
      options[mode].text = L("Popup_Menu_DamageSkinMode_" + std::to_string(mode));
    // The options must be there before Bind, which stores what the control allows. A stored mode
    // of 3 could not be kept by an empty list.
    dropdownDamageSkinMode->SetOptions(std::move(options));
    Bind(this, *dropdownDamageSkinMode, gameSettings.damageSkinMode);
  }

  // Without those that cost an advert.
  void ShowReviveTickets() {
    const ResourceItem* ticket = ResourceItem::Get(ItemIDs::TICKET_REVIVE);
    // With 5 tickets owned and 2 of them for adverts, 3 are shown. The lower limit of 0 keeps the
    // count from going negative, and without ticket data nothing is taken off.
    const int count = std::max(Popup_PlayerDead::OwnedTickets() - (ticket ? TicketsForAdverts(*ticket) : 0), 0);
    toggleAutoUseReviveTicket->node->Parent()->Find<Label>("Text")->SetText(L("Popup_Menu_AutoUseReviveTicket") + " (" +
                                                                            L("CurrentCount_F", count) + ")");
  }

  void ShowPages() {
    const std::string instagram = L("InstagramURL");
    // Exactly one of these two buttons is shown, depending on the language.
    btCafe->node->SetActive(IsKorean());
    btFacebookLike->node->SetActive(!IsKorean());
    // A text that equals its own key counts as missing, just like an empty one, and hides the
    // button.
    btInstagram->node->SetActive(!instagram.empty() && instagram != "InstagramURL");
    SetFacebookGotReward(MyPlayer::Get()->IsAchievementGotReward(AchIDs::FACEBOOK_LIKE));
  }

  void ShowCoupon() {
    const int level = GameData::Get().GetInt("UseCouponMinLevel", 0);
    // A level equal to the minimum is enough. The toast names the level that is required.
    btCoupon->GetInteractor()
        .Update(this, MyPlayer::Get()->Level() >= level,
                [level] { Utility::ToToast("Popup_Menu_Alert_Coupon", level); })
        .Apply();
  }

  void OnFOVSliderDrag(bool release) { node->opacity = release ? 1 : 0; }  // so that the player sees what it does

  // Who can no longer reach the buttons only has to wait, also when the question goes with its scene.
  void AskToKeepLandscape() {
    constexpr float seconds = 5;
    // Shared by the alert and the delayed call below, so that only the first answer has an effect.
    auto isAsked = std::make_shared<bool>(true);
    // Holds no pointer to the menu, which may be gone when the delayed call comes. The setting is
    // reset in any case, the toggle only if it still exists.
    auto answered = [isAsked, toggle = toggleLandscapeOrientation](int answer) {
      // The flag is cleared before the answer is looked at. After a yes at 2 seconds, the NO that
      // follows at 6 finds it false and changes nothing.
      if (!std::exchange(*isAsked, false) || answer == OK) return;
      gameSettings.landscapeOrientation.Set(false);
      if (toggle) toggle->SetIsOnWithoutNotify(false);
    };
    GameManager::Get().ShowAlert(this, AlertType::YES_NO, L("Popup_Menu_AlertKeepSettings"), answered,
                                 {.timer = seconds});
    // It runs on the platform manager and so outlives the menu. The extra second lets the alert's
    // own timer of 5 seconds answer first.
    After(&PlatformManager::Get(), seconds + 1, [answered] { answered(NO); });
  }

  void UpdatePlayerSettings() {
    // On is sent as 2 and off as 1, so that neither is 0, the default of a number in a message.
    auto state = [](const Ref<CustomToggle>& toggle) { return toggle->IsOn() ? 2 : 1; };
    network::UpdatePlayerSettings settings;
    // All three go out together, each as its toggle now stands, even if only one was changed.
    settings.set_push_enabled(state(togglePush));
    settings.set_allow_invite(state(toggleInvitation));
    settings.set_allow_follow(state(toggleFollow));
    SendPacket(settings);
  }

  void OnLanguage() { ShowPopup("Popup_Language"); }
  void OnPolicy() { GameManager::Get().ShowPopup<Popup_Policy>()->Initialize(false); }
  void OnDeleteAccount() { ShowPopup("Popup_DeleteAccount"); }
  void OnReview() { InAppReviewManager::Request(true); }
  void OnRestore() { PurchaseManager::Get().Restore(); }
  void OnExitGame() { GameManager::Get().AppQuit(); }

  void OnLeaveRoom() {
    // Leaving is offered only in a room where play is going on. Otherwise the press has no effect
    // and makes no click.
    if (!Room::Get() || Room::Get()->State() != RoomState::PLAYING) return;
    PlayClick();
    Hide();
    LobbyHud::Get()->AskToLeave(L("Alert_LeaveRoom"), [] {
      // Asked again, because the room may have closed while the question was open.
      if (Room::Get()) Room::Get()->LeaveRoom();
    });
  }

  void OnFacebookLike() { Visit("FacebookURL", AchIDs::FACEBOOK_LIKE); }
  void OnInstagram() { Visit("InstagramURL", AchIDs::VISIT_INSTAGRAM); }
  // The achievement is passed on only if the data has it. With 0 the page still opens, but nothing
  // is reported.
  void OnWebpage() { Visit("RozurURL", ResourceAchievement::Get(AchIDs::VISIT_ROZUR) ? AchIDs::VISIT_ROZUR : 0); }
  void OnDiscord() { Visit("DiscordURL"); }
  void OnCafe() { Visit("CafeURL"); }

  static void Visit(std::string_view addressKey, int achievementID = 0) {
    PlatformManager::OpenURL(L(addressKey));
    // Progress is reported only for a valid ID whose reward has not been collected, so later
    // visits just open the page.
    if (achievementID > 0 && !MyPlayer::Get()->IsAchievementGotReward(achievementID)) ReportProgress(achievementID);
  }

  void OnCoupon() {
    // The input stays open after a code has been entered, as autoHide is off.
    GameManager::Get().ShowPopup<Popup_Input>()->Initialize(this, L("Popup_Menu_CouponInput"), "",
                                                            [](const std::string& code) { Coupon(code).UseCoupon(); },
                                                            {.autoHide = false});
  }

  void OnEmail() { PlatformManager::OpenURL(SupportMailLink(MyPlayer::Get()->ID())); }

  Ref<Slider> sliderBGM, sliderFX, sliderFOV, sliderSkillTransparency;
  Ref<CustomToggle> toggleTopBadge, toggleBottomBadge, togglePush, toggleInvitation, toggleFollow, toggleChatAlarm,
      toggleClanChatAlarm, toggleLandscapeOrientation, toggleEmotionAvailable, toggleHideAllySkillPrefabs,
      toggleAutoUseReviveTicket;
  Ref<CustomDropdown> dropdownDamageSkinMode;
  Ref<AnimatedButton> btFacebookLike, btInstagram, btCafe, btCoupon;
};
REGISTER(Popup_Menu)

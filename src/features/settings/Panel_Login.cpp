// Links the character to the player's account at a provider, so that it is found again on any device.
#include "core/Collections.h"
#include "core/Constants.h"
#include "core/Parse.h"
#include "data/packs/AssetBundleManager.h"
#include "engine/storage/PreferenceStore.h"
#include "net/Client.h"
#include "net/StatusCode.h"
#include "net/messages/account.pb.h"
#include "platform/PlatformManager.h"
#include "platform/SignIn.h"
#include "shell/AfterLogin.h"
#include "shell/Ask.h"
#include "shell/login/Popup_SelectChain.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/Connections.h"
#include "ui/controls/AnimatedButton.h"
#include "world/OnceInField.h"

// Both ways to keep a sign-in, HandleLinked and SwitchAccount, pass through here, so that name,
// type and user ID are stored together.
static void Remember(LoginType type, const SignInResult& who) {
  Preferences().SetText(Constants::Key::SNS_NAME, who.name);
  StoreAccount(type, who.userID);
}

// The next start signs in to the character that this account has already, here or on another chain.
static void SwitchAccount(LoginType type, const SignInResult& who, const std::vector<std::string>& names) {
  PlatformManager::LogEvent("Social_Auth_ReConnect_Success", {{"Login_Type", int(type)}});
  // Chain IDs start at 1 and the list at 0, so chain 1 is looked up at index 0. An empty name
  // means that the account has no character there.
  auto hasOne = [&](int chain) { return !Utility::GetSafe(names, chain - 1).empty(); };
  int chain = selectedChainID.Get();
  // The selected chain wins if it has a character, else the lowest one that has. With names {"",
  // "Ann", "Bo"} and chain 1 selected, other = 2 sets chain to 2, and the loop ends before it gets
  // to 3. Without a single name the chain stays as it was.
  for (int other = 1; !hasOne(chain) && other <= int(names.size()); other++) {
    if (hasOne(other)) chain = other;
  }
  // What is stored is cleared before the chain and the account are written, since the clearing
  // would otherwise take them along. The old chain has been read into a local above.
  Preferences().DeleteAll(AssetBundleRef::hashKey);
  GamePrefs<>::ClearAll();
  selectedChainID.Set(chain);
  Remember(type, who);
  GameManager::Get().AppQuit();
}

class Panel_Login : public Component {
  FIELDS(Component, btFacebook, btGoogle, btApple)
 public:
  void Created() override { SetLoginButton(); }

 private:
  void SetLoginButton() {
    const LoginType stored = StoredLoginType();
    for (auto [button, type, key] : {std::tuple(btFacebook, LoginType::FACEBOOK, "Scene_Login_Facebook"),
                                     {btGoogle, LoginType::GOOGLE_PLAY, "Scene_Login_GooglePlay"},
                                     {btApple, LoginType::APPLE, "Scene_Login_Apple"}}) {
      // Apple gives way wherever Google Play can be used: with both available, only the latter's
      // button is shown.
      button->node->SetActive(HasSignIn(type) && (type != LoginType::APPLE || !HasSignIn(LoginType::GOOGLE_PLAY)));
      // The account in use stays visible but cannot be pressed, and its label says that it is
      // linked.
      button->SetInteractable(type != stored);
      button->node->Find<Label>("Label")->SetText(L(type == stored ? "Popup_Menu_Logined" : key));
      button->SetOnClick(this, [this, type] { Login(type); });
    }
  }

  void Login(LoginType type) {
    // The old value is read and the flag set in one step: a first click reads false and goes on, a
    // second one reads true and does nothing.
    if (std::exchange(isLogining, true)) return;
    GameManager::Get().ShowLoading();
    // The ID is copied at the time of the click, to be compared with the one that plays when the
    // provider has answered.
    SignIn(this, type, [this, type, playerID = MyPlayer::Get()->ID()](SignInResult who) {
      GameManager::Get().HideLoading();
      if (type == LoginType::APPLE) who.name.clear();  // nobody is known by name there
      const bool isSignedIn = !who.userID.empty();
      // An answer may hold a user ID and an error at once. Only an ID without an error goes on to
      // the link.
      if (isSignedIn && who.error.empty()) {
        // The wait may outlast the settings, so Keep(this) travels with the closure that uses the
        // panel.
        return OnceBackInField([=, this, memory = Keep(this)] {
          if (MyPlayer::Get()->ID() == playerID) HandleConnected(type, who);  // and not who has signed in meanwhile
        });
      }
      // The provider's own error text is passed on for Facebook alone. The empty text given here
      // makes the alert fall back on a general one.
      if (type != LoginType::FACEBOOK) return HandleSocialLoginFail(type, "");
      if (!isSignedIn) SignOut(type);
      HandleSocialLoginFail(type, isSignedIn ? Utility::Trim(who.error) : "");
    });
  }

  // The attempt ends here, so the flag is cleared before the alert and the buttons work again.
  // Google Play has a fixed text whatever the error is; for the others an empty error selects the
  // general one.
  void HandleSocialLoginFail(LoginType type, std::string_view error) {
    isLogining = false;
    PlatformManager::LogEvent("Auth_Fail", {{"Login_Type", int(type)}, {"Error", std::string(error)}});
    GameManager::Get().ShowAlert(type == LoginType::GOOGLE_PLAY ? L("Scene_Login_GooglePlayFailed")
                                 : error.empty()                ? L("Popup_Menu_Social_Login_Fail")
                                                                : std::string(error));
  }

  void HandleConnected(LoginType type, const SignInResult& who) {
    PlatformManager::LogEvent("Social_Auth_Success", {{"Login_Type", int(type)}});
    network::ConnectSocial request;
    request.set_sns_id(who.userID);
    request.set_sns_name(who.name);
    // The account is copied into the closure, since the reference may be gone when the server
    // replies.
    auto reply = [this, type, who](const network::ConnectSocial::Result& result) {
      // This status is tested before the others because it leads to a question instead of an
      // error. The flag stays set while the question is open, so no second attempt can start
      // beside it.
      if (result.status() == StatusCode::ALREADY_CONNECTED_SNS_ID_F) return OfferOtherAccount(type, who);
      if (StatusCode::IsSuccess(result.status())) return HandleLinked(type, who);
      isLogining = false;
      PlatformManager::LogEvent("Social_Auth_Success_Fail", {{"Error", result.message()}});
      GameManager::Get().HandleCommonStatus(result);
    };
    // With a handler of its own the request must both free the buttons and show the failure
    // itself.
    auto failed = [this](int status) {
      isLogining = false;
      clientHooks.showFailure(status);
    };
    // Not by Ask, since one of the refusals is a question to the player.
    WorldClient::Get().SendPacket(this, request, reply, {.failed = failed, .withLoading = true});
  }

  // No second link is made until the settings are opened anew.
  void HandleLinked(LoginType type, const SignInResult& who) {
    PlatformManager::LogEvent("Social_Auth_Connect_Success", {{"Login_Type", int(type)}});
    // Must be read before Remember overwrites the stored type. Read afterwards, it would already
    // name the new provider and the guest would never be forgotten.
    const bool wasGuest = StoredLoginType() == LoginType::GUEST;
    Remember(type, who);
    if (wasGuest) ForgetGuest();
    Connections::Get().accountID = who.userID;
    LoginEdgeQuick();    // from its first use on, the one before no longer leads to this character
    AfterLogin::Call();  // friends and chats belong to a sign-in
    GameManager::Get().ShowAlert(L("Popup_Menu_Social_Login_Success"));
    gameEvents.DispatchEvent(GameEventType::MY_PLAYER_UPDATED);
    // The steps above concern the whole game and are taken even if the panel has gone. Only the
    // buttons need it alive.
    if (Alive()) SetLoginButton();
  }

  void OfferOtherAccount(LoginType type, const SignInResult& who) {
    // Captures no panel, as SwitchAccount works without one. The flag needs no clearing on this
    // path, which ends with the game quitting.
    auto change = [type, who](const network::GetPlayerName::Result& found) {
      SwitchAccount(type, who, {found.names().begin(), found.names().end()});
    };
    auto failed = [this, memory = Keep(this)] { isLogining = false; };
    Ask("Popup_Login_Social_Already_Exist", [=, this] {
      const bool isGuest = StoredLoginType() == LoginType::GUEST;  // nothing leads back to such a character
      Ask(isGuest ? "Popup_Login_Social_Already_Exist_Guest" : "Popup_Login_Social_Already_Exist_Confirm", [=] {
        Load(nullptr, CharactersOf(who.userID), change, {.failed = failed});  // the settings may be gone
      });
    });
  }

  // A no ends the attempt
  void Ask(const char* questionKey, std::function<void()> yes) {
    GameManager::Get().ShowAlert(this, AlertType::YES_NO, L(questionKey), [this, yes](int answer) {
      if (answer == UIPopup::OK) return yes();
      isLogining = false;
    });
  }

  Ref<AnimatedButton> btFacebook, btGoogle, btApple;
  // Set from the click until the attempt has failed or been declined. It belongs to the panel, so
  // a new one starts with false.
  bool isLogining = false;
};
REGISTER(Panel_Login)

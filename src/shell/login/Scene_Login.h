#pragma once
#include "engine/controls/Button.h"
#include "engine/elements/Bar.h"
#include "engine/elements/Label.h"
#include "engine/frame/Routine.h"
#include "platform/SignIn.h"
#include "shell/scenes/Scene_Base.h"

// The first scene, and the one to which every failure leads that the game cannot mend by itself. It brings the content
// up to date, connects to the world server and signs the player in; the edge server's answer then leads to the lobby.
class Scene_Login final : public Scene_Base {
  FIELDS(Scene_Base, txtDetails, sliderProgress, panelLogin, panelServer, btServer, txtServer, btConnect, txtConnect,
         lights)
  ACTIONS(Login, LoginAsGuest)
 public:
  void Login(int loginType);  // a LoginType; asks its provider, unless the device remembers the account
  void LoginAsGuest();        // the same after a question
  void OnRetry();             // the player chooses anew how to sign in

  bool OnBack() override;
  void HandleEvent(const GameEvent& event) override;
  void LoggedIn(const network::LoginResult& result) override;
  void Created() override;
  void Started() override;
  void Update() override;
  void LateUpdate() override;

 private:
  // --- Start-up
  Routine StartUp();
  Routine DownloadAndLoad();
  void WaitAndLogin();  // the player signs in, or is signed in again
  void ShowProgress(std::string_view text, float done);

  // --- The connection to the world server, until the player signs in
  void ConnectClient();
  void SayHello();
  void CheckVersion(int oldest);
  void HandleConnectFailed();

  // --- Signing in
  void ShowPanelLogin(bool visible);
  void SelectFirstChain();
  void HandleSignIn(const SignInResult& result);
  void ConnectNow(LoginType type, const std::string& account);
  Routine LoginWhenConnected();
  void Reload(std::string_view text);  // begins anew when the player has read why

  Ref<Label> txtDetails, txtServer, txtConnect;
  Ref<Bar> sliderProgress;
  Ref<Node> panelLogin;  // with the ways to sign in
  Ref<Node> panelServer;
  Ref<Button> btServer, btConnect;
  Ref<Node> lights;  // of the lanterns

  LoginType loginType = LoginType::NONE;  // of the sign-in that runs
  bool isAsking = false;                  // the provider
  RoutineHandle slowProvider;
  int failedConnections = 0;
  double nextPingAt = 0;
  // Since the program began, or something paid for waits: from then on players need not tap again.
  static inline bool hasLoggedIn = false;
};

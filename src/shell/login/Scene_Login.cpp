#include "shell/login/Scene_Login.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/Config.h"
#include "core/Constants.h"
#include "core/Format.h"
#include "core/Localization.h"
#include "core/Parse.h"
#include "data/GameData.h"
#include "data/LoadData.h"
#include "data/Localizer.h"
#include "data/packs/AssetBundleManager.h"
#include "engine/base/Log.h"
#include "engine/frame/Tween.h"
#include "engine/storage/PreferenceStore.h"
#include "net/Client.h"
#include "net/messages/account.pb.h"
#include "net/messages/packet.pb.h"
#include "net/records/Servers.h"
#include "platform/AdManager.h"
#include "platform/PlatformManager.h"
#include "prefs/GamePrefs.h"
#include "shell/GameManager.h"
#include "shell/Sounds.h"
#include "shell/TablesLoaded.h"
#include "shell/login/LastLogin.h"
#include "shell/login/LoginTexts.h"
#include "shell/login/Popup_SelectChain.h"
#include "shell/scenes/Connections.h"
#include "shell/scenes/SceneLoader.h"

REGISTER(Scene_Login)

static GameManager& Game() { return GameManager::Get(); }

static WorldClient& World() { return WorldClient::Get(); }

static bool IsUpdateRequired() { return Connections::Get().Awaits() == Awaited::AnUpdate; }

void Scene_Login::Created() {
  Scene_Base::Created();
  Config::Init();
  if (!Localizer::Get().TryGetPlain("Yes")) SetTexts(LoginTexts::Find);
  // Who plays on another device now goes on there until somebody taps here.
  hasLoggedIn &= !World().IsDisconnected() && !EdgeClient::Get().IsDisconnected();
  Connections::Get().Await(Awaited::SignIn);
  Connections::Get().accountID = StoredAccount(StoredLoginType());
  ShowPanelLogin(false);
  FadeTo(lights.Get(), 0.8f, 1.7f).SetEase(Ease::InOutSine).BackAndForth();
  PlayMusic("bgm");
}

void Scene_Login::Started() {
  Scene_Base::Started();
  ActivateSignIn();
  Run(StartUp());
}

void Scene_Login::Update() {
  constexpr double pingSeconds = 2;
  Scene_Base::Update();
  if (Time().real < nextPingAt) return;
  nextPingAt = Time().real + pingSeconds;
  if (World().IsConnected()) World().SendPacket(network::Ping());
}

void Scene_Login::LateUpdate() {
  Scene_Base::LateUpdate();
  node->interactable = Connections::Get().Awaits() != Awaited::Field;  // nobody signs in anew while it comes
}

bool Scene_Login::OnBack() {
  if (!Scene_Base::OnBack()) Game().AppQuit();
  return true;
}

// --- Start-up

Routine Scene_Login::StartUp() {
  AssetBundleManager& packs = AssetBundleManager::Get();
  ShowProgress(LoginTexts::PrepareDownload(), 0);
  co_await packs.FetchStatus();
  ConnectClient();
  co_await packs.PrepareDownload();
  if (IsUpdateRequired()) co_return;
  if (packs.DownloadSize() > 0) {
    auto answer = std::make_shared<int>(-1);
    Game().ShowAlert(this, AlertType::YES_NO, LoginTexts::PrepareDownloadAlert(packs.DownloadSize()),
                     [answer](int given) { *answer = given; });
    co_await Until{[answer] { return *answer >= 0; }};
    if (*answer == UIPopup::NO) packs.StopDownloads();  // one that began before, and went on without its scene
    if (*answer == UIPopup::NO) co_return SceneLoader::Get().GoToLogin();
  }
  co_await DownloadAndLoad();
}

Routine Scene_Login::DownloadAndLoad() {
  AssetBundleManager& packs = AssetBundleManager::Get();
  bool isDownloaded = false, isLoaded = false;
  auto tellLoaded = [&](bool worked) {
    isLoaded = worked;
    PlatformManager::LogEvent("Download_Assets", {{"success", worked ? 1 : 0}});
  };
  std::string problem;
  try {
    co_await packs.DownloadAll([this](const AssetBundleManager::Progress& progress) {
      constexpr double megabyte = 1 << 20;
      ShowProgress(Utility::SFormat("<size=40>{0}</size> <size=35>({1:F1}MB/{2:F1}MB)</size> <size=55><color=#9EFF60>"
                                    "{3:F1}%</color></size>",
                                    LoginTexts::Downloading(progress.name), double(progress.downloadedSize) / megabyte,
                                    double(progress.size) / megabyte, progress.progress * 100),
                   progress.progress);
    });
    isDownloaded = true;
    std::string text;
    co_await packs.LoadAll([this, &text](const AssetBundleManager::Progress& progress) {
      text = LoginTexts::Loading(progress.name);
      ShowProgress(text, 0);
    });
    tellLoaded(true);
    AdManager::Initialize();
    co_await LoadData([this, &text](float done) {
      ShowProgress(Utility::SFormat("{0} <size=55><color=#9EFF60>{1:F0}%</color></size>", text, done * 100), done);
    });
  } catch (const std::exception& error) {
    problem = error.what();
  }
  if (isDownloaded && !isLoaded) tellLoaded(false);
  if (!problem.empty()) {
    isLoaded ? LogError("The content is not whole: {}", problem) : LogWarning("{}", problem);
    co_return Reload(isDownloaded ? LoginTexts::LoadFailed() : LoginTexts::DownloadFailed());
  }
  for (Label* label : node->AllInChildren<Label>()) label->Translate();
  tablesLoaded();
  WaitAndLogin();
  PlatformManager::InitCrashReporting();
  PlatformManager::InitChannel();
}

void Scene_Login::WaitAndLogin() {
  ShowProgress("", -1);
  if (IsUpdateRequired()) return;
  ConnectClient();
  if (std::exchange(hasLoggedIn, false) && !Connections::Get().GetSNSID().empty())
    ConnectNow(StoredLoginType(), Connections::Get().accountID);
  else
    ShowPanelLogin(true);
}

// Below 0 there is nothing to wait for.
void Scene_Login::ShowProgress(std::string_view text, float done) {
  txtDetails->SetText(text);
  sliderProgress->node->SetActive(done >= 0);
  if (done >= 0) sliderProgress->Set(done);
}

// --- The connection to the world server

void Scene_Login::ConnectClient() {
  if (World().IsConnected()) return;
  auto selected = Preferences().GetInt(Constants::Key::SELECTED_SERVER_ID, 0);
  std::string host = LRaw(fmt::format("ServerHost_{}", selected), "");
  if (host.empty()) host = Constants::SERVER_HOST();
  if (Config::Get().isForTests && !Config::Get().fixHost.empty()) host = Config::Get().fixHost;
  if (auto address = ParseAddress(host)) return World().Connect(address->host, address->port);
  LogError("The world server's address is damaged: {}", host);
  HandleConnectFailed();
}

void Scene_Login::HandleEvent(const GameEvent& event) {
  Scene_Base::HandleEvent(event);
  if (event.type == GameEventType::PURCHASE_COMPLETED) {  // the goods come to who has signed in
    hasLoggedIn = true;
    if (btConnect->node->IsActive()) WaitAndLogin();
  }
  if (event.type == GameEventType::EDGE_SOCKET_DISCONNECTED)  // that server may let nobody in: the list comes next
    Preferences().Delete(Constants::Key::SELECTED_SERVER_ID);
  if (event.type == GameEventType::SOCKET_DISCONNECTED || event.type == GameEventType::EDGE_SOCKET_DISCONNECTED)
    return Reload(LoginTexts::ConnectFailed());
  if (Connections::Get().Awaits() != Awaited::SignIn) return;
  if (event.type == GameEventType::SOCKET_CONNECTED) SayHello();
  if (event.type == GameEventType::SOCKET_CONNECT_FAILED) HandleConnectFailed();
}

void Scene_Login::SayHello() {
  Game().HideLoading();
  World().SendPacket(
      this, network::Hello(),
      [this](const network::Hello::Result& result) { CheckVersion(result.min_client_version_android()); },
      {.checkPopupDestroyed = true});
}

void Scene_Login::CheckVersion(int oldest) {
  if (Utility::GetVersionInt(CurrentBundleVersion::version) >= oldest) return;
  StopRoutines();
  Connections::Get().Await(Awaited::AnUpdate);
}

void Scene_Login::HandleConnectFailed() {
  constexpr int tries = 3;
  if (++failedConnections >= tries) return Reload(LoginTexts::ConnectFailed());
  Game().ShowLoading();
  After(this, 1, [this] { ConnectClient(); });
}

void Scene_Login::Reload(std::string_view text) {
  StopRoutines();
  Game().HideLoading();
  Connections::Get().Await(Awaited::Farewell, std::string(text));
}

// --- Signing in

// Who has been here before only touches the screen, others choose how to sign in.
void Scene_Login::ShowPanelLogin(bool visible) {
  const bool isKnown = StoredLoginType() != LoginType::NONE;
  panelLogin->SetActive(visible && !isKnown);
  btConnect->node->SetActive(visible && isKnown);
  panelServer->SetActive(visible);
  if (!visible) return;
  txtConnect->SetText(LoginTexts::TouchToStart());
  btConnect->SetOnClick(this, [this] { Login(int(StoredLoginType())); });
  SelectFirstChain();
  txtServer->SetText(L(fmt::format("CHAIN_{}", Connections::Get().GetChainID())));
  btServer->SetOnClick(this, [this] {
    if (auto popup = Game().ShowPopup("Popup_SelectChain")) popup->onHide.Add(this, [this] { ShowPanelLogin(true); });
  });
}

// Also for whoever has chosen one that is no more: servers are merged. New players may be on one that nobody chooses.
void Scene_Login::SelectFirstChain() {
  const int offered = CountOfChains(), forNewPlayers = GameData::Get().GetInt("NewChainID", 0);
  const bool isThere = offered == 0 || selectedChainID.Get() <= std::max(offered, forNewPlayers);
  if (selectedChainID.Get() != -1 && isThere) return;
  selectedChainID.Set(Connections::Get().GetSNSID().empty() && forNewPlayers > 0 ? forNewPlayers : 1);
}

void Scene_Login::LoginAsGuest() {
  Game().ShowAlert(this, AlertType::YES_NO, L("AlertLoginAsGuest"), [this](int answer) {
    if (Alive() && answer == UIPopup::OK) Login(int(LoginType::GUEST));
  });
}

void Scene_Login::Login(int type) {
  if (isAsking) return;
  loginType = LoginType(type);
  if (loginType != StoredLoginType()) {
    ForgetAccount();
    Connections::Get().accountID.clear();
  }
  if (loginType == LoginType::GUEST) StoreLoginType(loginType);
  std::string account = StoredAccount(loginType);
  if (!account.empty() || loginType == LoginType::GUEST) return ConnectNow(loginType, account);

  isAsking = true;
  ShowPanelLogin(false);
  ShowProgress(LoginTexts::Signing(), -1);
  constexpr struct {
    LoginType type;
    double seconds;
    const char* text;
  } slowOnes[] = {{LoginType::GOOGLE_PLAY, 7, "GOOGLE PLAY LOGIN ERROR"},
                  {LoginType::GAME_CENTER, 10, "GAME CENTER LOGIN ERROR"}};
  for (auto& slow : slowOnes) {
    if (slow.type == loginType) slowProvider = After(this, slow.seconds, [=, this] { txtDetails->SetText(slow.text); });
  }
  SignIn(this, loginType, [this](const SignInResult& result) { HandleSignIn(result); });
}

void Scene_Login::HandleSignIn(const SignInResult& result) {
  const bool isSignedIn = !result.userID.empty(), worked = isSignedIn && result.error.empty();
  const bool isHalfway = loginType == LoginType::FACEBOOK && isSignedIn && !worked;  // that has not failed by itself
  if (!isHalfway) PlatformManager::LogEvent(worked ? "Auth_Success" : "Auth_Fail", {{"Login_Type", int(loginType)}});
  if (worked) StoreAccount(loginType, result.userID);
  if (!Alive()) return;
  slowProvider.Stop();
  if (worked) {
    isAsking = false;
    return ConnectNow(loginType, result.userID);
  }
  // These have said on their own pages why nobody is signed in.
  const bool isTold = loginType == LoginType::GAME_CENTER || (loginType == LoginType::FACEBOOK && !isSignedIn);
  const std::string why = loginType == LoginType::GOOGLE_PLAY ? L("Scene_Login_GooglePlayFailed")
                          : isTold                            ? ""
                                                              : result.error;
  if (why.empty()) return OnRetry();
  Game().ShowAlert(this, AlertType::OK, why,
                   [this](int) { loginType == LoginType::GOOGLE_PLAY ? OnRetry() : SceneLoader::Get().GoToLogin(); });
}

void Scene_Login::OnRetry() {
  isAsking = false;
  SignOut(LoginType::FACEBOOK);
  ForgetLoginType();
  ShowProgress("", -1);
  ShowPanelLogin(true);
}

void Scene_Login::ConnectNow(LoginType type, const std::string& account) {
  loginType = type;
  Connections::Get().accountID = account;
  SelectFirstChain();
  ShowPanelLogin(false);
  ShowProgress(LoginTexts::Connecting(), -1);
  Run(LoginWhenConnected());
}

Routine Scene_Login::LoginWhenConnected() {
  co_await Until{[] { return World().IsConnected(); }};
  Connections::Get().Await(Awaited::WorldReply);
}

void Scene_Login::LoggedIn(const network::LoginResult& result) {
  hasLoggedIn = true;
  bool isFixed = !Config::Get().snsID.empty();  // and then not this device's own
  if (loginType == LoginType::GUEST && !isFixed) StoreAccount(loginType, Connections::Get().accountID);
  RememberLogin();
}

#include "shell/GameManager.h"

#include <algorithm>
#include <chrono>
#include <ranges>

#include "core/Colors.h"
#include "core/Localization.h"
#include "core/Parse.h"
#include "engine/base/Log.h"
#include "engine/controls/CustomDropdown.h"
#include "engine/controls/DragDrop.h"
#include "engine/controls/Turned.h"
#include "engine/files/Threads.h"
#include "engine/program/Program.h"
#include "engine/stage/Stage.h"
#include "engine/template/Template.h"
#include "net/Client.h"
#include "net/StatusCode.h"
#include "platform/PlatformManager.h"
#include "platform/Services.h"
#include "prefs/GameSettings.h"
#include "shell/Sounds.h"
#include "shell/player/MyPlayer.h"
#include "ui/layout/ScreenLayer.h"
#include "ui/popups/Popup_CenterLabel.h"

static std::string TextOfStatus(int status) { return L(std::to_string(status)); }

GameManager& GameManager::Get() {
  static GameManager& manager = *new GameManager;
  return manager;
}

GameManager::GameManager() {
  current = this;
  // "-2" is also the key of what a server answers.
  TranslateText = [](std::string_view key) { return Utility::TryParse<int>(key) ? std::string(key) : L(key); };
  DragDropParent::anyLifted = controlTurned = [] { PopupHost::Get().PlayClick(); };
  clientHooks.showLoading = [this] { ShowLoading(); };
  clientHooks.hideLoading = [this] { HideLoading(); };
  clientHooks.showFailure = [this](int status) { ShowToast(TextOfStatus(status)); };
  platformHooks.handlePause = [](bool paused) {  // on any thread
    Client::SetPaused(paused);
    if (paused) return;
    PostToMain([] {
      WorldClient::Get().ResetLastPingAt();
      EdgeClient::Get().ResetLastPingAt();
    });
  };
  platformHooks.showToast = [this](const std::string& text) { ShowToast(text); };
  platformHooks.showAlert = [this](const std::string& text, std::function<void()> closed) {
    ShowAlert(nullptr, AlertType::OK, text, [closed = std::move(closed)](int) { closed(); });
  };
}

// --- Screens

static std::vector<std::string> TokensOf(std::string_view text) {
  std::vector<std::string> tokens;
  for (auto token : text | std::views::split(':')) tokens.emplace_back(token.begin(), token.end());
  if (tokens.empty()) tokens.emplace_back();
  return tokens;
}

UIPopup* GameManager::Open(std::string_view link) {
  using namespace std::chrono;
  auto start = steady_clock::now();
  size_t colon = link.find(':');
  std::string name(link.substr(0, colon));
  UIPopup* popup = OpenByName(name);
  if (!popup) return nullptr;
  bool isShown = true;
  if (colon != link.npos) {
    auto tokens = TokensOf(link.substr(colon + 1));
    isShown = Guard(popup->TypeName(), "InitializeUsingToken", [&] { popup->InitializeUsingToken(tokens); });
    if (!isShown) popup->Hide();
  }
  duration<double> spent = steady_clock::now() - start;
  if (HasProgram()) Platform().crashReports->Trace(name, "ShowPopup", spent.count(), !isShown);
  return popup;
}

// The file of a screen is damaged: its pack is brought again at the next sign-in.
static void OfferToMend() {
  GameManager& game = GameManager::Get();
  if (!FindTemplate("Popup_Alert") || game.GetPopup("Popup_Alert")) return;
  game.ShowAlert(nullptr, AlertType::YES_NO, L("Alert_DamagedScreen"), [](int answer) {
    if (answer == UIPopup::OK) GameManager::Get().AppQuit();
  });
}

UIPopup* GameManager::OpenByName(const std::string& name) {
  if (name.empty()) return nullptr;
  const Node* file = FindTemplate(name);
  if (!file || !file->Get<UIPopup>()) {
    LogWarning("Failed to ShowPopup({})", name);
    if (HasTemplate(name)) OfferToMend();
    return nullptr;
  }
  Node* parent = PopupParent();
  UIPopup* popup = TakeStored(name, *parent);
  if (!popup) {
    Node* node = file->Copy();
    popup = node->Get<UIPopup>();
    node->name = name;
    node->SetParent(parent);
  }
  if (!popup->IsOpen()) return popup;  // it has closed itself at once
  popups.push_back(popup);
  SortPopups();
  const Ref<UIPopup> before = std::exchange(shownNow, popup);
  gameEvents.DispatchEvent(GameEventType::POPUP_SHOWN);
  shownNow = before;
  return popup;
}

// Where the scene wants them, or else above everything on its canvas.
Node* GameManager::PopupParent() {
  if (scenePopups) return scenePopups.Get();
  if (!popupLayer) {
    popupLayer = SceneCanvas()->Add("Popups");
    popupLayer->Add<ScreenLayer>();
    popupLayer->order = 100;
  }
  return popupLayer.Get();
}

// One that is `pooled`: it was closed and only hidden, or made ahead of its first use.
UIPopup* GameManager::TakeStored(const std::string& name, const Node& parent) {
  for (Node* node : parent.Children()) {
    auto* popup = node->name == name ? node->Get<UIPopup>() : nullptr;
    if (!popup || !popup->pooled || node->IsActiveSelf()) continue;
    std::erase(popups, Ref<UIPopup>(popup));
    node->SetActive(true);
    return popup;
  }
  return nullptr;
}

// Higher priorities lie above lower ones, and of the same priority the latest is on top.
void GameManager::SortPopups() {
  auto sorted = Popups();
  std::ranges::stable_sort(sorted, {}, [](const Ref<UIPopup>& popup) { return popup->priority; });
  for (size_t i = 0; i < sorted.size(); i++) sorted[i]->node->SetSiblingIndex(int(i));
}

std::vector<Ref<UIPopup>> GameManager::Popups() {
  std::erase_if(popups, [](const Ref<UIPopup>& popup) { return !popup || !popup->IsOpen(); });
  return popups;
}

Ref<UIPopup> GameManager::GetPopup(std::string_view link) {
  std::string_view name = Utility::WithoutToken(link);
  for (const Ref<UIPopup>& popup : Popups()) {
    if (popup->node->name.starts_with(name)) return popup;
  }
  return {};
}

bool GameManager::HandlePopupRemoved(const UIPopup* popup) {
  return std::erase_if(popups, [popup](const Ref<UIPopup>& one) { return one.Get() == popup; }) > 0;
}

bool GameManager::IsPopupOpening() {
  return std::ranges::any_of(Popups(), [](auto& popup) { return popup->blockRaycasts; });
}
bool GameManager::CoversField() {
  return std::ranges::any_of(Popups(), [](auto& popup) { return popup->CoversField(); });
}

bool GameManager::BackPopup() {
  if (IsLoading()) return true;
  const auto open = Popups();
  if (open.empty()) return false;
  UIPopup& latest = *open.back();
  if (latest.cancelable && !latest.blockHide) latest.OnCancel();
  return true;
}

bool GameManager::HidePopup() {
  for (Ref<UIPopup> popup : Popups()) {
    if (!popup->cancelable) continue;
    popup->Hide();
    return true;
  }
  return false;
}

void GameManager::HideCancelablePopups() {
  for (Ref<UIPopup> popup : Popups()) {
    if (popup && popup->cancelable) popup->Hide();
  }
}

// The last one first: it may have something to say to the one that has opened it.
void GameManager::HideAllPopups(std::string_view without) {
  for (int round = 0; round < 2; round++) {  // one may open another as it closes
    for (const Ref<UIPopup>& popup : Popups() | std::views::reverse) {
      if (popup && popup->TypeName() != without) popup->Hide();
    }
  }
}

void GameManager::HandleSceneAwake(Ref<Scene_Base> awake, Ref<Node> parentOfPopups) {
  scene = awake;
  scenePopups = parentOfPopups;
}

void GameManager::HandleSceneStart() { gameSettings.ApplySettings(); }

// --- Notices

Ref<Popup_Alert> GameManager::ShowAlert(std::string_view text) { return ShowAlert(nullptr, AlertType::OK, text, {}); }

Ref<Popup_Alert> GameManager::ShowAlert(Object* owner, AlertType type, std::string_view text,
                                        UIPopup::Callback callback, const AlertOptions& options) {
  auto alert = ShowPopup<Popup_Alert>();
  alert->Initialize(owner, type, text, std::move(callback), options);
  return alert;
}

void GameManager::ShowToast(std::string_view text, float seconds) {
  if (lastToast) lastToast->HideAnimated();
  lastToast = ShowPopup<Popup_Toast>();
  if (!lastToast) return;
  lastToast->Initialize(text, seconds);
  lastToast->node->SetSiblingIndex(-1);
}

void GameManager::ShowCenterLabel(std::string_view text) { ShowPopup<Popup_CenterLabel>()->Initialize(text); }

void GameManager::ShowCenterLabel(std::string_view text, Color color) {
  ShowPopup<Popup_CenterLabel>()->Initialize(text, color);
}

void GameManager::ShowCenterLabel(std::string_view text, int type) {
  constexpr int warning = 1, event = 2, silent[] = {5, 8};
  if (std::ranges::find(silent, type) != std::end(silent)) return;
  if (type == event && !IsTutorialEnded()) return;
  ShowPopup<Popup_CenterLabel>()->Initialize(text, type == warning ? NamedColor("red") : Color(), type == event);
}

Ref<UIPopup> GameManager::ShowLoading(std::string_view textKey) {
  if (!scene) return {};
  if (IsLoading()) {
    loading->Reset();
  } else {
    loading = ShowPopup<Popup_Loading>();
    if (loading && !textKey.empty()) loading->SetText(textKey);
  }
  return loading.Get();
}

void GameManager::HideLoading() {
  if (auto shown = std::exchange(loading, {})) shown->Hide();
}

void GameManager::SetLoadingProgress(float progress) {
  if (IsLoading()) loading->ShowProgress(progress);
}

// --- Replies

bool GameManager::HandleCommonStatus(int status, const std::string& message, Notice notice) {
  if (message.empty() || notice == Notice::None) return status >= StatusCode::SUCCESS;
  bool offersShop = message == TextOfStatus(StatusCode::NOT_ENOUGH_CASH_MONEY) && !GetPopup("Popup_Shop");
  if (notice == Notice::CenterLabel) {
    PlayFX("ui_fail");
    ShowCenterLabel(message, Color());
  } else if (offersShop) {
    ShowAlert(nullptr, AlertType::YES_SHOP_NO, message, [this](int answer) {
      if (answer == UIPopup::OK) ShowPopup("Popup_Shop:-2");  // its page of rubies
    });
  } else {
    ShowAlert(message);
  }
  return status >= StatusCode::SUCCESS;
}

// --- The program

void GameManager::PlayFX(std::string_view name) { ::PlayFX(name); }
void GameManager::PlayScreenMusic(std::string_view name) { ::PlayScreenMusic(name); }

void GameManager::AppQuit() {
  if (HasProgram()) TheProgram().Quit();
}

#include "shell/GameManager.h"

#include <algorithm>
#include <chrono>
#include <ranges>

#include "core/Colors.h"
#include "core/Config.h"
#include "core/DateManager.h"
#include "core/Localization.h"
#include "core/Parse.h"
#include "data/ResourceAudio.h"
#include "data/ResourceManager.h"
#include "engine/base/Log.h"
#include "engine/controls/DragDrop.h"
#include "engine/controls/DropDown.h"
#include "engine/input/Input.h"
#include "engine/program/Program.h"
#include "engine/stage/Stage.h"
#include "engine/template/Template.h"
#include "net/Client.h"
#include "net/StatusCode.h"
#include "net/messages/account.pb.h"
#include "net/messages/items.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/units.pb.h"
#include "platform/PlatformManager.h"
#include "platform/Services.h"
#include "shell/PlayState.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/Connections.h"
#include "shell/scenes/SceneLoader.h"
#include "ui/layout/ScreenLayer.h"
#include "ui/popups/Popup_CenterLabel.h"

namespace {

std::string TextOfStatus(int status) { return L(std::to_string(status)); }

}  // namespace

GameManager& GameManager::Get() {
  static GameManager& manager = *new GameManager;
  return manager;
}

GameManager::GameManager() {
  current = this;
  TranslateText = [](std::string_view key) { return L(key); };
  DragDropParent::anyLifted = [] { PopupHost::Get().PlayClick(); };
  clientHooks.showLoading = [this] { ShowLoading(); };
  clientHooks.hideLoading = [this] { HideLoading(); };
  clientHooks.showFailure = [this](int status) { ShowToast(TextOfStatus(status), 2.5f); };
  clientHooks.isLoginScene = [] { return SceneLoader::Get().SceneName() == SceneLoader::login; };
  platformHooks.handlePause = Client::SetPaused;
  platformHooks.giveReward = [this](std::function<void()> give) {
    scene ? scene->SetADCallback({nullptr, std::move(give)}) : give();
  };
  platformHooks.handlePushToken = [this](const std::string& token) { HandlePushToken(token); };
  platformHooks.showToast = [this](const std::string& text) { ShowToast(text); };
  platformHooks.showAlert = [this](const std::string& text, std::function<void()> closed) {
    ShowAlert(nullptr, AlertType::OK, text, [closed = std::move(closed)](int) { closed(); });
  };
}

// --- Screens

namespace {

std::vector<std::string> TokensOf(std::string_view text) {
  std::vector<std::string> tokens;
  for (auto token : text | std::views::split(':')) tokens.emplace_back(token.begin(), token.end());
  if (tokens.empty()) tokens.emplace_back();
  return tokens;
}

}  // namespace

UIPopup* GameManager::Open(std::string_view link) {
  using namespace std::chrono;
  auto start = steady_clock::now();
  size_t colon = link.find(':');
  std::string name(link.substr(0, colon));
  UIPopup* popup = OpenByName(name);
  duration<double> spent = steady_clock::now() - start;
  if (popup && HasProgram()) Platform().crashReports->Trace(name, "ShowPopup", spent.count());
  if (!popup || colon == link.npos) return popup;
  auto tokens = TokensOf(link.substr(colon + 1));
  if (!Guard(popup->TypeName(), "InitializeUsingToken", [&] { popup->InitializeUsingToken(tokens); })) popup->Hide();
  return popup;
}

namespace {

// The file of a screen is damaged: its pack is brought again at the next sign-in.
void OfferToMend() {
  GameManager& game = GameManager::Get();
  if (!FindTemplate("Popup_Alert") || game.GetPopup("Popup_Alert")) return;
  game.ShowAlert(nullptr, AlertType::YES_NO, L("Alert_DamagedScreen"), [](int answer) {
    if (answer == UIPopup::OK) SceneLoader::Get().GoScene(SceneLoader::login, true);
  });
}

}  // namespace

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
  gameEvents.DispatchEvent(GameEventType::POPUP_SHOWN, name);
  return popup;
}

// Where the scene wants them, or else above everything on its canvas.
Node* GameManager::PopupParent() {
  if (scene && scene->trPopup) return scene->trPopup.Get();
  if (!popupLayer) {
    popupLayer = SceneCanvas()->Add("Popups");
    popupLayer->Add<ScreenLayer>();
    popupLayer->order = 100;
  }
  return popupLayer.Get();
}

// One that was closed and only hidden, because it is `pooled`.
UIPopup* GameManager::TakeStored(const std::string& name, const Node& parent) {
  for (Node* node : parent.Children()) {
    auto* popup = node->name == name ? node->Get<UIPopup>() : nullptr;
    if (!popup || popup->IsOpen()) continue;
    std::erase(popups, Ref<UIPopup>(popup));
    node->SetActive(false);  // it may still be leaving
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

bool GameManager::IsPopupOpening() {
  return std::ranges::any_of(Popups(), [](auto& popup) { return popup->blockRaycasts; });
}
bool GameManager::CoversField() {
  return std::ranges::any_of(Popups(), [](auto& popup) { return popup->CoversField(); });
}

bool GameManager::BackPopup() {
  if (IsLoading() || DropDown::CloseOpened()) return true;
  auto open = Popups();
  std::erase_if(open, [](const Ref<UIPopup>& one) { return !one->blockRaycasts && !one->cancelable; });  // toasts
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

void GameManager::HideAllPopups(std::string_view without) {
  for (Ref<UIPopup> popup : Popups()) {
    if (popup && popup->TypeName() != without) popup->Hide();
  }
}

void GameManager::HandleSceneAwake(Scene_Base& awake) { scene = &awake; }

// --- Notices

Ref<Popup_Alert> GameManager::ShowAlert(std::string_view text) { return ShowAlert(nullptr, AlertType::OK, text, {}); }

Ref<Popup_Alert> GameManager::ShowAlert(Object* owner, AlertType type, std::string_view text,
                                        UIPopup::Callback callback, int64_t price, int cashPrice, float timer) {
  auto alert = ShowPopup<Popup_Alert>();
  alert->Initialize(owner, type, text, std::move(callback), price, cashPrice, timer);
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
  if (type == event && !hasTutorialEnded()) return;
  ShowPopup<Popup_CenterLabel>()->Initialize(text, type == warning ? NamedColor("loss") : Color(), type == event);
}

void GameManager::ShowLoading(std::string_view textKey) {
  if (!scene) return;
  if (IsLoading()) return loading->Reset();
  loading = ShowPopup<Popup_Loading>();
  if (loading && !textKey.empty()) loading->SetText(textKey);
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
    ShowCenterLabel(message);
  } else if (offersShop) {
    ShowAlert(nullptr, AlertType::YES_SHOP_NO, message, [this](int answer) {
      if (answer == UIPopup::OK) ShowPopup("Popup_Shop:-2");  // its page of rubies
    });
  } else {
    ShowAlert(message);
  }
  return status >= StatusCode::SUCCESS;
}

// --- The account

const std::string& GameManager::GetSNSID() const {
  const std::string& fixed = Config::Get().snsID;
  return fixed.empty() ? accountID : fixed;
}

int GameManager::GetChainID() {
  int fixed = Config::Get().chainID;
  return fixed < 0 ? selectedChainID.Get() : fixed;
}

void GameManager::HandleLoginResult(network::LoginResult result) {
  accountID = result.sns_id().empty() ? accountID : result.sns_id();
  MyPlayer::Create(result);
  prevPlayerID.Set(MyPlayer::Get()->ID());
  PlatformManager::SetUser(MyPlayer::Get()->ID(), MyPlayer::Get()->Name());
  result.clear_player();
  result.clear_achievements();
  loginResult = std::make_shared<const network::LoginResult>(std::move(result));
  DestroyRoom();
  if (const std::string& token = PlatformManager::GetPushToken(); !token.empty()) HandlePushToken(token);
  PlatformManager::LoadIpCountry();
}

void GameManager::LoginEdgeQuick() { Connections::Get().LoginEdgeServer(); }

// --- Rooms

void GameManager::HandleJoinedRoom(const network::JoinRoom::Result& joined) {
  roomHooks.begin(joined);
  SceneLoader::Get().LoadScene(SceneLoader::lobby, true);
  gameEvents.DispatchEvent(GameEventType::MY_ROOM_UPDATED);
}

void GameManager::DestroyRoom() {
  roomHooks.end();
  gameEvents.DispatchEvent(GameEventType::MY_ROOM_UPDATED);
}

void GameManager::LeaveRoom() {
  EdgeClient::Get().SendPacket(nullptr, network::LeaveRoom(), {}, {.withLoading = true});
}

void GameManager::JoinField(int mapID, const std::string& spawner) {
  network::JoinField request;
  request.set_map_id(mapID);
  request.set_spawner(spawner);
  EdgeClient::Get().SendPacket(request);
}

// --- Sounds

namespace {

struct Sound {
  std::string name;
  SoundOptions options;
};

Sound FindSound(std::string_view name) {
  const ResourceAudio* audio = ResourceAudio::Get(name);
  if (!audio) return {std::string(name), {}};
  return {audio->path,
          {.volume = audio->volume,
           .delay = audio->delay,
           .minTimeBetweenPlay = audio->minTimeBetweenPlay,
           .maxInstantCount = audio->maxInstantCount,
           .loop = audio->ContainsTag(Tag::LOOP)}};
}

}  // namespace

void GameManager::PlayFX(std::string_view name) {
  if (name.empty() || !HasProgram()) return;
  Sound sound = FindSound(name);
  TheProgram().sounds.Play(sound.name, sound.options);
}

void GameManager::PlayMusic(std::string_view name, bool stopMusicIfNameEmpty) {
  if (!HasProgram() || (name.empty() && !stopMusicIfNameEmpty)) return;
  Sound sound = name.empty() ? Sound() : FindSound(name);
  TheProgram().sounds.PlayMusic(sound.name, sound.options);
  if (!name.empty()) prevMusicName = name;
}

void GameManager::PlayPopupMusic(std::string_view name) {
  if (!ResourceAudio::Get(name)) return;
  std::string before = prevMusicName;
  PlayMusic(name);
  prevMusicName = before;
}

void GameManager::PlayBGMAuto() { PlayMusic(std::string(prevMusicName)); }

// --- Calls at a time

void GameManager::CallAt(Object* owner, const std::string& name, int64_t at, std::function<void()> call) {
  untilAtCallbacks[name] = {at, Keep(owner), std::move(call)};
}

void GameManager::RunUntilAtCallbacks() {
  std::vector<TimedCall> due;
  auto now = int64_t(worldClock.Time());
  std::erase_if(untilAtCallbacks, [&](auto& entry) {
    bool isDue = entry.second.at < now;
    if (isDue) due.push_back(std::move(entry.second));
    return isDue;
  });
  for (TimedCall& one : due) Guard("GameManager", "a call at a time", one.call);
}

// --- Other services

void GameManager::HandlePushToken(const std::string& token) {
  if (!WorldClient::Get().logined) return;  // the login sends it
  network::UpdatePushToken message;
  message.set_device_os("android");
  message.set_push_token(token);
  WorldClient::Get().SendPacket(message);
}

// Some phones report twice as much.
float GameManager::KeyboardHeight() const {
  float height = ScreenKeyboardHeight();
  bool isDoubled = !TheScreen().IsLandscape() && height > TheScreen().size.y * 0.6666f;
  return isDoubled ? height / 2 : height;
}

const Picture* GameManager::GetMedalSprite(int level) const {
  constexpr const char* tones[] = {"wood", "steel", "green", "blue", "violet", "red", "amber"};  // up to level 100
  std::string name = std::string("star-medal:") + tones[(std::clamp(level, 1, 100) - 1) * std::size(tones) / 100];
  return HasPicture(name) ? FindPicture(name) : nullptr;
}

void GameManager::SetSkillTransparency(Node& skill) { skill.opacity = skillTransparency.Get(); }

void GameManager::ShowPetGrowth(const network::TItem& pet) {
  const ResourceItem* record = ResourceItem::Get(pet.data_id());
  if (!record) return;
  auto& family = ResourceManager::Get().GetItemsByParent(record->parentID);
  bool hasEvent = std::ranges::any_of(family, [](auto* item) { return item->eventID > 0; });
  auto isOfEvent = [&](auto* item) { return item->eventID == record->eventID && Utility::CheckStartUntilAt(*item); };
  bool isUltimate = std::ranges::find(family, 7, &ResourceItem::grade) != family.end() &&
                    (!hasEvent || std::ranges::any_of(family, isOfEvent));
  ShowPopup(isUltimate ? "Popup_Pet_Growth_Ultimate:" + std::to_string(record->parentID)
                       : "Popup_Pet_Growth:" + std::to_string(pet.id()));
}

void GameManager::AppQuit() {
  if (HasProgram()) TheProgram().Quit();
}

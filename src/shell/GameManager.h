#pragma once
// What every screen uses: the open screens, alerts and short notices, what servers answer, sounds, and the player's
// settings.
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "shell/GameSettings.h"
#include "shell/player/Records.h"
#include "shell/scenes/Scene_Base.h"
#include "ui/popups/Popup_Alert.h"
#include "ui/popups/Popup_Loading.h"
#include "ui/popups/Popup_Toast.h"

namespace network {
class JoinRoom_Result;
class LoginResult;
}  // namespace network

class GameManager final : public PopupHost, public GameSettings {
 public:
  static GameManager& Get();

  // --- Screens. To open one, see PopupHost: ShowPopup<Popup_Clan>()->Initialize(clan)
  std::vector<Ref<UIPopup>> Popups();  // the open ones, in the order in which they were opened
  // The first whose name begins so. What stands behind a colon does not matter.
  Ref<UIPopup> GetPopup(std::string_view link);
  template <class T>
  Ref<T> GetPopup();
  template <class T>
  std::vector<Ref<T>> GetPopups();
  bool IsPopupOpening();  // there is one that blocks what lies behind it
  bool CoversField();     // there is one that hides what lies on the field

  bool BackPopup();  // the back key: false when no screen is open
  bool HidePopup();  // the first cancelable one; false when there is none
  void HideCancelablePopups();
  void HideAllPopups(std::string_view without = {});
  template <class T>
  bool HideAllPopupByType(const UIPopup* without = nullptr);  // false when there was none

  // --- Notices; all texts are finished ones, but that of the loading indicator is a key
  Ref<Popup_Alert> ShowAlert(std::string_view text);  // with an OK button
  // See Popup_Alert::Initialize.
  Ref<Popup_Alert> ShowAlert(Object* owner, AlertType type, std::string_view text, UIPopup::Callback callback,
                             int64_t price = -1, int cashPrice = -1, float timer = -1);
  void ShowToast(std::string_view text, float seconds = 1) override;
  void ShowCenterLabel(std::string_view text);
  void ShowCenterLabel(std::string_view text, Color color);
  void ShowCenterLabel(std::string_view text, int type);  // as servers number them

  void ShowLoading(std::string_view textKey = {}) override;
  void HideLoading() override;
  void SetLoadingProgress(float progress);  // 0 to 1
  bool IsLoading() const { return loading && loading->IsOpen(); }

  // --- Replies. Shows what the server says about the request, and tells whether that has worked:
  //   if (!HandleCommonStatus(result)) return;
  enum class Notice { Alert, CenterLabel, None };
  bool HandleCommonStatus(int status, const std::string& message, Notice notice = Notice::Alert);
  template <class Result>
  bool HandleCommonStatus(const Result& result, Notice notice = Notice::Alert) {
    return HandleCommonStatus(result.status(), result.message(), notice);
  }

  // --- Sounds by the name that the game tables give them, or by their own
  void PlayFX(std::string_view name) override;
  void PlayMusic(std::string_view name, bool stopMusicIfNameEmpty = false);  // what plays already goes on
  void PlayPopupMusic(std::string_view name) override;                       // of a screen, until PlayBGMAuto
  void PlayBGMAuto();

  // --- Calls at a time of the world server, in seconds. Another one with the same name takes its place.
  void CallAt(Object* owner, const std::string& name, int64_t at, std::function<void()> call);
  void RunUntilAtCallbacks();  // the scene calls this every second

  // --- The player's account. What belongs to it is in MyPlayer.
  std::string accountID;  // with which the player signs in; "" for a new guest. It is as good as a password.
  const std::string& GetSNSID() const;  // the same, unless the configuration names one
  int GetChainID();
  RecordPtr<network::LoginResult> loginResult;  // without the player; null before the first login
  int edgeServerID = -1;                        // where the player is, or was last
  void HandleLoginResult(network::LoginResult result);
  void LoginEdgeQuick() override;

  // --- Rooms
  void HandleJoinedRoom(const network::JoinRoom_Result& joined);
  void DestroyRoom();
  void LeaveRoom();
  void JoinField(int mapID, const std::string& spawner);

  // --- The current scene
  Ref<Scene_Base> scene;
  void HandleSceneAwake(Scene_Base& scene);
  void HandleSceneStart() { ApplySettings(); }

  // --- Other services
  float KeyboardHeight() const;                    // what the on-screen keyboard covers, canvas units
  const Picture* GetMedalSprite(int level) const;  // null when there is none
  void SetSkillTransparency(Node& skill);          // as the player wants to see those of others
  void ShowPetGrowth(const network::TItem& pet);   // one of the two screens for that
  void AppQuit();

  bool debugModeNoLimit = false;  // rooms may be entered whatever their rules say
  // The player model fills this in.
  std::function<bool()> hasTutorialEnded = [] { return true; };

 private:
  GameManager();
  void HandlePushToken(const std::string& token);
  UIPopup* Open(std::string_view link) override;
  UIPopup* OpenByName(const std::string& name);
  Node* PopupParent();
  UIPopup* TakeStored(const std::string& name, const Node& parent);
  void SortPopups();

  struct TimedCall {
    int64_t at;
    Keep owner;
    std::function<void()> call;
  };

  std::vector<Ref<UIPopup>> popups;  // see Popups
  Ref<Node> popupLayer;
  Ref<Popup_Loading> loading;
  Ref<Popup_Toast> lastToast;
  std::string prevMusicName;  // of the scene
  std::map<std::string, TimedCall> untilAtCallbacks;
};

template <class T>
std::vector<Ref<T>> GameManager::GetPopups() {
  std::vector<Ref<T>> found;
  for (const Ref<UIPopup>& popup : Popups()) {
    if (T* one = dynamic_cast<T*>(popup.Get())) found.push_back(one);
  }
  return found;
}

template <class T>
Ref<T> GameManager::GetPopup() {
  auto all = GetPopups<T>();
  return all.empty() ? Ref<T>() : all[0];
}

template <class T>
bool GameManager::HideAllPopupByType(const UIPopup* without) {
  bool anyHidden = false;
  for (Ref<T> popup : GetPopups<T>()) {
    if (!popup || popup.Get() == without) continue;
    popup->Hide();
    anyHidden = true;
  }
  return anyHidden;
}

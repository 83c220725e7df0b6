#pragma once
// What every screen uses: the open screens, alerts and short notices, and what servers answer.
#include <string>
#include <vector>

#include "ui/popups/Popup_Alert.h"
#include "ui/popups/Popup_Loading.h"
#include "ui/popups/Popup_Toast.h"

class Scene_Base;

class GameManager final : public PopupHost {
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
  Ref<UIPopup> shownNow;  // the one of which POPUP_SHOWN tells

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
                             const AlertOptions& options = {});
  void ShowToast(std::string_view text, float seconds = 1) override;
  void ShowCenterLabel(std::string_view text);
  void ShowCenterLabel(std::string_view text, Color color);
  void ShowCenterLabel(std::string_view text, int type);  // as servers number them

  Ref<UIPopup> ShowLoading(std::string_view textKey = {}) override;  // null while there is no scene
  void HideLoading() override;
  void SetLoadingProgress(float progress);  // 0 to 1
  bool IsLoading() const { return loading && loading->IsOpen(); }

  // --- Replies
  // With an alert that leads to the shop when rubies are wanting
  bool HandleCommonStatus(int status, const std::string& message, Notice notice = Notice::Alert) override;
  using PopupHost::HandleCommonStatus;

  // --- The current scene
  Ref<Scene_Base> scene;
  void HandleSceneAwake(Ref<Scene_Base> awake, Ref<Node> parentOfPopups);  // null: above everything on its canvas
  void HandleSceneStart();                                                 // the player's settings apply to it

  void AppQuit();
  static inline bool debugModeNoLimit = false;  // for developers: rooms may be entered whatever their rules say

  // --- For the folders below
  bool HandlePopupRemoved(const UIPopup* popup) override;
  void PlayFX(std::string_view name) override;
  void PlayScreenMusic(std::string_view name) override;

 private:
  GameManager();
  UIPopup* Open(std::string_view link) override;
  UIPopup* OpenByName(const std::string& name);
  Node* PopupParent();
  UIPopup* TakeStored(const std::string& name, const Node& parent);
  void SortPopups();

  std::vector<Ref<UIPopup>> popups;  // see Popups
  Ref<Node> scenePopups, popupLayer;
  Ref<Popup_Loading> loading;
  Ref<Popup_Toast> lastToast;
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

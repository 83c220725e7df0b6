#pragma once
// What screens and controls ask of the game around them. The shell's GameManager is that game; without one, as in most
// tests, nothing happens.
#include <string_view>

#include "core/Localization.h"
#include "engine/object/Node.h"

class UIPopup;

class PopupHost {
 public:
  static PopupHost& Get() { return *current; }

  // Opens a screen by the name of its file and tells it what stands behind colons: "Popup_Shop:3:7". The result tests
  // false when there is no such screen, and when it has closed itself at once.
  Ref<UIPopup> ShowPopup(std::string_view link);
  // The same by its class: ShowPopup<Popup_Clan>()->Initialize(clan)
  template <class T>
  Ref<T> ShowPopup() {
    return dynamic_cast<T*>(Open(ComponentType::Of<T>().name));
  }

  // A finished text that goes by itself.
  virtual void ShowToast(std::string_view text, float seconds = 1) {}
  // There is one indicator, which the first HideLoading ends. Its text is a key.
  virtual Ref<UIPopup> ShowLoading(std::string_view textKey = {}) { return {}; }
  virtual void HideLoading() {}

  // Shows what the server says about a request, and tells whether that has worked:
  //   if (!HandleCommonStatus(result)) return;
  enum class Notice { Alert, CenterLabel, None };
  virtual bool HandleCommonStatus(int status, const std::string& message, Notice notice = Notice::Alert) {
    return status >= 0;
  }
  template <class Result>
  bool HandleCommonStatus(const Result& result, Notice notice = Notice::Alert) {
    return HandleCommonStatus(result.status(), result.message(), notice);
  }

  // For screens that close: false when it was not open.
  virtual bool HandlePopupRemoved(const UIPopup* popup) { return false; }

  virtual void PlayFX(std::string_view name) {}
  void PlayClick() { PlayFX("click"); }
  virtual void PlayScreenMusic(std::string_view name) {}  // until the scene's own is asked for again

 protected:
  PopupHost() = default;
  ~PopupHost() = default;
  PopupHost(const PopupHost&) = delete;

  virtual UIPopup* Open(std::string_view link) { return nullptr; }

  static PopupHost* current;
};

namespace Utility {
void ToToast(std::string_view key, const auto&... arguments) { PopupHost::Get().ShowToast(L(key, arguments...)); }
}  // namespace Utility

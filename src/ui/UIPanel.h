#pragma once
#include "core/EventBehaviour.h"
#include "engine/object/Node.h"
#include "ui/PopupHost.h"

// Shows something of the game and keeps it up to date: a scene or, as a UIPopup, a screen. It hears events from its
// creation on.
class UIPanel : public EventBehaviour {
  FIELDS(EventBehaviour)
 public:
  // One of the fingers on the screen, or the one with this number, touches an element and not the field.
  static bool IsPointerOnUI(int finger = -1);

  // --- What it asks of the game
  Ref<UIPopup> ShowPopup(std::string_view link) { return PopupHost::Get().ShowPopup(link); }
  static Ref<UIPopup> ShowLoading(std::string_view textKey = {}) { return PopupHost::Get().ShowLoading(textKey); }
  static void HideLoading() { PopupHost::Get().HideLoading(); }
  static void PlayClick() { PopupHost::Get().PlayClick(); }

  void Created() override { Listen(); }
};

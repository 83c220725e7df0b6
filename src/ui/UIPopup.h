#pragma once
// A screen is one small class, which says what elements it has, and one file, which says how it looks:
//
//   class Popup_Clan : public UIPopup {
//     FIELDS(UIPopup, txtName, btRanking)       // the elements "Name" and "Ranking" of content/screens/Popup_Clan.xml
//     ACTIONS(OnAttendance)                     // <Button name="Attendance" onClick="OnAttendance"/>
//     REDRAWS_ON(MY_CLAN_UPDATED)               // see core/EventBehaviour.h
//    public:
//     void Initialize(int clan);                // for whoever opens it
//     void Refresh() override;                  // draws the present state
//     ...
//   };
//   REGISTER(Popup_Clan)                        // in the .cpp file
//
//   GameManager::Get().ShowPopup<Popup_Clan>()->Initialize(clan);
//
// Its life: Created and Activated inside the call that opens it, then the caller's Initialize, then, before the first
// picture, Started with the first Refresh. Overrides call those of UIPopup first.
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/frame/Tween.h"
#include "engine/object/Event.h"
#include "net/Request.h"
#include "ui/UIPanel.h"

class UIPopup : public UIPanel {
  FIELDS(UIPanel, contents, priority, blockRaycasts, cancelable, blockHide, pooled, hideContentsCanvas,
         clearEventSystemOnAwake, animated, faded, animDuration, onHide)
  ACTIONS(OnOK, OnCancel, Hide, ShowPopup)
 public:
  // Answers to a question
  enum CallBackIndex { NO, OK };
  using Callback = std::function<void(int)>;

  // --- What its file says
  Maybe<Node> contents;                 // see SetContentActive
  int priority = 0;                     // higher ones cover lower ones, whatever was opened last
  bool blockRaycasts = true;            // it counts as open for those who wait until no screen is
  bool cancelable = false;              // the back key closes it
  bool blockHide = false;               // nothing closes it
  bool pooled = false;                  // closing only hides it: it is used again until the scene ends
  bool hideContentsCanvas = false;      // what lies on the field is hidden behind its contents
  bool clearEventSystemOnAwake = true;  // it takes the keyboard away from whoever had it
  // How the contents appear: growing, fading. Those in a window of the kit do both.
  bool animated = false, faded = false;
  float animDuration = 0.15f;  // seconds
  Event<> onHide;              // before it leaves; forgets the listeners of code afterwards

  // --- What screens override
  // What stands behind colons in the link that opened it.
  virtual void InitializeUsingToken(const std::vector<std::string>& tokens) {}
  // Only while the screen shows. Of what came before, each type is told once when it shows again, without arguments;
  // packets are not.
  void HandleEvent(const GameEvent& event) override {}
  virtual void OnOK();
  virtual void OnCancel();  // the back key and cancel buttons
  virtual void Hide();

  // --- Requests
  // Both handlers are called even if the screen has closed meanwhile: first do what outlives it, then
  // `if (!Alive()) return;`. A failure that nobody wants to hear is silent.
  void SendPacket(const google::protobuf::Message& message, PacketCallback reply = {}, RequestOptions options = {});
  void SendPacketToEdge(const google::protobuf::Message& message, PacketCallback reply = {},
                        RequestOptions options = {});

  // --- Services
  // A screen that waits for data hides its contents first and shows them when these are there.
  void SetContentActive(bool isActive);
  void SetLobbyContentsCanvasActive(bool bActive) { coversField = bActive; }  // for those with hideContentsCanvas
  void HideIfClickedOutside(const Node& area);                                // to be called each frame
  static void PlayFX(std::string_view name) { PopupHost::Get().PlayFX(name); }
  static void PlayMusic(std::string_view name) { PopupHost::Get().PlayScreenMusic(name); }

  bool IsOpen() const { return Alive() && isOpen; }  // from the beginning until Hide
  bool CoversField() const;

  void Created() override;
  void Activated() override;

 protected:
  void Hear(const GameEvent& event) override;
  bool IsSeen() const override { return isOpen && IsActive(); }

 private:
  bool isOpen = true, isHiding = false, coversField = true;
  std::optional<bool> areContentsShown;
  std::vector<GameEventType> missed;  // while it was hidden
};

#pragma once
#include "core/ServerMoment.h"
#include "engine/controls/CustomToggle.h"
#include "prefs/GamePrefs.h"
#include "ui/UIPopup.h"
#include "ui/controls/AnimatedButton.h"
#include "ui/texts/TextTimeLeft.h"

// The player's unit is dead: back in town, or on the spot with a ticket. The last tickets cost an advert instead. It
// closes when the server has brought the unit back.
class Popup_PlayerDead : public UIPopup {
  FIELDS(UIPopup, txtDesc, txtTimeLeft, btLeave, btUseReviveTicket, txtAD, txtCount, toggleAutoUseReviveTicket)
  ACTIONS(OnLeave, OnTicket, OnToggle)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED, MY_UNIT_UPDATED, MY_ROOM_UPDATED)
 public:
  static inline GamePrefs<bool> autoUseReviveTicket{"Popup_PlayerDead_AutoUseReviveTicket", false, {.autoSave = true}};
  static int OwnedTickets();  // with those that cost an advert

  void Initialize();  // the player's unit has just died

  enum class WayBack { Town, Ticket, TicketByItself, Advert };
  void OnRespawn(WayBack way);
  void OnLeave() { OnRespawn(WayBack::Town); }
  void OnTicket();
  void OnToggle(bool isOn);  // use tickets without being asked

  void Refresh() override;
  void Update() override;
  void HandleEvent(const GameEvent& event) override;

 private:
  void ShowWayToTown();
  void ShowTicket();
  void CountDown(std::string_view formatKey, ServerMoment until);
  void Send(WayBack way);

  Ref<Label> txtDesc;
  Ref<TextTimeLeft> txtTimeLeft;
  Ref<AnimatedButton> btLeave, btUseReviveTicket;
  Ref<Label> txtAD, txtCount;  // on the button for tickets: one of them
  Ref<CustomToggle> toggleAutoUseReviveTicket;

  double deadAt = 0;        // of the world server
  double autoTicketAt = 0;  // the same; 0: none is used without asking
  bool needsAD = false;
  bool isAskingAboutAuto = false, hasTriedAuto = false;
};

#pragma once
// The display over the field, as content/screens/LobbyHud.xml places it. Each of its parts keeps itself up to date;
// this one shows and hides them, and is where others find them.
#include "lobby/ChatLine.h"
#include "lobby/PlayerBlock.h"
#include "lobby/UnitInspector.h"
#include "ui/controls/AnimatedButton.h"

class LobbyHud : public EventBehaviour {
  FIELDS(EventBehaviour, playerBlock, unitInspector, chatLine, cgContent, cgTopCanvas, cgDimmed, btMenu, txtMapName,
         panelMain)
 public:
  static LobbyHud* Get() { return instance.Get(); }  // null outside of the lobby scene

  Ref<PlayerBlock> playerBlock;
  Ref<UnitInspector> unitInspector;
  Ref<ChatLine> chatLine;

  // --- What shows. A part is seen while none of these hides it.
  void ShowField(bool isShown);                  // all of it: not while a map loads
  void Restrict(bool isHidden, bool isBlocked);  // for a scripted scene: it may show and not react
  void SetTopUI(bool active, float seconds);     // it fades, for the tutorial
  void Dim(float seconds);                       // the field, for an ultimate skill

  void HandleEvent(const GameEvent& event) override;
  void Refresh() override;
  void Created() override;
  void LateUpdate() override;

 private:
  void ShowMap();
  void MakeRoom();

  static inline Ref<LobbyHud> instance;

  Ref<Node> cgContent, cgTopCanvas, cgDimmed;
  Ref<AnimatedButton> btMenu;
  Ref<Label> txtMapName;
  Ref<Node> panelMain;  // gives way to the unit inspector

  bool isFieldShown = true, isHidden = false, isMenuBadgeShown = false;
  float restY = 0;  // of panelMain
};

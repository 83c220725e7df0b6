#pragma once
// A place on a map where the player can do something: walk on to the next map, open a screen, talk. While the player's
// unit stands in its area, a label floats there, and a tap on that does it.
//
//   <MapNavigator type="PORTAL_NEXT" position="0 -28" size="6 3" BoxCollider="" trTarget="Gate"/>
//   <WayPoint type="SHOW_POPUP" popupName="Popup_Craft" position="4 3" size="4 3"/>     with the label over heads
//
// In the body of a unit it needs a Body of its own, as in content/units/Talk.xml.
#include <string>
#include <vector>

#include "core/EventBehaviour.h"
#include "engine/draw/Picture.h"
#include "engine/physics/Body.h"
#include "ui/UIPopup.h"
#include "ui/controls/AnimatedButton.h"

class MyPlayerUnit;
struct ResourceMap;

ENUM(MapNavigatorType, PORTAL_NEXT, PORTAL_PREV, SHOP, COMING_SOON, BOARD, PORTAL, SHOW_POPUP, SHOW_DIALOG,
     SHOW_DIALOG2, TRIGGER, UNKNOWN)

class MapNavigator : public EventBehaviour, public ContactHooks {
  FIELDS(EventBehaviour, type, direction, isMineTarget, trTarget, replaceText, replaceImage, mapID, portalSpawner,
         popupName, dialogUnitDataID, dialogDataID, accessKey, disableMapIDs, serverTimeRanges)
 public:
  // On that edge server it is there at these times of the day only or, with `invert`, at all others.
  struct ServerTimeRange {
    RECORD(serverID, startAtHour, startAtMinute, untilAtHour, untilAtMinute, invert)
    int serverID = 0, startAtHour = 0, startAtMinute = 0, untilAtHour = 0, untilAtMinute = 0;
    bool invert = false;

    bool Allows(int minuteOfDay) const;
  };

  MapNavigatorType type = MapNavigatorType::UNKNOWN;  // one of a newer version asks the player to update the game
  int direction = 0;                                  // 1: only while the unit looks to the left, 2: to the right
  Maybe<Node> trTarget;                               // where the label floats; else at the point itself,
  bool isMineTarget = false;                          // or at the player's head
  std::string replaceText;                            // key of another text for the label,
  const Picture* replaceImage = nullptr;              // or a picture in its place

  int mapID = 0;              // PORTAL: where it leads,
  std::string portalSpawner;  // and to which place there
  std::string popupName;      // SHOW_POPUP: a link, see PopupHost::ShowPopup
  int dialogUnitDataID = 0;   // SHOW_DIALOG: who speaks
  int dialogDataID = 0;       // SHOW_DIALOG2: what
  std::string accessKey;      // by which MyPlayerUnit::TryInteractMapNavigator finds it

  std::vector<int> disableMapIDs;                 // it is not there on these maps
  std::vector<ServerTimeRange> serverTimeRanges;  // none: always

  Event<> onPopup;  // SHOW_POPUP has opened its screen

  // Where it may lead. Null when there is no such map.
  const ResourceMap* CurrentMap() const;
  const ResourceMap* PrevMap() const;
  const ResourceMap* NextMap() const;
  const ResourceMap* PortalMap() const;
  // The hunting field after that map, or before it: in its group, else in the next one; at the end of all, the town.
  static const ResourceMap* GetMap(const ResourceMap& current, bool previous);

  void OnClickCell();

  void ContactBegan(const Contact& contact) override;
  void ContactLasts(const Contact& contact) override;
  void ContactEnded(const Contact& contact) override;
  void HandleEvent(const GameEvent& event) override;
  bool ListenEdgeEvents() const override { return false; }
  bool ListenWorldEvents() const override { return false; }
  void Started() override;
  void Follow() override;
  void Deactivated() override;

 private:
  bool IsOnThisMap() const;
  bool IsOpenNow() const;  // here, at this time of the day
  bool IsFaced() const;
  bool WaitsForScreen() const;
  const ResourceMap* Destination() const;  // null for those that lead nowhere
  std::string Link() const;                // of the screen that it opens, if it is one of those
  std::string Words(const ResourceMap* destination, const std::string& reasons) const;
  Vec2 LabelPlace() const;
  bool LiesUnderPanel() const;  // of the display, such as the open chat
  void ShowCell();
  void HideCell();
  void Forget(MyPlayerUnit& me);  // who then can't reach it by its key
  void Travel(const ResourceMap& destination) const;
  void OpenScreen();

  Ref<AnimatedButton> cell;
  bool isCellLeaving = false;
  Ref<UIPopup> popup;                  // the label stays away while it is open,
  std::vector<std::string> followers;  // or one of these, to which the answers in a dialog lead
};

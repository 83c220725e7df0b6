#pragma once
// Explains a screen, once for each player. It is data in the screen's layout: content/additions/guides.xml has them
// all. When its mark (an achievement) is open and its conditions hold, it runs its steps and then reports the mark.
#include <deque>
#include <set>
#include <string>
#include <vector>

#include "core/EventBehaviour.h"
#include "engine/frame/Routine.h"
#include "ui/UIPopup.h"

ENUM(GuideEventType, NONE, ACHIEVEMENT_UPDATED, POPUP_SHOWN, JOIN_OR_CREATE_ROOM, GACHA_SUCCEED, GACHA_FAILED,
     GACHA_RESULT_SHOWN)
ENUM(GuideTriggerType, NONE, SHOW_POPUP, CLOSE_ALL_POPUPS, CLEAR_ACHIEVEMENT)
ENUM(GuideActiveType, NONE, ACTIVE, INACTIVE)

struct GuideEvent {
  GuideEventType type;
  std::string args[2];

  static GuideEvent Get(GuideEventType type, std::string first, std::string second) {
    return {type, {std::move(first), std::move(second)}};
  }
};

class Guide : public EventBehaviour {
  FIELDS(EventBehaviour, achievementID, parentAchievementID, checkGuideOnStart, endGuideOnDestroy, waitAllPopupClosed,
         waitAllPopupClosedExcept, skipConditions, conditions, steps)
 public:
  struct Condition {
    RECORD(id, state, andNext)
    int id = 0, state = 100;  // of an achievement
    bool andNext = false;
  };

  // What a step may do, in this order. It lasts until one of them ends it.
  struct MaskStep {
    struct FindGuideObject {
      RECORD(rootTarget, param1, param2)
      Maybe<Node> rootTarget;  // a Guide_Object below it is preferred to the plain target
      std::string param1, param2;
    };
    RECORD(target, TargetGuideObjectEnabled, targetGuideObject, cursorTarget, CursorTargetGuideObjectEnabled,
           cursorTargetGuideObject, punchMode, endStep)
    Maybe<Node> target, cursorTarget;
    bool TargetGuideObjectEnabled = false, CursorTargetGuideObjectEnabled = false;
    FindGuideObject targetGuideObject, cursorTargetGuideObject;
    bool punchMode = false, endStep = false;  // see Popup_Guide_Mask.h
  };
  struct DialogStep {
    RECORD(id, endStep)
    int id = 0;
    bool endStep = false;
  };
  struct CallbackStep {
    RECORD(events, endStep)
    Event<> events;
    bool endStep = false;
  };
  struct EventStep {
    RECORD(type, param1, param2, throwErrorType)
    GuideEventType type = GuideEventType::NONE, throwErrorType = GuideEventType::NONE;
    std::string param1, param2;  // empty ones match anything
  };
  struct TrackObjectStep {
    RECORD(target, activeType)
    using ActiveType = GuideActiveType;
    Maybe<Node> target;
    ActiveType activeType = ActiveType::NONE;
  };
  struct Trigger {
    RECORD(type, param1)
    GuideTriggerType type = GuideTriggerType::NONE;
    std::string param1;
  };
  struct Step {
    RECORD(startDelay, endDelay, MaskStepEnabled, maskStep, DialogStepEnabled, dialogStep, CallbackStepEnabled,
           callbackStep, EventStepEnabled, eventStep, TrackObjectStepEnabled, trackObjectStep, endTriggers)
    float startDelay = 0, endDelay = 0;
    bool MaskStepEnabled = false, DialogStepEnabled = false, CallbackStepEnabled = false, EventStepEnabled = false,
         TrackObjectStepEnabled = false;
    MaskStep maskStep;
    DialogStep dialogStep;
    CallbackStep callbackStep;
    EventStep eventStep;
    TrackObjectStep trackObjectStep;
    std::vector<Trigger> endTriggers;
  };

  int achievementID = 0;
  int parentAchievementID = 0;  // it runs only right after that guide, and is skipped in a later run of the game
  bool checkGuideOnStart = true, endGuideOnDestroy = false, waitAllPopupClosed = false;
  std::string waitAllPopupClosedExcept;
  std::vector<Condition> skipConditions, conditions;
  std::vector<Step> steps;

  // An achievement and its state, a screen's name, a map; numbers in digits. Dropped unless a step waits for events.
  static void DispatchEvent(GuideEventType type, std::string first = {}, std::string second = {});

  bool Check();
  void CheckAndRun();
  using Component::Run;
  Routine Run(int idx, bool simulate);  // from that step on; `simulate` counts only for the first one
  void Simulate();                      // whatever Check says, for trying one out
  void Skip();
  void End();
  void RunTrigger(const Trigger& trigger);
  static void ClearAchievement(int id);

  void HandleEvent(const GameEvent& event) override;
  void Activated() override;
  void Started() override;
  void Deactivated() override;
  void Destroyed() override;

 private:
  Routine Begin(bool simulate);
  Routine RunStep(size_t index);
  bool MayBegin() const;
  void ShowMask(const MaskStep& mask);
  void ShowDialog(const Step& shown);
  void ListenFor(const EventStep& awaited);
  bool IsStepOver();
  void HidePopups();
  void Abort();

  static inline Ref<Guide> running;
  static inline std::deque<GuideEvent> guideEvents;
  using Key = std::pair<int64_t, int>;  // player and mark
  Key OwnKey() const;
  // Of this run of the game
  static inline std::set<Key> endedGuides;

  Step* step = nullptr;
  Ref<UIPopup> popupMask, popupDialog;
  RoutineHandle beginning;
  bool hasStarted = false, ended = false, wasAborted = false;
  bool isStepEnded = false, throwError = false;
  size_t popupsShown = 0;  // by this step
};

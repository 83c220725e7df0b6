#include "features/progression/guides/Guide.h"

#include "core/Localization.h"
#include "core/Parse.h"
#include "features/progression/conversations/Conversations.h"
#include "features/progression/guides/Popup_Guide_Mask.h"
#include "features/shop/draws/Draws.h"
#include "net/messages/players.pb.h"
#include "shell/Ask.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/rooms/QuickMove.h"
#include "ui/Guide_Object.h"
#include "world/GameContainer.h"
#include "world/Room.h"

REGISTER(Guide)

namespace {

using Utility::Trim;

GameManager& Game() { return GameManager::Get(); }
bool IsReached(int id) { return id > 0 && MyPlayer::Get()->IsAchievementCompletedOrGotReward(id); }

bool Holds(const Guide::Condition& condition) {
  const AchievementPtr& own = MyPlayer::Get()->GetAchievementByDataID(condition.id);
  return own && own->state() == condition.state;
}

bool IsSkippedBy(const std::vector<Guide::Condition>& conditions) {
  bool wasAnd = false;
  for (const Guide::Condition& one : conditions) {
    if (one.andNext && !Holds(one)) return false;
    if (!one.andNext && (wasAnd || Holds(one))) return true;
    wasAnd = one.andNext;
  }
  return wasAnd;
}

bool IsAllowedBy(const std::vector<Guide::Condition>& conditions) {
  bool result = conditions.empty();
  for (const Guide::Condition& one : conditions) {
    result |= Holds(one);
    if (one.andNext != result) return result;
  }
  return result;
}

Node* Choose(const Maybe<Node>& plain, bool searches, const Guide::MaskStep::FindGuideObject& search) {
  Node* marked =
      searches && search.rootTarget ? Guide_Object::Find(*search.rootTarget, search.param1, search.param2) : nullptr;
  return marked ? marked : plain.Get();
}

Node* Shown(const Guide::MaskStep& mask) {
  return Choose(mask.target, mask.TargetGuideObjectEnabled, mask.targetGuideObject);
}

bool Matches(const Guide::EventStep& awaited, const GuideEvent& event) {
  auto fits = [](std::string_view wanted, const std::string& given) { return wanted.empty() || wanted == given; };
  return event.type == awaited.type &&
         (event.type >= GuideEventType::GACHA_SUCCEED ||
          (fits(Trim(awaited.param1), event.args[0]) && fits(Trim(awaited.param2), event.args[1])));
}

const bool hearsOfRooms = QuickMove::tellGuides.Fill(
    [](int mapID) { Guide::DispatchEvent(GuideEventType::JOIN_OR_CREATE_ROOM, std::to_string(mapID)); });
const bool hearsOfDraws = tellGuidesOfDraw.Fill([](DrawMoment moment) {
  Guide::DispatchEvent(moment == DrawMoment::GACHA_SUCCEED  ? GuideEventType::GACHA_SUCCEED
                       : moment == DrawMoment::GACHA_FAILED ? GuideEventType::GACHA_FAILED
                                                            : GuideEventType::GACHA_RESULT_SHOWN);
});

}  // namespace

Guide::Key Guide::OwnKey() const { return {MyPlayer::Get() ? MyPlayer::Get()->ID() : 0, achievementID}; }

// --- Whether it runs

void Guide::Started() {
  EventBehaviour::Started();
  hasStarted = true;
  if (checkGuideOnStart) CheckAndRun();
}

// A pooled screen opens again.
void Guide::Activated() {
  if (hasStarted && checkGuideOnStart) After(this, 0, [this] { CheckAndRun(); });
}

void Guide::HandleEvent(const GameEvent& event) {
  using enum GameEventType;
  if (ended) return;
  if (running.Get() != this) {
    if (event.type == MY_ACHIEVEMENT_UPDATED || event.type == GUIDE_ENDED || event.type == MAP_LOADED) CheckAndRun();
  } else if (event.type == POPUP_SHOWN && GameManager::Get().shownNow) {
    DispatchEvent(GuideEventType::POPUP_SHOWN, GameManager::Get().shownNow->node->name);
  } else if (auto* own = event.type == MY_ACHIEVEMENT_UPDATED ? event.args[0].As<network::TAchievement>() : nullptr) {
    DispatchEvent(GuideEventType::ACHIEVEMENT_UPDATED, std::to_string(own->id()), std::to_string(own->state()));
  }
}

void Guide::DispatchEvent(GuideEventType type, std::string first, std::string second) {
  if (running && running->step && running->step->EventStepEnabled)
    guideEvents.push_back(GuideEvent::Get(type, std::move(first), std::move(second)));
}

bool Guide::Check() {
  if (!IsActive() || !MyPlayer::Get() || !Room::Get() || !GameContainer::Get() || step) return false;
  ended |= IsReached(achievementID);
  if (ended) return false;
  if (parentAchievementID > 0 && !endedGuides.contains({MyPlayer::Get()->ID(), parentAchievementID})) {
    if (IsReached(parentAchievementID)) Skip();
    return false;
  }
  if (IsSkippedBy(skipConditions)) return Skip(), false;
  return IsAllowedBy(conditions);
}

void Guide::CheckAndRun() {
  if (Check() && !beginning.IsRunning()) beginning = Run(Run(0, false));
}

void Guide::Simulate() {
  if (!beginning.IsRunning() && running.Get() != this) beginning = Run(Run(0, true));
}

Routine Guide::Run(int idx, bool simulate) { return idx == 0 ? Begin(simulate) : RunStep(size_t(idx)); }

bool Guide::MayBegin() const {
  auto blocks = [this](const Ref<UIPopup>& popup) {
    return popup->blockRaycasts && popup->node->name != Trim(waitAllPopupClosedExcept);
  };
  return !running && !(waitAllPopupClosed && std::ranges::any_of(Game().Popups(), blocks));
}

Routine Guide::Begin(bool simulate) {
  co_await Frames(1);  // whoever else hears the same event has had its turn
  // One screen may follow another a moment later, and would come below the mask.
  do {
    co_await Until{[this] { return MayBegin(); }};
    co_await Seconds(steps.empty() ? 0 : steps[0].startDelay);
  } while (!MayBegin());
  if (!simulate && !Check()) co_return;
  running = this;
  ended = wasAborted = false;
  Run(RunStep(0));
}

// --- A step

Routine Guide::RunStep(size_t index) {
  if (index >= steps.size()) co_return End();
  Step& now = steps[index];
  step = &now;
  if (index > 0 && now.startDelay > 0) co_await Seconds(now.startDelay);  // the first one is waited for in Begin
  isStepEnded = throwError = false;
  popupsShown = 0;
  if (now.MaskStepEnabled) ShowMask(now.maskStep);
  if (now.DialogStepEnabled && step) ShowDialog(now);
  if (now.CallbackStepEnabled) {
    now.callbackStep.events();
    isStepEnded |= now.callbackStep.endStep;
  }
  if (!step) co_return HidePopups();  // the host has closed over it
  if (now.EventStepEnabled) ListenFor(now.eventStep);

  auto isClosedByOthers = [this] {
    auto isOpen = [](const Ref<UIPopup>& popup) { return size_t(popup && popup->IsOpen()); };
    return isOpen(popupMask) + isOpen(popupDialog) < popupsShown;
  };
  co_await Until{[this, isClosedByOthers] { return IsStepOver() || isClosedByOthers(); }};
  if (throwError) {
    Game().ShowAlert(L("Guide_ThrowError"));
    Skip();
    co_return End();
  }
  if (!isStepEnded) co_return Abort();
  if (now.endDelay > 0) co_await Seconds(now.endDelay);
  HidePopups();
  Run(RunStep(index + 1));
  for (const Trigger& trigger : now.endTriggers) RunTrigger(trigger);
}

void Guide::ShowMask(const MaskStep& mask) {
  Node* target = Shown(mask);
  throwError = !target;
  if (!target) return;
  std::function<void()> tapped;
  if (mask.endStep) {
    tapped = [self = Ref(this)] {
      if (!self) return;
      self->isStepEnded = true;
      if (self->popupMask) self->popupMask->Hide();
    };
  }
  Ref<Popup_Guide_Mask> shown = Game().ShowPopup<Popup_Guide_Mask>();
  shown->Initialize(*target,
                    Choose(mask.cursorTarget, mask.CursorTargetGuideObjectEnabled, mask.cursorTargetGuideObject),
                    mask.punchMode, tapped);
  popupMask = shown.Get();
  popupsShown++;
}

void Guide::ShowDialog(const Step& shown) {
  auto done = [this, ends = shown.dialogStep.endStep](const DialogAnswers&) {
    if (!ends) return;
    isStepEnded = true;
    if (popupDialog) popupDialog->Hide();
  };
  popupDialog =
      ShowConversation(shown.dialogStep.id, {.ended = {this, done},
                                             .maskVisible = !shown.MaskStepEnabled,
                                             .maskClickable = !shown.MaskStepEnabled || !shown.maskStep.endStep,
                                             .hideOnComplete = false,
                                             .explained = shown.MaskStepEnabled ? Shown(shown.maskStep) : nullptr});
  popupsShown++;
}

void Guide::ListenFor(const EventStep& awaited) {
  guideEvents.clear();
  const auto id = Utility::TryParse<int>(awaited.param1), state = Utility::TryParse<int>(awaited.param2);
  if (awaited.type == GuideEventType::ACHIEVEMENT_UPDATED && id && state) isStepEnded |= Holds({*id, *state});
}

bool Guide::IsStepOver() {
  for (; step->EventStepEnabled && !isStepEnded && !throwError && !guideEvents.empty(); guideEvents.pop_front()) {
    throwError = guideEvents.front().type == step->eventStep.throwErrorType;
    isStepEnded = !throwError && Matches(step->eventStep, guideEvents.front());
  }
  if (const TrackObjectStep& track = step->trackObjectStep; step->TrackObjectStepEnabled && !step->EventStepEnabled) {
    const bool isActive = track.target && track.target->IsActiveSelf();
    isStepEnded |= track.activeType == (isActive ? GuideActiveType::ACTIVE : GuideActiveType::INACTIVE);
  }
  return isStepEnded || throwError;
}

void Guide::RunTrigger(const Trigger& trigger) {
  using enum GuideTriggerType;
  if (trigger.type == SHOW_POPUP && !Game().GetPopup(trigger.param1)) Game().ShowPopup(trigger.param1);
  if (trigger.type == CLOSE_ALL_POPUPS) Game().HideAllPopups();
  if (trigger.type == CLEAR_ACHIEVEMENT) ClearAchievement(Utility::TryParse<int>(trigger.param1).value_or(0));
}

void Guide::HidePopups() {
  for (Ref<UIPopup> popup : {std::exchange(popupDialog, {}), std::exchange(popupMask, {})}) {
    if (popup && popup->IsOpen()) popup->Hide();
  }
}

// --- Its end

void Guide::ClearAchievement(int id) {
  if (id > 0 && MyPlayer::Get()) MyPlayer::Get()->ClearAchievement(id);
}

void Guide::Skip() {
  for (int id : {achievementID, parentAchievementID}) ClearAchievement(id);
}

void Guide::End() {
  if (running.Get() == this) running = {};
  Abort();
  ended = true;
  wasAborted = false;
  if (!MyPlayer::Get()) return;
  endedGuides.insert(OwnKey());
  ClearAchievement(achievementID);
  gameEvents.DispatchEvent(GameEventType::GUIDE_ENDED);
}

// The mark stays open, and other guides may run.
void Guide::Abort() {
  if (!step) return;
  step = nullptr;
  if (running.Get() == this) running = {};
  wasAborted = true;
  HidePopups();
}

void Guide::Deactivated() { Abort(); }

void Guide::Destroyed() {
  if (wasAborted && endGuideOnDestroy) End();
}

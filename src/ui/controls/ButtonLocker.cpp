/*
 * Looks up the achievement behind a key, and switches the button off or hides it until that
 * achievement is completed. RefreshLock sets the lock; ReleaseLock ends it, called either after a
 * new look-up or by HandleEvent on a matching update. They share lockedAchievementID as their
 * state, where -1 means unlocked.
 */
#include "ui/controls/ButtonLocker.h"

#include "data/GameData.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceManager.h"
#include "engine/elements/Image.h"
#include "net/messages/players.pb.h"
#include "ui/PopupHost.h"

REGISTER(ButtonLocker)

bool ButtonLocker::RefreshLock(std::string_view achievementKey) {
  if (!btAnim) btAnim = node->GetInParents<AnimatedButton>();
  const int id = GameData::Get().GetInt(achievementKey, -1);
  // A missing key, an id of 0 or a completed achievement releases an earlier lock, too.
  if (!btAnim || id <= 0 || isAchievementCompleted(id)) return ReleaseLock(), false;

  const ResourceAchievement* achievement = ResourceAchievement::Get(id);
  internalDesc = achievement ? achievement->descForLocker : "";
  lockedAchievementID = id;
  btAnim->node->SetActive(!deactivateWhenLocked);
  Show(!deactivateWhenLocked);
  if (deactivateWhenLocked) return true;
  btAnim->isFade = false;
  btAnim->SetInteractable(false);
  // The listener is added once and stays after a release, hence its own check of IsLocked().
  if (!std::exchange(isWatching, true))
    btAnim->onClickDisabled.Add(this, [this] {
      if (IsLocked()) OnClickDisabled();
    });
  return true;
}

void ButtonLocker::ReleaseLock() {
  if (!btAnim) return;
  Show(false);
  if (std::exchange(lockedAchievementID, -1) == -1) return;
  btAnim->node->SetActive(true);
  btAnim->SetInteractable(true);
  internalDesc.clear();
}

void ButtonLocker::Show(bool on) {
  // On the button's own node, hiding the locker would hide the button.
  if (node != btAnim->node) node->SetActive(on);
}

void ButtonLocker::HandleEvent(const GameEvent& event) {
  if (event.type != GameEventType::MY_ACHIEVEMENT_UPDATED || !IsLocked()) return;
  const auto* updated = event.args[0].As<network::TAchievement>();
  if (updated && updated->id() == lockedAchievementID && updated->state() > 99) ReleaseLock();
}

void ButtonLocker::OnClickDisabled() { PopupHost::Get().ShowToast(internalDesc); }

void ButtonLocker::Apply() {
  if (!btAnim && node->Parent()) btAnim = node->Parent()->Get<AnimatedButton>();
  AutoFitDimmedImage();
}

void ButtonLocker::AutoFitDimmedImage() {
  Image* dimmed = node->Find<Image>("Image");
  if (!dimmed || dimmed->picture || !btAnim) return;
  for (const Image* one : btAnim->node->AllInChildren<Image>()) {
    if (one->IsActive() && one->picture && one->color.a > 0) return dimmed->SetPicture(one->picture);
  }
}

#include "ui/controls/ButtonLocker.h"

#include "data/GameData.h"
#include "data/ResourceManager.h"
#include "engine/elements/Image.h"
#include "ui/PopupHost.h"

REGISTER(ButtonLocker)

bool ButtonLocker::RefreshLock(std::string_view achievementKey) {
  lockAchievementKey = achievementKey;
  if (!btAnim) btAnim = node->GetInParents<AnimatedButton>();
  const int id = GameData::Get().GetInt(achievementKey, -1);
  if (!btAnim || id <= 0 || isAchievementCompleted(id)) return ReleaseLock(), false;

  const ResourceAchievement* achievement = ResourceAchievement::Get(id);
  internalDesc = achievement ? achievement->descForLocker : "";
  isLocked = true;
  btAnim->node->SetActive(!deactivateWhenLocked);
  btAnim->SetLocked(true);
  btAnim->SetInteractable(false);
  if (!std::exchange(isWatching, true)) btAnim->onClickDisabled.Add(this, [this] { OnClickDisabled(); });
  return true;
}

void ButtonLocker::ReleaseLock() {
  if (!std::exchange(isLocked, false) || !btAnim) return;
  btAnim->node->SetActive(true);
  btAnim->SetLocked(false);
  btAnim->SetInteractable(true);
  internalDesc.clear();
}

void ButtonLocker::OnClickDisabled() {
  if (!internalDesc.empty()) PopupHost::Get().ShowToast(internalDesc);
}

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

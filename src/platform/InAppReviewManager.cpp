#include "platform/InAppReviewManager.h"

#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/storage/PreferenceStore.h"
#include "platform/PlatformManager.h"
#include "platform/Services.h"

constexpr const char* requestedKey = "InAppReviewManager.requested";

static void HandleEnd(ReviewError error) {
  if (error == ReviewError::None) return;
  PlatformManager::OpenURL(PlatformManager::GetMarketURL(false));
  LogError("The store did not ask for a review: {}", int(error));
}

InAppReviewManager& InAppReviewManager::Get() {
  static InAppReviewManager one;
  return one;
}

void InAppReviewManager::Request(bool forced) {
  if (Preferences().GetInt(requestedKey) == 1 && !forced) return;
  Guard("InAppReviewManager", "Request", [] { Platform().review->Ask(HandleEnd); });
  Preferences().SetInt(requestedKey, 1);
  Preferences().Flush();
}

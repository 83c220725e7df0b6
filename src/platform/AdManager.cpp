#include "platform/AdManager.h"

#include <limits>
#include <optional>

#include "core/Config.h"
#include "core/EventBus.h"
#include "core/Localization.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/object/Object.h"
#include "platform/PlatformManager.h"
#include "platform/Services.h"

namespace {

constexpr double secondsBetweenLoads = 10;

double rewardedLoadedAt = -std::numeric_limits<double>::infinity();

// Nothing for a type that the game does not sell.
std::optional<std::string> UnitOf(AdType type) {
  if (Utility::IsDebugMode()) return "";
  const std::string& unit = Config::Get().rewardedAdUnit;
  return type == AdType::Rewarded && !unit.empty() ? std::optional(unit) : std::nullopt;
}

void Prepare(AdType type, std::function<void(bool)> done = {}) {
  std::optional<std::string> unit = UnitOf(type);
  if (!unit) {
    if (done) done(false);
    return;
  }
  if (type == AdType::Rewarded) rewardedLoadedAt = Time().real;
  Platform().adverts->Load(type, *unit, [=](const std::string& error) {
    if (!error.empty()) LogError("{} ad failed to load: {}", NameOf(type), error);
    if (done) done(error.empty());
  });
}

void Show(AdType type, std::function<void()> success) {
  AdEvents events;
  if (type == AdType::Rewarded) {  // what follows is worth seeing, so it waits until nothing lies over it
    struct Watched {
      bool isEarned = false, isClosed = false;
    };
    auto watched = std::make_shared<Watched>();  // services tell of both in either order
    events.rewarded = [watched, success] {
      if (!std::exchange(watched->isEarned, true) && watched->isClosed) success();
    };
    events.closed = [watched, success] {
      if (!std::exchange(watched->isClosed, true) && watched->isEarned) success();
    };
  } else {
    events.closed = [success = std::move(success)] {
      success();
      Prepare(AdType::Interstitial);
    };
  }
  Platform().adverts->Show(type, std::move(events));
  SetTimeScale(1);
  LogInfo("{} ad shown", NameOf(type));
  if (type == AdType::Rewarded) Prepare(type);
}

void ShowBanner(std::function<void()> success, std::function<void()> failed) {
  Prepare(AdType::Banner, [=](bool isLoaded) {
    if (!isLoaded) return failed();
    Platform().adverts->Show(AdType::Banner,
                             {.tapped = [] { gameEvents.DispatchEvent(GameEventType::BANNER_CLICKED); }});
    success();
  });
}

}  // namespace

void AdManager::Initialize() {
  Platform().adverts->Start([] { Prepare(AdType::Rewarded); });
}

void AdManager::ShowAd(Object* owner, AdType type, std::function<void()> success, std::function<void()> failed) {
  auto call = [owner = Keep(owner)](std::function<void()> callback) {
    return [owner, callback = std::move(callback)] {
      if (callback) callback();
    };
  };
  Guard("AdManager", "ShowAd", [&] {
    if (type == AdType::Banner) return ShowBanner(call(std::move(success)), call(std::move(failed)));
    if (Platform().adverts->IsReady(type)) return Show(type, call(std::move(success)));
    call(std::move(failed))();
    if (type == AdType::Rewarded)
      PrepareRewardedAdIfNotReady();
    else
      Prepare(type);
  });
}

void AdManager::HideBannerAd() { Platform().adverts->HideBanner(); }

void AdManager::PrepareRewardedAdIfNotReady() {
  if (Time().real - rewardedLoadedAt < secondsBetweenLoads) return;
  if (!Platform().adverts->IsReady(AdType::Rewarded)) Prepare(AdType::Rewarded);
}

bool PlatformManager::CanShowVideoAD() { return platformHooks.ownsAdFree() || platformHooks.isInLobby(); }

void PlatformManager::ShowVideoAD(Object* owner, std::function<void(bool)> callback, bool forced) {
  const PlatformHooks& game = platformHooks;
  if (game.ownsAdFree()) {
    game.showToast(L("ShowVideoAd_AD_FREE"));
    return callback(true);
  }
  if (!forced && !CanShowVideoAD()) return game.showToast(L("ShowVideoAd_AlertHuntingUsers"));
  auto end = [owner = Keep(owner), callback = std::move(callback)](bool isEarned) {
    return [owner, callback, isEarned] { callback(isEarned); };  // the reward may wait until the owner has gone
  };
  AdManager::ShowAd(
      nullptr, AdType::Rewarded, [=] { platformHooks.giveReward(end(true)); },
      [=] { platformHooks.showAlert(L("Alert_VideoAD_NotReady"), end(false)); });
}

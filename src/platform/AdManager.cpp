/*
 * Shows adverts through the platform's service and has the next ones loaded. ShowAd picks the
 * function for a type; rewarded and interstitial ones must be ready beforehand, while a banner is
 * loaded on demand and shown once it is there. ShowVideoAD stands on top of this: it settles who
 * gets a reward without an advert or may not watch one now, and passes the outcome to the game's
 * hooks. Loads of rewarded adverts share one time stamp, which spaces out the repeated attempts.
 */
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
#include "engine/stage/Stage.h"
#include "platform/PlatformManager.h"
#include "platform/Services.h"

namespace {

constexpr double secondsBetweenLoads = 10;

// Infinitely long ago, so the first attempt is never held back.
double rewardedLoadedAt = -std::numeric_limits<double>::infinity();

// Nothing for a type that the game does not sell.
std::optional<std::string> UnitOf(AdType type) {
  // An empty unit is a real answer and asks for test adverts; only nullopt means that there is no
  // place for this type.
  if (Utility::IsDebugMode()) return "";
  const std::string& unit = Config::Get().rewardedAdUnit;
  return type == AdType::Rewarded && !unit.empty() ? std::optional(unit) : std::nullopt;
}

void Load(AdType type, std::function<void(const AdResponse&)> done) {
  const std::optional<std::string> unit = UnitOf(type);
  // Without a unit `done` runs at once, before Load returns, so callers handle this like any
  // failed load.
  unit ? Platform().adverts->Load(type, *unit, std::move(done)) : done({.error = "the game has no place for it"});
}

void Prepare(AdType type, std::string_view name) {
  // The answer may come later, and only a view of `name` is copied: it must outlive the load, as
  // the literals passed here do.
  Load(type, [=](const AdResponse& response) {
    response.error.empty() ? LogInfo("{} ad loaded with response : {}", NameOf(type), response.text)
                           : LogError("{} ad failed to load an ad with error : {}", name, response.error);
  });
}

void Tell(const std::function<void()>& callback) {
  if (callback) callback();
}

}  // namespace

void AdManager::Initialize() { Platform().adverts->Start(PrepareRewardedAd); }

void AdManager::ShowAd(Object* owner, AdType type, std::function<void()> success, std::function<void()> failed) {
  // What Keep returns travels inside the callback and stays as long as that does. The wrapped
  // callback is never empty itself; Tell checks the one within.
  auto keep = [owner = Keep(owner)](std::function<void()> callback) {
    return [owner, callback = std::move(callback)] { Tell(callback); };
  };
  // The order must follow the values of AdType, since the type is the index.
  constexpr decltype(&ShowBannerAd) shows[] = {ShowBannerAd, ShowInterstitialAd, ShowRewardedAd};  // by AdType
  Guard("AdManager", "ShowAd", [&] { shows[int(type)](keep(std::move(success)), keep(std::move(failed))); });
}

// What follows is worth seeing, so it waits until nothing lies over it. Services tell of both in either order.
void AdManager::ShowRewardedAd(std::function<void()> success, std::function<void()> failed) {
  // The caller hears of the failure at once. The new load goes through the time check, so repeated
  // taps don't start one each.
  if (!Platform().adverts->IsReady(AdType::Rewarded)) {
    Tell(failed);
    return PrepareRewardedAdIfNotReady();
  }
  struct Watched {
    bool isEarned = false, isClosed = false;
  };
  // Shared, because both events need the same flags after this function has returned.
  auto watched = std::make_shared<Watched>();
  AdEvents events;
  events.rewarded = [watched, success] {
    // Whichever event comes second finds the other flag set and calls `success`. Reward first:
    // only `isEarned` is set, then closing pays out. An event that is told twice finds its own
    // flag already set and does nothing, so nobody is paid twice.
    if (!std::exchange(watched->isEarned, true) && watched->isClosed) Tell(success);
  };
  events.closed = [watched, success] {
    if (!std::exchange(watched->isClosed, true) && watched->isEarned) Tell(success);
  };
  Platform().adverts->Show(AdType::Rewarded, std::move(events));
  SetTimeScale(1);
  // Load replaces only the advert that is held, not the one on show, so the next can be fetched
  // while this one plays.
  PrepareRewardedAd();
  LogInfo("[AdManager] ShowRewardedAd");
}

void AdManager::ShowInterstitialAd(std::function<void()> success, std::function<void()> failed) {
  if (!Platform().adverts->IsReady(AdType::Interstitial)) {
    Tell(failed);
    return PrepareInterstitialAd();
  }
  // Unlike a rewarded one, the next interstitial is loaded only after this one has closed.
  auto closed = [success] {
    Tell(success);
    PrepareInterstitialAd();
  };
  Platform().adverts->Show(AdType::Interstitial, {.closed = closed});
  SetTimeScale(1);
  LogInfo("[AdManager] ShowInterstitialAd");
}

void AdManager::ShowBannerAd(std::function<void()> success, std::function<void()> failed) {
  // No readiness check: each call loads a new banner, and `success` means that Show was called for
  // it, not that anybody tapped it.
  Load(AdType::Banner, [=](const AdResponse& response) {
    if (!response.error.empty()) return Tell(failed);
    Platform().adverts->Show(AdType::Banner,
                             {.tapped = [] { gameEvents.DispatchEvent(GameEventType::BANNER_CLICKED); }});
    Tell(success);
  });
}

void AdManager::HideAd(AdType type) {
  if (type == AdType::Banner) HideBannerAd();
}
void AdManager::HideBannerAd() { Platform().adverts->HideBanner(); }

float AdManager::BannerViewHeight() {
  // The service's height is taken as lines of a screen that has 800: 100 of them on a screen 1600
  // pixels high make 200.
  constexpr float lines = 800;
  return Platform().adverts->BannerHeight() / lines * TheScreen().pixels.y;
}

void AdManager::PrepareRewardedAd() {
  // Set when the load starts, not when it succeeds, so a failed one also has to wait out the ten
  // seconds before PrepareRewardedAdIfNotReady tries again.
  rewardedLoadedAt = Time().real;
  Prepare(AdType::Rewarded, "Rewarded");
}
void AdManager::PrepareInterstitialAd() { Prepare(AdType::Interstitial, "interstitial"); }

void AdManager::PrepareRewardedAdIfNotReady() {
  if (Time().real - rewardedLoadedAt < secondsBetweenLoads) return;
  if (!Platform().adverts->IsReady(AdType::Rewarded)) PrepareRewardedAd();
}

void PlatformManager::ShowVideoAD(Object* owner, VideoADCallback callback, bool forced) {
  const PlatformHooks& game = platformHooks;
  // Comes before the lobby check, so owners of the ad-free offer get their reward anywhere, and at
  // once.
  if (game.ownsAdFree()) {
    game.showToast(L("ShowVideoAd_AD_FREE"));
    return callback(true);
  }
  // Only the toast appears here; `callback` isn't called, so callers can't count on an answer.
  if (!forced && !game.isInLobby()) return game.showToast(L("ShowVideoAd_AlertHuntingUsers"));
  // Makes the final step for either outcome. Each one carries its own copy of the callback and the
  // kept owner, as the hooks may run it much later.
  auto end = [owner = Keep(owner), callback = std::move(callback)](bool isEarned) {
    return [owner, callback, isEarned] { callback(isEarned); };  // the reward may wait until the owner has gone
  };
  AdManager::ShowAd(
      nullptr, AdType::Rewarded, [=] { platformHooks.giveReward(end(true)); },
      [=] { platformHooks.showAlert(L("Alert_VideoAD_NotReady"), end(false)); });
}

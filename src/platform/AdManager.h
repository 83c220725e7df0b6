#pragma once
// Adverts, always with the next one loaded. Rewards go through PlatformManager::ShowVideoAD.
#include <functional>

#include "platform/Adverts.h"

class Object;

namespace AdManager {

// Starts the service; each start of the login scene may call it.
void Initialize();

// `success`: the advert is closed and its reward earned, the interstitial closed, the banner there. `failed`: there is
// none to show. Neither runs when the player closes an advert before its reward. Both may be empty.
void ShowAd(Object* owner, AdType type, std::function<void()> success, std::function<void()> failed);
void ShowRewardedAd(std::function<void()> success, std::function<void()> failed);
void ShowInterstitialAd(std::function<void()> success, std::function<void()> failed);
void ShowBannerAd(std::function<void()> success, std::function<void()> failed);

void HideAd(AdType type);  // a banner; others go by themselves
void HideBannerAd();
float BannerViewHeight();  // 0 without one; else as a share of 800 lines, in pixels of the screen

void PrepareRewardedAd();  // loads the next one in place of the one that is ready
void PrepareInterstitialAd();
// Loads a rewarded one when none is ready, once in ten seconds at most.
void PrepareRewardedAdIfNotReady();

}  // namespace AdManager

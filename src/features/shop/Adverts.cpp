#include "features/shop/Shop.h"
#include "platform/PlatformManager.h"
#include "shell/player/MyPlayer.h"
#include "world/OnceInField.h"

void WatchAdvert(std::function<void()> earned, std::function<void()> ended) {
  auto give = [earned, playerID = MyPlayer::Get()->ID()] {
    if (MyPlayer::Get()->ID() == playerID) earned();  // and not who has signed in meanwhile
  };
  const auto arrive = platformHooks.ownsAdFree() ? OnceInField : OnceBackInField;  // who is spared it was never away
  PlatformManager::ShowVideoAD(nullptr, [arrive, give, ended](bool isEarned) {
    if (isEarned) arrive(give);
    if (ended) ended();
  });
}

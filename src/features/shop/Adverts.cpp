#include "features/shop/Shop.h"
#include "platform/PlatformManager.h"
#include "shell/player/MyPlayer.h"
#include "world/OnceInField.h"

void WatchAdvert(std::function<void()> earned, std::function<void()> ended) {
  auto give = [earned, playerID = MyPlayer::Get()->ID()] {
    if (MyPlayer::Get()->ID() == playerID) earned();  // and not who has signed in meanwhile
  };
  PlatformManager::ShowVideoAD(nullptr, [give, ended](bool isEarned) {
    if (isEarned) OnceBackInField(give);
    if (ended) ended();
  });
}

#include "shell/scenes/AccountWatch.h"

#include <functional>
#include <string>

#include "shell/player/MyPlayer.h"
#include "shell/scenes/Connections.h"

bool AccountWatch::HasChanged() {
  const Connections& signedIn = Connections::Get();
  std::tuple now{std::hash<std::string>()(signedIn.accountID), signedIn.GetChainID(),
                 MyPlayer::Get() ? MyPlayer::Get()->ID() : 0};
  return std::exchange(known, now) != now;
}

// One device, one run of the game, several players: whoever signs in meets what a new program would show.
#include <fmt/format.h>

#include "core/Clock.h"
#include "core/TownMap.h"
#include "game/autoplay/SignInAtOnce.h"
#include "game/tour/Maps.h"
#include "prefs/GameSettings.h"
#include "server/Players.h"
#include "shell/GameManager.h"
#include "shell/rooms/QuickMove.h"
#include "shell/scenes/Connections.h"
#include "tests/Playing.h"
#include "tests/SampleWorld.h"
#include "units/MyPlayerUnit.h"
#include "units/controls/FieldButtons.h"

using namespace SampleWorld;

namespace {

constexpr const char* ferryman = "Popup_Dialog2:2000310";  // the second time he says less
constexpr int anySkill = 1;
constexpr double aWhile = 60;

// In town. It leaves all of it changed.
std::vector<std::string> WhatIsMet() {
  OpenLink(ferryman);
  Pass(5);
  std::vector<std::string> met{TextOf("Popup_Dialog2")};
  GameManager::Get().HideAllPopups();

  MyPlayerUnit& me = *MyPlayerUnit::Get();
  met.push_back(fmt::format("a skill cools for {}", me.GetSkillCoolingTime(anySkill)));
  MyPlayerUnit::MarkSkillCooling(anySkill, aWhile, Cooling::Exactly);
  for (auto* readyAt : {&UseItemButton::PotionCooldownAt, &UseItemButton::CooldownAt}) {
    met.push_back(fmt::format("a drink is there: {}", **readyAt <= worldClock.ServerTime()));
    **readyAt = worldClock.ServerTime() + aWhile;
  }
  met.push_back(fmt::format("last hunted on {}, plays on {}", lastDungeonMapID.Get(), gameSettings.autoMode.Get()));
  lastDungeonMapID.Set(reedBank);
  gameSettings.autoMode.Set(!gameSettings.autoMode.Get());
  met.push_back(fmt::format("special options in the gym: {}", *MyPlayerUnit::ApplySpecialOptionInGym));
  *MyPlayerUnit::ApplySpecialOptionInGym = false;
  return met;
}

void SignIn(const std::string& login) {
  SignOutAtOnce();
  SignInAtOnce(login);
  ArrivesIn(MapIDs::LOBBY);
  Pass(3);
  GameManager::Get().HideAllPopups();
}

}  // namespace

TEST(Accounts, EachServerHasItsOwnWayOfPlayingAndTheDeviceOneVolume) {
  Session game;
  auto choose = [](int chain) {
    selectedChainID.Set(chain);
    GamePrefs<>::ClearAll();
    return fmt::format("{} {} {}", gameSettings.autoMode.Get(), gameSettings.autoPotionAt.Get(),
                       gameSettings.bgmVolume.Get());
  };
  gameSettings.autoMode.Set(false);
  gameSettings.autoPotionAt.Set(0.25f);
  gameSettings.bgmVolume.Set(0.75f);
  EXPECT_EQ(choose(2), "true 0.5 0.75");
  EXPECT_EQ(choose(1), "false 0.25 0.75");
}

TEST(Accounts, TheNextOneMeetsWhatANewProgramShows) {
  Session game;
  const std::vector<std::string> first = WhatIsMet();
  EXPECT_NE(WhatIsMet(), first) << "nothing of it is remembered at all";

  AddPlayer(TheServers(), "Ash", "veteran", "GUEST_ash");
  const std::string login = Connections::Get().accountID;
  SignIn("GUEST_ash");
  EXPECT_EQ(WhatIsMet(), first);
  lastDungeonMapID.Set(blossomPath);
  SignIn(login);
  EXPECT_EQ(lastDungeonMapID.Get(), reedBank) << "what the device has kept for the first one";
}

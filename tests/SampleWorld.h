#pragma once
// Rows of the sample world that several tests play with. What one file alone needs it names itself. Those that the
// tour's roads use too are in src/game/tour/: Maps.h, BagSteps.h, EventSteps.h, PetSteps.h, RealmSteps.h.
#include "core/TownMap.h"
#include "game/tour/Maps.h"

namespace SampleWorld {

constexpr int heartTonic = 50607, tea = 50609, polishingStone = 50615, spareWick = 160002, letterOfParting = 1700108;
constexpr int pinwheel = 10201, stormStar = 10202, emberPinwheel = 10205, sling = 1700011, phoenixPlume = 1700071;
constexpr int lamplightersRobe = 31001, waxGloves = 31002, inkDyedRobe = 1500013, fireworkGauntlets = 1600502;
constexpr int blotWiper = 2300501, cleanPage = 2300502;     // titles, and the goals that bring them
constexpr int reedBankLit = 61001, blossomPathLit = 61002;  // conquests
constexpr int strawHat = 2300110;                           // a character
constexpr int blot = 2001, lampback = 2003, dustBlot = 2000013;

// Maps
constexpr int caravanRest = 2000200, morningDune = 2000211, abyssOfInk = 2100101, oldYear = 2100800;
constexpr int relicVault = 2100601, coinPit = 2100611, endlessStair = 2100621;
constexpr int starMeadowStage1 = 2100511, starMeadowStage2 = 2100512;

}  // namespace SampleWorld

#pragma once
// What the roads and the tests of orbs, seals and relics share.
#include <cstdint>

namespace RealmItems {
constexpr int dimEmber = 2500011, dimMoss = 2500012, cutDimEmber = 2500211, ring = 2500301, chisel = 50619;
constexpr int clayBlade = 2501011, clayShell = 2501012, claySun = 2501014, bronzeShell = 2501022;
constexpr int core = 2502100, shellBough = 2502120;
constexpr int dust = 2503001, blessing = 2503002, buriedBell = 2503111, buriedVase = 2503121, wakingVase = 2503122;
}  // namespace RealmItems

int64_t IdOfOwned(int dataID);
int64_t GetRingWithOrb();             // in the first of its three sockets; its id
int SetSeal(int sealID, int nodeID);  // by their data ids; the status
void FillOrbCells();                  // in Popup_MergeOrb, with the first orb that it offers

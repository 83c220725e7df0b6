#pragma once
// What the roads and tests of pets share.
#include "game/autoplay/Steps.h"
#include "server/model/Items.h"

namespace SamplePets {

constexpr int pip = 61001, mochi = 2210102, blossomMochi = 2210202, puddle = 2210203, quill = 2210304;
constexpr int pebble = 2210105, cinder = 2210206, rozoz = 2290001;
constexpr int nimbus = 2210508, dawnNimbus = 2210608;
constexpr int riceBall = 2200001, apple = 2200002, noodles = 2200003, moonCake = 2200004, dumpling = 70001;
constexpr int thread = 2200005, wind = 2200011;
constexpr int thunderclap = 2200111;

// The first one of that kind, as the servers have it
inline network::TItem& MyPet(int dataID) {
  network::TItem* pet = MyAccount().FindItemByDataID(dataID);
  Expect(pet, "a pet " + std::to_string(dataID));
  return *pet;
}
inline network::TItemPetOption& StateOf(int dataID) { return *MyPet(dataID).mutable_option()->mutable_pet_option(); }
inline void OpenFor(const std::string& screen, int dataID) {
  Pass(0.2);
  OpenLink(screen + ":" + std::to_string(MyPet(dataID).id()));
}

}  // namespace SamplePets

#pragma once
// What the roads and the tests of the bag share.
#include <string>

namespace BagItems {
constexpr int reed = 1500001, ember = 1500003, greatTonic = 1500011, elixir = 1500012, festivalBox = 53001,
              parcel = 1500021, apprenticePiece = 1500301, coat = 1600001;
}

std::string SlotOf(int dataID, const std::string& list = "Slots");  // its path, while the list is not scrolled
void OpenOwned(const std::string& screen, int dataID);
void PickPiece();  // in Popup_RegisterEquipment, the first one that fits

#pragma once
// The wardrobe, for the other features. Its screens open by links:
//
//   Popup_Closet[:TAB]               0 characters, 1 titles, 2 gear and capes, 3 damage numbers
//   Popup_Closet_Title:DATAID        Popup_Closet_DamageSkin:DATAID        Popup_CraftSkin:DATAID
//   Popup_PromoteSkin:ID             Popup_SkinSubOptionChange:ID:OPTION   Popup_Closet_Combine
//   Popup_SetEmblem:TYPE:DATAID      EMBLEM or CLAN_EMBLEM, and the one in use
#include <functional>
#include <string_view>

#include "data/ResourceItem.h"
#include "engine/object/OwnedCall.h"

// The player's emblem is worn and that of the player's clan changed. Without a clan `chosen` only hears the choice.
void ShowEmblemChooser(ItemType type, int equippedDataID, OwnedCall<int> chosen = {});

// Offers the colours of names. It stays open while `accepts` says no.
void ShowColorPicker(std::string_view title, std::function<bool(Color)> accepts, std::string_view okText = "OK");

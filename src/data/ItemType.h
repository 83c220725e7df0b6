#pragma once
// The types of items. Who only passes items on needs no more than this and `struct ResourceItem;`.
#include "core/Localization.h"
#include "engine/base/Enum.h"

ENUM(ItemType, UNKNOWN, AVATAR, PET, WEAPON, CARD, BUFF, MATERIAL, FISH, PLANT, NODE, ITEM, STAT, CLAN_STAT,
     CLAN_MASTER_STAT, ACHIEVEMENT_STAT, SPAWN, SPAWN_PET, SPAWN_RELIC, EMOTION, EMBLEM, CLAN_EMBLEM, SEASON_PASS,
     EVENT_PASS, RUBY, TIER, RANK_SEASON, RANKING, CLAN_RANKING, POTION, GACHA, SET, COUPON, DAMAGE_SKIN, TITLE,
     TITLE_SET, PREFIX, SHURIKEN_TRAIL, GAME_BOARD, FARM, BODY, WRIST_GUARD, BOOTS, CIRCLET, CAPE, PENDANT, RING, GEAR,
     GEAR_SKIN, CAPE_SKIN, TALISMAN, BRACELET, UTILITY, NOTICE, TICKET, BONUS, BOARD, RECIPE, ACHIEVEMENT, SYSTEM,
     ATTENDANCE, EVENT_SPECIAL_BONUS)
std::string L(ItemType type, const auto&... arguments) {
  return L("ResourceItem_Type_" + std::string(NameOf(type)), arguments...);
}

#pragma once
// Small sets of numbers that servers, game data and the client share. Larger ones have files of their own: ItemIDs.h,
// LegacyIDs.h, RankingIDs.h, RoomMode.h, UnitStat.h.
#include <cstdint>

#include "engine/base/Enum.h"

namespace Constants {

constexpr int MAX_GRADE = 8, MAX_ITEM_COUNT = 2'000'000'000;
constexpr int MAX_ITEM_LEVEL = 7, MAX_CHARACTER_LEVEL = 10;
constexpr int QUICK_JOIN_ROOM_ID = -5000, SHOP_ROOM_ID = -6000, CLAN_ROOM_ID = -6001;
constexpr int64_t MAX_GAME_MONEY = 5'000'000'000'000'000'000;
constexpr const char* SUBSET = "veraveda";  // the stem of what asset folders are called
constexpr bool DEVELOPMENT_MODE = false, IGNORE_ASSETBUNDLE = false;

// What things on a map collide with, as older map files call it
namespace Layers {
constexpr const char *PLATFORMS = "Platforms", *PLAYERS = "Players", *PLAYERS_HIT = "Players_Hit",
                     *MAP_EVENTS = "Map_Events", *DANGERS = "Dangers";
}

// Bits
namespace AssetBundleType {
constexpr int COMMONS = 1, MAPS = 2, UNITS = 4, ALL = 65535;
}

// As older data files call them
namespace Grade {
constexpr int NORMAL = 1, ADVANCED = 2, RARE = 3, HERO = 4, LEGENDARY = 5, DIVINE = 6, ULTIMATE = 7, LAST = 8;
}

// Bits that say on whose side a unit is.
namespace TeamTag {
constexpr uint32_t NONE = 0, PLAYER = 1, ENEMY = 2, TEAM_HOME = 4, TEAM_AWAY = 8, NEUTRAL = 0xFFFFFFFF;
}

// Entries of Preferences() that no GamePrefs stands for.
namespace Key {
constexpr const char *LOGIN_TYPE = "LOGIN_TYPE", *SNS_NAME = "SNS_NAME", *SELECTED_SERVER_ID = "SELECTED_SERVER_HOST",
                     *PLAY_COUNTER = "PLAY_COUNTER", *LAST_LOGIN_DATE = "LAST_LOGIN_DATE",
                     *LAST_CHANNEL = "LAST_CHANNEL", *BGM = "BGM", *FX = "FX",
                     *LOBBY_BUBBLE_LEVEL = "LOBBY_BUBBLE_LEVEL", *SHOW_RATE_APP_ALERT = "SHOW_RATE_APP_ALERT",
                     *HIDE_TEAM_HELPS = "HIDE_TEAM_HELPS";
// and those of two GamePrefs,
constexpr const char *SELECTED_CHAIN_ID = "SELECTED_CHAIN_ID",
                     *LOBBY_SELECTED_GOODS_DATA_ID = "LOBBY_SELECTED_GOODS_DATA_ID";
// and of Secrets(): who knows one can sign in with it
constexpr const char *SNS_ID = "SNS_ID", *GUEST_SNS_ID = "GUEST_SNS_ID";
}  // namespace Key

}  // namespace Constants

namespace Grade {
constexpr int NORMAL = 1, ADVANCED = 2, RARE = 3, HERO = 4, LEGENDARY = 5, DIVINE = 6, TRANSCENDENCE = 7, AWAKEN = 8;
}

// Places in the list of what a unit wears
namespace EquipSlot {

constexpr int BODY = 0, WRIST_GUARD = 1, BOOTS = 2, CIRCLET = 3, CAPE = 4, PENDANT = 5, RING = 6, GEAR = 7,
              GEAR_SKIN = 8, CAPE_SKIN = 9, TALISMAN = 10, BRACELET = 11, COUNT = 12;

constexpr bool IsSkinSlot(int slot) { return slot == GEAR_SKIN || slot == CAPE_SKIN; }
// The slot for an item type of the game tables, which has them in the same order; -1 for other types.
constexpr int GetSlot(int itemType) { return itemType >= 39 && itemType < 39 + COUNT ? itemType - 39 : -1; }
// The place of a slot when skins are left out.
constexpr int ToEquipmentSlot(int slot) { return slot < TALISMAN ? slot : slot - 2; }

}  // namespace EquipSlot

namespace InventoryType {
constexpr int ITEM = 1, EQUIPMENT = 2;
}

namespace ChatMessageType {
constexpr int DATE = -1, NORMAL = 0, NOTICE = 1, PARTY_PROMOTION = 2, ITEM_REQUEST = 3, ITEM_REQUEST_REPLY = 4,
              WORLD_CHAT_ONLY = 5;
}

// What the server writes over the middle of the screen
namespace CenterLabelType {
constexpr int DEFAULT = 0, ALERT = 1, HOT_TIME = 2, FRIEND = 3, RECOMMEND = 4, CHAT_ONLY = 5, FALLEN_READY = 6,
              FALLEN_START = 7, FALLEN_ENDED = 8;
}

// What players tell the server about a game within a room
namespace GameEventTypes {
constexpr int EVENT_FISH_ACTION_START = 101, EVENT_FISH_ACTION_SUCCESS = 102, EVENT_FISH_ACTION_FAILED = 103,
              EVENT_FISH_ACTION_UPGRADE = 104, TUTORIAL_SPAWN_UNITS = 201, TUTORIAL_KILL_ALL_ENEMY_UNITS = 202,
              REALM_TOGGLE_SCORE = 301;

constexpr bool IsUsingServant(int type) { return type >= EVENT_FISH_ACTION_START && type <= EVENT_FISH_ACTION_FAILED; }
}  // namespace GameEventTypes

// Realm fields count these stats in larger units.
namespace UnitConstants {
constexpr float DENOMINATION = 1e12f, REALM_ATTACK = 1e12f, REALM_HP = 1e8f, REALM_HP_REGEN = 1e8f,
                REALM_CRITICAL_DAMAGE_PERCENT = 1000;
}

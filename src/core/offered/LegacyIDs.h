#pragma once
// Numbers of older servers and game data, and the colours that went with them.
#include <string>
#include <string_view>

#include "engine/base/Color.h"

namespace LegacyStat {

constexpr int ATTACK = 0, DEFENSE = 1, MAGIC_ATTACK = 2, MAGIC_DEFENSE = 3, AGILITY = 4, LUCKY = 5, HP = 6, MP = 7,
              CUSTOM_1 = 101, CUSTOM_2 = 102, CUSTOM_3 = 103, CUSTOM_4 = 104, CUSTOM_5 = 105, CUSTOM_6 = 106,
              CUSTOM_7 = 107, CUSTOM_8 = 108, CUSTOM_9 = 109, CUSTOM_10 = 110, CUSTOM_11 = 111, CUSTOM_12 = 112,
              CUSTOM_13 = 113, CUSTOM_14 = 114, CUSTOM_15 = 115, CUSTOM_16 = 116, CUSTOM_17 = 117, CUSTOM_18 = 118,
              CUSTOM_19 = 119, CUSTOM_20 = 120, CUSTOM_21 = 121, CUSTOM_22 = 122, CUSTOM_23 = 123, CUSTOM_24 = 124,
              CUSTOM_25 = 125, CUSTOM_26 = 126, CUSTOM_27 = 127, CUSTOM_28 = 128, CUSTOM_29 = 129, CUSTOM_30 = 130,
              CUSTOM_31 = 131, CUSTOM_32 = 132, COUNT = 133;

std::string FromInt(int stat);          // "magicAttack", "custom7"; "" for no stat
int FromString(std::string_view name);  // -1 for no stat

}  // namespace LegacyStat

namespace LegacyItemType {
constexpr int HAT = 0, ARMOR = 1, WEAPON = 2, SHIELD = 3, SHOES = 4, RING = 5, ACC = 6, WING = 7, POTION = 8,
              MATERIAL = 9, CONSUMABLE = 10;
}
namespace LegacyChatTarget {
constexpr int NEARBY = 0, MEGAPHONE = 1, WHISPER = 2, WHISPER_TO = 3, CLAN = 4, CLAN_TO = 5, PARTY = 6;
}
namespace LegacyGameType {
constexpr int STANDALONE = 1, USE_MAP = 2;
}
namespace ShowingOnOffType {
constexpr int SHOW_ACQUIRE_ITEM = 0, SHOW_LEVEL_UP = 1, SHOW_DRUNK = 2, SHOW_EFFECT_DAMAGE = 3, SHOW_EFFECT_SKILL = 4;
}
namespace PushActionID {
constexpr int NONE = 0, SHOW_FRIENDS = 1, SHOW_FOLLOWERS = 2;
}
namespace MapEventType {
constexpr int EVENT = 0, LIGHTING = 1, CAMERA = 2;
}

// Of the card game
namespace GlobalConstants {
constexpr int CARDS_WIDTH = 5, CARDS_HEIGHT = 3, MAX_CARD_LEVEL = 7;
}

namespace Constants {
Color32 GetGradeColor(int grade);  // screens take theirs from GlobalData
}

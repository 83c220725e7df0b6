#pragma once
// Numbers of older servers and game data, and the colours that went with them.
// Nothing in the game calls FromString yet.
#include <string>
#include <string_view>

#include "engine/base/Color.h"

namespace LegacyStat {

constexpr int ATTACK = 0, DEFENSE = 1, MAGIC_ATTACK = 2, MAGIC_DEFENSE = 3, AGILITY = 4, LUCKY = 5, HP = 6, MP = 7,
              CUSTOM_1 = 101, CUSTOM_32 = 132, COUNT = 133;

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

namespace Constants {
Color32 GetGradeColor(int grade);  // screens take theirs from GlobalData
}

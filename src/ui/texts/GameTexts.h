#pragma once
// Short texts that many screens show: levels, who is online, grades, elements, amounts.
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "core/UnitStat.h"
#include "data/Tag.h"
#include "engine/base/Color.h"

class Image;
class Label;
struct Picture;
struct ResourceItem;
struct ResourceMap;
namespace network {
class TPlayerPublic;
}

namespace Utility {

// --- Players. The highest kind of level that the player has reached counts: realm, world, or the plain one.
struct LevelColors {
  std::string_view level, world, realm;  // "#ffffff"; none: as the game data says
};
std::string GetPlayerLevelText(const network::TPlayerPublic& player, std::string_view format = "Lv.{0}",
                               bool includeMax = false, const LevelColors& colors = {});
void SetPlayerLevelUI(const network::TPlayerPublic& player, Label& levelText, Image* levelIcon = nullptr,
                      std::string_view format = "Lv.{0}", std::string_view hexWorldLevel = {});
const Picture* GetPlayerLevelIcon(const network::TPlayerPublic& player);
const Picture* GetMedalSprite(int level);  // null when there is none; nothing calls it yet
// Where the player is, in a colour if there is one; or when that was.
std::string GetPlayerOnlineText(const network::TPlayerPublic& player, std::string_view color = {});
// For whom a map is meant, and whether that is beyond these levels. Hides the label's parent when it is for everybody.
void SetRecommendedLevelText(Label& label, int level, int worldLevel, int realmLevel, const ResourceMap& map);

// --- Grades and elements
std::string ToGradeText(int grade, bool withColor = true);
std::string ToGradeColoring(std::string_view text, int grade);
std::span<const Tag> GetElementTags();
Tag GetElementTag(const ResourceItem& item);  // the first one, or UNKNOWN
// The element's emblem within a text; "" for what is no element.
std::string ElementStatToSpriteString(Tag element);
std::string ElementStatToSpriteString(UnitStat element);

// --- Amounts
std::string ColorText(std::string_view text, Color color);
Color GetFigureColor(double current, double target,
                     std::optional<Color> overrideScarceColor = {});  // enough, or too little
std::string GetInfiniteSign(const Label& label);                      // as high as its digits

}  // namespace Utility

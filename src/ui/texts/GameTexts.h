#pragma once
// Short texts that many screens show: levels, who is online, grades, elements, amounts.
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "core/UnitStat.h"
#include "data/Tag.h"
#include "engine/base/Color.h"
#include "net/messages/Names.h"

class Image;
class Label;
struct Picture;
struct ResourceItem;
struct ResourceMap;

constexpr bool WithoutColor = false;  // for ToGradeText

namespace Utility {

// --- Players. The highest kind of level that the player has reached counts: realm, world, or the plain one.
// Colours that are not given are those of the game data.
std::string GetPlayerLevelText(const network::TPlayerPublic& player, std::string_view format = "Lv.{0}",
                               std::string_view worldLevelColor = {}, std::string_view levelColor = {},
                               std::string_view realmLevelColor = {}, bool includeMax = false);
void SetPlayerLevelUI(const network::TPlayerPublic& player, Label& levelText, std::string_view format = "Lv.{0}",
                      std::string_view hexWorldLevel = {}, Image* levelIcon = nullptr);
const Picture* GetPlayerLevelIcon(const network::TPlayerPublic& player);
const Picture* GetMedalSprite(int level);  // null when there is none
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
std::string ToIconSpriteString(std::string_view iconPath);  // of "Icons/Items/potion_01.png"; "" when it has no folder

// --- Amounts
std::string ColorText(std::string_view text, uint32_t argb);  // 0 is black
std::string ColorText(std::string_view text, Color color);
Color GetFigureColor(double current, double target,
                     std::optional<Color> overrideScarceColor = {});  // enough, or too little
std::string GetInfiniteSign(const Label& label);                      // as high as its digits

}  // namespace Utility

// "12K 400", with a mark when no more of it can be held. With `toFitted` a single one has no text.
std::string GetItemCountText(int dataID, int64_t count, bool toFitted = false, int unitCountLimit = 2);

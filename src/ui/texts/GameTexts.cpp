/*
 * Builds short texts about players, grades, elements and amounts, and picks the icons that go with
 * them. The functions keep no state: they take formats and limits from GameData, colours and level
 * icons from GlobalData, and return a result or write it into the label they are given. A player's
 * level text goes through HighestTier, which settles which of the three levels counts, with its
 * colour and maximum. Emblems inside a text are tags written by InText, so they show only in a
 * label that understands such tags.
 */
#include "ui/texts/GameTexts.h"

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>

#include "core/Collections.h"
#include "core/Colors.h"
#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "core/Localization.h"
#include "core/NumberTexts.h"
#include "core/TimeTexts.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "engine/frame/Time.h"
#include "net/messages/players.pb.h"
#include "ui/GlobalData.h"

namespace Utility {

namespace {

constexpr int64_t longAgo = 30 * 24 * 60 * 60;  // seconds
constexpr Tag elements[] = {Tag::ELEMENT_FIRE, Tag::ELEMENT_WATER, Tag::ELEMENT_WIND, Tag::ELEMENT_ELECTRIC,
                            Tag::ELEMENT_EARTH};

std::string InText(std::string_view sheet, std::string_view name) {
  return fmt::format("<sprite=\"{}\" name=\"{}\">", sheet, name);
}

// One of the three kinds of level.
struct Tier {
  int level, max;
  const char *colorKey, *color, *maxFormatKey;
};

// The first level above 0 wins, realm before world, so realm 2 with world 30 and level 200 gives
// the tier of realm 2. The colours and keys here only name what GetPlayerLevelText looks up; the
// hex value is the fallback for its key.
Tier HighestTier(const network::TPlayerPublic& player) {
  const GameData& data = GameData::Get();
  if (player.realm_level() > 0) {
    return {player.realm_level(), data.MaxRealmLevel(), "Hex_RealmLevel", "#ef69ff", "RealmLevelMaxFormat"};
  }
  if (player.world_level() > 0) {
    return {player.world_level(), data.MaxWorldLevel(), "Hex_WorldLevel", "#ffa913", "WorldLevelMaxFormat"};
  }
  return {player.level(), data.MaxLevel(), "Hex_Level", "#ffffff", "LevelMaxFormat"};
}

}  // namespace

// --- players

std::string GetPlayerLevelText(const network::TPlayerPublic& player, std::string_view format,
                               std::string_view worldLevelColor, std::string_view levelColor,
                               std::string_view realmLevelColor, bool includeMax) {
  const GameData& data = GameData::Get();
  const Tier tier = HighestTier(player);
  // These tests must keep the order of those in HighestTier, or the number would get the colour of
  // another kind of level.
  std::string color(player.realm_level() > 0   ? realmLevelColor
                    : player.world_level() > 0 ? worldLevelColor
                                               : levelColor);
  if (color.empty()) color = data.GetString(tier.colorKey, tier.color);
  std::string text = fmt::format("<color={}>{}</color>", color, SFormat(format.empty() ? "{0}" : format, tier.level));
  bool isMax = includeMax && tier.level >= tier.max;
  // The colour tag is already closed around the level, so words that the maximum format adds stay
  // outside it.
  return isMax ? SFormat(data.GetString(tier.maxFormatKey, "{0} (MAX)"), text) : text;
}

void SetPlayerLevelUI(const network::TPlayerPublic& player, Label& levelText, std::string_view format,
                      std::string_view hexWorldLevel, Image* levelIcon) {
  // Only the colour of the world level is passed on; the other two kinds take theirs from the game
  // data.
  levelText.SetText(GetPlayerLevelText(player, format, hexWorldLevel));
  if (levelIcon) levelIcon->SetPicture(GetPlayerLevelIcon(player));
}

const Picture* GetPlayerLevelIcon(const network::TPlayerPublic& player) {
  const GlobalData& data = GlobalData::Get();
  if (player.realm_level() > 0) return data.spriteRealmLevelIcon;
  return player.world_level() > 0 ? data.spriteWorldLevelIcon : data.spriteLevelIcon;
}

const Picture* GetMedalSprite(int level) {
  constexpr const char* tones[] = {"wood", "steel", "green", "blue", "violet", "red", "amber"};  // up to level 100
  // The levels 1 to 100 are spread over seven tones by whole division: 15 gives 14 * 7 / 100 = 0,
  // wood, 16 gives 1, steel, and 100 gives 6, amber. Without the clamp a level of 101 would read
  // past the end.
  std::string name = std::string("star-medal:") + tones[(std::clamp(level, 1, 100) - 1) * std::size(tones) / 100];
  return HasPicture(name) ? FindPicture(name) : nullptr;
}

std::string GetPlayerOnlineText(const network::TPlayerPublic& player, std::string_view color) {
  if (!player.online()) {
    // Zero is no moment to count from, so it is caught before the subtraction.
    if (player.last_connected_at() == 0) return "-";
    const auto ago = int64_t(worldClock.ServerTime() - player.last_connected_at());
    // Up to and including 30 days the text tells how long ago it was; beyond that it is the same
    // for everybody.
    return ago <= longAgo ? ToPrettyFormatAgo(ago) : L("OfflineAgo");
  }
  const ResourceMap* map = ResourceMap::Get(player.current_map_id());
  // A map ID without data still gives a text, the plain word for being online.
  std::string place = map ? map->name : L("Online");
  if (map && !map->difficulty.empty()) place += fmt::format(" ({})", map->difficulty);
  return color.empty() ? place : fmt::format("<color={}>{}</color>", color, place);
}

void SetRecommendedLevelText(Label& label, int level, int worldLevel, int realmLevel, const ResourceMap& map) {
  struct {
    const char* key;
    int recommended, reached;
  } tiers[] = {{"RecommendedRealmLevel", map.recommendedRealmLevel, realmLevel},
               {"RecommendedWorldLevel", map.recommendedWorldLevel, worldLevel},
               {"RecommendedLevel", map.recommendedLevel, level}};
  // Only the first recommendation above 0 counts, and lower kinds are not looked at. If a map
  // recommends no realm level but world level 5, a player with world level 3 gets
  // RecommendedWorldLevel_NotRecommend with the number 5.
  auto tier = std::ranges::find_if(tiers, [](auto& one) { return one.recommended > 0; });
  label.node->Parent()->SetActive(tier != std::end(tiers));
  if (tier == std::end(tiers)) return;
  std::string key = tier->key;
  if (tier->reached < tier->recommended) key += "_NotRecommend";
  label.SetText(L(key, tier->recommended));
}

// --- grades and elements

std::string ToGradeText(int grade, bool withColor) {
  // A grade outside 1 to 8 is named like grade 1, so that the key exists for whatever number comes
  // in.
  std::string text = L(fmt::format("Grade_{}", grade >= 1 && grade <= 8 ? grade : 1));
  return withColor ? ToGradeColoring(text, grade) : text;
}

std::string ToGradeColoring(std::string_view text, int grade) {
  return fmt::format("<color=#{}>{}</color>", ToHexEx(GlobalData::Get().GetGradeColor(grade)), text);
}

std::span<const Tag> GetElementTags() { return elements; }

Tag GetElementTag(const ResourceItem& item) {
  // With several element tags the order of the array decides, not that of the item: water and wind
  // together give water.
  auto found = std::ranges::find_if(elements, [&](Tag tag) { return item.ContainsTag(tag); });
  return found == std::end(elements) ? Tag::UNKNOWN : *found;
}

std::string ElementStatToSpriteString(Tag element) {
  return std::ranges::find(elements, element) == std::end(elements) ? "" : InText("elements", NameOf(element));
}
std::string ElementStatToSpriteString(UnitStat element) {
  // This holds only while the elements stand side by side in UnitStat, from fire to earth. Another
  // stat put between them would pass for an element.
  const bool isElement = element >= UnitStat::ELEMENT_FIRE && element <= UnitStat::ELEMENT_EARTH;
  return isElement ? InText("elements", NameOf(element)) : "";
}

std::string ToIconSpriteString(std::string_view iconPath) {
  const std::filesystem::path path(iconPath);
  const std::string folder = path.parent_path().filename().string();
  // The last folder names the sheet and the file name without its ending the sprite:
  // "Icons/Items/potion_01.png" becomes potion_01 on the sheet Goods, the only folder that is
  // renamed.
  return folder.empty() ? "" : InText(folder == "Items" ? "Goods" : folder, path.stem().string());
}

// --- amounts

std::string ColorText(std::string_view text, uint32_t argb) {
  return fmt::format("<color=#{}>{}</color>", ToHex(ColorFrom(argb)), text);
}
std::string ColorText(std::string_view text, Color color) { return ColorText(text, ToColor(color)); }

Color GetFigureColor(double current, double target, std::optional<Color> overrideScarceColor) {
  // Having exactly the target is enough. The override replaces only the colour for too little.
  return current >= target ? GlobalData::Get().enoughColor
                           : overrideScarceColor.value_or(GlobalData::Get().scarceColor);
}

std::string GetInfiniteSign(const Label& label) {
  float size = label.font.units * 2;
  // At a font of 24 units the sign is written at 48 and lowered by 6. The sizes are fixed in the
  // text, so it has to be made again when the label's font changes.
  return fmt::format("<size={:.7g}><voffset={:.7g}>∞</voffset></size>", size, size * -0.125f);
}

}  // namespace Utility

std::string GetItemCountText(int dataID, int64_t count, bool toFitted, int unitCountLimit) {
  // Zero and negative counts have no text here either.
  if (toFitted && count <= 1) return "";
  const std::string text = Utility::ToUnitString(count, unitCountLimit);
  // Only these two items have a limit that is marked; others return their plain number below.
  bool isFull = (dataID == ItemIDs::ONI_GEM && count >= Constants::MAX_ITEM_COUNT) ||
                (dataID == ItemIDs::COIN && count >= Constants::MAX_GAME_MONEY);
  if (!isFull) return text;
  auto& formats = GameData::Get().itemMaxCountDisplayFormat;
  return Utility::SFormat(Utility::GetValueOrDefaultUseFallback(formats, dataID, 0, std::string("{0}")), text);
}

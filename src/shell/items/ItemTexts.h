#pragma once
// How players read about items: names, amounts, prices and times.
#include <cstdint>
#include <string>
#include <string_view>

#include "ui/texts/GameTexts.h"

struct DescGroup;
struct Picture;
struct ResourceItem;
namespace network {
class TItem;
}

std::string GetName(const network::TItem& item);       // "Paper windmill Lv.7"
std::string GetNameByGrade(const ResourceItem& item);  // in the colour of its grade
std::string GetGearName(const network::TItem& item);   // "Swift paper windmill", with the prefix that it was made with

// "12K 400". With `toFitted` a single one has no text. See also MyPlayer::GetItemCountText.
std::string GetItemCountText(const network::TItem& item, bool toFitted = false, int unitCountLimit = 2);

std::string PriceText(const ResourceItem& item);  // in the first currency that it is sold for, or "Free"
// "3 days left" or "5 hours left"
std::string GetTimeLeftText(const network::TItem& item);
std::string UntilAtText(const ResourceItem& item);  // "" for what has no end

// The item's icon within a text, or the picture `otherwise`.
std::string GetSpriteString(const ResourceItem* item, std::string_view otherwise = {});
std::string GetSpriteString(const network::TItem& item, std::string_view otherwise = {});

// What the item's entry has under a key, whatever its case.
const DescGroup* GetDescGroupByKey(const ResourceItem& item, std::string_view key);  // else the first one, if any
std::string GetDescByKey(const ResourceItem& item, std::string_view key, bool safe = true);  // else the key, or ""
const Picture* GetSprite(const ResourceItem& item, std::string_view key);

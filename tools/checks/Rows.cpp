/*
 * Holds each element of the tables, and each item, achievement and map as loaded, against lists of
 * rules that pair a fault's wording with a test for it. Further checks look across tables: whether
 * sets on sale and games can be reached, and whether large IDs lie in the range of their feature.
 * Faults about loaded records can only name the record, so Rows keeps an index from such names to
 * the XML rows, and Locate uses it to put file and place before them.
 */
#include "checks/Rows.h"

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <regex>
#include <set>
#include <sstream>

#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "core/Parse.h"
#include "core/YearlyDates.h"
#include "data/AddItems.h"
#include "data/MapType.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "data/TableElement.h"
#include "engine/template/Template.h"
#include "rules/Best.h"
#include "rules/Offers.h"
#include "rules/RoomKinds.h"

namespace {

using Element = pugi::xml_node;

// --- Of any element of a table, by its attributes

std::optional<DateTime> Date(Element element, const char* name) {
  DateTime date;
  return ReadTableText(element.attribute(name).value(), date) ? std::optional(date) : std::nullopt;
}

// Both dates must be readable, or there is no fault here. An end equal to the beginning counts as
// too early; a yearly end is let off whatever its date.
bool EndsBeforeItBegins(Element element) {
  auto begin = Date(element, "StartAt"), end = Date(element, "UntilAt");
  return begin && end && *end <= *begin && !Utility::IsYearly(*end);
}

// MinLevel="9" MaxLevel="5"; several values are those of several levels.
bool HasLeastAboveMost(Element element) {
  return std::ranges::any_of(element.attributes(), [&](pugi::xml_attribute least) {
    std::string name = least.name();
    if (!name.starts_with("Min")) return false;
    // MinLevel is held against MaxLevel: only the first three letters are swapped.
    const pugi::xml_attribute most = element.attribute(name.replace(0, 3, "Max").c_str());
    auto low = Utility::TryParse<double>(least.value()), high = Utility::TryParse<double>(most.value());
    // A most of 0 or below sets no bound, so 9 and 0 pass where 9 and 5 do not.
    return low && high && *high > 0 && *low > *high;
  });
}

// Price="-80", LevelUpCount="1,-2"
bool GivesLessThanNothing(Element element) {
  return std::ranges::any_of(element.attributes(), [](pugi::xml_attribute one) {
    // Both patterns must match the whole text. The minus has to open the value or follow a comma,
    // so "1, -2" is caught and "3-5" is not.
    static const std::regex amount(".*(Count|Cnt|Price|Limit)"), negative("(.*,)? *-.*");
    return std::regex_match(one.name(), amount) && std::regex_match(one.value(), negative);
  });
}

// ProbPercent="900", LevelUpProbPercent="100,-5"
bool HasNoChance(Element element) {
  return std::ranges::any_of(element.attributes(), [](pugi::xml_attribute one) {
    const std::string_view name = one.name();
    if (!name.ends_with("ProbPercent")) return false;
    std::istringstream values(one.value());
    for (std::string value; std::getline(values, value, ',');) {
      // What is no number counts as 0 and passes; one part outside the bounds is enough, as the -5
      // in "100,-5".
      const double percent = Utility::TryParse<double>(value).value_or(0);
      if (percent < 0 || percent > 100) return true;
    }
    return false;
  });
}

// CheckElements puts the element's name and ID before the wording, so each has to read on from
// there.
constexpr struct {
  const char* fault;
  bool (*isThere)(Element);
} elementRules[] = {
    {"ends before it begins", EndsBeforeItBegins},
    {"has a least value above its most", HasLeastAboveMost},
    {"has a chance outside 0% to 100%", HasNoChance},
    {"gives or takes less than nothing", GivesLessThanNothing},
};

// --- Of records, as the game reads them

// What stands for other goods has the price of those, and what thanks for a goal is earned.
bool HasPriceOfItsOwn(const ResourceItem& offer) {
  const bool isThanks = offer.type == ItemType::EVENT_SPECIAL_BONUS || offer.achievementID > 0;
  return offer.id != ItemIDs::DAILY_PACKAGE && !isThanks &&
         (offer.id < ItemIDs::RANDOM_SHOP_1 || offer.id > ItemIDs::RANDOM_SHOP_END);
}

bool IsListed(const ResourceItem& offer) {
  // Built at the first call and kept, so the tables must be loaded by then; what changes later is
  // not seen.
  static const std::set<int> listed = [] {
    std::set<int> ids;
    for (const ResourceItem* page : ResourceManager::Get().GetItemsByTag(Tag::CLIENT_SHOP)) {
      for (const AddItemGroup& row : page->addItemGroups)
        for (const AddItem& line : row.addItems.Values()) ids.insert(line.id);
    }
    return ids;
  }();
  return listed.contains(offer.id);
}

// Of a look one is enough. A character comes again as what it is made of, and a box may leave out what one has.
bool IsWorthlessTwice(const AddItem& line) {
  using enum ItemType;
  const ResourceItem* look = ResourceItem::Get(line.id);
  if (!look || std::ranges::count(line.exclusiveItemIDs, line.id) > 0) return false;
  if (look->type == AVATAR) return look->recipeID == 0;
  constexpr ItemType looks[] = {GEAR_SKIN, CAPE_SKIN, DAMAGE_SKIN, SHURIKEN_TRAIL, TITLE, EMBLEM, EMOTION};
  // A look that can be taken apart still yields something the second time, so only one without
  // such groups is worthless.
  return std::ranges::count(looks, look->type) > 0 && look->decomposeAddItemGroups.empty();
}

bool DrawsWorthlessDoubles(const ResourceItem& box) {
  return box.type == ItemType::GACHA && std::ranges::any_of(box.addItems.Values(), IsWorthlessTwice);
}

bool RenewsWithoutLimit(const ResourceItem& offer) {
  const bool renews =
      offer.ContainsTag(Tag::DAILY) || offer.ContainsTag(Tag::WEEKLY) || offer.ContainsTag(Tag::MONTHLY);
  // One limit above 0 is enough: limits of 0, 0 and 0 with a maxCount of 3 give 3 and pass.
  return offer.type == ItemType::SET && offer.buyable && renews &&
         std::max({offer.dailyLimit, offer.weeklyLimit, offer.monthlyLimit, offer.maxCount}) < 1;
}

// A group is asked for by its id: the second of one id is never given.
bool HasGroupTwice(const ResourceItem& item) {
  std::set<int> ids;
  return !std::ranges::all_of(item.addItemGroups, [&](auto& group) { return ids.insert(group.id).second; });
}

// The first group that reaches to a place is its reward.
bool HasPlacesInDisorder(const ResourceItem& board) {
  // With groups 1, 100, 10 in that order, place 7 would get the reward of 100, and so would place
  // 10.
  return board.type == ItemType::RANKING && !std::ranges::is_sorted(board.addItemGroups, {}, &AddItemGroup::id);
}

// With points between two ranks, or of two, one would hold none or the wrong one.
bool HasRanksApart(const ResourceItem& ladder) {
  // A rank up to 99 must be followed by one from 100: 101 would leave 100 without a rank, and 99
  // would lie in two. The wider type keeps the + 1 from overflowing.
  return std::ranges::adjacent_find(ladder.ranks, [](auto& lower, auto& upper) {
           return int64_t(upper.minScore) != int64_t(lower.maxScore) + 1;
         }) != ladder.ranks.end();
}

// The count finds the coupon itself too, hence more than 1.
bool HasNoCodeOfItsOwn(const ResourceItem& coupon) {
  return coupon.type == ItemType::COUPON &&
         (coupon.code.empty() || std::ranges::count(ResourceManager::Get().GetItemsByType(ItemType::COUPON),
                                                    coupon.code, &ResourceItem::code) > 1);
}

// As with ClanPrice="80" where Price was meant
bool IsAloneWithItsCurrency(const ResourceItem& offer) {
  const Price price = PriceOf(offer);
  auto costsTheSame = [&](const ResourceItem* other) {
    const Price its = PriceOf(*other);
    return other != &offer && its.kind == price.kind && its.currencyID == price.currencyID;
  };
  return price.kind == Price::CURRENCY && std::ranges::none_of(ResourceManager::Get().Items(), costsTheSame);
}

// The collection shows a title as the monster that it is earned with.
bool ShowsAnotherMonster(const ResourceItem& title) {
  // Titles without a goal are passed over; so are a shown monster or a param1 of 0, which leave
  // nothing to compare.
  const ResourceAchievement* goal = ResourceAchievement::Get(title.achievementID);
  const int shown = title.unitIDDefault;
  return title.type == ItemType::TITLE && shown != 0 && goal && goal->ContainsTag(Tag::ACH_DEFEAT_MONSTER) &&
         goal->param1 != 0 && goal->param1 != shown;
}

// Who has much of one would be told that he has too little of the other.
bool LooksLikeAnother(const ResourceItem& item) {
  using enum ItemType;
  auto isPaidWith = [](const ResourceItem& one) {
    return one.visible && one.sprite.Get() &&
           (one.type == MATERIAL || one.type == TICKET || (one.type == SYSTEM && one.id < 0 && !one.desc.empty()));
  };
  auto looksTheSame = [&](const ResourceItem* other) {
    // Only items of a lower id are compared, so that two that look alike are reported once, for
    // the higher id. Two that share their name as well are no fault.
    return other->id < item.id && other->sprite.Get() == item.sprite.Get() && other->grade == item.grade &&
           std::string_view(other->name) != std::string_view(item.name) && isPaidWith(*other);
  };
  return isPaidWith(item) && std::ranges::any_of(ResourceManager::Get().Items(), looksTheSame);
}

bool HasHopelessLevel(const ResourceItem& item) {
  // The chances are asked for up to the level before the last: with a maxLevel of 5, those of
  // levels 1 to 4. Without any chances listed there is no fault.
  for (int level = 1; !item.levelUpProbPercent.Empty() && level < item.maxLevel; level++)
    if (item.levelUpProbPercent.Get(level) <= 0) return true;
  return false;
}

// Whoever follows the links of one field comes back to where he was.
template <auto link, class Record>
bool LeadsBack(const Record& first) {
  // The set ends the walk in any circle. From 1 through 2 to 3 and back to 2, it stops at 2, which
  // is not 1, so 1 is not blamed, while 2 and 3 are when it is their turn.
  std::set<int> passed;
  const Record* next = &first;
  while (next && passed.insert(next->id).second) next = Record::Get(next->*link);
  return next && next->id == first.id;
}

// Plain function pointers suffice, since the lambdas in the lists below capture nothing; a test
// that captured something would not fit.
template <class Record>
struct Rule {
  const char* fault;
  bool (*isThere)(const Record&);
};

// On any page or none
bool IsForSale(const ResourceItem& offer) {
  return IsListed(offer) || (offer.type == ItemType::SET && offer.buyable && offer.visible);
}

const Rule<ResourceItem> itemRules[] = {
    {"is for sale without a price",
     [](auto& item) { return IsForSale(item) && HasPriceOfItsOwn(item) && PriceOf(item).kind == Price::NONE; }},
    {"stands in the shop and cannot be bought",
     [](auto& item) { return IsListed(item) && HasPriceOfItsOwn(item) && !(item.buyable && item.visible); }},
    {"stands in the shop without a name or a picture",
     [](auto& item) { return IsListed(item) && (item.name.empty() || !item.sprite.Get()); }},
    {"stands in the shop without a type", [](auto& item) { return IsListed(item) && item.type == ItemType::UNKNOWN; }},
    {"is for sale and holds nothing",
     [](auto& item) { return IsForSale(item) && item.type == ItemType::SET && item.addItems.Count() == 0; }},
    {"comes back by itself, but up to no number",
     [](auto& item) { return item.regenPeriod > 0 && item.regenMaxCount < 1; }},
    {"draws looks that one may have already, for nothing", DrawsWorthlessDoubles},
    {"is its own next form", LeadsBack<&ResourceItem::childID>},
    {"is of each day, week or month, and has no limit", RenewsWithoutLimit},
    {"has two groups of one id", HasGroupTwice},
    {"names its places out of order", HasPlacesInDisorder},
    {"has ranks that do not join", HasRanksApart},
    {"has no code of its own", HasNoCodeOfItsOwn},
    {"has a level that never succeeds", HasHopelessLevel},
    {"is paid with, and looks like something else that is", LooksLikeAnother},
    {"shows another monster than its goal names", ShowsAnotherMonster},
    {"takes orbs, which hide its options and forbid its levels",
     [](auto& item) { return item.maxOrbSlot > 0 && (item.parentOption > 0 || item.maxLevel > 1); }},
    {"is the only one that costs its kind of money", IsAloneWithItsCurrency},
    {"is a banner without a name to paint on it",
     [](auto& item) { return item.type == ItemType::NOTICE && !item.PopupName().empty() && item.name.empty(); }},
};
const Rule<ResourceAchievement> goalRules[] = {
    {"waits for itself", LeadsBack<&ResourceAchievement::parentID>},
    {"is followed by itself", LeadsBack<&ResourceAchievement::childID>},
};
const Rule<ResourceMap> mapRules[] = {
    {"is a step of itself", LeadsBack<&ResourceMap::parentMapID>},
    {"lies behind itself on the road", LeadsBack<&ResourceMap::nextMapID>},
    {"has a part that is no file", [](auto& map) { return !std::ranges::all_of(map.fileNames, HasTemplate); }},
    {"has no name", [](auto& map) { return !map.fileNames.empty() && map.name.empty(); }},
    {"asks for a ticket that is none",
     [](auto& map) {
       // 0 stands for no ticket; an id of no item or of another type is a fault.
       const ResourceItem* ticket = ResourceItem::Get(map.ticket);
       return map.ticket != 0 && !(ticket && ticket->type == ItemType::TICKET);
     }},
    {"has the mode of another kind of room: its display and rules",
     [](auto& map) { return map.mode != 0 && RoomKindOf(map).type != map.type; }},
    {"has a reward that nobody can reach",
     [](auto& map) {
       // The test takes the rewards for MostOn(map): when even these are none, the groups are out
       // of reach.
       return !map.addItemGroups.empty() && !RoomKindOf(map).isPlace && RewardsOf(map, MostOn(map)).empty();
     }},
    {"is a game without monsters, a score or an end of its time",
     [](auto& map) {
       // Any one of these is enough; maps without files and kinds that are places need none.
       const bool hasGoal = map.monsterID.Count() > 0 || map.bossID != 0 || map.scoreThreshold > 0 || map.timer > 0 ||
                            map.ContainsTag(Tag::GYM);
       return !map.fileNames.empty() && !RoomKindOf(map).isPlace && !hasGoal;
     }},
    {"asks for tickets, but for none", [](auto& map) { return map.ticket != 0 && map.requiredTicketCnt < 0; }},
};

// The wording begins with kind and id, as in "Map 12", since Rows::Locate finds the row by these
// two.
void Check(const char* kind, const auto& records, const auto& rules, Faults& faults) {
  for (auto* record : records) {
    for (auto& [fault, isThere] : rules) {
      if (isThere(*record)) faults.push_back(fmt::format("{} {} {}", kind, record->id, fault));
    }
  }
}

std::string Upper(std::string text) {
  // The standard toupper is undefined for a negative char, hence the unsigned one.
  std::ranges::transform(text, text.begin(), [](unsigned char c) { return char(std::toupper(c)); });
  return text;
}

}  // namespace

void CheckElements(const Source& table, Faults& faults) {
  // Takes elements at every depth, not only the rows, so nested ones are tested by the same rules.
  for (auto& found : table.Root().select_nodes(".//*")) {
    for (auto& [fault, isThere] : elementRules) {
      const Element one = found.node();
      if (isThere(one))
        faults.push_back(fmt::format("{}: {} {} {}", table.At(one), one.name(), one.attribute("ID").value(), fault));
    }
  }
}

void CheckRecords(Faults& faults) {
  auto& tables = ResourceManager::Get();
  Check("Item", tables.Items(), itemRules, faults);
  Check("Achievement", tables.Achievements(), goalRules, faults);
  Check("Map", tables.Maps(), mapRules, faults);
}

// A set is found on a page of the shop, by its parent, by its id, or by the screen that asks for what is in it; a game
// in the list of rooms, or by its id. Everybody begins in the tutorial.
void CheckIsFound(const std::vector<Source>& tables, const std::string& knownIDs, Faults& faults) {
  // Attributes that name something: all of nested elements but the ID of an AddItemGroup, which
  // numbers the group, and those of a row but its own ID and Group. Otherwise each row would name
  // itself, and nothing would ever be missing.
  constexpr const char* names =
      "*/*//@*[not(../self::AddItemGroup and name()='ID')]|*/@*[name()!='ID' and name()!='Group']";
  std::set<std::string> named;
  auto read = [&named](std::string text) {
    // Every run of digits becomes a number, so "Popup_Room:2001030" names 2001030. A price that
    // happens to equal an id names it too; the check then stays silent.
    std::ranges::replace_if(text, [](char c) { return c < '0' || c > '9'; }, ' ');
    std::istringstream words(text);
    for (std::string id; words >> id;) named.insert(id);
  };
  read(knownIDs);
  for (const Source& table : tables) {
    for (auto& found : table.Root().select_nodes(names)) read(found.attribute().value());
    for (auto& found : table.Root().select_nodes(".//text()")) read(found.node().value());
  }
  for (const ResourceItem* set : ResourceManager::Get().GetItemsByType(ItemType::SET)) {
    // Only the first thing in a set tells whether a screen asks for it.
    const ResourceItem* content = ResourceItem::Get(set->addItems.Count() > 0 ? set->addItems.Values()[0].id : 0);
    const bool isAskedFor = (content && content->type == ItemType::UTILITY) || set->ContainsTag(Tag::RELIC_PREMIUM_SET);
    if (set->buyable && set->visible && set->parentID == 0 && !isAskedFor && !named.contains(std::to_string(set->id)))
      faults.push_back(fmt::format("Item {} is for sale, and stands on no page", set->id));
  }
  for (const ResourceMap* map : ResourceManager::Get().Maps()) {
    const RoomKind& kind = RoomKindOf(*map);
    const bool hasDoor = kind.isPlace || kind.isListed || map->type == MapType::TUTORIAL;
    if (!map->fileNames.empty() && !hasDoor && !named.contains(std::to_string(map->id)))
      faults.push_back(fmt::format("Map {} is a game, and no door leads to it", map->id));
  }
}

void CheckRanges(const std::vector<Source>& tables, const std::string& readme, Faults& faults) {
  constexpr int size = 100'000;
  static const std::regex cell(R"(\| *([1-9],\d00,000) \|([^|]*))"), word(R"(`(\w+)`)");
  std::map<int, std::set<std::string>> owners;
  // A line "| 2,300,000 | `Shop`, `Pass` |" gives number 23 to both features, which covers
  // 2,300,000 to 2,399,999.
  for (std::sregex_iterator one(readme.begin(), readme.end(), cell), end; one != end; ++one) {
    std::string number = (*one)[1], words = (*one)[2];
    std::erase(number, ',');
    for (std::sregex_iterator name(words.begin(), words.end(), word); name != end; ++name)
      owners[std::stoi(number) / size].insert((*name)[1]);
  }
  auto hasRange = [&](const std::string& feature) {
    return std::ranges::any_of(owners, [&](auto& range) { return range.second.contains(feature); });
  };
  for (const Source& table : tables) {
    std::string feature = std::filesystem::path(table.path).stem();
    // "Shop-Summer" becomes "Shop". Without a hyphen find returns npos, and min keeps the whole
    // name.
    feature.resize(std::min(feature.find('-'), feature.size()));
    for (Element row : table.Root().children()) {
      const int id = row.attribute("ID").as_int();
      // IDs below a million belong to no range, and a row without ID counts as 0. Looking up an
      // unowned range adds an empty set to owners, which does not change what hasRange finds.
      if (id >= 1'000'000 && !owners[id / size].contains(feature))
        faults.push_back(fmt::format("{}: {} {} is of {}", table.At(row), row.name(), id,
                                     hasRange(feature)
                                         ? "another feature's range"
                                         : "no range: content/tables/README.md has to give one to " + feature));
    }
  }
}

Rows::Rows(const std::vector<Source>& tables) {
  for (const Source& table : tables) {
    for (Element row : table.Root().children()) {
      // A row without ID adds to others, so it is filed under each ID in its Extends. One name can
      // thus have several parts. They point into tables, which has to outlive this.
      std::istringstream names(row.attribute(row.attribute("ID") ? "ID" : "Extends").value());
      for (std::string id; names >> id;) partsByName[Upper(row.name()) + " " + id].push_back({&table, row});
    }
  }
}

std::string Rows::Locate(const std::string& fault) const {
  // The first word with a number names the row, less a plural s: "Items 12" is sought as "ITEM
  // 12". The last word of the fault is taken as the name to point at.
  static const std::regex name(R"(\b([A-Za-z]+?)s? (-?\d+)\b)"), last(R"(([\w-]+)\W*$)");
  std::smatch row, named;
  // A fault that names no known row comes back unchanged.
  if (!std::regex_search(fault, row, name) || !std::regex_search(fault, named, last)) return fault;
  auto parts = partsByName.find(Upper(row[1]) + " " + row[2].str());
  if (parts == partsByName.end()) return fault;
  const std::string word = named[1];
  // The part that has the word is preferred, since an extension may be what gives it; if none has
  // it, the first part is shown.
  auto part = std::ranges::find_if(parts->second, [&](auto& one) { return one.source->Has(one.row, word); });
  if (part == parts->second.end()) part = parts->second.begin();
  return part->source->At(part->row, word) + ": " + fault;
}

/*
 * Collects the recipes of one tag with the materials they accept, builds the merge request, and
 * works out the chances of a result from the weights in a recipe. A MergeBook is filled once, when
 * it is constructed, and holds plain pointers to the game's rows. The chance functions need no
 * book and take a recipe directly.
 */
#include "features/realm/MergeRules.h"

#include <set>

#include "core/NumberTexts.h"
#include "data/ResourceManager.h"
#include "net/messages/items/making.pb.h"

MergeBook::MergeBook(Tag recipeTag) {
  std::set<int> families, found;
  for (const ResourceItem* recipe : ResourceManager::Get().GetItemsByTag(recipeTag)) {
    // Needed for materialItems[0] below; a recipe without materials is left out of the book
    // altogether.
    if (recipe->materialItems.empty()) continue;
    recipes.push_back(recipe);
    families.insert(recipe->materialItems[0].id);
  }
  for (const ResourceItem* material : ResourceManager::Get().GetItemsByType(ItemType::MATERIAL)) {
    // Matched by parent, so all materials of a family are taken, not just the one that the recipe
    // names.
    if (!families.contains(material->materialParentID)) continue;
    materials.push_back(material);
    found.insert(material->grade);
  }
  grades.assign(found.begin(), found.end());
}

// With several matches the first in the order of the tag's list wins.
const ResourceItem* MergeBook::Recipe(int grade, int sealType) const {
  auto found = std::ranges::find_if(recipes, [=](const ResourceItem* recipe) {
    return recipe->grade == grade && (sealType == 0 || recipe->sealType == sealType);
  });
  return found == recipes.end() ? nullptr : *found;
}

network::CreateItem ToMerge(const ResourceItem& recipe, int64_t count, const std::vector<int64_t>& materialIDs) {
  network::CreateItem request;
  request.set_item_data_id(recipe.id);
  request.set_cnt(int(count));
  request.mutable_selected_item_ids()->Assign(materialIDs.begin(), materialIDs.end());
  return request;
}

static float ChanceOf(const ResourceItem& recipe, auto isMeant) {
  double all = 0, meant = 0;
  for (const AddItem& line : recipe.addItems.Values()) {
    const ResourceItem* result = ResourceItem::Get(line.id);
    // A result whose row is not found still counts in the total, so the chances may add up to less
    // than 100.
    all += line.weight;
    if (result && isMeant(*result)) meant += line.weight;
  }
  return all > 0 ? Utility::RoundDown(float(meant * 100 / all), 2) : 0;
}

float GetSpecialChance(const ResourceItem& recipe) {
  return ChanceOf(recipe, [](const ResourceItem& result) { return result.isSpecial; });
}

std::vector<std::pair<int, float>> GetChancesByGrade(const ResourceItem& recipe) {
  std::vector<std::pair<int, float>> chances;
  for (const AddItem& line : recipe.addItems.Values()) {
    const ResourceItem* result = ResourceItem::Get(line.id);
    // One entry per grade, made where the grade first appears; ChanceOf then sums all its lines.
    // Three grades of equal weight give 33.33 each.
    if (!result || std::ranges::count(chances | std::views::keys, result->grade)) continue;
    chances.emplace_back(result->grade,
                         ChanceOf(recipe, [=](const ResourceItem& other) { return other.grade == result->grade; }));
  }
  return chances;
}

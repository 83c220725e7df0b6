/*
 * Draws the pieces that pet screens share: condition bars, a filtered grid of pets, stat rows and
 * skill cards. PetCondition fills its bars from one record and the matching table row. PetGrid
 * stores what Show is given and rebuilds its table from that, both on Show and when the grade
 * filter changes, so the filter works without the screen's help. The free functions keep no state
 * and write straight into the controls they get.
 */
#include "features/pets/PetParts.h"

#include <fmt/format.h>

#include <set>

#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "data/ResourceItem.h"
#include "data/ResourceSkill.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "shell/player/MyPlayer.h"

using network::TItem;

REGISTER(PetCondition)
REGISTER(PetGrid)

// --- PetCondition

void PetCondition::Show(const TItem& pet) {
  const ResourceItem* kind = GetData(pet);
  if (!kind) return;
  // At the highest level there is no next step to measure against, so a full bar with a text
  // replaces the amounts.
  if (pet.level() >= kind->maxLevel)
    ShowFull(*sliderInfoExp, L("MaxLevel"));
  else
    ShowAmounts(*sliderInfoExp, pet.exp(), kind->requiredEXP.Get(pet.level()));
  ShowAmounts(*sliderInfoSatisfy, pet.option().pet_option().fullness(), kind->maxFullness);
  ShowAmounts(*sliderInfoIntimacy, ShownCloseness(pet), kind->maxCloseness);
  btInfoIntimacy->node->SetActive(kind->maxCloseness > 0);
  ExplainOnTap(*btInfoExp, "Tab_Pet_Info_Exp", kind->recipeID > 0 ? "Tab_Pet_Info_Exp_Desc" : "");
  ExplainOnTap(*btInfoSatisfy, "Tab_Pet_Info_Satisfy", "Tab_Pet_Info_Satisfy_Desc");
  ExplainOnTap(*btInfoIntimacy, "Tab_Pet_Info_Intimacy", "Tab_Pet_Info_Intimacy_Desc");
}

void PetCondition::ShowEmpty(const ResourceItem& kind) {
  TItem newborn;
  newborn.set_data_id(kind.id);
  Show(newborn);
  // This has to follow Show, which has filled the same bar from the new record's own level; the
  // requirement of level 1 replaces that.
  ShowAmounts(*sliderInfoExp, 0, kind.requiredEXP.Get(1));
}

// --- PetGrid

void PetGrid::Show(Component* owner, ItemList pets, Mark mark, std::function<void(int64_t)> tapped) {
  this->owner = owner;
  this->pets = std::move(pets);
  this->mark = std::move(mark);
  this->tapped = std::move(tapped);
  // The options come first, because the table is filtered through gradeValues.
  RefreshOptions();
  RefreshTable();
}

void PetGrid::Show(Component* owner, ItemList pets, int64_t chosenID, std::function<void(int64_t)> tapped) {
  // The chosen id is copied into the mark, so a new choice needs another Show.
  auto mark = [chosenID](const TItem& pet, Cell_Pet& cell) { cell.ShowSelected(pet.id() == chosenID); };
  Show(owner, std::move(pets), mark, std::move(tapped));
}

bool PetGrid::Passes(const TItem& pet) const {
  const int grade = Utility::GetSafe(gradeValues, dropdownListGrade->Value(), -1);
  return grade == -1 || grade == GetData(pet)->grade;
}

// The options are brought up to date before they are frozen, so that the index meets the current
// grades. The table is not rebuilt here.
void PetGrid::SelectOption(int option) {
  RefreshOptions();
  areOptionsFixed = true;
  dropdownListGrade->SetSilently(option);
}

void PetGrid::RefreshOptions() {
  if (!dropdownListGrade || areOptionsFixed) return;
  // The set drops duplicates and puts -1 first: pets of grades 3, 1 and 3 give -1, 1, 3, so option
  // 2 means grade 3. The grades come from the player's pets, not from the list in the grid.
  std::set<int> grades{-1};
  for (const ItemPtr& pet : MyPlayer::Get()->GetItemsByType(ItemType::PET)) grades.insert(GetData(*pet)->grade);
  // With the same grades the dropdown is left alone, so a redraw does not disturb the choice.
  if (std::ranges::equal(grades, gradeValues)) return;
  gradeValues.assign(grades.begin(), grades.end());
  std::vector<CustomDropdown::Option> options;
  for (int grade : gradeValues) options.push_back({L(grade == -1 ? "All" : fmt::format("Grade_{}", grade))});
  dropdownListGrade->SetOptions(std::move(options));
  dropdownListGrade->onValueChanged.Set(this, [this](int) { RefreshTable(); });
}

void PetGrid::RefreshTable() {
  // Without an owner there has been no Show yet, and thus nothing to draw.
  if (!owner) return;
  ItemList shown = pets;
  std::erase_if(shown, [this](const ItemPtr& pet) { return !Passes(*pet); });
  // The rows keep their own copy of the filtered list, so their indexes fit the size given here
  // even after `pets` is replaced.
  tableList->Initialize(this, int(shown.size()), [this, shown](int row, Cell_Pet& cell) {
    const ItemPtr& pet = At(shown, row);
    cell.Refresh(pet);
    mark(*pet, cell);
    cell.node->touchable = bool(tapped);
    // The click holds copies of the function and the id, independent of the field that another
    // Show overwrites.
    if (tapped) cell.bt->SetOnClick(owner.Get(), [tapped = tapped, id = pet->id()] { tapped(id); });
  });
}

// --- Smaller things

void ShowStats(GameObjectGenerator& list, const PetStatLines& lines, const char* before) {
  list.Initialize(lines, [before](const PetStatLine& line, AnimatedButton& row) {
    row.node->Find<Label>("Key")->SetText(before + line.key);
    row.node->Find<Label>("Value")->SetText(line.value);
    row.node->Find("Image")->SetActive(!line.desc.empty());
    row.node->touchable = !line.desc.empty();
    // The line is copied, because the caller's list may be gone by the time of the tap.
    row.SetOnClick(&row, [line] { Popup_ItemTooltip::Show(line.title, line.desc); });
  });
}

void ShowAmounts(Bar& bar, int64_t have, int64_t most, const char* between) {
  bar.Set(Ratio(float(have), float(most)));
  bar.node->Find<Label>("Label")->SetText(Utility::ToMoneyNum(have) + between + Utility::ToMoneyNum(most));
}

void ShowFull(Bar& bar, std::string_view text) {
  bar.Set(1);
  bar.node->Find<Label>("Label")->SetText(text);
}

void ExplainOnTap(AnimatedButton& button, std::string titleKey, std::string textKey) {
  // The keys are captured by value and looked up at the tap. An empty text key gives a title
  // without a text.
  button.SetOnClick(&button, [=] { Popup_ItemTooltip::Show(L(titleKey), textKey.empty() ? "" : L(textKey)); });
}

void ShowSkill(Node& card, int skillID, bool withName) {
  const ResourceSkill* skill = ResourceSkill::Get(skillID);
  // Set both ways, so a card hidden for one skill comes back for the next.
  card.SetActive(skill);
  if (!skill) return;
  card.Find<Image>("Icon")->SetPicture(skill->sprite.Get());
  card.Find<Label>("Name")->SetText(withName ? std::string(skill->name) : "");
  card.Find<Label>("Desc")->SetText(skill->desc);
}

int64_t FirstToken(const std::vector<std::string>& tokens) {
  // A token that is not a number counts as 0 too.
  return tokens.empty() ? 0 : Utility::TryParse<int64_t>(tokens[0]).value_or(0);
}

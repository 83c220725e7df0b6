#pragma once
// What the screens of pets are made of.
//
//   <PetStage name="Main">      a Cell_Pet, large; its children stand beside the pet
//   <PetCondition/>             the bars of experience, fullness and closeness
//   <PetGrid name="Pets"/>      five in a row, below a filter by grade
//   <PetStats name="Stats"/>    lines of a name and a value
#include "core/EventBehaviour.h"
#include "engine/controls/CustomDropdown.h"
#include "engine/elements/Bar.h"
#include "features/pets/PetRules.h"
#include "items/cells/Cell_Pet.h"
#include "ui/UIPopup.h"
#include "ui/lists/GameObjectGenerator.h"
#include "ui/lists/UITableView.h"

class PetCondition : public Component {
  FIELDS(Component, btInfoExp, sliderInfoExp, btInfoSatisfy, sliderInfoSatisfy, btInfoIntimacy, sliderInfoIntimacy)
 public:
  void Show(const network::TItem& pet);
  void ShowEmpty(const ResourceItem& kind);

 private:
  Ref<AnimatedButton> btInfoExp, btInfoSatisfy, btInfoIntimacy;
  Ref<Bar> sliderInfoExp, sliderInfoSatisfy, sliderInfoIntimacy;
};

class PetGrid : public Component {
  FIELDS(Component, dropdownListGrade, tableList)
 public:
  using Mark = std::function<void(const network::TItem& pet, Cell_Pet& cell)>;

  // Those of `pets` that pass the filter. `owner` is the one whose functions these are; `tapped` may be missing.
  void Show(Component* owner, ItemList pets, Mark mark, std::function<void(int64_t)> tapped);
  void Show(Component* owner, ItemList pets, int64_t chosenID, std::function<void(int64_t)> tapped);
  bool Passes(const network::TItem& pet) const;
  void SelectOption(int option);  // the grades that it offers now stay as they are

 private:
  void RefreshOptions();
  void RefreshTable();

  Maybe<CustomDropdown> dropdownListGrade;
  Ref<UITableView> tableList;

  std::vector<int> gradeValues;  // of each option; -1 for all
  bool areOptionsFixed = false;
  ItemList pets;
  Ref<Component> owner;
  Mark mark;
  std::function<void(int64_t)> tapped;
};

ENUM(SupportPage, STATS, OPTIONS)  // the tabs over what a pet adds

void ShowStats(GameObjectGenerator& list, const PetStatLines& lines, const char* before = "");
void ShowAmounts(Bar& bar, int64_t have, int64_t most, const char* between = "/");  // "40/100"
void ShowFull(Bar& bar, std::string_view text);
void ExplainOnTap(AnimatedButton& button, std::string titleKey, std::string textKey);
// In a <PetSkill>, which is hidden when the tables have no such skill.
void ShowSkill(Node& card, int skillID, bool withName = false);

// The number behind the colon of a link; 0 without one.
int64_t FirstToken(const std::vector<std::string>& tokens);

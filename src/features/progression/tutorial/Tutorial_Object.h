#pragma once
#include <map>

#include "engine/object/Node.h"

ENUM(TutorialCategory, NONE = -1, MAIN_BUTTON_STATS, POPUP_STATS_BUTTON_GOLD, POPUP_STATS_BUTTON_TAB,
     POPUP_STATS_BUTTON_LEVELUP, MAIN_BUTTON_INVENTORY, POPUP_INVENTORY_BUTTON_QUICK_SLOT, POPUP_POTION_BUTTON_SELECT,
     POPUP_INVENTORY_BUTTON_QUICK_SLOT_SETTING, MAIN_BUTTON_WEAPON, POPUP_WEAPON_BUTTON_SELECT,
     MAIN_GROUP_WEAPON_BUTTONS)

// Marks an element that the tutorial points at: <MenuButton Tutorial_Object.category="MAIN_BUTTON_STATS"/>
class Tutorial_Object : public Component {
  FIELDS(Component, category)
 public:
  using Category = TutorialCategory;
  static constexpr int goldStat = 1001, levelPointStat = 2101;  // what the player learns to buy

  Category category = Category::NONE;
  static inline std::map<Category, Ref<Tutorial_Object>> Objects;

  static Node* Find(Category category);  // null while none shows
  // For the button of a row that shows one stat after the other
  static void MarkStatButton(Node& button, int statID);

  void Created() override;
  void Destroyed() override { Leave(); }

 private:
  void Leave();
};

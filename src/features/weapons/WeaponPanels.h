#pragma once
// The parts of Popup_WeaponInfo. Each has a layout of its name.
#include "engine/controls/CustomToggle.h"
#include "features/weapons/WeaponScreen.h"
#include "ui/lists/GameObjectGenerator.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/texts/TextTimeLeft.h"

class Image;

// The level at which its stats and descriptions are read.
int GetDisplayLevel(const network::TItem& weapon);

// What the weapon does, on up to four pages.
class Panel_WeaponDescs : public Component {
  FIELDS(Component, txtSelectedDesc, btPrevDesc, btNextDesc, tableDefaultDesc, txtDesc, tabAwakenDesc, goAwaken3Desc,
         toggleAwaken3Desc, goGymOption, toggleGymOption)
  ACTIONS(OnTurn, OnGymOption, SetDescs)
 public:
  void Show(const ItemPtr& weapon);

 private:
  enum class Page { Default, Replace, Special, Awaken };
  std::vector<Page> Pages() const;
  void SetDescs();
  std::string TextOf(Page page);
  void OnTurn(int by);
  void OnGymOption();

  Ref<Label> txtSelectedDesc, txtDesc;
  Ref<AnimatedButton> btPrevDesc, btNextDesc;
  Ref<GameObjectGenerator> tableDefaultDesc;
  Ref<UITabBar_Old> tabAwakenDesc;
  Ref<Node> goAwaken3Desc, goGymOption;
  Ref<CustomToggle> toggleAwaken3Desc, toggleGymOption;

  ItemPtr weapon;
  int selectedDescIdx = 0;
};

// Where option points are spent: those of the awakening or, once the weapon is ultimate, of that.
class Panel_WeaponOptions : public Component {
  FIELDS(Component, txtOptionPoint, tableOptions, txtOptionTitle, txtOptionDesc, btOptionUpgrade, btResetStats)
  ACTIONS(OnSpend, OnResetStats)
 public:
  void Show(const ItemPtr& weapon, bool canChange);

 private:
  std::vector<WeaponOptionLine> Lines() const;
  int Points() const;
  int& Selected() { return selected[IsUltimate(*weapon)]; }
  bool CanBuy(const WeaponOptionLine& line) const { return line.level < line.max && Points() >= line.cost; }
  void Draw();
  void OnSpend();
  void OnResetStats();
  template <class Record>
  void SetOptions(const Record& record);

  Ref<Label> txtOptionPoint, txtOptionTitle, txtOptionDesc;
  Ref<GameObjectGenerator> tableOptions;
  Ref<AnimatedButton> btOptionUpgrade, btResetStats;

  ItemPtr weapon;
  int selected[2] = {};  // of the awakening, of the ultimate options
};

// In place of the buttons, for a crafted weapon that the player has not accepted yet.
class Panel_WeaponReview : public Component {
  FIELDS(Component, txtTimeLeft, txtRerollLimit, goNoReroll, btReroll)
  ACTIONS(OnUnderReviewReroll, OnUnderReviewConfirm)
 public:
  void Show(const ItemPtr& underReview);

 private:
  int RerollsLeft() const;
  void OnUnderReviewReroll();
  void OnUnderReviewConfirm();

  Ref<TextTimeLeft> txtTimeLeft;
  Ref<Label> txtRerollLimit;
  Ref<Node> goNoReroll;
  Ref<AnimatedButton> btReroll;

  ItemPtr underReview;
};

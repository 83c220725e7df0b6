#pragma once
// The round buttons over the field: one for each weapon and each quick slot. The play container fills them, and lets
// them work once a frame.
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "engine/elements/Plain.h"
#include "shell/ItemRules.h"
#include "ui/controls/AnimatedButton.h"

struct ResourceItem;
struct ResourceSkill;

class FieldButton : public Component {
  FIELDS(Component, panelEquipped, panelNotEquipped, imgIcon, imgCooldown, txtCooldown)
 public:
  Maybe<Node> panelEquipped, panelNotEquipped;
  Maybe<Image> imgIcon;
  Maybe<Arc> imgCooldown;
  Maybe<Label> txtCooldown;

  AnimatedButton& Button() { return *node->GetOrAdd<AnimatedButton>(); }
  bool IsTouched() { return Button().IsPressed(); }

 protected:
  void ShowEquipped(bool isEquipped);
  void ShowCooldown(double left, double length);
};

class ShotSkillButton : public FieldButton {
  FIELDS(FieldButton, imgHighlight, panelStack, txtStack, imgStackComplete, imgStackCooldown)
 public:
  Maybe<Image> imgHighlight;  // flashes when a cool-down is cut short
  Maybe<Node> panelStack;
  Maybe<Label> txtStack;          // how many uses until it does more
  Maybe<Image> imgStackComplete;  // the next one does; grey without the mana for it
  Maybe<Arc> imgStackCooldown;    // until uses count again

  const ResourceSkill* resSkill = nullptr;  // null: the slot is empty

  void Refresh(const ItemPtr& weapon);  // null: none
  void DOUpdate();

 private:
  void ShowStack();

  ItemPtr titem;
  double previousLeft = 0;
};

class UseItemButton : public FieldButton {
  FIELDS(FieldButton, panelBlocked, txtCount)
 public:
  Maybe<Node> panelBlocked;  // potions are not allowed here
  Maybe<Label> txtCount;

  const ResourceItem* resItem = nullptr;  // null: the slot is empty

  void Refresh(const ItemPtr& item);
  void DOUpdate();
  void UseItem();
};

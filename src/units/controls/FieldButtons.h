#pragma once
// The round buttons over the field: one for each weapon, each quick slot and each pet. The play container fills them,
// and lets those of the first two kinds work once a frame.
#include "core/EventBehaviour.h"
#include "engine/controls/Slider.h"
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "engine/elements/Plain.h"
#include "shell/items/ItemRules.h"
#include "shell/scenes/AccountWatch.h"
#include "ui/controls/AnimatedButton.h"

class MyPlayerUnit;
struct ResourceItem;
struct ResourceSkill;
struct ResourceUnit;

class FieldButton : public EventBehaviour {
  FIELDS(EventBehaviour, panelEquipped, panelNotEquipped, imgIcon, imgCooldown, txtCooldown)
 public:
  Maybe<Node> panelEquipped, panelNotEquipped;
  Maybe<Image> imgIcon;
  Maybe<Arc> imgCooldown;
  Maybe<Label> txtCooldown;

  AnimatedButton& Button() { return *node->GetOrAdd<AnimatedButton>(); }
  bool Touched() { return Button().IsPressed(); }
  static void OpenScreen(const std::string& link);  // on which a slot is filled

  void Created() override;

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

  using FieldButton::Refresh;
  void Refresh(const ItemPtr& weapon);  // null: none
  void DOUpdate();

 private:
  void ShowStack(MyPlayerUnit& me);

  ItemPtr titem;
  double previousLeft = 0;
};

class UseItemButton : public FieldButton {
  FIELDS(FieldButton, panelBlocked, txtCount)
 public:
  Maybe<Node> panelBlocked;  // potions are not allowed here
  Maybe<Label> txtCount;

  const ResourceItem* resItem = nullptr;  // null: the slot is empty

  using FieldButton::Refresh;
  void Refresh(const ItemPtr& item);
  void DOUpdate();
  void UseItem() { UseItem(resItem, {}); }

  // --- Using things in the field, whoever does it. Nothing happens while the player's unit can't use it or has no need
  // of it, unless `checkCondition` is false; then nothing cools down either. `useHash`: the world server takes it
  // first.
  struct UseOptions {
    bool useHash = true, checkCondition = true;
  };
  static void UseItem(const ResourceItem* resItem, UseOptions options);
  static inline OfAccount<double> PotionCooldownAt;  // when the next potion that heals can be used, and
  static inline OfAccount<double> CooldownAt;        // the next of all else; in the world server's time
  static inline OfAccount<double> worksAt;           // by when the last one has had its effect, which takes two servers
  static bool HealsHP(const ResourceItem& item);
  static bool HealsMP(const ResourceItem& item);
};

// One of the pets that are called out: its health, and when it comes back.
class SpawnedPetButton : public FieldButton {
  FIELDS(FieldButton, slotType, imgGrade, sliderHP)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED, EDGE_SERVER_LOGINED)
 public:
  int slotType = 0;  // 0 and 1 support, 2 and 3 fight
  Maybe<Image> imgGrade;
  Maybe<Slider> sliderHP;

  int64_t ItemID() const;  // 0: the slot is empty

  void Refresh() override;
  void RefreshHP(int64_t hp, int64_t maxHP);
  bool ListenEdgeEvents() const override { return false; }
  bool ListenWorldEvents() const override { return false; }

  void Created() override;
  void Update() override;

 private:
  ItemPtr titem;
  const ResourceUnit* resUnit = nullptr;
};

#pragma once
// The ultimate skills on the field. Each element has one, which the ultimate weapons of that element charge; the three
// fullest are seen.
#include <vector>

#include "core/EventBehaviour.h"
#include "data/Tag.h"
#include "engine/elements/Image.h"
#include "engine/elements/Plain.h"
#include "prefs/GamePrefs.h"
#include "ui/PopupHost.h"
#include "ui/controls/AnimatedButton.h"

struct ResourceSkill;

class UltimateButton : public AnimatedButton {
  FIELDS(AnimatedButton, imgIcon, imgProgress, goCharged)
 public:
  Ref<Image> imgIcon;
  Ref<Arc> imgProgress;
  Ref<Node> goCharged;

  const ResourceSkill* skill = nullptr;  // null while no weapon charges it
};

class Panel_Ultimate : public EventBehaviour {
  FIELDS(EventBehaviour, btns, btReset)
  ACTIONS(OnChoose)
  REDRAWS_ON(MAP_LOADED, ROOM_PLAYER_UPDATED)
 public:
  static Panel_Ultimate* Get() { return instance.Get(); }
  static constexpr size_t MaxBtCnt = 3;

  // The player's choices, which items they are; below 0: none
  static GamePrefs<int> PrefsElementFire, PrefsElementWater, PrefsElementWind, PrefsElementElectric, PrefsElementEarth;
  static GamePrefs<int> PrefsAutoMode;  // above 0: on

  static bool AutoModeEnabled();  // they fire as soon as they are charged
  static void SetAutoMode(bool active);
  static int GetUltimateSkillItemDataID(Tag tag);  // the player's choice, else that of the tables; 0: no element
  static void SetUltimateSkillItemDataID(Tag tag, int dataID);
  // The elements of the ultimate weapons in hand, in their order
  std::vector<Tag> SelectedUltimateSkillTags;

  void CheckUltimateSkillItems();  // which these are now; a new one begins uncharged
  void OnUseSkill(const UltimateButton& bt);

  void Refresh() override { CheckUltimateSkillItems(); }
  void Created() override { instance = this; }
  void Update() override;

 private:
  static inline Ref<Panel_Ultimate> instance;

  void OnChoose() { PopupHost::Get().ShowPopup("Popup_Ultimate"); }

  std::vector<Ref<UltimateButton>> btns;  // in the order of the elements
  Ref<AnimatedButton> btReset;
};

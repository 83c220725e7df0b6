#pragma once
// Each element has an ultimate skill, which the ultimate weapons of that element charge. Panel_Ultimate fires them.
#include <vector>

#include "data/Tag.h"
#include "engine/base/Math.h"
#include "prefs/GamePrefs.h"

class Component;
struct ResourceSkill;

// Above 0 they fire as soon as they are charged.
inline GamePrefs<int> ultimateAutoMode("Panel_Ultimate_AUTO_MODE", 0, true, true);

int GetUltimateSkillItemDataID(Tag element);  // the player's choice, else that of the tables; 0 for what is no element
void SetUltimateSkillItemDataID(Tag element, int dataID);

std::vector<Tag> GetUltimateElements();  // of the weapons in hand, in their order

// Opens Popup_SkillIndicator. `aimed` hears the place on the field, unless the player cancels.
void AimSkill(Component* owner, const ResourceSkill& skill, std::function<void(Vec2)> aimed);

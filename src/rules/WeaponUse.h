#pragma once
// How a weapon is used and what that deals. Those whose skill has the tag ATTACK are thrown all the time and for
// nothing, and take turns; the others wait, cost mana, and come in between.
#include "net/messages/Names.h"
struct ResourceItem;
struct ResourceSkill;

bool IsUltimateSkill(const ResourceSkill& skill);  // that weapons charge

// What a weapon's awakenings and options make of its hits
struct WeaponForce {
  float damage = 1;   // times the usual
  float defense = 1;  // the share of the target's that counts
  float heal = 0;     // the share of the attacker's health that a defeat gives back
};
WeaponForce ForceOf(const network::TItem* weapon, const ResourceSkill* skill);  // null: the usual

// What one use takes. Options of the weapon that the skill comes from make it cheaper; null: the usual.
int ManaOf(const ResourceSkill& skill, const network::TItem* weapon);
int TotalManaOf(const ResourceSkill& skill, int level, const network::TItem* weapon);
// Seconds until it is ready again. Its unit may save a share of them.
float CoolTimeOf(const ResourceSkill& skill, int level, float savedShare = 0);

struct WeaponUse {
  bool isThrown = false;  // all the time
  int mana = 0;
  float pause = 0;  // seconds until it is ready again
  float force = 0;  // times the attack, that one use deals to one enemy
};
WeaponUse UseOf(const network::TItem& weapon, int shotsOfUnit = 0);

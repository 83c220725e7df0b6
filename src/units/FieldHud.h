#pragma once
// What the field tells the display above it. The lobby scene fills it in; without one nothing happens.
#include <vector>

#include "engine/base/Color.h"
#include "net/messages/Names.h"

class MovableUnit;

class FieldHud {
 public:
  static FieldHud& Get() { return *current; }

  // --- Units
  virtual void RefreshMyPlayerUnitStatus() {}  // health and mana of the player's own
  // The boss, on maps that show it in large
  virtual void UpdateUnitInspectorHP(const MovableUnit& boss, bool animated) {}
  virtual void UpdateUnitInspectorShield(const MovableUnit& boss) {}
  virtual void UpdateUnitInspectorSP(const MovableUnit& boss) {}
  virtual void UpdateDefenseUnit(const network::TUnit& unit) {}  // what the player's team has to protect

  std::vector<Color> colorsPowerUp;  // the first, second and fourth are those of much damage

  // --- The screen
  virtual void ShowField(bool isShown) {}                  // hidden while a map loads
  virtual void Restrict(bool isHidden, bool isBlocked) {}  // what lies over the field
  virtual void Dim(float seconds) {}                       // for an ultimate skill

 protected:
  FieldHud() = default;
  ~FieldHud() {
    if (current == this) current = &none;
  }
  void TakeOver() { current = this; }  // from now on this one is told

 private:
  static FieldHud none, *current;
};

#pragma once
// What the screens about equipment are made of. Each has a file of its name in content/cells/equipment/.
#include <optional>

#include "core/Format.h"
#include "engine/figures/Clips.h"
#include "engine/figures/Particles.h"
#include "engine/frame/Routine.h"
#include "engine/frame/Tween.h"
#include "items/cells/Cell_Equipment.h"
#include "shell/items/ItemOptions.h"

class UIPopup;

// The piece, large and in its light, and what happens to it on the anvil.
class GearStage : public Component {
  FIELDS(Component, cell, imgLight, hammer, psUpgrade, psUpgradeSuccess, psUpgradeFail, iconShakeStrength,
         iconShakeVibrato, iconShakeRandomness, iconShakeEase, iconColorFadeDuration, iconColorFadeEase)
 public:
  Ref<Cell_Equipment> cell;

  void Show(const ItemPtr& item);
  Tween Glow(float to, float seconds);  // of the icon: 1 is white
  void Hammer(float seconds);           // three blows
  Routine Strike(float speed = 1);      // one blow: sparks and a flash
  Routine Flash(float speed = 1);       // the icon shakes and turns white for a moment
  void Sparkle(bool hasWorked);

 private:
  Ref<Image> imgLight;
  Ref<Clips> hammer;
  Maybe<Particles> psUpgrade, psUpgradeSuccess, psUpgradeFail;
  float iconShakeStrength = 10, iconShakeRandomness = 90, iconColorFadeDuration = 0.1f;
  int iconShakeVibrato = 10;
  Ease iconShakeEase = Ease::Flash, iconColorFadeEase = Ease::Linear;
};

// Darkens its screen but for what is being worked on, and keeps it open meanwhile.
class BusyOverlay : public Component {
  FIELDS(Component, goDimmed, darkness, dimmingFadeDuration, dimmingFadeEase)
 public:
  bool IsBusy() const { return goDimmed->IsActiveSelf(); }
  Tween Enter(std::vector<Ref<Node>> lifted, std::optional<float> seconds = {});  // else its usual ones
  Routine Leave();
  void Deactivated() override { End(); }

 private:
  void End();

  Ref<Node> goDimmed;
  float darkness = 0.66f, dimmingFadeDuration = 0.33f;
  Ease dimmingFadeEase = Ease::Linear;
  std::vector<Ref<Node>> lifted;
};

// Options below each other. What stands behind a tab in a text goes to the right.
struct OptionRow {
  std::string text;
  const Picture* icon = nullptr;
  bool isLocked = false;         // a place that is still free
  std::string_view button = {};  // which one it has
};
using OptionRows = std::vector<OptionRow>;

class OptionList : public Component {
  FIELDS(Component, goLine)
 public:
  std::vector<Node*> Show(const OptionRows& rows);  // hides itself when there are none

 private:
  Ref<Node> goLine;
};

// The game data says how options are written.
std::string GetOptionFormat(std::string_view key);
template <class... Arguments>
std::string ByFormat(std::string_view key, const Arguments&... arguments) {
  return Utility::SFormat(GetOptionFormat(key), arguments...);
}
OptionRows ToRows(const OptionLines& lines, std::string_view formatKey = {});  // without a key: name and value
OptionLines GetMainLines(const network::TItem& item);                          // then those of its prefix
OptionRows GetElementRows(const network::TItem& item);
OptionRows GetWeaponRows(const network::TItem& item);  // of the weapon that it makes stronger, if it does

Tween Pop(Node* node, float scale, float seconds);

namespace Utility {
// A line for the main option and each sub-option, of which `cell` is the first; see TamaLines.xml. Without a tama they
// stay as they are.
void RefreshTamaOptions(Node* cell, const ItemPtr& tama, bool withNextOption);
}  // namespace Utility

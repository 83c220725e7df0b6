#pragma once
// What floats above a unit: names, bars, and how long until it comes back. Its file is content/units/Unit.xml, which
// says how each kind of unit has it.
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "units/DamageMeter.h"
#include "units/UnitBars.h"

class MovableUnit;
namespace network {
class TPlayer;
class TPlayerPublic;
}  // namespace network

ENUM(UnitKind, None, TeamHome, TeamAway, Me, Player, Boss, Enemy, NPC, Pet)

class UnitStarter : public Component {
  FIELDS(Component, helpers, canvasUI, canvasAlwaysOn, plate, txtTitle, txtName, txtClanName, iconClan, bars, txtDPS,
         txtDPM, txtRespawn)
 public:
  // A kind of unit
  struct Helper {
    RECORD(kind, color, bars)
    UnitKind kind = UnitKind::None;
    Color color{0, 0, 0, 0};  // of the name; without one it is not shown
    UnitBars::Style bars;
  };

  std::vector<Helper> helpers;
  Maybe<Node> canvasUI;  // hidden while the unit is dead
  Maybe<Node> canvasAlwaysOn;
  Maybe<Node> plate;  // with the names
  Maybe<Label> txtTitle, txtName, txtClanName;
  Maybe<Image> iconClan;
  Maybe<UnitBars> bars;
  Maybe<Label> txtDPS, txtDPM;  // of a dummy for training
  Maybe<Label> txtRespawn;      // how long until it comes back

  void Initialize(MovableUnit& unit);  // another unit has it now
  void Refresh();                      // its record has changed
  void RefreshScale();                 // its body or its size has

  void UpdateHP(bool animated);
  void UpdateMP(bool animated);
  void UpdateShield();
  void UpdateDamageStatistics(int64_t damage);                                        // by the player
  void ShowDamage(int damageSkinID, int64_t damage, bool isCritical, float opacity);  // a number flies off

  void SetCanvasUIEnabled(bool enabled);
  void SetPanelStatusBarActive(bool active);

  void Update() override;

 private:
  UnitKind KindOf() const;
  std::string PetName(const network::TPlayer& owner) const;
  void ShowTitleAndClan(const network::TPlayerPublic& player);
  void ShowRates(const DamageMeter::Rates& rates);
  void ShowRespawn();

  Ref<MovableUnit> unit;
  const Helper* helper = nullptr;  // null: such units have no bars
  float damageTimer = 0;           // seconds for which the bars are still seen
  DamageMeter damageMeter;
  double damageStatisticsResetAt = 0;  // Time().utc
};

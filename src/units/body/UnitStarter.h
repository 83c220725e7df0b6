#pragma once
// What floats above a unit: names, bars, and how long until it comes back. Its file is content/units/Unit.xml, which
// says how each kind of unit has it.
#include "core/EventBus.h"
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "engine/figures/CoveredOutline.h"
#include "net/messages/Names.h"
#include "ui/texts/TextTimeLeft.h"
#include "units/body/UnitBars.h"
#include "units/effects/DamageMeter.h"

class MovableUnit;

ENUM(UnitKind, None, TeamHome, TeamAway, Me, Player, Boss, Enemy, NPC, Pet)

// How a kind of unit has it
struct UnitStarterUIHelper {
  RECORD(kind, color, nameSize, order, bars)
  UnitKind kind = UnitKind::None;
  Color color;  // of the name
  float nameSize = 24;
  int order = 0;  // where they overlap, the higher one is in front
  UnitBars::Style bars;
};

class UnitStarter : public Component, public EventListener {
  FIELDS(Component, helpers, canvasUI, canvasAlwaysOn, panelPlayerTitle, clan, txtClanName, iconClan, txtName, bars,
         txtBossHp, txtBossExtraHp, txtDPS, txtDPM, timeLeftRespawn, rescuePlayerArea, outline)
 public:
  std::vector<UnitStarterUIHelper> helpers;
  Maybe<Node> canvasUI;  // hidden while the unit is dead
  Maybe<Node> canvasAlwaysOn;
  Maybe<Node> panelPlayerTitle, clan;
  Maybe<Label> txtName, txtClanName;
  Maybe<Image> iconClan;
  Maybe<UnitBars> bars;
  Maybe<Label> txtBossHp, txtBossExtraHp;
  Maybe<Label> txtDPS, txtDPM;          // of a dummy for training
  Maybe<TextTimeLeft> timeLeftRespawn;  // how long until it comes back
  Maybe<Node> rescuePlayerArea;
  Maybe<CoveredOutline> outline;  // of the player's own unit, where something hides it

  static Color GetColorByDamage(double damage);

  void Initialize(MovableUnit& unit);  // another unit has it now
  void Refresh(MovableUnit& unit);     // its record has changed
  void RefreshScale();                 // its body or its size has

  void UpdateHP(int64_t hp, int64_t maxHP, int extraHP, bool increase, bool animated);
  void UpdateMP(int64_t mp, int64_t maxMP, bool increase, bool animated);
  void UpdateShield(int64_t shield);
  void UpdateDamageStatistics(int64_t damage);                                      // by the player
  void ShowDamage(int damageSkinID, int64_t damage, bool isCritical, float alpha);  // a number flies off

  void SetCanvasUIEnabled(bool enabled);
  void SetPanelStatusBarActive(bool active);

  // For Nameplates
  int Importance() const { return helper.order; }
  Rect PlateRoom() const;  // on the field, where nothing is in its way; without a height when nothing is seen
  void GiveWay(float rise, bool turnsPale);

  void Created() override;
  void Update() override;
  void HandleEvent(const GameEvent& event) override;
  bool IsListening() const override { return Alive(); }

 private:
  UnitKind KindOf() const;
  void ChooseHelper();
  std::string Name(const network::TPlayer* player) const;  // of the room: the unit's own, or its owner
  std::string PetName(const network::TPlayer& owner) const;
  void ShowTitle(int dataID);
  void ShowClan(const network::TPlayerPublic& player);
  void FollowBody();
  void Glide();
  Vec2 StatusBarPosition() const;  // from where numbers fly off
  void ShowBossHP(int64_t hp, int extraHP);
  void ShowRates(const DamageMeter::Rates& rates);

  Ref<MovableUnit> unit;
  UnitStarterUIHelper helper;
  int titleDataID = 0;                     // that is shown
  float overhead = 0;                      // where the plate stands by itself
  float rise = 0, wantedRise = 0;          // above that
  float strength = 1, wantedStrength = 1;  // of its words
  float damageTimer = 0;                   // seconds for which the bars are still seen
  DamageMeter damageMeter;
  double damageStatisticsResetAt = 0;  // Time().utc
};

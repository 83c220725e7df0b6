#pragma once
#include "core/EventBehaviour.h"
#include "engine/elements/Bar.h"
#include "engine/elements/Label.h"
#include "engine/figures/Particles.h"
#include "net/messages/Names.h"

// Who the player is and how the own unit does: portrait, name, level, power, health and mana.
class PlayerBlock : public EventBehaviour {
  FIELDS(EventBehaviour, imgProfile, txtName, imgLevel, txtLevel, txtPower, goPower, goCover, particle, sliderHp,
         sliderMp, animHurt)
  ACTIONS(OnPlayerInfo)
  REDRAWS_ON(MY_PLAYER_UPDATED, MY_STATS_UPDATED, MY_UNIT_UPDATED, ROOM_PLAYER_UPDATED, MAP_LOADED)
 public:
  void OnPlayerInfo();
  void ShowUnit(const network::TUnit& unit);  // its health and mana
  void Hurt();                                // reminds of low health; while it does, further calls change nothing

  void HandleEvent(const GameEvent& event) override;
  void Refresh() override;

 private:
  void RefreshPower();
  void CountUp();
  void CelebratePower();

  Ref<Image> imgProfile;
  Ref<Label> txtName, txtLevel, txtPower;
  Ref<Node> goPower;
  // Screens are downloaded, and may be older than the program: what only adorns them may be missing.
  Maybe<Image> imgLevel;
  Maybe<Node> goCover;  // flashes when the power grows
  Maybe<Particles> particle;
  Ref<Bar> sliderHp, sliderMp;
  Ref<Node> animHurt;

  Tween hurting, growing;
  float power = 0;            // that is shown
  float celebratedPower = 0;  // that the player has been congratulated on
};

// At the lower edge of the lobby: the way to the next level.
class ExperienceBar : public EventBehaviour {
  FIELDS(EventBehaviour, sliderExp, txtExp)
  REDRAWS_ON(MY_PLAYER_UPDATED)
 public:
  Ref<Node> sliderExp;  // covers the part of its parent that is done
  Maybe<Label> txtExp;

  // The share of the way that the player has gone: of realms, of worlds, or of plain levels. 1 at the highest one.
  static float Share();
  static std::string Text();  // "EXP 12.34%"

  void Refresh() override;

 private:
  void Show(float share);

  float shown = -1;
  Tween gliding;
};

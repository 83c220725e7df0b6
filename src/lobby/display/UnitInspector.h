#pragma once
#include "core/EventBehaviour.h"
#include "engine/elements/Bar.h"
#include "engine/elements/Label.h"
#include "net/messages/Names.h"

// The one that is being fought, in large: name, health, shield and special gauge. Another one takes its place only when
// it has as much health, and never that of an ally.
class UnitInspector : public EventBehaviour {
  FIELDS(EventBehaviour, txtTarget, txtExtraHp, sliderTargetHp, txtTargetHp, goShield, sliderSp, goEmptySp)
 public:
  // Takes the unit over, unless another one keeps its place. The others are for whom it has taken.
  void UpdateHP(const network::TUnit& unit, bool isAlly, bool animated = true);
  void UpdateShield(const network::TUnit& unit);
  void UpdateSP(const network::TUnit& unit);
  void SetUnitInspectorActive(bool isShown) { node->SetActive(isShown); }
  bool IsShown() const { return node->IsActiveSelf(); }

  void HandleEvent(const GameEvent& event) override;
  void LateUpdate() override;

 private:
  void Take(const network::TUnit& unit);
  void ShowExtraHp(const network::TUnit& unit);
  void ShowEnd();  // of the room

  Ref<Label> txtTarget, txtExtraHp, txtTargetHp;
  Ref<Bar> sliderTargetHp, sliderSp;
  Ref<Node> goShield, goEmptySp;

  int64_t id = 0, hp = 0;  // of the unit; an id of 0 for none
  float shield = 0;        // as a share of its full health
  bool isAlly = false;
};

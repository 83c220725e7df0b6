#pragma once
#include "core/EventBehaviour.h"
#include "engine/elements/Bar.h"
#include "engine/elements/Label.h"
#include "ui/controls/AnimatedButton.h"

// On hunting fields that lead to a next one: how much of the way there is done, its reward, and then the way itself.
class ConquerPanel : public EventBehaviour {
  FIELDS(EventBehaviour, goProgress, sliderConquered, txtConquered, btReward, btMoveToNextMap)
  ACTIONS(OnReward, OnNextMap)
  REDRAWS_ON(MAP_LOADED, MY_ACHIEVEMENT_UPDATED)
 public:
  void OnReward();
  void OnNextMap();

  void Refresh() override;

 private:
  Ref<Node> goProgress;
  Ref<Bar> sliderConquered;
  Ref<Label> txtConquered;
  Ref<AnimatedButton> btReward, btMoveToNextMap;
};

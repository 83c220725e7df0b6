#pragma once
// What the travel screen says about the chosen map: its view, what it asks for, its monsters and their rewards, and how
// far its conquest is.
#include "engine/elements/Bar.h"
#include "engine/elements/Label.h"
#include "ui/controls/AnimatedButton.h"
#include "ui/lists/GameObjectGenerator.h"

struct ResourceMap;

class Panel_MapDetails : public Component {
  FIELDS(Component, imgBar, imgMap, txtName, txtInfo, btLevel, btWorldLevel, btRealmLevel, btAdaptive, btPower, goFinds,
         monsters, rewards, spriteBounty, goTraining, sliderTraining, btTraining, goRewardTaken)
  ACTIONS(OnTraining)
 public:
  void SetMapInfo(const ResourceMap& map);

 private:
  void ShowHead();
  void ShowLevels();
  void ShowRequirement(AnimatedButton& row, std::string_view value, std::string title, std::string help);
  void ShowMonsters();
  void Explain(AnimatedButton& button, std::string title, std::string text);
  void SetMapTraining();
  void OnTraining();

  Ref<Image> imgBar, imgMap;
  Ref<Label> txtName, txtInfo;
  Ref<AnimatedButton> btLevel, btWorldLevel, btRealmLevel, btAdaptive, btPower, btTraining;
  Ref<GameObjectGenerator> monsters, rewards;
  Ref<Node> goFinds, goTraining, goRewardTaken;
  Ref<Bar> sliderTraining;
  const Picture* spriteBounty = nullptr;

  const ResourceMap* map = nullptr;
};

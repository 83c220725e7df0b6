#pragma once
#include <optional>

#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "ui/controls/AnimatedButton.h"

struct StatGroup;
struct Stats;

// A line of the summary, in finished words
struct StatLine {
  std::string name, value;
  std::string help;  // behind a tap; "" for none
  const Picture* icon = nullptr;
};

// A stat that the tables have no line for
struct KeyedStat {
  std::string key;
  std::optional<float> value, multiplier;
  int limit = 0;                                     // of groups, as in ToUnitString; 0: a plain number
  std::vector<std::pair<std::string, float>> parts;  // further multipliers, by their keys
};

StatLine ToStatLine(const StatGroup& group, const Stats& stats);
StatLine ToStatLine(KeyedStat stat);

class Popup_StatsInfo_Cell : public Component {
  FIELDS(Component, bt, imgIcon, txtName, txtValue, goHelp)
 public:
  void Initialize(const StatGroup& group, const Stats& stats) { Show(ToStatLine(group, stats)); }
  void Initialize(const KeyedStat& stat) { Show(ToStatLine(stat)); }

 private:
  void Show(const StatLine& line);

  Ref<AnimatedButton> bt;
  Ref<Image> imgIcon;
  Ref<Label> txtName, txtValue;
  Ref<Node> goHelp;
};

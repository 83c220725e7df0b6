#pragma once
#include <optional>

#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "ui/controls/AnimatedButton.h"

struct StatGroup;
struct Stats;

// A line of the stat sheet: name, value, and behind a tap what explains it.
class Popup_StatsInfo_Cell : public Component {
  FIELDS(Component, bt, imgIcon, txtName, txtValue, goHelp, spriteHelp)
 public:
  using Multipliers = std::vector<std::pair<std::string, float>>;  // by their keys

  void Initialize(const StatGroup& group, const Stats& stats);
  // A stat that the tables have no line for. `limit` is of unit groups, as in ToUnitString; 0: a plain number.
  void Initialize(const std::string& key, std::optional<float> value, std::optional<float> multiplier, int limit,
                  const Multipliers& parts = {});

  // What such a stat has for an explanation. Without one, its icon and its button are off.
  void SetDesc(const std::string& key, std::string_view text);
  void SetDesc(const std::string& key);
  void SetDesc(const std::string& key, const Multipliers& parts);
  void SetDescHelp(const std::string& key, float number);
  void SetPercentHelp(const std::string& key, float value, float multiplier, int limit, const Multipliers& parts);
  void SetColorIcon(const std::string& key);

  const std::string& Help() const { return help; }

 private:
  void SetHelp(const std::string& title, std::string_view text);

  Ref<AnimatedButton> bt;
  Ref<Image> imgIcon;
  Ref<Label> txtName, txtValue;
  Ref<Node> goHelp;                     // of a line from the tables
  const Picture* spriteHelp = nullptr;  // of the others, unless they have an icon
  std::string help;
};

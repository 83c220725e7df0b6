#pragma once
// What the records of items say about how screens show them.
#include <cfloat>

#include "data/AddItems.h"

// A line of description whose numbers depend on a level. `name` and `desc` may hold {0} for the level, {1} to {4} for
// the parameters at that level, and {10} to {14} for the same at the next one.
struct DescGroup {
  FIELD(int, id);
  FIELD(int, level, -1);  // -1 for none
  FIELD(std::string, key);
  LOCALIZED(name);
  LOCALIZED(desc);
  FIELD(std::string, format, "{0}: {1}");  // how the two are joined
  FIELD(ConditionValue<float>, param1);
  FIELD(ConditionValue<float>, param2);
  FIELD(ConditionValue<float>, param3);
  FIELD(ConditionValue<float>, param4);

  std::string GetName(int level) const { return Fill(name, level); }
  std::string GetDesc(int level) const { return Fill(desc, level); }
  std::string ToString(int level) const;

 private:
  std::string Fill(const std::string& text, int level) const;
};

// A line of the stat sheet. What it shows for a player is worked out where players are known.
struct StatGroup {
  FIELD(UnitStat, mainStat);
  FIELD(bool, isPercent, GlobalConstants::IsStatPercent(mainStat));
  FIELD(UnitStat, percentStat, PercentOf(mainStat));  // multiplies the main stat, unless the line is a percentage
  FIELD(List<UnitStat>, subStats);                    // more of such percentages
  FIELD(int, order);
  FIELD(int, subGroup);
  LOCALIZED(name);
  LOCALIZED(desc);
  FIELD(std::string, descEquation);  // for {-2} in the description
  FIELD(float, minDisPlayValue, -FLT_MAX);
  FIELD(float, maxDisPlayValue, FLT_MAX);
  FIELD(bool, visible, true);
  FIELD_FROM("ShowPlayerInfo", bool, isShowPlayerInfo);
  FIELD(SpritePath, sprite);

  StatGroup();

  bool isMainStat() const { return mainStat != UnitStat::UNKNOWN; }
  bool isPercentStat() const { return percentStat != UnitStat::UNKNOWN; }
  std::string GetValueString(float value, int limit) const;
  // The value of `descEquation` with these numbers in its placeholders.
  std::string GetEquation(FormatArguments values) const;

 private:
  static UnitStat PercentOf(UnitStat stat);  // UNKNOWN when it has none
};

// One more picture
struct SpriteGroup {
  FIELD(std::string, key);
  FIELD(SpritePath, sprite);
};

ENUM(GridAlignment, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter,
     LowerRight)
ENUM(GridConstraint, Flexible, FixedColumnCount, FixedRowCount)

// How a screen lays out a grid. What is absent stays as the screen has it.
struct LayoutGroupParams {
  struct Padding {
    int left = 0, right = 0, top = 0, bottom = 0;
  };

  FIELD(std::string, key);
  FIELD(std::optional<Padding>, padding);
  FIELD(std::optional<Vec2>, cellSize);
  FIELD(std::optional<Vec2>, spacing);
  FIELD(std::optional<GridAlignment>, alignment);
  FIELD(std::optional<GridConstraint>, constraint);
  int constraintCount = ReadConstraintCount();  // <Constraint Count="5">, else ConstraintCount

 private:
  static int ReadConstraintCount();
};
bool ReadTableText(std::string_view text, LayoutGroupParams::Padding& value);  // "left,right,top,bottom"

ENUM(ClientCategoryType, ORB)

struct ClientCategory {
  FIELD(ClientCategoryType, type);
  FIELD(int, id);
  LOCALIZED(name);
  LOCALIZED(desc);
};

// A rank of the duel ladder.
struct ItemRank {
  FIELD(int, level);
  LOCALIZED(name);
  FIELD(std::string, skinName);  // of its badge; else the plain <Name>. Blanks become "_"
  FIELD(int, minScore);
  FIELD(int, maxScore, INT_MAX);
  // Points that a match moves, for who attacked and for who was at home
  FIELD(int, awayWinScore);
  FIELD(int, awayLoseScore);
  FIELD(int, homeWinScore);
  FIELD(int, homeLoseScore);
  FIELD(AddItems, winAddItems);
  FIELD(AddItems, loseAddItems);
  FIELD(AddItems, rankAddItems);  // for holding it
  FIELD(SpritePath, sprite);

  ItemRank();
};

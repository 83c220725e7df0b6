#pragma once
// The rows of buttons on the lobby come from item data: item 97 holds the group "Contents2".
#include "data/ItemDisplay.h"
#include "data/ResourceBase.h"

ENUM(LogicalOperator, OR, AND)

// A condition on the player. Whether it holds is worked out where players are known.
struct HUDContentsButtonValidator {
  struct Achievement {
    CONTENT(AchievementID, id);
    FIELD(int, state);  // that it must have reached
  };

  FIELD(int, minLevel, INT_MIN);
  FIELD(int, maxLevel, INT_MAX);
  FIELD(int, minWorldLevel, INT_MIN);
  FIELD(int, maxWorldLevel, INT_MAX);
  FIELD(int, minRealmLevel, INT_MIN);
  FIELD(int, maxRealmLevel, INT_MAX);
  FIELD(LogicalOperator, achievementOperator, LogicalOperator::AND);
  FIELD(List<Achievement>, achievementIDs);
  FIELD(std::optional<DateTime>, startAt);
  FIELD(std::optional<DateTime>, untilAt);
};

struct HUDContentsButtonParam {
  FIELD(std::string, id);   // "PAD" leaves a cell empty
  FIELD(int, chainID, -1);  // -1: on every chain
  LOCALIZED(name);
  FIELD(ScreenLink, args);      // opened by a press
  FIELD(TemplatePath, prefab);  // of the button
  FIELD(SpritePath, iconSprite);
  // The button wears the red dot of these records:
  //   <NoticeTargetID Type="ITEM">5001</NoticeTargetID>, or <NoticeTargetIDList Type="ITEM">5001,5002</...>
  std::map<ResourceType, ConditionValue<int>> noticeTargetIDs = ReadNoticeTargets();
  // Without one the button always shows, and never hides.
  FIELD(std::unique_ptr<const HUDContentsButtonValidator>, appearValidator);
  FIELD(std::unique_ptr<const HUDContentsButtonValidator>, disappearValidator);

 private:
  static std::map<ResourceType, ConditionValue<int>> ReadNoticeTargets();
};

struct HUDContentsButtonGroup {
  static constexpr bool hasExactKey = true;
  FIELD(std::string, key);
  FIELD_FROM("LayoutGroup", std::unique_ptr<const LayoutGroupParams>, layoutGroupParams);
  FIELD_FROM("Param", List<HUDContentsButtonParam>, buttonParams);

  // Those of the chain that the player has chosen.
  std::vector<const HUDContentsButtonParam*> GetButtonParams() const;
};

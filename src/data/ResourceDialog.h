#pragma once
#include "data/ResourceBase.h"

ENUM(DialogType, UNKNOWN, STATEMENT, RANDOM)
ENUM(DialogAlign, LEFT, RIGHT)
ENUM(DialogPosition, BOTTOM, MID, TOP)
ENUM(DialogActionType, NORMAL, PRIMARY)
ENUM(DialogStatementTag, AND, OR)
ENUM(DialogConditionType, UNKNOWN, ACHIEVEMENT, DUPLICATE_DIALOG)
ENUM(DialogCompare, EQUAL, NOT_EQUAL, GREATER, LESS, GREATER_EQUAL, LESS_EQUAL)

// What happens when a line or an answer is left behind. -1 for nothing.
struct DialogSteps {
  FIELD(List<ScreenLink>, showPopupNames);
  FIELD(AchievementID, clearAchievementID, -1);  // told to the server as advanced by one
  FIELD(std::string, clearAchievementTag);
  FIELD(AchievementID, getRewardAchievementID, -1);
  FIELD(bool, waitAchievementUpdated);  // goes on when the server has answered
  FIELD(MapID, joinMapID, -1);
  FIELD(int, joinRoomID, -1);
  FIELD(DialogID, childID, -1);  // the next node
};

// A node of a conversation: somebody says `desc` under the name `name`, and `childID` comes next. "{MY_PLAYER_NAME}"
// stands for the player's name. One with a `type` says nothing and only finds the next node: the first of its branches
// that holds, by their order, else the last one; of statements the first that holds, else the talk is over; RANDOM
// takes one of `subIDs`.
struct ResourceDialog : ResourceBase, DialogSteps {
  using Type = DialogType;
  using Align = DialogAlign;
  using Position = DialogPosition;

  // In texts, for what is known only when they are spoken
  struct ReplaceableTexts {
    static constexpr std::string_view MY_PLAYER_NAME = "{MY_PLAYER_NAME}";
  };

  // A button under the line
  struct Action : DialogSteps {
    using ActionType = DialogActionType;
    FIELD(int, id);
    FIELD(ActionType, type);
    LOCALIZED(name);
    FIELD(ItemID, gotItemID);  // shows how many of these the player has
    FIELD(SpritePath, sprite);
  };
  // A way to another node
  struct Branch {
    FIELD(int, order, INT_MAX);
    FIELD(int, state);
    FIELD(DialogID, childID, -1);
  };
  struct IfAchievement : Branch {
    FIELD(AchievementID, id);  // is in that state
  };
  struct IfGotItem : Branch {
    FIELD(ItemID, id);  // state 1: for who has it, else for who has none. 0 always holds
  };
  struct Statement {
    static constexpr bool isUnique = true;
    using Tag = DialogStatementTag;
    struct Condition {
      using Type = DialogConditionType;
      using Compare = DialogCompare;
      FIELD(Type, type);
      FIELD(Compare, compare);
      FIELD(std::string, key);                                       // the achievement
      FIELD(std::string, value);                                     // its state, or how often this dialog has run
      float floatKey = ToNumber(key), floatValue = ToNumber(value);  // 0 for what is none

      Condition();

     private:
      static float ToNumber(std::string_view text);
    };
    FIELD(int, id);
    FIELD(List<Tag>, tags);  // with AND all conditions must hold, else one is enough
    FIELD(List<Condition>, conditions);
    FIELD(int, innerStatementID, -1);  // is asked next
    FIELD(DialogID, childID, -1);
    FIELD(std::optional<DateTime>, startAt);
    FIELD(std::optional<DateTime>, untilAt);
  };

  static const ResourceDialog* Get(int id);

  FIELD(Type, type);  // RANDOM goes on with one of `subIDs`
  FIELD(Align, align, Align::RIGHT);
  FIELD(Position, position);
  FIELD(SpritePath, sprite);
  FIELD(List<Action>, actions);
  FIELD(List<DialogID>, subIDs);
  FIELD(List<IfAchievement>, ifAchievements);
  FIELD(List<IfGotItem>, ifGotItems);
  FIELD(Entries<&Statement::id>, statements);
  FIELD(Entries<&Statement::id>, innerStatements);

  ResourceDialog() : ResourceBase(ResourceType::DIALOG) {}
};

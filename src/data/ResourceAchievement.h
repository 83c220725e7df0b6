#pragma once
#include "data/AchievementType.h"
#include "data/AddItems.h"
#include "data/ResourceBase.h"

// An achievement, a mission, a step of a guide, a pass or an event board, or a mark that the server keeps. How far the
// player is with it is the server's record.
struct ResourceAchievement : ResourceBase {
  using Type = AchievementType;
  using State = AchievementState;  // of the player's copy
  struct Category {
    static constexpr int SYSTEM = 7;
  };
  // What the client opens when the player's copy reaches a state.
  struct ShowDialog {
    FIELD(int, state);
    FIELD(DialogID, id);
    FIELD(bool, lazy);  // when there is a quiet moment
  };
  struct ShowPopup {
    FIELD(int, state);
    FIELD(ScreenLink, id);
  };

  static const ResourceAchievement* Get(int id);

  FIELD(Type, type, Type::UNKNOWN);
  FIELD(int, category);
  FIELD(int, grade);
  FIELD(int, group);
  FIELD(int, group2);
  FIELD(int, order, INT_MAX);
  FIELD(int, chainID);  // shown on this chain only
  LOCALIZED(completedName, name);
  LOCALIZED(descForLocker);  // on buttons that it keeps locked

  // --- Its place among others
  FIELD(AchievementID, parentID);  // locked until the parents' rewards are taken
  FIELD(AchievementID, clientParentID);
  FIELD(AchievementID, childID);  // the next one
  FIELD(AchievementID, mainID);
  FIELD(List<AchievementID>, subIDs);  // the goals of a mission
  FIELD(int, eventID);
  FIELD(int, targetID);  // items with the same number wear its red dot
  FIELD(int, seasonID);
  FIELD(int, seasonScore);

  // --- When and for whom
  FIELD(bool, visible, true);
  FIELD(bool, forceInitialOpen);   // open from the start, whatever its type
  FIELD(bool, initialOpen, true);  // the same, for some types only
  FIELD(std::optional<DateTime>, startAt);
  FIELD(std::optional<DateTime>, untilAt);
  // Shown at these levels; 0 for no bound
  FIELD(int, minLevel);
  FIELD(int, maxLevel);
  FIELD(int, minWorldLevel);
  FIELD(int, maxWorldLevel);
  FIELD(int, minRealmLevel);
  FIELD(int, maxRealmLevel);

  // --- The goal
  FIELD(int, param1);
  FIELD(int, param2);
  FIELD(int, completeParam1);  // what the player's counters must reach
  FIELD(int, completeParam2);
  FIELD(float, timeLimitSeconds, -1);
  FIELD(MapID, mapID);         // where a mission is played
  FIELD(MapID, currentMapID);  // what the goal is about
  FIELD(bool, showGiveUp);
  FIELD(int, cashPrice);  // of completing it at once

  // --- Rewards
  FIELD(List<AddItem>, addItems);
  FIELD(List<AddItem>, specialAddItems);
  FIELD(ItemID, rewardItemID);  // a mission shows what is in this

  // --- What the client does
  FIELD(ScreenLink, eventPopup);   // its button counts what is completed
  FIELD(ScreenLink, targetPopup);  // behind "Go"; "HIDE" closes all screens
  FIELD(bool, showToast, true);
  FIELD(Entries<&ShowDialog::state>, showDialogs);
  FIELD(Entries<&ShowPopup::state>, showPopups);
  FIELD(std::string, logEvent);  // for analytics, at
  FIELD(int, logEventState);

  bool IsMission() const { return type >= Type::MISSION_DAILY && type <= Type::MISSION_SUB; }

  ResourceAchievement() : ResourceBase(ResourceType::ACHIEVEMENT) {}
};

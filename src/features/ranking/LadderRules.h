#pragma once
// The duel ladder as its screens share it. Who may play, and when: lobby/DuelLadder.h.
#include "core/ServerMoment.h"
#include "engine/elements/Tones.h"
#include "lobby/DuelLadder.h"
#include "prefs/GamePrefs.h"
#include "shell/BadgeSource.h"
#include "shell/items/ItemRules.h"

struct Picture;

struct Ladder {
  // The points that the player has last seen counted up, and their season
  static inline GamePrefs<int> LastCheckRankPoint{
      "Popup_RankHonor_LastCheckRankPoint", 0, {.autoSave = true, .eachChain = true}, [](int) {
        BadgeSource::AskAgain("RankHonor");
      }};
  static inline GamePrefs<int> LastCheckRankSeason{
      "Popup_RankHonor_LastCheckRankSeason", 1, {.autoSave = true, .eachChain = true}};
  static inline bool autoMode = false;  // one match follows the other

  static bool CheckTierChange();
  static bool CheckRewardAvailable();

  static int RankPoint();
  static int SearchPrice();
  static ServerMoment SearchCooldownAt();

  static const ResourceItem* Ticket();  // null when the arena asks for none
  static bool HasTicket();

  static const ResourceItem* Board();  // null when the tables have none

  // --- Teams
  static Team MyTeam(int index);
  static TeamItems MyItemsOf(const Team& team);
  struct Guides {
    bool offence, defense;
    bool Any() const { return offence || defense; }
  };
  static Guides ShowGuide();  // which are due
};

// What the lobby shows of points that the player has not seen yet. It notes them as seen, but for a count.
enum class PointNews { NONE, COUNT, PLACEMENT };
PointNews TakePointNews();

bool IsOtherTier(int fromPoint, int toPoint);
const Picture* GetTierSprite(int rankPoint);                    // null when no tier has so many
const Picture* GetCharacterIcon(const network::TItem& avatar);  // the first character's for an unknown one
Tones GetWinStreaksColor(int streak);
std::string GetPointChangeText(int change, bool isGain);  // "(+25)" in green

const ResourceItem* GetTierByRankLevel(int rankLevel);  // in the last season

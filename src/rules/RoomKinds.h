#pragma once
// What a kind of room is: a line each in the .cpp file, and no other list of kinds anywhere. What only one kind does is
// in its own files: a class in server/edge/modes/ that plays it, and a ModePanel over the field.
#include <span>

enum class MapType : int;
struct ResourceMap;

struct RoomKind {
  enum Display {
    UNSAID,
    OWN,     // a panel that is there for it alone, or none
    COMMON,  // Panel_ModeManagerCommon
    LOBBY,   // the lobby's: wave, timer and the way out
  };
  struct States {
    int first, last;
    bool Contain(int state) const { return first <= state && state <= last; }
  };

  MapType type;
  int mode;                // of its rooms
  int lastMode = mode;     // numbers up to this one that have no line of their own are of this kind too
  bool isPlace = false;    // nobody wins or loses there; else the servers need its rules, and don't start without them
  bool isForClan = false;  // only mates of one clan meet there
  bool isListed = false;   // has a tab in the list of rooms, in the order of the lines

  bool addsRewardsUp = false;  // a run earns every reward group that it has reached; else the highest

  // --- The display over the field; each game says which
  Display display = UNSAID;
  bool keepsMenu = false, keepsTravel = false;  // while it is played
  States callsWaves{0, -1};                     // by a banner, in these states of the room

  // --- How Popup_GameResult_Coop tells the result of a map of this type
  const char* failure = "";    // in place of rewards; a text
  bool isWorthAWave = false;   // who has cleared one has not failed
  bool showsBossLeft = false;  // what is left of a boss that several have fought
  bool listsPlayers = true;    // with waves and damage
  bool isPaidLater = false;    // by mail
  bool hasAgain = true;
  const char* goesOnAt = "";     // the screen that opens in town, for this map
  bool goesOnAtItsDoor = false;  // the one from which its group is entered does
};

std::span<const RoomKind> RoomKinds();
const RoomKind& RoomKindOf(MapType type, int mode);  // where they disagree the mode counts
const RoomKind& RoomKindOf(const ResourceMap& map);
const RoomKind& RoomKindOf(MapType type);  // whatever the mode, as results are told

// The screen that opens when a game is over. Null for modes that open one themselves, or have none.
const char* ResultOf(const ResourceMap* map, int mode);

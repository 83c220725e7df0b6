#pragma once
// What is played in a room, from waiting to the result. Written once: who takes part, what that costs, the countdown,
// the timer, who gets up again, each player's damage and kills, the winner, rewards and records. As it stands it is a
// fight against the map's boss. A mode is a file in modes/ that overrides what is different:
//
//   class Siege final : public RoomRun {
//     using RoomRun::RoomRun;
//     void Begin() override { SpawnMonsters(8); }
//     void Defeated(EdgeUnit& dead, EdgePlayer* by) override { if (by) AddScore(*by, 10); }
//     void Cleared() override { Win(); }
//   };
//   const ModeOf<Siege> siege{MapType::EVENT_WAVE};       // or a RoomMode, or a test of the map
//
// Change `record`, Variables() and room.GameOf(player) as you like: the players hear it within a tenth of a second.
//
// Who fights pays when the fight begins, and only if everybody can. A broken line keeps the place. Who has paid is
// settled at the end, here or away; who leaves before is settled then, as after a defeat.
#include <list>
#include <map>
#include <memory>
#include <string>
#include <variant>

#include "server/edge/EdgeRoom.h"
#include "server/model/Items.h"

namespace network {
class CreateRoom;
class TRoomModeVariables;
class UnitTriggered;
}  // namespace network
enum class MapType : int;
struct ResourceMap;

// Who takes part: whoever has come and not left, also with a broken line.
struct Participant {
  Account& account;
  std::shared_ptr<void> use;  // of the account
  int64_t unitID;             // the character, which stays where it was
  EdgePlayer* player;         // null while away,
  double awaySince = 0;       // and since when, in the system's time
  bool hasPaid = false;       // for the game that is played now
  bool hasEnded = false;      // the last game, and no other one has begun
  bool seesEnd = false;       // once more, since the line was lost

  int64_t ID() const;
  bool IsPlayed() const;  // residents are not, and have neither price nor reward
};

// What a game cannot begin without: a text with the name of who is in the way. Empty when nothing is.
struct Obstacle {
  Account* who = nullptr;
  const char* textKey = "";
};

class LocalServers;
class Resident;
struct Locals;

// As the tables have it now: places outlast them where a client in the same program loads others.
const ResourceMap& MapOf(const EdgeRoom& room);

class RoomRun {
 public:
  explicit RoomRun(EdgeRoom& room);
  virtual ~RoomRun();

  EdgeRoom& room;
  const ResourceMap& map;
  network::TRoom& record;
  const std::unique_ptr<Locals> locals;  // residents who are here

  // --- What a mode may set in its constructor
  bool isGame = true;            // else a place: it outlasts its players, and nobody wins or loses there
  bool startsByItself;           // as rooms for one do, unless the map has a scene that starts it; else the master does
  bool admitsLate = false;       // players may come while it is played
  bool hasResidents = false;     // monsters live at their homes and come back, as on a hunting field
  bool wakesInTown = false;      // the dead do, as on a hunting field; else they get up here `RespawnCnt` times
  bool lendsWeapons = false;     // clients hand out any of them; else players hit with their own
  bool hasMaster = true;         // who may start, invite and send away: the first who is here, and does not tarry
  bool holdsPlaces = true;       // of those who lose the line. While nobody is here the game stands still,
  bool goesOnAlone = false;      // or goes on meanwhile
  bool admitsResidents = false;  // they look in, or come to help: server/edge/residents
  bool outlastsPlayers = false;  // the game goes on to its end also when all have left
  bool isWorthHalfway = true;    // servers that stop end it as lost; else as if it had never begun
  bool playsAgain;               // after the end it waits for the next start, as rooms for several do
  double getReady = 3;           // seconds from the start to the play
  double readsResult = 3;        // and from the end until the room opens again, unless the master is quicker
  int leastFighters = 1;         // the boss is as strong as for so many, or for those who are there if they are more

  // --- The rules, in the order in which they are asked
  virtual void Open(const network::CreateRoom& request) {}  // of who opens it; `record` has name, wave and parameters
  virtual bool IsFor(EdgePlayer& player) { return true; }   // else the player does not find the room, or has to go
  virtual void Admit(EdgePlayer& player);       // throws a Refusal: for a map that is locked, or without Price
  virtual void Entered(EdgePlayer& player) {}   // before the player hears of the room: the place to set a team
  virtual void Returned(EdgePlayer& player) {}  // likewise, to a place that was held
  virtual Obstacle MayBegin() { return {}; }
  virtual bool IsIn(const Participant& one) { return true; }  // the next game, or only watches it
  virtual Bill Price(Account& me);                            // of a game, for this player: the map's tickets
  virtual void Begin() { SpawnBoss(); }                       // the map's timer runs from now on
  virtual void Step() {}                                      // ten times a second while it is played
  virtual void Damaged(EdgeUnit& target, EdgePlayer* by, int64_t damage) {}  // `by` is null for monsters
  virtual void Defeated(EdgeUnit& dead, EdgePlayer* by);  // a monster or a player. The boss's end is the win.
  virtual bool Pays(Account& me, const EdgeUnit& dead) { return true; }  // with experience and what it carries
  virtual void Cleared() {}                                              // no monster is left
  virtual void AllFell() { Lose(); }                                     // and none of the players will get up
  virtual void TimeUp() { Lose(); }
  virtual void Decided() {}  // the end, before it is settled for each who has paid
  // What this one has earned: keeps Result() as the record that allows skips, and gives what it is worth.
  virtual void Settle(Account& me, network::TPlayerGame& game);
  // Leaves a game that goes on. Whatever was reached until then counts.
  virtual void GiveUp(Account& me, network::TPlayerGame& game) { Settle(me, game); }
  virtual void Left(Account& me) {}  // has just gone, and will not come back to this place
  virtual int Result();              // how far it has come, in the map's unit: rules/Best.h
  virtual std::unique_ptr<Resident> Welcome(LocalServers& servers, Account& one, Vec2 place);  // by what it does there
  virtual void SetVariable(EdgePlayer& player, const std::string& key, int value);  // a client asks to; refused
  virtual void Triggered(const network::UnitTriggered& trigger) {}  // a scene sets a variable of a kind of unit

  // --- What rules do
  void Start();  // unless it has, or something is in the way, which everybody hears
  void Win() { End(Constants::TeamTag::PLAYER); }
  void Lose() { End(Constants::TeamTag::NONE); }
  void End(uint32_t winnerTeam);  // only the first counts
  bool IsPlaying() const;
  bool HasWon() const;
  bool isCutShort = false;  // by servers that stop

  void SetTimer(double seconds);  // from now; 0 for none
  network::TRoomModeVariables& Variables();
  void SetModeVariable(const std::string& key, int value);
  void AddScore(EdgePlayer& player, int more);    // to the player's own and to the room's
  void Reward(Account& me, const Gifts& earned);  // on the result, or by mail for who does not see it
  void Announce(Account& reader, const char* key, const std::string& name = "");  // over the middle of the screen

  // These go for the players wherever they are, and don't come back. Level 0 is the map's `FieldLevel`.
  EdgeUnit& Spawn(int unitID, Vec2 position, int level = 0);
  void SpawnMonsters(int count, int level = 0);  // the map's `MonsterID`s in turn, around the place "Boss"
  EdgeUnit* SpawnBoss(int level = 0);            // the map's, at that place; null when it has none
  void RemoveMonsters();
  int64_t bossID = 0;  // of its unit

  std::list<Participant> participants;            // as they have come
  Participant* Find(int64_t playerID);            // null when there is none
  EdgeUnit* CharacterOf(const Participant& one);  // null once it has gone

  // --- The room calls these.
  static std::unique_ptr<RoomRun> For(EdgeRoom& room);
  bool IsOpen() const;  // to newcomers
  bool StandsStill() const { return !room.HasPlayers() && !participants.empty() && !goesOnAlone; }
  bool HoldsPlaces() const;  // of those whose line breaks now
  bool IsAway(int64_t playerID) const;
  int64_t MasterID() const;  // 0 for none
  void MakeRoom();           // for who comes: a resident goes
  void HandleEntered(EdgePlayer& player);
  void HandleReturned(EdgePlayer& player);
  void HandleLost(EdgePlayer& player);
  void HandleLeft(int64_t playerID);
  void HandleHit(EdgeUnit& attacker, EdgeUnit& target, int64_t damage);
  void HandleDeath(EdgeUnit& attacker, EdgeUnit& dead);
  void Update();
  void TellChanges();   // of the record, the variables and the players: before a reply, and with each Update
  void GiveUpPlaces();  // of those who have been away for too long
  void HandleStop();    // of the servers

  // --- And players ask for these.
  void SayStart(EdgePlayer& player);  // as the master

 private:
  void Enter(int state);
  Obstacle FindObstacle();
  bool MayAllBegin();
  void StartSoon();  // if it does so by itself
  void HandOnStick();
  void Play();
  void TakeIn(Participant& one);
  void LetWatch(Participant& one);
  void JoinLate(Participant& one);
  void SendStrangersAway();
  void GetUpAgain(EdgePlayer& player);
  void ShowEndAgain(int64_t playerID);
  bool HasLapsed(const Participant& one) const;
  bool ComesBackSoon(const Participant& one);  // and fights on
  void SettleAtEnd(Participant& one);
  void CountDamageOfOthers();
  void ShowEnd();
  void Reset();
  void Fell(EdgePlayer& player);
  EdgePlayer* PlayerBehind(const EdgeUnit& unit) const;

  void MatchBoss();

  static constexpr int playerGetsUpAfter = 5;  // seconds
  static constexpr double comeToRest = 2;      // likewise, after the end

  double beganAt = 0;
  double emptySince = 0;   // in the system's time; 0 while somebody is here
  double endShownAt = 0;   // likewise
  double waitedSince = 0;  // as EdgeRoom::time: for the master, by somebody who is ready
  int64_t bossDamage = 0;
  double bossShare = 0;    // of its health that it has lost, however strong it was at each hit
  float bossStrength = 1;  // of one that is for one player alone
  bool hasAllFallen = false;
  std::string toldRecord, toldVariables;
  std::map<int64_t, std::string> toldPlayers;
};

// What somebody has paid for a game that the servers have not brought to its end. For who is in none now.
void ReturnStake(Account& account);

// Which maps a mode is played on. Of several that fit, a test counts before a RoomMode, and that before a type.
using MapKind = std::variant<bool (*)(const ResourceMap&), int, MapType>;
void AddMode(MapKind kind, std::unique_ptr<RoomRun> (*make)(EdgeRoom&));
void CheckModes();  // throws, and says which map is a game that nobody has written rules for

template <std::derived_from<RoomRun> Mode>
struct ModeOf {
  ModeOf(std::initializer_list<MapKind> kinds) {
    for (MapKind kind : kinds) {
      AddMode(kind, [](EdgeRoom& room) -> std::unique_ptr<RoomRun> { return std::make_unique<Mode>(room); });
    }
  }
};

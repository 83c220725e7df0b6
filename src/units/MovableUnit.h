#pragma once
// A unit on the field: a player's character, a monster, one of the townspeople, a pet. The edge server decides what
// happens to it and this shows it; only the player's own, a MyPlayerUnit, moves by itself. A Ref to a unit that has
// left is false, so nobody needs to be told.
//
//   MovableUnit.cpp  its life and its record      Movement.cpp  where it is
//   Targets.cpp      allies, enemies, sight       Hits.cpp      damage, death, revival
//   Skills.cpp       what it casts                Buffs.cpp     buffs, speech
//   Clothes.cpp      what it wears
#include <array>
#include <functional>
#include <map>
#include <set>
#include <span>
#include <string_view>

#include "core/Constants.h"
#include "core/LazyLoad.h"
#include "data/Tag.h"
#include "data/UnitEffects.h"
#include "engine/object/Node.h"
#include "net/records/Units.h"
#include "units/skills/SkillCast.h"

class Body;
class ShotSkill;
class UnitBuff;
class UnitSkin;
class UnitStarter;
struct FannedShot;
struct ResourceSkill;
struct ResourceUnit;
struct UseSkill;
namespace network {
class TBuff;
class TUnit;
class UnitAttacked;
class UnitKnockbacked;
class UnitMove;
class UnitPartUpdated;
class UnitShotSkill;
}  // namespace network

namespace Core {
ENUM(Direction, NONE, LEFT, RIGHT)
}

class MovableUnit : public Component {
  FIELDS(Component)
 public:
  // Monsters and townspeople are a PET as well, but have no owner.
  struct Type {
    static constexpr int PLAYER = 0, PET = 1;
  };

  // False, and logged, for a kind that was made for a newer version of the game.
  static bool CanShow(const network::TUnit& tunit);
  // A new one, complete and at its place. The play container calls both, and keeps the list.
  static MovableUnit& Make(Node* field, const network::TUnit& tunit, bool isMyPlayer);
  // `unitLeft`: with its death effect; its body goes at once, and the rest of it half a second later.
  void Destroy(bool unitLeft);
  using Component::Destroy;
  void Clear();  // at once: its node and its body serve the next one

  // --- What it is
  const network::TUnit& TUnit() const { return *tunit; }  // all that the server says of it
  const ResourceUnit* resUnit;                            // its kind; never null
  const bool isLocalPlayer;                               // it is the player's own
  Maybe<UnitSkin> unitSkin;                               // its body
  Maybe<UnitStarter> starter;                             // what floats above that
  int64_t ID() const;                                     // of this unit
  int UnitID() const;                                     // of its kind
  int UnitType() const;                                   // see Type
  bool IsDead() const;
  bool IsMonster() const;                  // no character, and nobody's pet
  bool BelongsTo(int64_t playerID) const;  // as a pet
  float multiplyUnitScale = 1;             // by all its buffs together; what floats above it follows by RefreshScale
  float UnitScale() const;
  float AttackRange() const;
  float AwareDistance() const;  // within which it notices enemies

  // --- Where it is
  Vec2 position;        // on the ground
  Vec2 Center() const;  // from where it attacks
  Vec2 Velocity() const { return velocity; }
  Vec2 Direction() const { return direction; }  // in which it looks
  void SetDirection(Vec2 towards);              // its body follows in the next frame
  bool IsLeft() const { return isLeft; }
  static Vec2 NormalizeDirection(Vec2 towards);  // without one it is to the right
  void Look(Vec2 towards);                       // in this direction
  void LookAt(Vec2 place) { Look(place - Center()); }
  void LookAt(const MovableUnit& unit) { LookAt(unit.Center()); }
  void LookAt(Core::Direction side);
  void ClearState(Vec2 place, Vec2 towards);  // it stands there from now on

  // --- Bits of UnitState
  int State() const { return state; }
  bool HasState(int flags) const { return state & flags; }
  void AddState(int flags, bool handleStateChanged = true) { SetState(state | flags, handleStateChanged); }
  void RemoveState(int flags, bool handleStateChanged = true) { SetState(state & ~flags, handleStateChanged); }
  // Nothing happens when they are the same, unless that is forced.
  void SetState(int flags, bool handleStateChanged = true, bool forceStateChanged = false);
  virtual void HandleStateChanged();
  virtual void ClearUnitState() {}

  // --- What the server tells. The play container hands it over.
  virtual void HandleTUnit(const network::TUnit& updated, bool fixPosition);
  virtual void HandleTUnitPart(const network::UnitPartUpdated& part);
  void HandleUnitMove(const network::UnitMove& move);  // shown from the next frame on; a later one takes its place
  virtual void HandleKnockbacked(const network::UnitKnockbacked& push) {}  // who moves others tells that too
  void HandleShotSkill(const network::UnitShotSkill& use);
  MovableUnit* HandleAttacked(const network::UnitAttacked& attack);  // gives back the attacker; null when that has left

  // --- Others
  bool IsAllyWith(const network::TUnit& other) const;
  bool IsAllyWith(const MovableUnit* other) const;
  bool IsValidTarget(const MovableUnit* other) const;
  Vec2 GetClosestAttackPosition(Vec2 targetCenter) const;  // the nearest point from which it can attack that one
  Vec2 GetClosestAttackPosition(const MovableUnit& to) const { return GetClosestAttackPosition(to.Center()); }
  // The unit whose such point is nearest. Of equals the one that came first; null when nobody is near enough.
  using Filter = std::function<bool(const MovableUnit&)>;
  MovableUnit* GetClosestEnemy(float maxSquaredDistance) const;
  MovableUnit* GetClosestEnemyFromPosition(Vec2 from, const Filter& accepts, float maxSquaredDistance) const;
  MovableUnit* GetRandomEnemy() const;
  MovableUnit* LookAtClosestEnemy(float maxDistance);  // that nothing hides

  Ref<MovableUnit> target;                 // of its attacks
  bool targetFixed = false;                // a hit has chosen it: automatic aiming keeps it
  std::optional<Vec2> lastTargetPosition;  // where the player's unit has seen one
  double nextOverlapAt = 0;                // when it hurts again to touch this one; Time().utc
  virtual void UseEquipSkill() {}          // the next weapon that is ready
  virtual void ResetEquipSkill() { target = nullptr; }

  // --- Hits
  // One that this client has seen on this unit. Reports it to the server, if this client is the one to do so.
  struct LocalHit {
    MovableUnit& sender;
    Vec2 position;
    int dataSkillID, level, order, seed;
    const WeaponOptions& options;
  };
  void HandleAttackedLocal(const LocalHit& hit);
  virtual void HandleDead(bool create);  // create: it was dead already when it came
  virtual void HandleRevive();
  void ShowDeadPrefab();

  // --- Skills
  virtual bool UseSkill(const SkillCast& cast);      // false when it cannot
  virtual int GetSkillStack(int skillDataID) const;  // how often in a row it was used
  void ResetSkillStacks() { skillStack.clear(); }
  void DisableSkill(float seconds);
  const auto& ShotSkills() const { return shotSkills; }
  void ForgetShotSkill(int skillDataID, int seed) { shotSkills.erase({skillDataID, seed}); }
  static Node* SkillRoom(Node* parent);  // where to put what is seen of them: the player may want it pale

  // --- Buffs, clothes and speech
  std::span<const network::TBuff* const> Buffs() const;
  bool HasBuffByTag(Tag tag) const;
  bool HasBuffByDataID(int dataID) const;
  virtual void RefreshBuff();
  void ShowTint();  // that of a buff with one, else its own
  void RefreshClothes();
  void Say(std::string_view text, float seconds);  // a command: "/emotion 11000" or "/dialog ..."

  MovableUnit() : MovableUnit(false) {}
  ~MovableUnit() override;
  void Update() override;
  static constexpr UpdateOrder updateOrder = UpdateOrder::Unit;

 protected:
  explicit MovableUnit(bool isLocalPlayer);
  void AnimateBuff(uint32_t id);  // it has just cast something

  // Steps of a cast that are others for the player's own unit
  virtual bool CanCastUnseen() const { return false; }
  virtual int CountUse(const ResourceSkill& resSkill) { return 0; }  // how often in a row it was used before
  virtual void Aim(const ResourceSkill& resSkill, SkillCast& cast) {}
  virtual void Announce(const ResourceSkill& resSkill, const SkillCast& cast, int stack);  // and what it sets off

  const std::unique_ptr<network::TUnit> tunit;
  Ref<Body> body;
  Vec2 direction{-1, 0}, velocity;
  bool isLeft = true;
  int state = 0;
  std::map<int, int> skillStack;

 private:
  // A movement that the server told of
  struct NetworkState {
    bool valid = false, fixPosition = false;
    int state = 0;
    Vec2 pos, velocity, direction;
    double timestamp = 0;  // of the edge server
  };
  struct Cloth {
    int itemID = 0;
    Ref<Node> object;
  };

  network::TUnit TakeRecord(const network::TUnit& updated);
  bool TakeKind(bool isFirst);  // false: it stays what it was
  void TakeBody();
  void DropBody();
  void ClearBuffs();
  void ShowLife(const network::TUnit* before, bool isOtherBody);  // null: it has just come
  void ShowValues(const network::TUnit* before);
  void StandStill();  // where its record has it
  void ShowHP(int64_t before, bool animated);
  void ShowMP(int64_t before, bool animated);
  void ShowShield();
  void ShowSP();
  bool IsInspected() const;  // the display shows its values in large
  void ShowStun();
  void SetNextIdleSound();
  void ShowAmount(const network::UnitPartUpdated& part);
  bool CountHit(MovableUnit& victim, const LocalHit& hit);
  void HandleBuffAdded(const network::TBuff& buff);
  void HandleBuffRemoved(uint32_t id);
  void ShowBuffs();  // what all of them together make of its look
  void ShowInvisible(bool hides);
  void DropClothes();
  Node* PutOn(const LazyLoad<Node>& thing, UnitSkinPosition place);
  void ShowEmotion(int itemID);
  bool TurnShot(const SkillCast& cast);
  void Launch(const ResourceSkill& resSkill, const SkillCast& cast);
  void Shoot(const ResourceSkill& resSkill, const SkillCast& cast);
  void DropShots();  // those that go with it
  void ShootOne(const ResourceSkill& resSkill, const SkillCast& cast, const FannedShot& shot);
  void ProcessUnitMove(const NetworkState& move);
  void UpdateRemoteInput(float seconds);

  bool isKnown = false;                 // it has a record
  NetworkState networkState, unitMove;  // the last one; and one that has arrived since, if it is valid
  double nextIdleSoundAt = 0;           // Time().utc; 0: it makes none

  std::map<std::pair<int, int>, Ref<ShotSkill>> shotSkills;  // in the air, by skill and seed
  double skillDisabledUntil = 0;                             // Time().utc

  struct ShownBuff {
    int dataID = 0, outLevel = 1, inLevel = 1;
    Ref<UnitBuff> object;
  };
  std::map<uint32_t, ShownBuff> shownBuffs;  // by their ids
  std::array<Cloth, EquipSlot::COUNT> clothes;
  Ref<Node> emotion;              // the bubble over its head
  uint32_t newestTint = 0;        // the buff that has tinted it last; 0 once one of those has gone
  std::set<uint32_t> heardBuffs;  // that it had on another body
  bool isInvisible = false;
};

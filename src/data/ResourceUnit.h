#pragma once
#include "data/AddItems.h"
#include "data/AddStats.h"
#include "data/ResourceBase.h"
#include "data/ResourceTomo.h"

// A body on the field: a monster, a player's character, a pet or one of the townspeople.
struct ResourceUnit : ResourceBase {
  // What it says when spoken to
  struct ShowDialog {
    LOCALIZED(name);
    FIELD(SpritePath, sprite);
    LOCALIZED(contents);
    // Told to the server as advanced by one when the line ends: this achievement, else those with the tag
    FIELD_FROM("ClearAchID", AchievementID, clearAchID);
    FIELD(std::string, clearAchTag);
    FIELD(List<ScreenLink>, showPopupNames);  // opened then
  };
  struct ShowDialogGroup {
    static constexpr bool isUnique = true;
    FIELD(int, id);
    FIELD(bool, initiator);           // begins the conversation
    FIELD(int, continueTo);           // the next group; 0 ends it
    FIELD(AchievementID, skipAchID);  // once that is completed, `skipTo` takes its place
    FIELD(int, skipTo);
    FIELD(List<ShowDialog>, showDialogs);
  };
  // What a companion's trait adds: <TraitAddStat Type="SIZE" Slot="Body" Idx="1"><AddStat .../></TraitAddStat>
  struct TraitStats {
    FIELD(TomoTraitType, type, TomoTraitType::UNKNOWN);
    FIELD(TomoPartType, slot, TomoPartType::Unknown);
    FIELD(int, idx);
    FIELD(AddStats, addStats);
  };

  static const ResourceUnit* Get(int id);

  // --- Body
  FIELD(TemplatePath, prefab, WithID("unit_"));
  FIELD(TemplatePath, uiPrefab, WithID("unit_", "_ui"));  // in screens
  FIELD(std::string, skin);
  FIELD(Vec3, offset);
  FIELD(float, unitScale, 1);
  FIELD(Color, tintColor);
  FIELD(Color, tintDarkColor, 0, 0, 0, 1);
  FIELD(UnitID, parentUnitID);  // it is a variant of

  // --- Pictures
  FIELD(SpritePath, sprite, WithID("unit_"));
  FIELD(SpritePath, spriteIcon, WithID("unit_", "_thumb"));
  FIELD(SpritePath, spriteIllust, WithID("unit_", "_illust"));
  FIELD_FROM("spriteIllust", SpritePath, spriteIllustDialog, WithID("unit_", "_illust_dialog"));
  FIELD(SpritePath, spriteIllustCropped, WithID("unit_", "_illust_cropped"));

  // --- Fighting
  FIELD(List<SkillID>, equipSkills);
  FIELD(List<SkillID>, skillIDs);
  FIELD(Vec3, attackOffset);
  FIELD(float, attackRange, 1);
  FIELD(float, awareDistance, 6);  // within which it notices somebody,
  const float awareSquaredDistance = awareDistance * awareDistance;
  FIELD(float, targetResetDistance);  // gives up,
  FIELD(float, minChaseDistance);     // and stops running
  FIELD(ConditionValue<float>, maxHPPercentHPRegenPerSecond);
  FIELD(int, extraHP);
  FIELD(float, knockbackResistancePercent);
  FIELD(float, rankHonorKnockbackResistancePercent);  // in ranked duels
  FIELD(float, conquestSpeed);
  FIELD(AddStats, addStats);        // of a pet by its level
  FIELD(AddStats, parentAddStats);  // a pet's shares of its owner's stats
  FIELD_FROM("TraitAddStat", List<TraitStats>, traitAddStats);

  // --- What it gives
  FIELD(int64_t, bounty);  // coins
  FIELD(int64_t, rewardEXP);
  FIELD(int64_t, rewardWorldEXP);
  FIELD(int64_t, rewardRealmEXP);
  FIELD(int, rewardPetEXP);
  FIELD(List<AddItem>, dropAddItems);

  // --- Where it is found
  FIELD(bool, visible, true);
  FIELD(bool, wiki);
  FIELD(bool, testable);
  FIELD(AchievementID, testableAchievementID);
  FIELD(int, spawnStage);
  FIELD(MapID, spawnMainMapID);
  FIELD(MapID, spawnMapID);

  // --- Motions and sounds
  FIELD(std::string, spawnAnimation);
  FIELD(bool, spawnAnimationLoop);
  FIELD(SoundName, spawnSound);
  FIELD(SoundName, idleSound);
  FIELD(float, idleSoundPeriodMin, 10);  // seconds
  FIELD(float, idleSoundPeriodMax, 10);
  FIELD(std::string, hitAnimation);
  FIELD(float, hitAnimationDuration);
  FIELD(float, delayBetweenHitAnimation);
  FIELD(std::string, deadAnimation);
  FIELD(bool, deadAnimationLoop);
  FIELD(SoundName, deadSound, "monsterDead");
  FIELD(TemplatePath, deadPrefab, "Fx_MobDie");
  FIELD(float, deadPrefabTime, 1);
  FIELD(float, deadFadeOutDelay);
  FIELD(float, deadFadeOutDuration);
  FIELD(float, deadRespawnDelay);  // of a pet that was called; for the local servers, of monsters too

  // --- In screens
  FIELD(std::optional<float>, uiScale);
  FIELD(float, uiScaleFactor, 1);
  FIELD(std::optional<Vec2>, uiPosition);
  FIELD(Vec2, uiPositionOffset);

  // --- Talking
  FIELD(List<ShowDialog>, showDialogs);
  FIELD(Entries<&ShowDialogGroup::id>, showDialogGroups);

  // Null when that trait adds nothing.
  const AddStats* TraitAddStats(TomoTraitType type, TomoPartType slot, int idx) const;

  ResourceUnit() : ResourceBase(ResourceType::UNIT) {}
};

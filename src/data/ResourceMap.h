#pragma once
#include "data/AddItems.h"
#include "data/MapScene.h"
#include "data/ResourceBase.h"

enum class MapType : int;  // data/MapType.h has them

// A place where players can be.
struct ResourceMap : ResourceBase {
  using Type = MapType;
  using Scene = MapScene;

  // A wave, or a floor of a tower
  struct Wave {
    FIELD(float, duration, 60);  // seconds
    FIELD(BuffID, buffID);
    FIELD(int, buffLevel, 1);
    FIELD(int, cost, 1);
    FIELD(int, boxCost, cost);
    FIELD(int, floor);
    FIELD(bool, boss);
    FIELD(bool, last);
    FIELD(DialogID, dialogID);
    FIELD(float, FOV);  // above 0 the camera moves to it
  };
  // A title that makes a monster a special one
  struct Prefix {
    FIELD(int, id);
    FIELD(ItemID, titleItemID);
    FIELD(float, probPercent);
    FIELD(BuffID, enemyBuffID);
    FIELD(AddItems, addItems);

    float Prob() const { return probPercent / 100; }
  };
  // <ClientClanvar>12,3</ClientClanvar>: a number that the clan counts, and the amount to show
  struct Clanvar {
    int key, value;
    Clanvar();
  };

  static const ResourceMap* Get(int id);
  static std::string GetName(int id);  // also for ids that have no record

  // --- What it is
  FIELD(Type, type);
  FIELD(int, mode);  // of its rooms, see RoomMode
  FIELD(int, grade);
  FIELD(int, world);  // 0 outside of the numbered worlds
  FIELD(int, stage);  // in its world
  FIELD(int, group);  // the maps of a group share a main one
  FIELD(int, subGroup);
  FIELD(int, order);
  FIELD(bool, visible, true);
  FIELD(MapID, parentMapID);     // it is a step of difficulty of
  FIELD(MapID, nextMapID);       // on the road of conquest
  FIELD(MapID, primeMapID);      // joined in its place when the player may,
  FIELD(MapID, secondaryMapID);  // or else this one
  const bool isLobby = world == 0 && !ContainsTag(Tag::REALM);
  LOCALIZED(worldName, name);
  LOCALIZED(invitationName);
  LOCALIZED(difficulty);

  // --- Look and sound
  FIELD(List<std::string>, fileNames);  // its parts, as files in maps/
  FIELD(SoundName, bgm);
  FIELD(SoundName, playingBgm);  // while the room plays
  FIELD(SpritePath, sprite, WithID("MapSprite_"));
  FIELD(SpritePath, spriteBar, WithID(""));
  SpritePath minimapTexture{fileNames.empty() ? "" : fileNames[0] + "_Minimap"};
  FIELD(TemplatePath, uiPrefab);
  FIELD(float, FOV);

  // --- Who may enter, and what it costs
  FIELD(int, level);
  FIELD(int, maxLevel);
  FIELD(int, worldLevel);
  FIELD(int, maxWorldLevel);
  FIELD(int, realmLevel);
  FIELD(int, maxRealmLevel);
  FIELD(int64_t, battlePower, -1);
  FIELD(List<AchievementID>, achievementIDs);  // all completed
  FIELD(ItemID, ticket);
  FIELD(int, requiredTicketCnt, 1);
  FIELD(float, requiredTicketCntPerSecond);
  FIELD(ItemID, clanTicket);
  FIELD(int64_t, requiredRankingScore);
  FIELD(int, joinableUntil);  // seconds after the full hour
  FIELD(int, maxPlayers, 1);

  // --- What players are told before
  FIELD(int, recommendedLevel);
  FIELD(int, recommendedWorldLevel);
  FIELD(int, recommendedRealmLevel);
  FIELD(int, fieldLevel);  // of its monsters
  FIELD(int, fieldWorldLevel);
  FIELD(int, fieldRealmLevel);
  FIELD(int, fieldAdaptiveForce);
  FIELD(float, fieldRealmForce);
  FIELD(ConditionValue<UnitID>, monsterID);
  FIELD(UnitID, bossID);

  // --- The play
  FIELD(List<Wave>, waves);
  FIELD(int, maxWave);
  FIELD(int, timer);       // seconds; 0 for no end
  FIELD(int, urgentTime);  // seconds before the end
  FIELD(bool, showTimer);
  FIELD(bool, showExit);
  FIELD_FROM("Prefix", Entries<&Prefix::id>, prefixes);
  FIELD(int64_t, damageDivider, 1000);
  FIELD(float, minRespawnDelay);
  FIELD(ConditionValue<int>, respawnCnt);  // by the number of players
  FIELD(float, potionCooltime, 1);
  FIELD(bool, autoMoveRandomTarget, true);
  FIELD(float, playerAwareDistanceDelta);
  FIELD(SkillID, enemyOverlapSkillID);
  FIELD(List<ItemID>, eventWeaponIDs);  // their skills take the place of the player's own
  FIELD(List<SkillID>, blockSkillIds);
  FIELD(int, timeLimitedUnitDeadThreshold);
  FIELD(int, uiBossSpawnSliderUnit);
  FIELD(BuffID, conquestBuffID);
  FIELD(float, conquestRageTime);
  FIELD(ConditionValue<int>, requiredScore);  // by step
  FIELD(int, scoreThreshold);

  // --- Screens and scenes
  FIELD(ScreenLink, popupName);
  FIELD(ScreenLink, overlayPopupName);  // opened over the field
  FIELD(DialogID, dialogID);
  FIELD(Entries<&Scene::state>, scenes);
  FIELD(float, gameResultShowDelay, 1);

  // --- Achievements, rankings, events
  FIELD(AchievementID, conquerAchievementID);
  FIELD(AchievementID, missionAchievementID);
  FIELD(List<AchievementID>, disableScoreAchievementIDs);
  FIELD(int, rankingID);
  FIELD(int, rankingScore);
  FIELD(ConditionValue<int>, eventID);
  FIELD(int, clanvarID);
  FIELD(int, clanvarClearAmount);
  FIELD(List<Clanvar>, clientClanvar);

  // --- Rewards
  FIELD(List<AddItemGroup>, addItemGroups);
  FIELD(AddItems, conquerAddItems);
  FIELD(AddItems, afkAddItems);
  FIELD(ConditionValue<float>, partyRewardMainPercent, 100);  // by the number of players
  FIELD(ConditionValue<float>, partyRewardSubPercent);
  FIELD(int, conquerOrder);  // on the road of conquest
  FIELD(float, requiredConquerPower);
  FIELD(int, conquerPetMinGrade);
  FIELD(float, conquerPetAchievementParam1PerMinute, 1);

  bool IsHuntable() const;
  std::string GetName() const;  // a realm's parts go by the realm's name and their own

  // The maps of the same world, or of all realms.
  const std::vector<const ResourceMap*>& GetRelativeMaps() const;
  const ResourceMap* GetLobbyMap() const;  // null when the world has none
  const ResourceMap& GetMainMap() const;   // of its group; the map itself when there is none

  ResourceMap();
};

// Something that stands on a map. No table has any.
struct ResourceMapObject : ResourceBase {
  FIELD(TemplatePath, prefab);
  FIELD(SpritePath, sprite);
  FIELD(float, width, 100);
  FIELD(float, height, 100);

  ResourceMapObject() : ResourceBase(ResourceType::MAP_OBJECT) {}
};

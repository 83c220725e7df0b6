#pragma once
// The pictures and colours that screens all over the game have in common. content/kit/GlobalData.xml names them.
#include <functional>
#include <vector>

#include "core/Collections.h"
#include "core/UnitStat.h"
#include "data/Tag.h"
#include "engine/object/Node.h"

class GlobalData : public Component {
  FIELDS(Component, spriteSizeTest, spriteItemUnknown, spriteClanEmblemUnknown, spriteAwakenGrade, spriteCoin,
         spriteRuby, spriteWorldCoin, spriteRozur, spriteClanToken, spriteMileage, spriteSilk, spriteBounty,
         spriteConquest, spriteSpawnTicket, spriteSpawnPetTicket, spriteSpawnRelicTicket, spriteWatchAD, spritePetNone,
         spritePetEXP, spriteLevelIcon, spriteWorldLevelIcon, spriteRealmLevelIcon, enoughColor, scarceColor,
         colorGrades, spriteGrades, spriteShurikenGrades, spriteLabelGrades, spriteRarorevGrades, spriteMissionGrades,
         spritePetGrades, spriteGearGrades, spriteConquestCollectionGrades, spriteConquestCollectionBannerGrades,
         spriteGradeBars, spriteAwakens, spritePieceGrades, spritePetButtonGrades, spriteTamaLevelGrades,
         spriteElementFire, spriteElementWater, spriteElementWind, spriteElementElectric, spriteElementEarth,
         spriteStatsGroup, eventBonusCellAssets)
 public:
  using Sprite = const Picture*;
  using Sprites = std::vector<Sprite>;

  static GlobalData& Get();

  // How screens appear: fast, a little too far, and back. Both go from 0 to 1.
  static const std::function<float(float time)> curve;

  Sprite spriteSizeTest = nullptr;  // to measure sizes with
  Sprite spriteItemUnknown = nullptr, spriteClanEmblemUnknown = nullptr, spriteAwakenGrade = nullptr;
  // Currencies and tickets
  Sprite spriteCoin = nullptr, spriteRuby = nullptr, spriteWorldCoin = nullptr, spriteRozur = nullptr,
         spriteClanToken = nullptr, spriteMileage = nullptr, spriteSilk = nullptr, spriteBounty = nullptr,
         spriteConquest = nullptr, spriteSpawnTicket = nullptr, spriteSpawnPetTicket = nullptr,
         spriteSpawnRelicTicket = nullptr;
  Sprite spriteWatchAD = nullptr, spritePetNone = nullptr, spritePetEXP = nullptr;
  Sprite spriteLevelIcon = nullptr, spriteWorldLevelIcon = nullptr, spriteRealmLevelIcon = nullptr;

  Color enoughColor, scarceColor;  // of amounts

  // --- By grade, from 1 on; 0 counts as 1. Null where there is none.
  Sprite GetGradeSprite(int grade) const { return OfGrade(spriteGrades, grade); }
  Sprite GetShurikenGradeSprite(int grade) const { return OfGrade(spriteShurikenGrades, grade); }
  Sprite GetLabelGradeSprite(int grade) const { return OfGrade(spriteLabelGrades, grade); }
  Sprite GetRarorevGradeSprite(int grade) const { return OfGrade(spriteRarorevGrades, grade); }
  Sprite GetMissionGradeSprite(int grade) const { return OfGrade(spriteMissionGrades, grade); }
  Sprite GetPetGradeSprite(int grade) const { return OfGrade(spritePetGrades, grade); }
  Sprite GetGearGradeSprite(int grade) const { return OfGrade(spriteGearGrades, grade); }
  Sprite GetConquestCollectionGradeSprite(int grade) const { return OfGrade(spriteConquestCollectionGrades, grade); }
  Sprite GetConquestCollectionBannerGradeSprite(int grade) const {
    return OfGrade(spriteConquestCollectionBannerGrades, grade);
  }
  Sprite GetGradeBar(int grade) const { return OfGrade(spriteGradeBars, grade); }
  Sprite GetAwakensSprite(int level) const { return OfGrade(spriteAwakens, level); }
  Sprite GetPieceGradeSprite(int grade) const { return OfGrade(spritePieceGrades, grade); }
  Color GetGradeColor(int grade) const { return OfGrade(colorGrades, grade, {0, 0, 0, 0}); }
  // The nearest one
  Sprite GetTamaLevelGradeSprite(int level) const { return Utility::GetClamped(spriteTamaLevelGrades, level); }
  // The first one for other grades
  Sprite GetPetButtonSpriteByGrade(int grade) const;

  // --- Elements; null for all other tags and stats
  Sprite spriteElementFire = nullptr, spriteElementWater = nullptr, spriteElementWind = nullptr,
         spriteElementElectric = nullptr, spriteElementEarth = nullptr;
  Sprite GetElementSprite(Tag tag) const;
  Sprite GetElementSprite(UnitStat stat) const;

  // --- Lines of skills
  struct SpriteStatsGroup {
    Sprite spriteMultiShot = nullptr, spriteMultiShotAngle = nullptr, spritePenetrationCnt = nullptr,
           spriteVelocity = nullptr, spritePrefabSize = nullptr, spriteMpCost = nullptr, spriteStack = nullptr,
           spriteDamage = nullptr, spriteUltimateSkillDamage = nullptr, spriteUltimateSkillElementPoint = nullptr,
           spriteUltimateCriticalSkillDamage = nullptr, spriteUltimateCriticalSkillProb = nullptr;
    RECORD(spriteMultiShot, spriteMultiShotAngle, spritePenetrationCnt, spriteVelocity, spritePrefabSize, spriteMpCost,
           spriteStack, spriteDamage, spriteUltimateSkillDamage, spriteUltimateSkillElementPoint,
           spriteUltimateCriticalSkillDamage, spriteUltimateCriticalSkillProb)
  } spriteStatsGroup;
  struct EventBonusCellAssets {
    Sprite cellNormal = nullptr, cellCompleted = nullptr, purchaseCountBackground = nullptr;
    RECORD(cellNormal, cellCompleted, purchaseCountBackground)
  } eventBonusCellAssets;

 private:
  template <class T>
  static T OfGrade(const std::vector<T>& all, int grade, T otherwise = {}) {
    return Utility::GetSafe(all, grade == 0 ? 0 : grade - 1, otherwise);
  }

  std::vector<Color> colorGrades;
  Sprites spriteGrades, spriteShurikenGrades, spriteLabelGrades, spriteRarorevGrades, spriteMissionGrades,
      spritePetGrades, spriteGearGrades, spriteConquestCollectionGrades, spriteConquestCollectionBannerGrades,
      spriteGradeBars, spriteAwakens, spritePieceGrades, spritePetButtonGrades, spriteTamaLevelGrades;
};

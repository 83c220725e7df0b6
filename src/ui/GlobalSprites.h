#pragma once
// More pictures that several screens have in common, which only those read that need them.
#include <vector>

#include "engine/object/Node.h"
#include "engine/template/Template.h"

// One object for all, made when it is first asked for, from the file of its class's name.
template <class T>
class ClientGlobalResources : public Component {
 public:
  static T& Get() {
    static T* resources = Instantiate<T>(TypeNameOf<T>(), Always());
    return *resources;
  }
};

class GlobalSprites : public ClientGlobalResources<GlobalSprites> {
  FIELDS(Component, spritePetGradeCellShorts, spritePetGradeCellLongs, spriteRank)
 public:
  using Sprite = const Picture*;

  Sprite spriteRank = nullptr;

  // By grade, from 1 on; 0 counts as 1. Null where there is none.
  Sprite GetPetGradeSpriteCellShort(int grade) const { return OfGrade(spritePetGradeCellShorts, grade); }
  Sprite GetPetGradeSpriteCellLong(int grade) const { return OfGrade(spritePetGradeCellLongs, grade); }
  Sprite GetPetGradeSpriteCell(int grade, bool isShort) const {
    return isShort ? GetPetGradeSpriteCellShort(grade) : GetPetGradeSpriteCellLong(grade);
  }

 private:
  static Sprite OfGrade(const std::vector<Sprite>& all, int grade);

  std::vector<Sprite> spritePetGradeCellShorts, spritePetGradeCellLongs;
};

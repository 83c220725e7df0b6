#include "ui/GlobalData.h"

#include "engine/template/Template.h"

REGISTER(GlobalData)

namespace {

struct CurveKey {
  float time, value;
  float inSlope, outSlope;
  float inWeight, outWeight;  // how far the slope reaches, as a share of the way to the neighbour
};

constexpr CurveKey curveKeys[] = {
    {0, 0, 3.604095f, 3.604095f, 0, 0.056238413f},
    {0.6184864f, 1.0389283f, 0.17187822f, 0.17187822f, 0.07266122f, 0.27700636f},
    {1, 1, -0.10153162f, -0.10153162f, 0.15275511f, 0},
};

constexpr Vec2 Bezier(Vec2 a, Vec2 b, Vec2 c, Vec2 d, float t) {
  float s = 1 - t;
  return a * (s * s * s) + b * (3 * s * s * t) + c * (3 * s * t * t) + d * (t * t * t);
}

}  // namespace

GlobalData& GlobalData::Get() {
  static GlobalData* data = Instantiate<GlobalData>("GlobalData", Always());
  return *data;
}

GlobalData::Sprite GlobalData::GetPetButtonSpriteByGrade(int grade) const {
  return Utility::GetSafe(spritePetButtonGrades, grade - 1, Utility::GetSafe(spritePetButtonGrades, 0));
}

GlobalData::Sprite GlobalData::GetElementSprite(Tag tag) const {
  return GetElementSprite(UnitStat(int(tag) - int(Tag::ELEMENT_FIRE) + int(UnitStat::ELEMENT_FIRE)));
}

GlobalData::Sprite GlobalData::GetElementSprite(UnitStat stat) const {
  switch (stat) {
    case UnitStat::ELEMENT_FIRE:
      return spriteElementFire;
    case UnitStat::ELEMENT_WATER:
      return spriteElementWater;
    case UnitStat::ELEMENT_WIND:
      return spriteElementWind;
    case UnitStat::ELEMENT_ELECTRIC:
      return spriteElementElectric;
    case UnitStat::ELEMENT_EARTH:
      return spriteElementEarth;
    default:
      return nullptr;
  }
}

const std::function<float(float)> GlobalData::curve = [](float time) {
  time = Clamp01(time);
  const CurveKey& from = curveKeys[time < curveKeys[1].time ? 0 : 1];
  const CurveKey& to = *(&from + 1);
  float way = to.time - from.time, out = way * from.outWeight, in = way * to.inWeight;
  Vec2 start{from.time, from.value}, end{to.time, to.value};
  Vec2 leaving = start + Vec2{out, out * from.outSlope}, arriving = end - Vec2{in, in * to.inSlope};
  float low = 0, high = 1;
  for (int i = 0; i < 16; i++) {
    float middle = (low + high) / 2;
    (Bezier(start, leaving, arriving, end, middle).x < time ? low : high) = middle;
  }
  return Bezier(start, leaving, arriving, end, high).y;
};

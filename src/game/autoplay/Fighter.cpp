#include "game/autoplay/Fighter.h"

#include <cmath>
#include <map>
#include <numbers>
#include <tuple>

#include "data/ResourceSkill.h"
#include "engine/frame/Time.h"
#include "engine/input/PushInput.h"
#include "units/MyPlayerUnit.h"
#include "units/controls/FieldButtons.h"
#include "units/skills/ShotSkill.h"
#include "world/GameContainer.h"
#include "world/WayFinder.h"

namespace {

constexpr double toSee = 0.3, toPress = 0.4;  // seconds that an eye and a thumb take

class Hands {
 public:
  ~Hands() { Walk({}); }

  void Update() {
    MyPlayerUnit* me = MyPlayerUnit::Get();
    if (!me || !GameContainer::Get()) return;
    Look(*me);
    const Vec2 way = me->IsDead() || IsSafe(me->position) ? Vec2() : WayOut(me->position);
    Walk(way);
    if (way != Vec2()) PressSkill(*me);
  }

 private:
  struct Mark {
    Vec2 middle, reach;
    double seenAt;
  };

  void Look(const MyPlayerUnit& me) {
    constexpr Vec2 drawn{1.25f, 0.83f};  // StrikeMark.xml
    constexpr float body = 0.4f;
    std::map<std::tuple<int64_t, int, int>, Mark> now;
    for (MovableUnit* unit : GameContainer::Get()->Units()) {
      if (unit->IsAllyWith(&me)) continue;
      for (auto& [key, shot] : unit->ShotSkills()) {
        const ResourceSkill* skill = ResourceSkill::Get(key.first);
        if (!shot || !skill || !std::string_view(skill->prefab.name).ends_with("StrikeMark")) continue;
        const std::tuple id{unit->ID(), key.first, key.second};
        const auto before = marks.find(id);
        const Vec2 middle = shot->node->GlobalPosition();
        const Vec2 corner = shot->node->GlobalMatrix() * drawn - middle;
        now[id] = {middle,
                   {std::abs(corner.x) + body, std::abs(corner.y) + body},
                   before == marks.end() ? Time().real : before->second.seenAt};
      }
    }
    marks = std::move(now);
  }

  bool IsSafe(Vec2 place) const {
    return std::ranges::none_of(marks, [place](const auto& entry) {
      const Mark& mark = entry.second;
      const Vec2 way = place - mark.middle;
      return Time().real >= mark.seenAt + toSee && Vec2{way.x / mark.reach.x, way.y / mark.reach.y}.LengthSquared() < 1;
    });
  }

  // The shortest of eight, as the keys have them
  Vec2 WayOut(Vec2 from) const {
    constexpr float step = 0.4f, farthest = 6, offTheWall = 0.4f;  // on which one may lean
    for (float distance = step; distance < farthest; distance += step) {
      for (int eighth = 0; eighth < 8; eighth++) {
        const float angle = float(eighth) * std::numbers::pi_v<float> / 4;
        const Vec2 way{std::round(std::cos(angle)), std::round(std::sin(angle))};
        const Vec2 ahead = way.Normalized(), place = from + ahead * distance;
        if (IsSafe(place) && WayFinder::IsFree(from + ahead * offTheWall, place)) return way;
      }
    }
    return {};
  }

  void Walk(Vec2 way) {
    const std::pair<Key, bool> keys[] = {
        {Key::A, way.x < 0}, {Key::D, way.x > 0}, {Key::S, way.y < 0}, {Key::W, way.y > 0}};
    for (auto [key, isDown] : keys) {
      if (std::exchange(held[key], isDown) != isDown) PushKey(key, isDown);
    }
  }

  void PressSkill(MyPlayerUnit& me) {
    if (Time().real < nextPress) return;
    for (const Ref<ShotSkillButton>& button : GameContainer::Get()->shotSkillButtons) {
      if (!button || !button->resSkill || !me.CanUseSkill(button->resSkill->id)) continue;
      nextPress = Time().real + toPress;
      return PushTap(button->node->GlobalRect().Center());
    }
  }

  std::map<std::tuple<int64_t, int, int>, Mark> marks;  // by who strikes, skill and seed
  std::map<Key, bool> held;
  double nextPress = 0;
};

}  // namespace

void Fight(const std::string& until, const std::function<bool()>& isOver, double seconds, Fighter fighter,
           Where where) {
  Hands hands;
  auto playOn = [&] {
    if (fighter == Fighter::PlaysWell) hands.Update();
    return isOver();
  };
  WaitFor(until, playOn, seconds, where);
}

#pragma once
// What a figure is made of: pictures that hang on each other by their pivots, and the motions that turn them. All
// figures of a kind share one. Lengths are world units, y up, seen from the ground between the feet; the figure faces
// right.
#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/Picture.h"

// How everything stands at one moment: a number for the whole figure's height above the ground, one for how much it has
// swollen, and the turn of each part in radians, counter-clockwise. Always of full length, so that the compiler can
// work on several numbers at once.
struct Pose : std::array<float, 32> {
  static constexpr size_t Lift = 0, Swell = 1, FirstPart = 2, MostParts = 30;
};

// Where a part has come to stand, with all that it hangs on.
struct PlacedPart {
  Vec2 at;  // its pivot
  float turn = 0, cosine = 1, sine = 0;

  Vec2 Direction(Vec2 d) const { return {cosine * d.x - sine * d.y, sine * d.x + cosine * d.y}; }
  PlacedPart Turned(float by) const { return {at, turn + by, std::cos(turn + by), std::sin(turn + by)}; }
  PlacedPart Moved(Vec2 by) const { return {at + Direction(by), turn, cosine, sine}; }
};

class Motion {
 public:
  struct Key {
    float at;  // share of the motion's time
    Pose pose;
  };
  Motion(std::string name, float seconds, bool loops, std::vector<Key> keys);

  std::string name;
  float seconds;
  // How far each part is taken over from the motions on lower tracks: what this motion hardly moves goes on as before.
  Pose strength{};

  void Sample(float share, Pose& pose) const;

 private:
  struct Piece {  // between two keys, a polynomial for each number
    float start, length;
    std::array<Pose, 4> factors;
  };
  std::vector<Piece> pieces;
};

struct Skeleton {
  struct Part {
    std::string name;
    const Picture* picture = nullptr;
    int parent = -1;      // stands before it in the list
    Vec2 at;              // its pivot, seen from the parent's
    float loose = 0;      // 1 = it trails behind what it hangs on, like a scarf; 0 = it is stiff
    bool blinks = false;  // closed eyes: shown for a moment, now and then
  };
  struct Skin {
    std::string name;
    std::vector<std::pair<size_t, const Picture*>> pictures;  // other ones for some parts
  };

  std::string name;
  float unit = 1;  // world units a unit of the pictures
  std::vector<Part> parts;
  std::vector<size_t> order;  // of drawing, from the back
  std::vector<Motion> motions;
  std::vector<Skin> skins;

  int FindPart(std::string_view name) const;              // -1 when there is none; all ignore case
  const Motion* FindMotion(std::string_view name) const;  // nullptr when there is none
  const Skin* FindSkin(std::string_view name) const;
  Rect RestBounds() const;  // of the figure at rest
};

// The named one; nullptr when there is none. The first call reads art/bodies.xml of the content.
const Skeleton* FindSkeleton(std::string_view name);

// Adds the bodies of a file, which looks like this:
//   <Body name="player" scale="0.5">                              drawn at twice its size
//     <Part name="Hip" picture="player-hip" at="0 96" order="4">  at = seen from the parent's pivot
//       <Part name="Tail" picture="player-tail" at="-30 52" order="0" loose="1"/>
//     </Part>
//     <Skin name="winter" Hip="player-hip-winter"/>
//     <Motion name="idle" time="1.6" loop="true">
//       <Pose at="0.5" Hip="2" lift="4" swell="0.1"/>             degrees clockwise; what is not named stands at 0
bool ReadSkeletons(std::string_view xml);

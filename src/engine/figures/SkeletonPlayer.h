#pragma once
// Shows a figure made of parts, and moves it. Motions play on tracks: 0 for what the body does, higher ones for actions
// over it (throwing while running). Missing motions, parts and skins do nothing, and the call says so with false.
// The figure faces right; a negative scale of its node turns it around, and `flip` is for art that faces left.
#include <optional>

#include "engine/figures/Skeleton.h"
#include "engine/object/Event.h"
#include "engine/stage/Drawable.h"

// On a node without a size it stands on the node's place, in world size. On one that has a size, as on screens, it
// fits itself into that and stands on its lower edge.
class SkeletonPlayer : public Drawable {
  FIELDS(Drawable, body, skin, motion, speed, mixing, dark, grey, flip, ended)
 public:
  std::string body, skin;       // set by files; later by SetBody and SetSkin
  std::string motion = "idle";  // plays from the start, over and over

  float speed = 1;      // of everything; 0 freezes the figure as it stands
  float mixing = 0.1f;  // seconds in which one motion passes into the next
  Color dark{0, 0, 0};  // colours the dark texels
  float grey = 0;       // 1 = without any colour
  bool flip = false;
  Event<std::string> ended;  // a motion that does not loop has reached its end

  bool SetBody(std::string_view name);  // another figure, at rest
  bool SetSkin(std::string_view name);  // "" = without one. Takes back pictures that were set
  const Skeleton* Data() const { return skeleton; }
  bool HasPictures() const;  // false while they are being unpacked, and nothing is seen of it

  // --- motions
  bool Has(std::string_view motion) const { return skeleton && skeleton->FindMotion(motion); }
  float Length(std::string_view motion) const;  // seconds; 0 when there is none
  // Replaces what the track does and what waits there. A loop that already plays goes on.
  bool Play(int track, std::string_view motion, bool loops = false, float speed = 1);
  // Plays it `delay` seconds after the one before it has begun; 0: when that has ended (a loop: its round).
  bool Queue(int track, std::string_view motion, bool loops = false, float delay = 0, float speed = 1);
  bool Loop(std::string_view motion) { return Play(0, motion, true); }       // at once,
  bool ThenLoop(std::string_view motion) { return Queue(0, motion, true); }  // or after what plays
  // The track gives the body back to the lower ones.
  void BlendOut(int track, std::optional<float> seconds = {});
  void QueueBlendOut(int track, float delay = 0, std::optional<float> seconds = {});
  void Clear(int track);  // at once
  void Clear();

  std::string_view Playing(int track = 0) const;  // "" when the track does nothing
  void SetPlayedSeconds(int track, float seconds);

  // --- parts
  bool SetPicture(std::string_view part, const Picture* picture);  // nullptr: nothing is drawn there
  bool SetPartColor(std::string_view part, Color color);
  // Takes points seen from the part's pivot to the units of the figure's node. Nothing for an unknown part.
  std::optional<Matrix> PlaceOf(std::string_view part);
  float Lift();             // how high the body is above the ground, in world units
  Rect RestBounds() const;  // of the figure at rest, in the units of its node

  void Created() override;
  void Activated() override;
  void Deactivated() override;
  void Draw(Painter& painter) override;
  Rect Bounds() const override;

 private:
  struct Entry {
    const Motion* motion = nullptr;  // nullptr = nothing
    bool loops = false;
    float speed = 1, delay = 0, mixing = 0;
  };
  struct Track {
    Entry now;
    std::vector<Entry> waiting;
    float time = 0;  // of the motion
    float age = 0;   // since it has begun
    bool ended = false;
    Pose from{}, fromStrength{};  // what was shown before

    void Begin(const Entry& entry);
    void Show(Pose& pose, Pose& strength) const;
    bool DoesNothing() const { return !now.motion && age >= now.mixing; }
  };
  struct Look {
    const Picture* picture = nullptr;
    Color color;
  };
  struct Tail {  // a loose part
    size_t part;
    Vec2 at{};
    float turn = 0, speed = 0;
  };
  struct Frame {  // from the figure's units to those of its node
    Vec2 origin, scale;
  };

  static void AdvanceAll();
  void Advance(float seconds);
  bool Advance(Track& track, float seconds);
  void Blink(float seconds);
  Entry MakeEntry(const Motion* motion) const;
  static void Wait(Track& track, Entry entry, float delay);
  Track& TrackAt(int track);
  const Track& KnownTrack(int track) const;

  void BringUpToDate();
  Vec2 Movement();
  void Swing(Tail& tail, PlacedPart& part, Vec2 movement) const;
  Frame FrameAt(float swell) const;
  bool IsShown(size_t part) const;
  void DrawPart(size_t part, const Frame& frame, Vertex* vertices) const;
  Look* FindLook(std::string_view part);

  const Skeleton* skeleton = nullptr;
  Rect restBounds;
  std::vector<Track> tracks;
  std::vector<Look> looks;         // of each part
  std::vector<PlacedPart> placed;  // each part, as it is drawn
  std::vector<Tail> tails;
  Pose pose{};
  float unplaced = 0;                     // seconds since the parts were placed
  bool isPlaced = false, isStale = true;  // they were placed at all; something has changed since
  float untilBlink = 0;                   // seconds; negative while the eyes are closed
  std::optional<Vec2> lastSpot;           // of the node, seen from the root
  int place = -1;                         // in the list of those that move
};

// Keeps its node where a part of a figure is, and turns it with that part.
class BoneFollower : public Component {
  FIELDS(Component, figure, part)
 public:
  Maybe<SkeletonPlayer> figure;
  std::string part;

  void Follow() override;
};

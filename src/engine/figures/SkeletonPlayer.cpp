/*
 * Plays a skeleton's motions on a node and draws the result. Once a frame all active players
 * advance the clocks of their tracks, which only marks the pose as stale; it is worked out when
 * drawing or a question about a part needs it, at most once per advance. Each track mixes from
 * what it showed before into its present motion, and higher tracks lie over lower ones by the
 * strength of their motions. The parts are then placed from parent to child, with springs for the
 * loose ones. A follower takes its place and turn from a part of such a figure.
 */
#include "engine/figures/SkeletonPlayer.h"

#include <random>

#include "engine/base/Log.h"
#include "engine/draw/Renderer.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Time.h"

REGISTER(SkeletonPlayer)
REGISTER(BoneFollower)

namespace {

// The active players, in no lasting order. Each knows its index here in `place`, so it can leave
// without a search.
std::vector<SkeletonPlayer*> moving;

// The player may be gone by the time it is told, hence the Ref; the motion stays, since skeletons
// are never freed.
struct Finished {
  Ref<SkeletonPlayer> player;
  const Motion* motion;
};
std::vector<Finished> finished;  // told after all have moved, since listeners may do anything

// The generator starts from its default seed, so each run of the program draws the same sequence.
float Random(float from, float to) {
  static std::minstd_rand random;
  return std::uniform_real_distribution(from, to)(random);
}

// Starts and ends without a jerk: a quarter of the time gives about 0.16, half of it 0.5.
float Gently(float t) { return t * t * (3 - 2 * t); }

}  // namespace

// --- life

void SkeletonPlayer::Created() {
  // A body that was set before this moment is kept.
  if (!skeleton && !body.empty()) SetBody(body);
}

void SkeletonPlayer::Activated() {
  // The first player that becomes active registers the call for all of them; the static makes sure
  // that it happens once.
  [[maybe_unused]] static const bool isCalled = (Every(Moment::Animate, AdvanceAll), true);
  place = int(moving.size());
  moving.push_back(this);
  // Forgets where it stood, so that a figure moved while inactive does not fling its loose parts.
  lastSpot.reset();
}

// The last one takes the free place and learns its new index. If this is the last itself, it is
// merely removed.
void SkeletonPlayer::Deactivated() {
  moving[size_t(place)] = moving.back();
  moving[size_t(place)]->place = place;
  moving.pop_back();
}

// An unknown name leaves the present body as it is. Otherwise tracks, colors and pictures of
// single parts start anew, while the skin is kept by its name.
bool SkeletonPlayer::SetBody(std::string_view name) {
  const Skeleton* found = FindSkeleton(name);
  if (!found) {
    LogWarning("there is no body \"{}\"", name);
    return false;
  }
  body = name;
  skeleton = found;
  restBounds = skeleton->RestBounds();
  tracks.clear();
  looks.resize(skeleton->parts.size());
  for (Look& look : looks) look.color = {};
  placed.resize(skeleton->parts.size());
  tails.clear();
  for (size_t i = 0; i < skeleton->parts.size(); i++) {
    // Listed in the order of the parts, which BringUpToDate needs as it walks both lists side by
    // side.
    if (skeleton->parts[i].loose > 0) tails.push_back({i});
  }
  // Must come before Play: it makes the first motion start without mixing, and the loose parts
  // start at rest.
  isPlaced = false;
  isStale = true;
  SetSkin(skin);
  // A crowd that appears at once does not breathe as one.
  if (Play(0, motion, true)) SetPlayedSeconds(0, Random(0, Length(motion)));
  untilBlink = Random(0, 5);
  return true;
}

// The name is kept even without a body, and SetBody applies it later. All pictures go back to the
// body's own first, so nothing remains of the former skin or of SetPicture.
bool SkeletonPlayer::SetSkin(std::string_view name) {
  skin = name;
  if (!skeleton) return false;
  for (size_t i = 0; i < looks.size(); i++) looks[i].picture = skeleton->parts[i].picture;
  const Skeleton::Skin* found = skeleton->FindSkin(name);
  if (found) {
    for (auto [part, picture] : found->pictures) looks[part].picture = picture;
  }
  return found || name.empty();
}

// --- tracks

SkeletonPlayer::Track& SkeletonPlayer::TrackAt(int track) {
  // Growing moves the tracks, so a reference to one must not be kept across a call for a higher
  // one.
  if (track >= int(tracks.size())) tracks.resize(size_t(track) + 1);
  return At(tracks, track);
}

// For looking without growing the list: a track that does not exist reads as an empty one.
const SkeletonPlayer::Track& SkeletonPlayer::KnownTrack(int track) const {
  static const Track nothing;
  return track >= 0 && track < int(tracks.size()) ? tracks[size_t(track)] : nothing;
}

// A motion of 0.4 seconds is mixed in over 0.1 seconds at most.
SkeletonPlayer::Entry SkeletonPlayer::MakeEntry(const Motion* motion) const {
  // A short motion must not be over before it shows.
  return {.motion = motion, .mixing = std::min(mixing, motion->seconds / 4)};
}

bool SkeletonPlayer::Play(int track, std::string_view name, bool loops, float speed) {
  const Motion* motion = skeleton ? skeleton->FindMotion(name) : nullptr;
  if (!motion) return false;
  Track& on = TrackAt(track);
  // Whatever was queued is dropped, even if the loop below simply goes on.
  on.waiting.clear();
  // Asking for the running loop again, say in each frame, changes its speed but does not start it
  // over.
  if (loops && on.now.loops && on.now.motion == motion) {
    on.now.speed = speed;
    return true;
  }
  Entry entry = MakeEntry(motion);
  entry.loops = loops;
  entry.speed = speed;
  if (!isPlaced) entry.mixing = 0;
  on.Begin(entry);
  return true;
}

bool SkeletonPlayer::Queue(int track, std::string_view name, bool loops, float delay, float speed) {
  const Motion* motion = skeleton ? skeleton->FindMotion(name) : nullptr;
  if (!motion) return false;
  Entry entry = MakeEntry(motion);
  entry.loops = loops;
  entry.speed = speed;
  Wait(TrackAt(track), entry, delay);
  return true;
}

// Begins an entry without a motion. It has neither turns nor strength, so while it is mixed in,
// the lower tracks show through again.
void SkeletonPlayer::BlendOut(int track, std::optional<float> seconds) {
  if (KnownTrack(track).DoesNothing()) return Clear(track);
  Track& on = TrackAt(track);
  on.waiting.clear();
  on.Begin({.mixing = seconds.value_or(mixing)});
}

void SkeletonPlayer::QueueBlendOut(int track, float delay, std::optional<float> seconds) {
  Wait(TrackAt(track), {.mixing = seconds.value_or(mixing)}, delay);
}

// A positive delay counts from the beginning of the entry before it; otherwise the entry waits
// until that motion, or its round, is over. An empty track has an age as well: if it has been idle
// for 3 seconds, a delay of 0.5 becomes 3.5, or it would be due at once.
void SkeletonPlayer::Wait(Track& track, Entry entry, float delay) {
  bool followsNothing = !track.now.motion && track.waiting.empty();
  entry.delay = delay > 0 && followsNothing ? track.age + delay : delay;
  track.waiting.push_back(entry);
}

// Cuts the track off without mixing, and its motion is not reported as finished.
void SkeletonPlayer::Clear(int track) {
  if (track < 0 || track >= int(tracks.size())) return;
  tracks[size_t(track)] = {};
  isStale = true;
}

void SkeletonPlayer::Clear() {
  for (int track = 0; track < int(tracks.size()); track++) Clear(track);
}

// Keeps what the track shows at this moment, perhaps halfway through another mix, as the start of
// the new one. Show has to run before `now` and the clocks change.
void SkeletonPlayer::Track::Begin(const Entry& entry) {
  Pose pose, strength;
  Show(pose, strength);
  from = pose;
  fromStrength = strength;
  now = entry;
  time = age = 0;
  ended = false;
}

// --- what plays

float SkeletonPlayer::Length(std::string_view name) const {
  const Motion* motion = skeleton ? skeleton->FindMotion(name) : nullptr;
  return motion ? motion->seconds : 0;
}

std::string_view SkeletonPlayer::Playing(int track) const {
  const Motion* motion = KnownTrack(track).now.motion;
  return motion ? std::string_view(motion->name) : std::string_view();
}

void SkeletonPlayer::SetPlayedSeconds(int track, float seconds) {
  Track& on = TrackAt(track);
  if (!on.now.motion) return;
  on.time = std::clamp(seconds, 0.0f, on.now.motion->seconds);
  // Ends the mixing, so that the chosen moment is seen as it is.
  on.age = std::max(on.age, on.now.mixing);
  isStale = true;
}

// --- moving

void SkeletonPlayer::AdvanceAll() {
  float seconds = Time().delta;
  for (SkeletonPlayer* player : moving) player->Advance(seconds * player->speed);
  for (const Finished& one : std::exchange(finished, {})) {
    if (one.player) one.player->ended(one.motion->name);
  }
}

void SkeletonPlayer::Advance(float seconds) {
  // With no time passed the pose stays valid, so a halted figure is not placed again. NaN ends
  // here too.
  if (!(seconds > 0)) return;
  // Adds up over frames in which nobody asked for the pose; Swing needs the whole time since the
  // last placing.
  unplaced += seconds;
  isStale = true;
  Blink(seconds);
  for (Track& track : tracks) {
    bool isDue = Advance(track, seconds);
    if (track.waiting.empty()) continue;
    Entry next = track.waiting.front();
    // A positive delay is compared with the age of the track, which Begin sets back to 0; others
    // wait for the end of the motion or round.
    if (next.delay > 0 ? track.age < next.delay : !isDue) continue;
    // `next` is a copy, since erasing would invalidate a reference into the list.
    track.waiting.erase(track.waiting.begin());
    track.Begin(next);
  }
}

// Below 0 the eyes are closed. That lasts 0.12 seconds, then the next blink is set 1.5 to 5
// seconds ahead.
void SkeletonPlayer::Blink(float seconds) {
  constexpr float closed = 0.12f;
  untilBlink -= seconds;
  if (untilBlink < -closed) untilBlink = Random(1.5f, 5);
}

// True when the motion, or this round of it, is over.
bool SkeletonPlayer::Advance(Track& track, float seconds) {
  // The age ignores the speed of the motion, so mixing and delays take as long for a slow motion
  // as for a fast one.
  track.age += seconds;
  const Motion* motion = track.now.motion;
  if (!motion) return true;
  track.time += seconds * track.now.speed;
  if (track.time < motion->seconds) return false;
  if (track.now.loops) {
    // Keeps the remainder, so that a loop does not lose time at its seam: 1.7 seconds in a loop of
    // 1.6 become 0.1.
    track.time = std::fmod(track.time, motion->seconds);
  } else {
    track.time = motion->seconds;
    // The motion stays at its last pose and gets here in each frame, but is reported once.
    if (!track.ended) finished.push_back({this, motion});
    track.ended = true;
  }
  return true;
}

void SkeletonPlayer::Track::Show(Pose& pose, Pose& strength) const {
  if (now.motion) {
    now.motion->Sample(time / now.motion->seconds, pose);
    strength = now.motion->strength;
  } else {
    pose.fill(0);
    strength.fill(0);
  }
  // Also keeps a mixing time of 0 from being divided by.
  if (age >= now.mixing) return;
  float share = Gently(age / now.mixing);
  for (size_t i = 0; i < pose.size(); i++) {
    pose[i] = Lerp(from[i], pose[i], share);
    strength[i] = Lerp(fromStrength[i], strength[i], share);
  }
}

// Everything that reads `pose` or `placed` calls this first. The order matters: tracks, then parts
// from parent to child, and the two marks for the springs last.
void SkeletonPlayer::BringUpToDate() {
  if (!skeleton || !isStale) return;
  isStale = false;
  pose.fill(0);
  for (const Track& track : tracks) {
    if (track.DoesNothing()) continue;
    Pose own, strength;
    track.Show(own, strength);
    // What a motion hardly turns keeps most of the lower tracks: 40 degrees below a strength of
    // 0.25 leave 30, to which this track adds its own turn.
    for (size_t i = 0; i < pose.size(); i++) pose[i] = pose[i] * (1 - strength[i]) + own[i];
  }
  Vec2 movement = tails.empty() ? Vec2() : Movement();
  auto tail = tails.begin();
  PlacedPart ground{{0, pose[Pose::Lift]}};
  for (size_t i = 0; i < placed.size(); i++) {
    const Skeleton::Part& part = skeleton->parts[i];
    // The parent was placed earlier in this loop, as it stands before its children.
    const PlacedPart& parent = part.parent < 0 ? ground : placed[size_t(part.parent)];
    placed[i] = parent.Moved(part.at).Turned(pose[Pose::FirstPart + i]);
    // Swings the part before its children are placed, so they hang on the swung one.
    if (tail != tails.end() && tail->part == i) Swing(*tail++, placed[i], movement);
  }
  // Only now, because Swing still reads the old values of both.
  isPlaced = true;
  unplaced = 0;
}

// --- loose parts: springs that hang behind in the wind of the movement

// How far the figure has gone since it was last placed, as it sees that itself.
Vec2 SkeletonPlayer::Movement() {
  Matrix matrix = node->GlobalMatrix();
  Vec2 way = lastSpot ? matrix.origin - *lastSpot : Vec2();
  lastSpot = matrix.origin;
  // Turned into the node's directions and divided by the frame's scale, this is in the units of
  // the body. A flipped figure has a negative x scale, so its movement is mirrored along with it.
  Vec2 own = matrix.Inverse().Direction(way), scale = FrameAt(0).scale;
  return {own.x / scale.x, own.y / scale.y};
}

// Moves the spring by the time since the last placing and turns the part to where it has come. The
// part's own turn is where the spring rests.
void SkeletonPlayer::Swing(Tail& tail, PlacedPart& part, Vec2 movement) const {
  constexpr float stiffness = 110, damping = 7, wind = 18, fastest = 8, farthest = ToRadians(70),
                  longestStep = 1 / 60.f;
  const Skeleton::Part& data = skeleton->parts[tail.part];
  // On the first placing there is no earlier spot to measure a way from, so the spring starts at
  // rest.
  if (!isPlaced || !data.picture) {
    tail = {tail.part, part.at, part.turn, 0};
    return;
  }
  // The way of the pivot: that of the whole figure and that within it, so a scarf also swings when
  // the body beneath it moves.
  Vec2 way = movement + part.at - std::exchange(tail.at, part.at);
  float seconds = std::min(unplaced, 0.05f);
  if (!(seconds > 0)) return;
  Vec2 velocity = way / seconds;
  // Limits the speed, so that a figure set elsewhere does not whirl its parts around. The small
  // number avoids dividing by 0 at rest.
  velocity *= std::min(1.0f, fastest / std::max(velocity.Length(), 1e-3f));
  Vec2 middle = (Vec2{0.5f, 0.5f} - data.picture->pivot) * data.picture->size;
  // Strongest when the part stands across the movement, and 0 when it points along it.
  float push = -Cross(part.Direction(middle.Normalized()), velocity) * wind;
  // Short steps keep the stiff spring from building up swings of its own: 0.03 seconds are done in
  // 2 steps of 0.015.
  int steps = int(std::ceil(seconds / longestStep));
  for (float step = seconds / float(steps); steps > 0; steps--) {
    // Tails have a looseness above 0, so the division holds; 0.5 makes the spring twice as stiff
    // as 1. The new speed is used for the turn at once, which keeps the swinging steady.
    tail.speed += ((part.turn - tail.turn) * stiffness / data.loose + push - tail.speed * damping) * step;
    tail.turn += tail.speed * step;
  }
  tail.turn = std::clamp(tail.turn, part.turn - farthest, part.turn + farthest);
  part = part.Turned(tail.turn - part.turn);
}

// --- showing

Rect SkeletonPlayer::Bounds() const {
  Rect area = node->LaidRect();
  return area.width > 0 && area.height > 0 ? area : restBounds;
}

SkeletonPlayer::Frame SkeletonPlayer::FrameAt(float swell) const {
  Rect area = node->LaidRect();
  float size = 1;
  Vec2 feet;
  if (area.width > 0 && area.height > 0 && restBounds.height > 0) {
    float reach = std::max(-restBounds.x, restBounds.Max().x);  // from the feet to the farther side
    size = std::min(area.width / 2 / reach, area.height / restBounds.height);
    feet = {area.Center().x, area.y - restBounds.y * size};
  }
  // Swelling stretches upward and narrows a little: 0.1 makes it 1.1 times as high and 0.95 times
  // as wide.
  return {feet, {(flip ? -size : size) * (1 - swell / 2), size * (1 + swell)}};
}

Rect SkeletonPlayer::RestBounds() const {
  Frame frame = FrameAt(0);
  Vec2 a = frame.origin + restBounds.Min() * frame.scale, b = frame.origin + restBounds.Max() * frame.scale;
  // A flip exchanges left and right, so x is sorted again; the y scale is not flipped.
  return Rect::Between({std::min(a.x, b.x), a.y}, {std::max(a.x, b.x), b.y});
}

bool SkeletonPlayer::HasPictures() const {
  auto isThere = [](const Look& look) { return look.picture && ActiveRenderer().IsThere(look.picture->texture); };
  return looks.empty() || std::ranges::any_of(looks, isThere);
}

void SkeletonPlayer::Draw(Painter& painter) {
  if (!skeleton) return;
  BringUpToDate();
  Frame frame = FrameAt(pose[Pose::Swell]);
  // Parts that follow each other in one texture are handed over together.
  const std::vector<size_t>& order = skeleton->order;
  // A run ends at another texture or at a hidden part. A hidden part at the start makes an empty
  // run and is stepped over.
  for (size_t i = 0; i < order.size();) {
    size_t end = i;
    TextureId texture = IsShown(order[i]) ? looks[order[i]].picture->texture : 0;
    while (end < order.size() && IsShown(order[end]) && looks[order[end]].picture->texture == texture) end++;
    if (end == i) {
      i++;
      continue;
    }
    Vertex* vertices = painter.Quads(texture, int(end - i));
    for (; i < end; i++, vertices += 4) DrawPart(order[i], frame, vertices);
  }
}

bool SkeletonPlayer::IsShown(size_t part) const {
  const Look& look = looks[part];
  return look.picture && look.color.a > 0 && (untilBlink < 0 || !skeleton->parts[part].blinks);
}

void SkeletonPlayer::DrawPart(size_t part, const Frame& frame, Vertex* vertices) const {
  const PlacedPart& place = placed[part];
  const Picture& picture = *looks[part].picture;
  Vec2 size = picture.size * skeleton->unit;
  Vec2 corner = frame.origin + (place.at - place.Direction(picture.pivot * size)) * frame.scale;
  // Scaled after the turn, so that a flip or a swell acts on the figure as a whole and not along
  // each part's own sides.
  Vec2 right = place.Direction({size.x, 0}) * frame.scale, up = place.Direction({0, size.y}) * frame.scale;
  const Rect& uv = picture.uv;
  Color32 tint = color * looks[part].color, darkAndGrey = dark.WithAlpha(grey);
  vertices[0] = {corner, {uv.x, uv.y}, tint, darkAndGrey};
  vertices[1] = {corner + up, {uv.x, uv.y + uv.height}, tint, darkAndGrey};
  vertices[2] = {corner + up + right, {uv.x + uv.width, uv.y + uv.height}, tint, darkAndGrey};
  vertices[3] = {corner + right, {uv.x + uv.width, uv.y}, tint, darkAndGrey};
}

// --- parts

SkeletonPlayer::Look* SkeletonPlayer::FindLook(std::string_view part) {
  int index = skeleton ? skeleton->FindPart(part) : -1;
  return index < 0 ? nullptr : &looks[size_t(index)];
}

// A nullptr hides the part. The picture lasts until a skin or a body is set.
bool SkeletonPlayer::SetPicture(std::string_view part, const Picture* picture) {
  Look* look = FindLook(part);
  if (look) look->picture = picture;
  return look;
}

bool SkeletonPlayer::SetPartColor(std::string_view part, Color color) {
  Look* look = FindLook(part);
  if (look) look->color = color;
  return look;
}

// Leads from the part's pivot and directions to the node's space, with fitting, flip and swell
// included.
std::optional<Matrix> SkeletonPlayer::PlaceOf(std::string_view part) {
  int index = skeleton ? skeleton->FindPart(part) : -1;
  if (index < 0) return {};
  BringUpToDate();
  const PlacedPart& place = placed[size_t(index)];
  Frame frame = FrameAt(pose[Pose::Swell]);
  return Matrix{{frame.scale.x, 0}, {0, frame.scale.y}, frame.origin} *
         Matrix{{place.cosine, place.sine}, {-place.sine, place.cosine}, place.at};
}

float SkeletonPlayer::Lift() {
  BringUpToDate();
  return pose[Pose::Lift];
}

void BoneFollower::Follow() {
  std::optional<Matrix> place = figure ? figure->PlaceOf(part) : std::nullopt;
  if (!place || !node->Parent()) return;
  Matrix inParent = node->Parent()->GlobalMatrix().Inverse() * figure->node->GlobalMatrix() * *place;
  // A mirrored place can't be reached by turning alone, so the mirroring goes into the x scale and
  // the angle is taken from the reversed right side. An unturned, flipped figure thus gives 0
  // degrees and a negative scale, not 180 degrees.
  float side = inParent.Determinant() < 0 ? -1 : 1;
  node->SetGlobalPosition(node->Parent()->GlobalMatrix() * inParent.origin);
  node->SetRotation(ToDegrees(std::atan2(side * inParent.right.y, side * inParent.right.x)));
  // The absolute value drops the sign of the last call, which would otherwise switch back and
  // forth.
  node->SetScale({side * std::abs(node->Scale().x), node->Scale().y});
}

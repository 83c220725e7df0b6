/*
 * Turns the XML of bodies into skeletons and keeps them by name for as long as the program runs. A
 * reader walks the parts first, since skins and motions refer to them by name, and each motion is
 * worked out into polynomials when it is built, so that sampling it later is cheap. FindSkeleton
 * reads the content's own file when first asked, and again after the packs have changed. Skeletons
 * that are replaced stay in memory, so pointers to them and to their motions remain valid.
 */
#include "engine/figures/Skeleton.h"

#include <strings.h>

#include <algorithm>
#include <map>
#include <memory>
#include <pugixml.hpp>

#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/files/Content.h"
#include "engine/object/FieldTypes.h"
#include "engine/stage/Stage.h"

// --- motions

// A loop that takes this long shows a body at rest, which breathes.
constexpr float restingLoop = 1, breath = 0.012f;

// A part that turns this far in a motion is taken over from the lower tracks entirely, a smaller
// turn in proportion: 15 degrees give a strength of 0.25.
constexpr float takesOverAt = ToRadians(60);

// Sets the swelling at the keys, along one wave of the cosine: 0 at the start and the end, so that
// the loop closes, 0.006 at a quarter and 0.012 in the middle.
static void Breathe(std::vector<Motion::Key>& keys) {
  for (Motion::Key& key : keys) {
    key.pose[Pose::Swell] = breath * (1 - std::cos(2 * std::numbers::pi_v<float> * key.at)) / 2;
  }
}

// The slope at the middle one of three keys. Where a part turns back it is 0, so it comes to rest there and starts
// again gently; on the way it passes without a jerk.
static float Slope(float before, float after, float lengthBefore, float lengthAfter) {
  // This also catches a slope of 0 on either side, by which the last line would divide.
  if (before * after <= 0) return 0;
  // A weighted harmonic mean, which stays near the flatter side and so keeps the curve from
  // shooting past its keys. With equal lengths of 1 and slopes of 1 and 3 it is 6 / (3 + 1) = 1.5,
  // not 2.
  float a = 2 * lengthAfter + lengthBefore, b = lengthAfter + 2 * lengthBefore;
  return (a + b) / (a / before + b / after);
}

// Brings the keys into a form that the rest relies on: sorted, the first at 0 and the last at 1,
// hence at least one piece.
Motion::Motion(std::string name, float seconds, bool loops, std::vector<Key> keys)
    : name(std::move(name)), seconds(std::max(seconds, 0.01f)) {
  // Written as a negation so that a key at NaN goes too; it would upset the sorting.
  std::erase_if(keys, [](const Key& key) { return !(key.at >= 0 && key.at <= 1); });
  std::ranges::sort(keys, {}, &Key::at);
  if (keys.empty()) keys.push_back({0, {}});
  if (keys.front().at > 0) keys.insert(keys.begin(), {0, keys.front().pose});
  // A loop ends in the pose in which it begins, so it starts over without a jump; other motions
  // hold their last pose.
  if (keys.back().at < 1) keys.push_back({1, (loops ? keys.front() : keys.back()).pose});
  bool swells = std::ranges::any_of(keys, [](const Key& key) { return key.pose[Pose::Swell] != 0; });
  // The parameter hides the member of the same name, and the member is the one that has been kept
  // above 0.
  if (loops && this->seconds >= restingLoop && !swells) Breathe(keys);

  size_t count = keys.size() - 1;
  // Two keys at the same share make a jump. The least length keeps the divisions below finite, and
  // Sample steps over such a piece because the next one starts at the same share.
  for (size_t i = 0; i < count; i++) pieces.push_back({keys[i].at, std::max(keys[i + 1].at - keys[i].at, 1e-4f), {}});
  for (size_t number = 0; number < Pose().size(); number++) {
    auto rise = [&](size_t i) { return (keys[i + 1].pose[number] - keys[i].pose[number]) / pieces[i].length; };
    auto slope = [&](size_t i) {  // at a key
      if (!loops && (i == 0 || i == count)) return 0.0f;
      // In a loop the first and the last key both look at the last piece and the first one, so
      // they get the same slope and the seam is smooth.
      size_t before = (i + count - 1) % count, after = i % count;
      return Slope(rise(before), rise(after), pieces[before].length, pieces[after].length);
    };
    for (size_t i = 0; i < count; i++) {
      float from = keys[i].pose[number], way = keys[i + 1].pose[number] - from;
      float start = slope(i) * pieces[i].length, end = slope(i + 1) * pieces[i].length;
      // The cubic that begins at `from`, ends at `from + way` and has the given slopes at both
      // ends. The slopes were multiplied by the length because t runs from 0 to 1 within the
      // piece. With slopes of 0 and a way of 1 the factors after `from` are 0, 3 and -2, which
      // give 0.5 at half time.
      float factors[] = {from, start, 3 * way - 2 * start - end, start + end - 2 * way};
      for (int power = 0; power < 4; power++) pieces[i].factors[power][number] = factors[power];
      // Lift and swell keep a strength of 0, so the player adds them up over its tracks instead of
      // replacing them.
      if (number >= Pose::FirstPart) {
        strength[number] = std::max(strength[number], Clamp01(std::abs(from) / takesOverAt));
      }
    }
  }
}

// Takes the last piece that has begun by then. A share outside of 0 to 1 shows the first or the
// last pose, since t is clamped.
void Motion::Sample(float share, Pose& pose) const {
  const Piece* piece = &pieces[0];
  while (piece != &pieces.back() && share >= piece[1].start) piece++;
  float t = Clamp01((share - piece->start) / piece->length);
  const auto& [a, b, c, d] = piece->factors;
  for (size_t i = 0; i < pose.size(); i++) pose[i] = a[i] + t * (b[i] + t * (c[i] + t * d[i]));
}

// --- parts

static bool IsSame(std::string_view a, std::string_view b) {
  // The sizes are compared first because a view need not end in a zero, and strncasecmp alone
  // would take a mere beginning for the whole.
  return a.size() == b.size() && strncasecmp(a.data(), b.data(), a.size()) == 0;
}

// Gives the first match as a pointer into the list, which holds until the list changes.
template <class List>
static auto* FindIn(const List& list, std::string_view name) {
  auto found = std::ranges::find_if(list, [&](auto& one) { return IsSame(one.name, name); });
  return found == list.end() ? nullptr : &*found;
}

int Skeleton::FindPart(std::string_view name) const {
  const Part* part = FindIn(parts, name);
  return part ? int(part - parts.data()) : -1;
}
const Motion* Skeleton::FindMotion(std::string_view name) const { return FindIn(motions, name); }
const Skeleton::Skin* Skeleton::FindSkin(std::string_view name) const { return FindIn(skins, name); }

// Adds up the pivots without any turn. A parent stands before its children in the list, so its
// place is known when they need it. Parts without a picture carry others but take no room
// themselves; without any picture the result is an empty rectangle.
Rect Skeleton::RestBounds() const {
  std::vector<Vec2> places;
  Vec2 min{1e9f, 1e9f}, max = -min;
  for (const Part& part : parts) {
    Vec2 place = places.emplace_back(part.parent < 0 ? part.at : places[part.parent] + part.at);
    if (!part.picture) continue;
    Vec2 size = part.picture->size * unit, low = place - part.picture->pivot * size, high = low + size;
    min = {std::min(min.x, low.x), std::min(min.y, low.y)};
    max = {std::max(max.x, high.x), std::max(max.y, high.y)};
  }
  return min.x < max.x ? Rect::Between(min, max) : Rect{};
}

// --- files

namespace {

// Reads one body and is then used up, since Read moves the result out.
class BodyReader {
 public:
  explicit BodyReader(pugi::xml_node xml) : xml(xml) {}

  Skeleton Read() {
    body.name = xml.attribute("name").value();
    body.unit = xml.attribute("scale").as_float(1) / CanvasUnitsPerWorldUnit;
    for (pugi::xml_node part : xml.children("Part")) ReadPart(part, -1);
    // Pairs are compared by order first and then by index, so parts with the same order are drawn
    // as they stand in the file.
    std::ranges::sort(order);
    for (auto [place, part] : order) body.order.push_back(part);
    for (pugi::xml_node skin : xml.children("Skin")) ReadSkin(skin);
    for (pugi::xml_node motion : xml.children("Motion")) ReadMotion(motion);
    return std::move(body);
  }

 private:
  void ReadPart(pugi::xml_node part, int parent) {
    // A pose has 32 numbers, two of which are lift and swell. One part more would write past its
    // end.
    if (body.parts.size() == Pose::MostParts) {
      throw std::runtime_error(fmt::format("{} has more than {} parts", body.name, Pose::MostParts));
    }
    Vec2 at;
    ReadText(part.attribute("at").value(), at);
    size_t index = body.parts.size();
    // The part gets its index before its children are read, which keeps every parent in front of
    // them.
    order.push_back({part.attribute("order").as_int(), index});
    body.parts.push_back({part.attribute("name").value(), FindPicture(part.attribute("picture").value()), parent,
                          at * body.unit, part.attribute("loose").as_float(), part.attribute("blinks").as_bool()});
    for (pugi::xml_node child : part.children("Part")) ReadPart(child, int(index));
  }

  // Each attribute but the name is taken for a part; unknown ones are logged and left out.
  void ReadSkin(pugi::xml_node skin) {
    body.skins.emplace_back();
    for (pugi::xml_attribute one : skin.attributes()) {
      if (std::string_view(one.name()) == "name") {
        body.skins.back().name = one.value();
      } else if (int part = PartCalled(one.name()); part >= 0) {
        body.skins.back().pictures.push_back({size_t(part), FindPicture(one.value())});
      }
    }
  }

  void ReadMotion(pugi::xml_node motion) {
    std::vector<Motion::Key> keys;
    for (pugi::xml_node pose : motion.children("Pose")) {
      // A pose without a time stands at 0, and numbers that it does not name stay 0.
      Motion::Key& key = keys.emplace_back(pose.attribute("at").as_float());
      for (pugi::xml_attribute one : pose.attributes()) {
        std::string_view name = one.name();
        if (name == "at") continue;
        if (name == "lift") {
          key.pose[Pose::Lift] = one.as_float() * body.unit;
        } else if (name == "swell") {
          key.pose[Pose::Swell] = one.as_float();
        } else if (int part = PartCalled(name); part >= 0) {
          // Files count degrees clockwise, poses radians counter-clockwise: 90 becomes -π/2.
          key.pose[Pose::FirstPart + size_t(part)] = -ToRadians(one.as_float());
        }
      }
    }
    body.motions.emplace_back(motion.attribute("name").value(), motion.attribute("time").as_float(1),
                              motion.attribute("loop").as_bool(), std::move(keys));
  }

  int PartCalled(std::string_view name) const {
    int part = body.FindPart(name);
    if (part < 0) LogWarning("the body {} has no part {}", body.name, name);
    return part;
  }

  pugi::xml_node xml;
  Skeleton body;
  std::vector<std::pair<int, size_t>> order;
};

// The newest of each name. Replaced ones stay in memory, since figures may still show them.
struct Known {
  // Held by pointer, so that a skeleton keeps its address when the list grows.
  std::vector<std::unique_ptr<Skeleton>> all;
  std::map<std::string, const Skeleton*, std::less<>> byName;
};

Known& AllKnown() {
  static auto* known = new Known;
  return *known;
}

}  // namespace

// False means that the text is not well-formed XML, and then nothing has changed. A body that
// fails while it is read is not entered, so an older one of its name stays in use.
bool ReadSkeletons(std::string_view xml) {
  pugi::xml_document document;
  pugi::xml_parse_result result = document.load_buffer(xml.data(), xml.size());
  if (!result) {
    LogError("the bodies can't be read: {}", result.description());
    return false;
  }
  for (pugi::xpath_node body : document.select_nodes("//Body")) {
    Guard("bodies", body.node().attribute("name").value(), [&] {
      auto& skeleton = AllKnown().all.emplace_back(std::make_unique<Skeleton>(BodyReader(body.node()).Read()));
      AllKnown().byName[skeleton->name] = skeleton.get();
    });
  }
  return true;
}

namespace {

bool isRead = false;
const OnOtherPacks readAgain{[] { isRead = false; }};

void ReadOwnSkeletons() {
  static std::string last;
  std::string file = ReadContent("art/bodies.xml").value_or("");
  // Remembers the text, so that a change of packs that leaves this file as it was does not build
  // the same skeletons again. A missing or empty file leaves the known ones in place.
  if (!file.empty() && std::exchange(last, file) != file) ReadSkeletons(file);
}

}  // namespace

const Skeleton* FindSkeleton(std::string_view name) {
  // Marked as read before the reading, so a file that can't be read is not tried again at each
  // call.
  if (!std::exchange(isRead, true)) ReadOwnSkeletons();
  // Unlike the names of parts, motions and skins, this one must match in case.
  auto found = AllKnown().byName.find(name);
  return found == AllKnown().byName.end() ? nullptr : found->second;
}

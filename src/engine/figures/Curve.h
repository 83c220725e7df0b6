#pragma once
// A value that changes along a way. Files write its keys in one attribute: "0 1 0.5" spreads them evenly from 0 to 1,
// "0:0 0.2:1.3 0.5:1" says where each stands. Between two keys the value passes from one to the other; what cannot be
// mixed, such as a picture, changes when its key is reached. A Vec2 is written without a blank: "40,0".
#include <vector>

#include "engine/frame/Ease.h"
#include "engine/object/FieldTypes.h"

template <class T>
struct Curve {
  struct Key {
    float at;
    T value;
  };
  std::vector<Key> keys;

  Curve() = default;
  Curve(T constant) : keys{{0, constant}} {}
  Curve(T from, T to) : keys{{0, from}, {1, to}} {}

  bool IsEmpty() const { return keys.empty(); }
  // Needs a key. Outside of the keys the nearest one counts.
  T At(float place, Ease ease = Ease::Linear) const;
};

template <class T>
T Curve<T>::At(float place, Ease ease) const {
  size_t next = 0;
  while (next < keys.size() && keys[next].at <= place) next++;
  if (next == 0) return keys.front().value;
  const Key& from = keys[next - 1];
  if constexpr (!std::is_pointer_v<T> && !std::is_same_v<T, bool>) {
    if (next < keys.size()) {
      const Key& to = keys[next];
      return Lerp(from.value, to.value, Eased(ease, (place - from.at) / (to.at - from.at)));
    }
  }
  return from.value;
}

template <class T>
bool ReadText(std::string_view text, Curve<T>& curve) {
  curve.keys.clear();
  size_t placed = 0;
  while (!text.empty()) {
    std::string_view key = text.substr(0, text.find(' '));
    text.remove_prefix(std::min(key.size() + 1, text.size()));
    if (key.empty()) continue;
    size_t colon = key.find(':');
    float at = 0;
    if (colon != key.npos && !ReadText(key.substr(0, colon), at)) return false;
    if (colon != key.npos) placed++;
    if (placed > 0 && !curve.keys.empty() && at < curve.keys.back().at) return false;
    curve.keys.push_back({at, {}});
    if (!ReadText(key.substr(colon == key.npos ? 0 : colon + 1), curve.keys.back().value)) return false;
  }
  size_t count = curve.keys.size();
  for (size_t i = 0; placed == 0 && i < count; i++) curve.keys[i].at = count > 1 ? float(i) / float(count - 1) : 0;
  return count > 0 && (placed == 0 || placed == count);
}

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
    float at = 0;
    T value{};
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
  Curve<T> read;
  size_t placed = 0;
  while (!text.empty()) {
    std::string_view word = text.substr(0, text.find(' '));
    text.remove_prefix(std::min(word.size() + 1, text.size()));
    if (word.empty()) continue;
    auto& key = read.keys.emplace_back();
    size_t colon = word.find(':');
    if (colon != word.npos) {
      if (!ReadText(word.substr(0, colon), key.at)) return false;
      placed++;
      word.remove_prefix(colon + 1);
    }
    if (!ReadText(word, key.value)) return false;
  }
  size_t count = read.keys.size();
  if (count == 0 || (placed != 0 && placed != count)) return false;
  for (size_t i = 1; i < count; i++) {
    if (placed == 0) read.keys[i].at = float(i) / float(count - 1);
    if (read.keys[i].at < read.keys[i - 1].at) return false;
  }
  curve = std::move(read);
  return true;
}

#pragma once
#include "core/SharedText.h"
#include "engine/draw/Picture.h"
#include "engine/template/Template.h"

// What a game table shows: a Picture or a template (Node), and the one that stands in when it is missing. Nothing is
// read before Get, which gives null when both are missing.
template <class T>
struct LazyLoad {
  SharedText name, fallbackName;

  const T* Get() const;
  explicit operator bool() const { return Get(); }
};

template <>
inline const Picture* LazyLoad<Picture>::Get() const {
  std::string_view found = HasPicture(name) ? name : fallbackName;
  return HasPicture(found) ? FindPicture(found) : nullptr;
}

template <>
inline const Node* LazyLoad<Node>::Get() const {
  const Node* found = FindTemplate(name);
  return found ? found : FindTemplate(fallbackName);
}

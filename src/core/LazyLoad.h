#pragma once
#include "core/SharedText.h"
#include "engine/draw/Picture.h"
#include "engine/template/Template.h"

// What a game table shows: a Picture or a template (Node), and the one that stands in when it is missing. Nothing is
// read before Get, which gives null when both are missing.
// Tables may give the path that an asset has with the artists: "Units/Items/item_5.png" is the picture item_5, and
// "Units/VFX/Prefab/Hit_Effect_1.prefab" the template Hit_Effect_1.
inline std::string AssetName(std::string_view path) {
  const bool isPath = path.ends_with(".png") || path.ends_with(".prefab");
  return std::string(isPath ? path.substr(path.rfind('/') + 1, path.rfind('.') - path.rfind('/') - 1) : path);
}

template <class T>
struct LazyLoad {
  SharedText name, fallbackName;

  const T* Get() const;
  explicit operator bool() const { return Get(); }
  static void UnloadAll() { ForgetTemplates(); }  // the next Get reads them anew; pictures stay in their atlases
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

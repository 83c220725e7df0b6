#pragma once
// A mark that those who build a map put into its file.
#include <string>

#include "engine/object/Node.h"

// A point with a name: <MapObject key="Home" position="0 -6"/>
class MapObject : public Component {
  FIELDS(Component, key)
 public:
  std::string key;

  static MapObject* Find(std::string_view key);  // in the scene, inactive ones too; null when there is none
  virtual Color GizmoColor() const { return {0, 1, 0, 1}; }
};

#pragma once
#include "engine/object/Node.h"

// Of several elements shows the one for the player's language, or else the first:
//   <Node UILocalizer=""> <objects language="Korean" sceneObject="Sign/Korean"/> ... </Node>
class UILocalizer : public Component {
  FIELDS(Component, objects)
 public:
  struct SceneObjectByLanguage {
    std::string language;
    Ref<Node> sceneObject;
    RECORD(language, sceneObject)
  };

  void Created() override;

 private:
  std::vector<SceneObjectByLanguage> objects;
};

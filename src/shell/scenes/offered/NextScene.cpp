#include "engine/object/Node.h"
#include "shell/scenes/SceneLoader.h"

// In a scene that only leads on to another one.
class NextScene : public Component {
  FIELDS(Component, sceneName)
 public:
  std::string sceneName = SceneLoader::login;

  void Started() override { SceneLoader::Get().GoScene(sceneName); }
};
REGISTER(NextScene)

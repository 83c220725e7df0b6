#include "engine/object/Node.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/SceneLoader.h"

// For a scene whose file holds samples, so that it can be looked at by itself: in the game they are gone.
class MapRoot : public Component {
  FIELDS(Component, decks, hidesOnAwake)
 public:
  std::vector<Ref<Node>> decks;  // are emptied
  std::vector<Ref<Node>> hidesOnAwake;

  void Created() override {
    for (const Ref<Node>& hidden : hidesOnAwake) {
      if (hidden) hidden->SetActive(false);
    }
    for (const Ref<Node>& deck : decks) {
      if (deck) deck->DestroyChildren();
    }
    if (!MyPlayer::Get()) SceneLoader::Get().LoadScene(SceneLoader::login);
  }
};
REGISTER(MapRoot)

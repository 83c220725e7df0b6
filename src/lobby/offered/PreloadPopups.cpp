#include "lobby/offered/PreloadPopups.h"

#include "engine/template/Template.h"
#include "shell/GameManager.h"
#include "shell/scenes/Scene_Base.h"

Routine PreloadPopups(std::vector<std::string> names) {
  for (const std::string& name : names) {
    co_await Frames(1);
    const Ref<Scene_Base> scene = GameManager::Get().scene;
    const Node* file = HasTemplate(name) ? FindTemplate(name) : nullptr;
    if (!scene || !scene->trPopup || !file || !file->Get<UIPopup>()) continue;
    Node* screen = file->Clone(scene->trPopup.Get(), false);
    screen->name = name;
    screen->Get<UIPopup>()->pooled = true;
  }
}

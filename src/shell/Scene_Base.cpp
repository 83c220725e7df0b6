#include "shell/Scene_Base.h"

#include "engine/input/Input.h"
#include "shell/GameManager.h"

REGISTER(Scene_Base)

void Scene_Base::Created() {
  UIPanel::Created();
  GameManager::Get().HandleSceneAwake(*this);
}

void Scene_Base::Started() {
  GameManager::Get().HandleSceneStart();
  UIPanel::Started();
}

void Scene_Base::LateUpdate() {
  if (KeyWentDown(Key::Back)) OnBack();
}

bool Scene_Base::OnBack() { return GameManager::Get().BackPopup(); }

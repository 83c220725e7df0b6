#include "shell/scenes/SceneLoader.h"

#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/draw/Renderer.h"
#include "engine/elements/Plain.h"
#include "engine/frame/Time.h"
#include "engine/frame/Tween.h"
#include "engine/input/KeyboardHandler.h"
#include "engine/stage/Stage.h"
#include "engine/template/Template.h"
#include "net/Client.h"

REGISTER(SceneLoader)

const bool isFilled =
    clientHooks.isLoginScene.Fill([] { return SceneLoader::Get().SceneName() == SceneLoader::login; });

constexpr float fadeSeconds = 0.5f;

static bool HasAllPictures() {  // of the last frame
  const Renderer& renderer = ActiveRenderer();
  for (const DrawCall& call : renderer.LastFrame().calls) {
    for (uint32_t stack : std::span(call.stacks).first(size_t(call.stackCount))) {
      if (!renderer.IsThere(FirstOf(stack))) return false;
    }
  }
  return true;
}

SceneLoader& SceneLoader::Get() {
  static SceneLoader* loader = AlwaysCanvas()->Add("SceneLoader")->Add<SceneLoader>();
  return *loader;
}

void SceneLoader::Created() {
  node->Stretch();
  node->touchable = false;
  node->layer = Layer::UI_Top;
  node->order = 1000;  // above everything that the game shows
  node->opacity = 0;
  node->Add<Box>()->color = {0, 0, 0, 1};
}

void SceneLoader::Destroyed() {
  WorldClient::Get().Close();
  EdgeClient::Get().Close();
}

void SceneLoader::LoadScene(std::string_view next, OwnedCall<> onLoad, bool forced, bool animating) {
  if (!IsLoading() && (forced || next != name)) Begin(next, animating, std::move(onLoad));
}

void SceneLoader::GoScene(std::string_view next, bool forced) {
  if (!forced && next == name) return;
  change.Stop();
  Begin(next, false, {});
}

void SceneLoader::Begin(std::string_view next, bool animating, OwnedCall<> onLoad) {
  LogInfo("Load {}", next);
  GiveKeyboard(nullptr);
  SceneCanvas()->interactable = false;  // what ends takes no more taps
  WorldClient::Get().GatherPackets();
  EdgeClient::Get().GatherPackets();
  lifting.Stop();
  change = Run(Change(std::string(next), animating, std::move(onLoad)));
}

Routine SceneLoader::Change(std::string next, bool animating, OwnedCall<> onLoad) {
  if (animating) co_await FadeTo(node, 1, fadeSeconds).SetRealTime();
  co_await Frames(1);  // who asked for it may be part of the scene that ends
  ResetScene();
  co_await Frames(1);
  if (!FindTemplate(next)) {  // the login scene mends a damaged pack
    LogError("There is no scene {}", next);
    next = login;
  }
  name = next;
  Instantiate(next, SceneCanvas())->name = next;
  Guard("SceneLoader", "onLoad", onLoad);
  if (node->opacity > 0) lifting = Run(Lift());
}

// A slow device unpacks the pictures of a field for seconds. Nobody shall stand on bare ground meanwhile.
Routine SceneLoader::Lift() {
  constexpr double patience = 4;
  node->touchable = true;  // nobody presses what he does not see
  co_await Frames(5);      // by then the field is there
  const double until = Time().real + patience;
  co_await Until{[=] { return HasAllPictures() || Time().real > until; }};
  node->touchable = false;
  FadeTo(node, 0, fadeSeconds).SetRealTime();
}

#include "shell/scenes/offered/FadeComponent.h"

#include "engine/frame/Time.h"
#include "shell/scenes/SceneLoader.h"

REGISTER(FadeComponent)

void FadeComponent::Fade(float start, float end, float rate) {
  Alpha = start;
  alphaTarget = end;
  Delay = rate;
}

void FadeComponent::Update() {
  constexpr float least = 0.01f;
  Alpha += (alphaTarget - Alpha) * Clamp01(Delay * Time().delta);
  BG->node->opacity = Alpha > least ? Alpha : 0;
  LoadingBG->node->SetActive(BG && SceneLoader::Get().IsLoading());
}

#pragma once
// A renderer without a graphics driver: frames end in LastFrame(), where tests can look at them.
#include "engine/draw/Renderer.h"

class NullRenderer : public Renderer {
 public:
  TextureId MakeTexture(TextureKind, int, int, const void*, int) override { return ++stacks << 8; }
  TextureId PromiseTexture(std::function<Pixels()>) override { return ++stacks << 8; }
  void UpdateTexture(TextureId, int, int, int, int, const void*) override {}
  void FreeTexture(TextureId) override {}
  Pixels ReadFrame() override { return {}; }

 protected:
  void Draw(const Frame&) override {}

 private:
  uint32_t stacks = 0;
};

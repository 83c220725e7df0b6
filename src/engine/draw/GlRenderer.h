#pragma once
// Draws with OpenGL ES 3, into the window whose context is current.
#include <future>

#include "engine/draw/Renderer.h"

class GlRenderer : public Renderer {
 public:
  GlRenderer();  // throws std::runtime_error when the driver cannot do it
  ~GlRenderer() override;
  std::string DriverName() const;

  TextureId MakeTexture(TextureKind kind, int width, int height, const void* pixels, int layers) override;
  TextureId PromiseTexture(std::function<Pixels()> pixels) override;
  bool IsThere(TextureId texture) const override;
  void UpdateTexture(TextureId texture, int x, int y, int width, int height, const void* pixels) override;
  void FreeTexture(TextureId texture) override;
  Pixels ReadFrame() override;

  bool countsPaint = false;  // each pixel says in place of its colour how often it was painted, up to 255 times

 protected:
  void Draw(const Frame& frame) override;

 private:
  using SmallerCopies = std::vector<std::vector<Color32>>;
  struct Unpacked {
    Pixels pixels;
    SmallerCopies smaller;
  };
  struct Stack {
    uint32_t texture = 0;  // 0 while the driver has none for it
    TextureKind kind = TextureKind::Color;
    std::function<Pixels()> promise;
    std::future<Unpacked> coming;
    size_t promisedBytes = 0;            // of a promised texture that is there
    double drawnAt = -1, triedFrom = 0;  // seconds since the start
    bool isUsed = true;
  };
  struct Program {
    uint32_t id = 0;
    int frameSize = 0;  // where its uniform is
  };

  static Program MakeProgram(int stackCount, const char* use = "COLOR");
  static uint32_t Upload(TextureKind kind, int width, int height, const void* pixels, int layers,
                         const SmallerCopies& smaller);  // 0: refused
  static SmallerCopies Shrink(const Color32* pixels, int width, int height, int layers);
  TextureId Add(Stack stack);
  void KeepPromises(const Frame& frame);
  void KeepPromise(Stack& stack);
  void LetGo();
  void Draw(const DrawCall& call);
  void BindStacks(const DrawCall& call);
  void Delete(Stack& stack);
  void FreeUnused();
  void AwaitFrameBefore();

  std::vector<Stack> stacks;
  std::vector<uint32_t> unused;             // stacks, until the frame is drawn
  std::array<Program, maxStacks> programs;  // for calls that use 1, 2 ... stacks: each costs time at every pixel
  Program maskProgram, countProgram;
  uint32_t vertexArray = 0, vertexBuffer = 0, indexBuffer = 0;
  uint32_t nothing = 0;      // stands in for a texture that is not there
  void* underWay = nullptr;  // the driver's mark at the end of the last frame
  Vec2 size;
  double now = 0;            // of this frame
  size_t promisedBytes = 0;  // of all
};

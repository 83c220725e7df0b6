#pragma once
// Draws frames: collects them as a Painter, places everything in pixels and keeps the textures.
// Most frames reach the graphics driver as a handful of calls: a new one begins only at masks and when more
// textures than `maxStacks` take turns.
#include <array>
#include <functional>
#include <vector>

#include "engine/draw/Frame.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Pixels.h"

enum class TextureKind {
  Color,  // 4 bytes a pixel, premultiplied; stays smooth when it is drawn smaller
  Grey,   // 1 byte a pixel: how much of it is covered, as for glyphs
};

// Every renderer has these; 0 is white.
constexpr TextureId missingTexture = 1;  // checks that nobody overlooks
constexpr TextureId emptyTexture = 2;    // draws nothing

class Renderer : public Painter {
 public:
  Renderer();  // becomes the active one until it is destroyed
  ~Renderer() override;
  Renderer(const Renderer&) = delete;
  const uint32_t serial;  // no other renderer of this run has it; textures belong to the one that made them

  // `view` brings the painter's units to pixels, the lower left one being at (0, 0).
  void BeginFrame(Vec2 size, const Matrix& view, Color background = {0, 0, 0, 1});
  void SetView(const Matrix& view);  // for what begins after it
  void EndFrame();

  // Rows run from the top, coordinates of textures from the lower left corner (0, 0) to the upper right (1, 1).
  // Without pixels it shows anything until UpdateTexture. `layers` textures get consecutive ids, their pixels follow
  // each other; at most 255. A size that the driver refuses gives the missing texture.
  virtual TextureId MakeTexture(TextureKind kind, int width, int height, const void* pixels = nullptr,
                                int layers = 1) = 0;
  // A coloured texture that takes memory only while it is in use: `pixels` is asked, on another thread, when it is
  // first drawn, and again when it was let go after a long time unseen. Without pixels it shows nothing.
  virtual TextureId PromiseTexture(std::function<Pixels()> pixels) = 0;
  virtual bool IsThere(TextureId texture) const { return true; }  // false: promised, and not yet unpacked
  bool waitsForTextures = true;  // false: frames go on, and a promised texture shows as soon as it is there
  // Changes a part whose upper left corner is at x, y, counted from the upper left one.
  // What this frame has drawn before shows the new pixels too. Quick for grey textures only.
  virtual void UpdateTexture(TextureId texture, int x, int y, int width, int height, const void* pixels) = 0;
  virtual void FreeTexture(TextureId texture) = 0;  // with all its layers, once the frame is drawn

  // The picture that the last frame gave, before the window showed it; empty when nothing is drawn.
  virtual Pixels ReadFrame() = 0;
  const Frame& LastFrame() const { return frame; }

  void Begin(const Matrix& matrix, float opacity) override;
  Vertex* Quads(TextureId texture, int count) override;
  Vertex* Triangles(TextureId texture, int vertexCount, std::span<const uint16_t> indices) override;
  void AddLight() override;
  void TakeColor(float amount) override;
  Matrix ToPixels() const override { return view * matrix; }
  // A mask in the form of one upright white rectangle costs least. At most 8 other masks can be nested.
  void PushMask(bool inverted) override;
  void MaskReady() override;
  void PopMask() override;

 protected:
  virtual void Draw(const Frame& frame) = 0;

 private:
  struct Run {  // vertices that show the same texture
    int count;
    uint8_t slot, layer;
  };
  struct Mask {
    Clip outside;
    bool inverted;
    uint8_t bit;                    // of the stencil; 0 = none was left
    size_t firstCall, firstVertex;  // of its shape
  };
  struct Calls {
    size_t first = 0, end = 0;
  };

  Vertex* Room(TextureId texture, int count);
  uint8_t SlotOf(uint32_t stack);
  void Place();
  void NextCall(uint8_t written = 0);
  void Erase(Calls shape);
  bool ClipToRectangle(const Mask& mask);

  Renderer* before;
  Frame frame;
  Matrix view, matrix;
  uint8_t opacity = 255;
  bool addsLight = false;
  uint8_t grey = 0;
  std::vector<Vertex> waiting;  // of the object that is being drawn
  std::vector<Run> runs;
  DrawCall call;  // the one that is being filled
  Clip clip;
  std::vector<Mask> masks;
  std::array<Calls, 8> shapes;  // what stands in each bit of the stencil
};

// The open window's renderer; without a window one that draws nothing.
Renderer& ActiveRenderer();

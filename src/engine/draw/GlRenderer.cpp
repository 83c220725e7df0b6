#include "engine/draw/GlRenderer.h"

#include <GLES3/gl3.h>

#include <bit>
#include <cmath>
#include <cstddef>
#include <stdexcept>
#include <string>

#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/files/Threads.h"
#include "engine/frame/Time.h"

namespace {

constexpr const char* vertexSource = R"(#version 300 es
layout(location = 0) in vec2 at;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 dark;
layout(location = 4) in vec2 source;
uniform vec2 frameSize;
out highp vec3 texel;
out mediump vec4 light;
out mediump vec4 shade;
flat out mediump int slot;

void main() {
  gl_Position = vec4(at / frameSize * 2.0 - 1.0, 0, 1);
  texel = vec3(uv.x, 1.0 - uv.y, source.y);
  light = color;
  shade = dark;
  slot = int(source.x);
}
)";

// Light texels take the colour, dark ones the dark colour: black ink can glow red while the paper stays white.
// SLOTS and COLOR, MASK or COUNT are defined in front of it.
constexpr const char* fragmentSource = R"(
precision mediump float;
precision mediump sampler2DArray;
uniform sampler2DArray stacks[SLOTS];
in highp vec3 texel;
in vec4 light;
in vec4 shade;
flat in int slot;
out vec4 result;

// The slot is the same all over a triangle, so that each texture() finds the right size of copy.
vec4 Texel() {
#if SLOTS > 3
  if (slot == 3) return texture(stacks[3], texel);
#endif
#if SLOTS > 2
  if (slot == 2) return texture(stacks[2], texel);
#endif
#if SLOTS > 1
  if (slot == 1) return texture(stacks[1], texel);
#endif
  return texture(stacks[0], texel);
}

void main() {
#ifdef COUNT
  result = vec4(1.0 / 255.0);
  return;
#endif
  vec4 t = Texel();
#ifdef MASK
  if (t.a < 0.5) discard;
#endif
  vec3 color = t.rgb * light.rgb + (t.a - t.rgb) * shade.rgb;
  float grey = dot(color, vec3(0.299, 0.587, 0.114));
  result = vec4(mix(color, vec3(grey), shade.a), t.a * light.a);
}
)";

uint32_t Compile(GLenum kind, const std::string& source) {
  uint32_t shader = glCreateShader(kind);
  const char* text = source.c_str();
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  return shader;
}

// 8 by 8 pixels each: white, checks, nothing.
std::vector<Color32> BuiltInTextures() {
  constexpr Color32 white{255, 255, 255, 255}, pink{255, 0, 200, 255}, ink{40, 0, 60, 255}, nothing{0, 0, 0, 0};
  std::vector<Color32> pixels(3 * 64, white);
  for (int i = 0; i < 64; i++) {
    bool isLight = (i / 4 + i / 32) % 2 == 0;
    pixels[64 + i] = isLight ? pink : ink;
    pixels[128 + i] = nothing;
  }
  return pixels;
}

// The mean of four pixels, two of their bytes at a time.
uint32_t Mean(uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
  constexpr uint32_t bytes = 0x00FF00FF, half = 0x00020002;
  uint32_t even = (a & bytes) + (b & bytes) + (c & bytes) + (d & bytes) + half;
  uint32_t odd = (a >> 8 & bytes) + (b >> 8 & bytes) + (c >> 8 & bytes) + (d >> 8 & bytes) + half;
  return (even >> 2 & bytes) | (odd >> 2 & bytes) << 8;
}

// The layers at half their size. Some drivers take far longer to do this.
std::vector<Color32> Halved(const Color32* pixels, int width, int height, int layers) {
  std::vector<Color32> smaller(size_t(width / 2) * (height / 2) * layers);
  Color32* to = smaller.data();
  for (int row = 0; row < height / 2 * layers; row++) {
    int layer = row / (height / 2), y = row % (height / 2) * 2;
    const Color32* upper = pixels + (size_t(layer) * height + y) * width;
    const Color32* lower = upper + width;
    for (int x = 0; x + 1 < width; x += 2) {
      auto bits = [](Color32 c) { return std::bit_cast<uint32_t>(c); };
      *to++ = std::bit_cast<Color32>(Mean(bits(upper[x]), bits(upper[x + 1]), bits(lower[x]), bits(lower[x + 1])));
    }
  }
  return smaller;
}

}  // namespace

GlRenderer::GlRenderer() {
  for (int i = 0; i < maxStacks; i++) programs[i] = MakeProgram(i + 1);
  maskProgram = MakeProgram(maxStacks, "MASK");
  countProgram = MakeProgram(1, "COUNT");

  glGenVertexArrays(1, &vertexArray);
  glBindVertexArray(vertexArray);
  glGenBuffers(1, &vertexBuffer);
  glGenBuffers(1, &indexBuffer);
  glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
  auto attribute = [](int place, int count, GLenum type, bool isFraction, size_t offset) {
    glEnableVertexAttribArray(place);
    glVertexAttribPointer(place, count, type, isFraction, sizeof(PlacedVertex), reinterpret_cast<void*>(offset));
  };
  attribute(0, 2, GL_FLOAT, false, offsetof(PlacedVertex, at));
  attribute(1, 2, GL_FLOAT, false, offsetof(PlacedVertex, uv));
  attribute(2, 4, GL_UNSIGNED_BYTE, true, offsetof(PlacedVertex, color));
  attribute(3, 4, GL_UNSIGNED_BYTE, true, offsetof(PlacedVertex, dark));
  attribute(4, 2, GL_UNSIGNED_BYTE, false, offsetof(PlacedVertex, slot));

  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glEnable(GL_BLEND);
  glEnable(GL_SCISSOR_TEST);
  MakeTexture(TextureKind::Color, 8, 8, BuiltInTextures().data(), 3);
  const Color32 clear{0, 0, 0, 0};
  nothing = Upload(TextureKind::Color, 1, 1, &clear, 1, {});
  if (GLenum error = glGetError()) throw std::runtime_error("OpenGL error " + std::to_string(error));
}

GlRenderer::~GlRenderer() {
  for (const Stack& stack : stacks) glDeleteTextures(1, &stack.texture);
  glDeleteTextures(1, &nothing);
  glDeleteSync(static_cast<GLsync>(underWay));
  for (const Program& program : programs) glDeleteProgram(program.id);
  for (const Program& program : {maskProgram, countProgram}) glDeleteProgram(program.id);
  glDeleteVertexArrays(1, &vertexArray);
  glDeleteBuffers(1, &vertexBuffer);
  glDeleteBuffers(1, &indexBuffer);
}

std::string GlRenderer::DriverName() const {
  const GLubyte* name = glGetString(GL_RENDERER);
  return name ? reinterpret_cast<const char*>(name) : "an unknown driver";
}

GlRenderer::Program GlRenderer::MakeProgram(int stackCount, const char* use) {
  const std::string defines =
      "#version 300 es\n#define SLOTS " + std::to_string(stackCount) + "\n#define " + use + "\n";
  uint32_t program = glCreateProgram();
  for (uint32_t shader :
       {Compile(GL_VERTEX_SHADER, vertexSource), Compile(GL_FRAGMENT_SHADER, defines + fragmentSource)}) {
    glAttachShader(program, shader);
    glDeleteShader(shader);  // with the program
  }
  glLinkProgram(program);
  GLint isLinked = 0;
  glGetProgramiv(program, GL_LINK_STATUS, &isLinked);
  if (!isLinked) {
    char text[1000] = "";
    glGetProgramInfoLog(program, sizeof text, nullptr, text);
    throw std::runtime_error(std::string("the shader does not link: ") + text);
  }
  glUseProgram(program);
  constexpr GLint units[maxStacks] = {0, 1, 2, 3};
  glUniform1iv(glGetUniformLocation(program, "stacks"), stackCount, units);
  return {program, glGetUniformLocation(program, "frameSize")};
}

TextureId GlRenderer::MakeTexture(TextureKind kind, int width, int height, const void* pixels, int layers) {
  const bool isShrunk = kind == TextureKind::Color && pixels;
  SmallerCopies smaller =
      isShrunk ? Shrink(static_cast<const Color32*>(pixels), width, height, layers) : SmallerCopies();
  uint32_t texture = Upload(kind, width, height, pixels, layers, smaller);
  return texture ? Add({.texture = texture, .kind = kind}) : missingTexture;
}

TextureId GlRenderer::PromiseTexture(std::function<Pixels()> pixels) { return Add({.promise = std::move(pixels)}); }

bool GlRenderer::IsThere(TextureId texture) const {
  return StackOf(texture) < stacks.size() && stacks[StackOf(texture)].texture != 0;
}

TextureId GlRenderer::Add(Stack stack) {
  auto place = std::ranges::find(stacks, false, &Stack::isUsed);
  if (place == stacks.end()) place = stacks.emplace(place);
  *place = std::move(stack);
  return TextureId(place - stacks.begin()) << 8;
}

// Pictures in an atlas are kept apart so far that two halvings do not mix them.
auto GlRenderer::Shrink(const Color32* pixels, int width, int height, int layers) -> SmallerCopies {
  if (std::min(width, height) < 4) return {};
  SmallerCopies smaller(2);
  smaller[0] = Halved(pixels, width, height, layers);
  smaller[1] = Halved(smaller[0].data(), width / 2, height / 2, layers);
  return smaller;
}

uint32_t GlRenderer::Upload(TextureKind kind, int width, int height, const void* pixels, int layers,
                            const SmallerCopies& smaller) {
  const bool isColor = kind == TextureKind::Color;
  const int levels = 1 + int(smaller.size());
  uint32_t texture = 0;
  glGenTextures(1, &texture);
  glBindTexture(GL_TEXTURE_2D_ARRAY, texture);
  glTexStorage3D(GL_TEXTURE_2D_ARRAY, levels, isColor ? GL_RGBA8 : GL_R8, width, height, layers);
  if (glGetError() != GL_NO_ERROR) {
    LogError("the graphics driver refuses {} textures of {} by {} pixels", layers, width, height);
    glDeleteTextures(1, &texture);
    return 0;
  }
  for (int level = 0; pixels && level < levels; level++) {
    glTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, 0, 0, 0, width >> level, height >> level, layers,
                    isColor ? GL_RGBA : GL_RED, GL_UNSIGNED_BYTE,
                    level == 0 ? pixels : smaller[size_t(level - 1)].data());
  }
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, levels > 1 ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  if (!isColor) {
    for (GLenum part : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A}) {
      glTexParameteri(GL_TEXTURE_2D_ARRAY, part, GL_RED);
    }
  }
  return texture;
}

void GlRenderer::UpdateTexture(TextureId texture, int x, int y, int width, int height, const void* pixels) {
  if (StackOf(texture) >= stacks.size()) return;
  Stack& stack = stacks[StackOf(texture)];
  bool isColor = stack.kind == TextureKind::Color;
  glBindTexture(GL_TEXTURE_2D_ARRAY, stack.texture);
  glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, x, y, LayerOf(texture), width, height, 1, isColor ? GL_RGBA : GL_RED,
                  GL_UNSIGNED_BYTE, pixels);
  if (isColor) glGenerateMipmap(GL_TEXTURE_2D_ARRAY);
}

void GlRenderer::FreeTexture(TextureId texture) {
  if (StackOf(texture) > 0) unused.push_back(StackOf(texture));
}

void GlRenderer::Draw(const Frame& frame) {
  KeepPromises(frame);
  size = frame.size;
  glViewport(0, 0, int(size.x), int(size.y));
  glDisable(GL_SCISSOR_TEST);
  glColorMask(true, true, true, true);
  glStencilMask(0xFF);
  const Color background = countsPaint ? Color{0, 0, 0, 1} : frame.background;
  glClearColor(background.r, background.g, background.b, 1);
  glBlendFunc(GL_ONE, countsPaint ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
  glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
  glEnable(GL_SCISSOR_TEST);
  glBufferData(GL_ARRAY_BUFFER, frame.vertices.size() * sizeof(PlacedVertex), frame.vertices.data(), GL_STREAM_DRAW);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, frame.indices.size() * sizeof(uint32_t), frame.indices.data(), GL_STREAM_DRAW);
  for (const DrawCall& call : frame.calls) Draw(call);
  FreeUnused();
  AwaitFrameBefore();
}

// A driver that shows its frames to nobody would let any number of them pile up in memory.
void GlRenderer::AwaitFrameBefore() {
  constexpr GLuint64 oneSecond = 1'000'000'000;
  auto before = static_cast<GLsync>(std::exchange(underWay, glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0)));
  if (before) glClientWaitSync(before, GL_SYNC_FLUSH_COMMANDS_BIT, oneSecond);
  glDeleteSync(before);
}

// Makes the promised textures that this frame shows.
void GlRenderer::KeepPromises(const Frame& frame) {
  now = Time().real;
  for (const DrawCall& call : frame.calls) {
    for (uint32_t index : std::span(call.stacks).first(size_t(call.stackCount))) {
      if (index < stacks.size()) stacks[index].drawnAt = now;
    }
  }
  for (Stack& stack : stacks) {
    if (!stack.promise || stack.texture || stack.coming.valid() || stack.drawnAt != now) continue;
    if (now < stack.triedFrom) continue;
    auto unpacking = std::make_shared<std::packaged_task<Unpacked()>>([promise = stack.promise] {
      Pixels pixels = promise();
      SmallerCopies smaller = Shrink(pixels.data.data(), pixels.width, pixels.height, 1);
      return Unpacked{std::move(pixels), std::move(smaller)};
    });
    stack.coming = unpacking->get_future();
    AddBackgroundWork([unpacking] { (*unpacking)(); });
  }
  for (Stack& stack : stacks) {
    if (stack.coming.valid()) KeepPromise(stack);
  }
  LetGo();
}

// One that fails is tried again after a while: the file may be there by then.
void GlRenderer::KeepPromise(Stack& stack) {
  constexpr double secondsOfPause = 10;
  if (!waitsForTextures && stack.coming.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
  Unpacked unpacked;  // stays empty when memory was short
  Guard("a texture", "unpacking", [&] { unpacked = stack.coming.get(); });
  auto& [pixels, smaller] = unpacked;
  if (!pixels.Empty()) stack.texture = Upload(stack.kind, pixels.width, pixels.height, pixels.data.data(), 1, smaller);
  if (!stack.texture) {
    stack.triedFrom = now + secondsOfPause;
    return;
  }
  stack.promisedBytes = pixels.data.size() * sizeof(Color32) * 21 / 16;  // with the smaller copies
  promisedBytes += stack.promisedBytes;
}

// While the promised textures take too much memory, those go that were unseen for longest.
void GlRenderer::LetGo() {
  constexpr double secondsKept = 10;
  constexpr size_t much = 128 << 20;  // bytes
  while (promisedBytes > much) {
    auto lastSeen = [](const Stack& stack) { return stack.promisedBytes > 0 ? stack.drawnAt : HUGE_VAL; };
    Stack& oldest = *std::ranges::min_element(stacks, {}, lastSeen);
    if (now - oldest.drawnAt < secondsKept) return;
    Delete(oldest);
  }
}

void GlRenderer::Draw(const DrawCall& call) {
  const Program& program = call.written ? maskProgram : countsPaint ? countProgram : programs[call.stackCount - 1];
  glUseProgram(program.id);
  glUniform2f(program.frameSize, size.x, size.y);
  BindStacks(call);
  const Rect& rect = call.clip.rect;
  glScissor(int(rect.x), int(rect.y), int(rect.width), int(rect.height));

  bool draws = call.written == 0;
  if (draws && call.clip.tested == 0) {
    glDisable(GL_STENCIL_TEST);
  } else {
    glEnable(GL_STENCIL_TEST);
    glStencilMask(call.written);
    int value = call.erases ? 0 : call.clip.expected | call.written;
    glStencilFunc(call.erases ? GL_ALWAYS : GL_EQUAL, value, call.clip.tested);
    glStencilOp(GL_KEEP, GL_KEEP, draws ? GL_KEEP : GL_REPLACE);
  }
  glColorMask(draws, draws, draws, draws);
  glDrawElements(GL_TRIANGLES, int(call.indexCount), GL_UNSIGNED_INT,
                 reinterpret_cast<void*>(call.firstIndex * sizeof(uint32_t)));
}

void GlRenderer::BindStacks(const DrawCall& call) {
  for (int i = 0; i < call.stackCount; i++) {
    uint32_t texture = call.stacks[i] < stacks.size() ? stacks[call.stacks[i]].texture : 0;
    glActiveTexture(GL_TEXTURE0 + i);
    glBindTexture(GL_TEXTURE_2D_ARRAY, texture ? texture : nothing);
  }
}

void GlRenderer::Delete(Stack& stack) {
  glDeleteTextures(1, &stack.texture);
  stack.texture = 0;
  promisedBytes -= std::exchange(stack.promisedBytes, 0);
}

void GlRenderer::FreeUnused() {
  for (uint32_t stack : unused) {
    Delete(stacks[stack]);
    stacks[stack] = {.isUsed = false};
  }
  unused.clear();
}

Pixels GlRenderer::ReadFrame() {
  Pixels upsideDown(int(size.x), int(size.y)), pixels(int(size.x), int(size.y));
  glReadPixels(0, 0, pixels.width, pixels.height, GL_RGBA, GL_UNSIGNED_BYTE, upsideDown.data.data());
  for (int y = 0; y < pixels.height; y++) {
    const Color32* from = upsideDown.Row(pixels.height - 1 - y);
    std::transform(from, from + pixels.width, pixels.Row(y), [](Color32 c) { return Color32{c.r, c.g, c.b, 255}; });
  }
  return pixels;
}

/*
 * Opens an SDL window with an OpenGL ES 3.0 context and owns the renderer that draws into it. When
 * a step of this throws, a NullRenderer takes its place and `window` stays null. The other methods
 * test for that, so callers need not know which of the two they have.
 */
#include "engine/window/Window.h"

#include <SDL.h>

#include <utility>

#include "engine/base/Log.h"
#include "engine/draw/GlRenderer.h"
#include "engine/draw/NullRenderer.h"

// The renderer is made after Open because it needs a current context. A failure may come halfway,
// so Close takes down whatever exists already.
Window::Window(const std::string& title, int width, int height) : width(width), height(height) {
  try {
    Open(title);
    auto drawing = std::make_unique<GlRenderer>();
    LogInfo("drawing with {}", drawing->DriverName());
    renderer = std::move(drawing);
  } catch (const std::exception& error) {
    LogWarning("nothing is drawn: {}", error.what());
    Close();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    renderer = std::make_unique<NullRenderer>();
  }
}

void Window::Open(const std::string& title) {
  auto check = [](bool succeeded) {
    if (!succeeded) throw std::runtime_error(SDL_GetError());
  };
  check(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0);
  SDL_GL_LoadLibrary(nullptr);  // never unloaded: drivers leave memory behind when they go
  // These attributes count for windows and contexts made later, so they must come before
  // SDL_CreateWindow.
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
  SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
  window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                            SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  check(window);
  context = SDL_GL_CreateContext(window);
  check(context);
}

Window::~Window() {
  renderer.reset();  // needs the context
  Close();
}

// The context goes before its window. Both pointers become null, so the destructor may call this
// again after a failed start.
void Window::Close() {
  if (context) SDL_GL_DeleteContext(std::exchange(context, nullptr));
  if (window) SDL_DestroyWindow(std::exchange(window, nullptr));
}

Vec2 Window::Size() const {
  if (!window) return {float(width), float(height)};
  int w = 0, h = 0;
  SDL_GL_GetDrawableSize(window, &w, &h);
  return {float(w), float(h)};
}

// A drawable 2400 pixels wide in a window of 1200 points gives 2. Without a window, or at width 0,
// it is 1, which avoids a division by zero.
float Window::PixelsPerPoint() const {
  int points = 0;
  if (window) SDL_GetWindowSize(window, &points, nullptr);
  return points > 0 ? Size().x / float(points) : 1;
}

bool Window::IsMinimized() const { return window && SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED; }

// The numbers are kept even without a window, as Size() then answers with them.
void Window::Resize(int newWidth, int newHeight) {
  width = newWidth;
  height = newHeight;
  if (window) SDL_SetWindowSize(window, width, height);
}

void Window::Poll(const std::function<void(const SDL_Event&)>& handle) {
  for (SDL_Event event; SDL_PollEvent(&event);) handle(event);
}

void Window::Show() {
  if (window) SDL_GL_SwapWindow(window);
}

bool Window::SavePicture(const std::string& path) {
  Pixels frame = renderer->ReadFrame();
  if (frame.Empty()) {
    LogWarning("{} is not written: nothing is drawn", path);
    return false;
  }
  return SavePng(frame, path);
}

#pragma once
// The game's window, which is the whole screen on a phone. While it is open, ActiveRenderer() draws into it.
#include <functional>
#include <memory>
#include <string>

#include "engine/draw/Renderer.h"

struct SDL_Window;
union SDL_Event;

class Window {
 public:
  // Without a graphics driver the log says so, and everything goes on undrawn.
  // SDL_VIDEODRIVER=offscreen draws without a display.
  Window(const std::string& title, int width, int height);
  ~Window();
  Window(const Window&) = delete;

  Vec2 Size() const;             // in pixels, true now: the player may resize or turn it at any time
  float PixelsPerPoint() const;  // events say places in points
  bool IsMinimized() const;
  void Resize(int width, int height);

  // Hands over what has happened since the last call.
  void Poll(const std::function<void(const SDL_Event&)>& handle);

  void Show();  // the frame that ActiveRenderer() has drawn
  // The drawn frame as a PNG file, before it is shown; false (and a line in the log) when there is none.
  bool SavePicture(const std::string& path);

 private:
  void Open(const std::string& title);
  void Close();

  int width, height;  // asked for
  SDL_Window* window = nullptr;
  void* context = nullptr;
  std::unique_ptr<Renderer> renderer;
};

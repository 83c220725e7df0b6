#pragma once
#include <SDL.h>

#include "engine/input/Input.h"

// A key is held by its place on the keyboard and typed by what stands on it.
struct KeyCode {
  Key key;
  SDL_Scancode place;
  SDL_Keycode sign;
};

constexpr KeyCode keyCodes[] = {
    {Key::A, SDL_SCANCODE_A, SDLK_a},
    {Key::C, SDL_SCANCODE_C, SDLK_c},
    {Key::D, SDL_SCANCODE_D, SDLK_d},
    {Key::S, SDL_SCANCODE_S, SDLK_s},
    {Key::V, SDL_SCANCODE_V, SDLK_v},
    {Key::W, SDL_SCANCODE_W, SDLK_w},
    {Key::X, SDL_SCANCODE_X, SDLK_x},
    {Key::Left, SDL_SCANCODE_LEFT, SDLK_LEFT},
    {Key::Right, SDL_SCANCODE_RIGHT, SDLK_RIGHT},
    {Key::Up, SDL_SCANCODE_UP, SDLK_UP},
    {Key::Down, SDL_SCANCODE_DOWN, SDLK_DOWN},
    {Key::Home, SDL_SCANCODE_HOME, SDLK_HOME},
    {Key::End, SDL_SCANCODE_END, SDLK_END},
    {Key::Backspace, SDL_SCANCODE_BACKSPACE, SDLK_BACKSPACE},
    {Key::Delete, SDL_SCANCODE_DELETE, SDLK_DELETE},
    {Key::Enter, SDL_SCANCODE_RETURN, SDLK_RETURN},
    {Key::Enter, SDL_SCANCODE_KP_ENTER, SDLK_KP_ENTER},
    {Key::Back, SDL_SCANCODE_ESCAPE, SDLK_ESCAPE},
    {Key::Back, SDL_SCANCODE_AC_BACK, SDLK_AC_BACK},
    {Key::Control, SDL_SCANCODE_LCTRL, SDLK_LCTRL},
};

#pragma once
// Sounds by the name that the game tables give them, or by their own.
#include <string_view>

class Node;

void PlayFX(std::string_view name);
void PlayFX(std::string_view name, const Node& parent);  // on the field, where the player is near enough to hear it
void StopFX(std::string_view name, float fade);          // seconds
constexpr bool StopIfNameEmpty = true;
void PlayMusic(std::string_view name, bool stopMusicIfNameEmpty = false);  // what plays already goes on
void PlayScreenMusic(std::string_view name);                               // until PlayBGMAuto
void PlayPopupMusic(std::string_view name);                                // the same, if the game tables have it
void PlayBGMAuto();
bool IsSceneMusicOn();  // and not that of a screen

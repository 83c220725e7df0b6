#pragma once
// ./play tour, ./play look and ./play --monkey. All return the program's exit code, and want a program that has not
// begun yet.
#include <filesystem>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "game/autoplay/Session.h"

using ChangeOutset = std::function<void(Outset&)>;  // as the command line wants it

// These roads, or all, side by side. Each leaves its pictures and its log in a folder of its name.
int PlayTour(std::vector<std::string> roads, const std::filesystem::path& folder, int atOnce, ChangeOutset change);

// In this program and without pictures, for tests. Throws where it gets stuck.
void PlayRoad(const std::string& name);

// Sets a monkey to each of these screens, or to "all", as the veteran. In the "lobby" the beginner has one too.
int PlayMonkeys(std::vector<std::string> screens, std::function<void(const std::string& screen)> play,
                const std::filesystem::path& folder, int atOnce, ChangeOutset change);

// A picture of each link. "Popup_Clan@Shop@Cell#2" taps on these elements first; "lobby" opens nothing.
int Look(const std::vector<std::string>& links, const std::vector<std::pair<int, int64_t>>& gifts,
         const std::filesystem::path& folder, ChangeOutset change);

// These screens, or all, upright, on a phone's side, on a long one and on a tablet. Each has a folder of its name, and
// the mistakes of its layout are printed.
int LookInAllShapes(std::vector<std::string> screens, const std::filesystem::path& folder, int atOnce,
                    ChangeOutset change);

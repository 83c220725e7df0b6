#pragma once
// The files that come with the program, named by their path below the content folder: "screens/Popup_Clan.xml".
// A name may come from data: one that would leave the folder names nothing. To be used on the main thread.
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

class Object;

void SetContentFolder(const std::filesystem::path& folder);  // once at start; "content" until then

std::optional<std::string> ReadContent(std::string_view name);
// Reads on another thread; `done` runs on the main thread, also when the owner was destroyed meanwhile.
void ReadContentInBackground(Object* owner, std::string_view name,
                             std::function<void(std::optional<std::string>)> done);
std::filesystem::path FindContent(std::string_view name);  // "" when there is no such file

// `name` below `folder`, "" when it would leave it.
std::filesystem::path PathBelow(const std::filesystem::path& folder, std::string_view name);
std::optional<std::string> ReadFile(const std::filesystem::path& path);

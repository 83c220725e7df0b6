#pragma once
#include <filesystem>

// Everything that the program keeps for its player on this device lies below this folder.
const std::filesystem::path& UserFolder();

// Once, before anything is kept. `program` names the folder in the device's place for such data ($XDG_DATA_HOME).
// `chosen`, as the command line may give it, or else the environment's USER_FOLDER puts it elsewhere: two clients run
// side by side when each has a folder of its own.
void ChooseUserFolder(const char* program, const std::filesystem::path& chosen = {});

#include "engine/storage/UserFolder.h"

#include <SDL_filesystem.h>
#include <SDL_stdinc.h>

#include <cstdlib>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

fs::path folder;

fs::path DeviceFolder(const char* program) {
  char* path = SDL_GetPrefPath("", program);
  if (!path) throw std::runtime_error("the device has no folder for the player's files");
  fs::path result = path;
  SDL_free(path);
  return result;
}

}  // namespace

const fs::path& UserFolder() {
  if (folder.empty()) throw std::logic_error("ChooseUserFolder comes before the first use of UserFolder");
  return folder;
}

void ChooseUserFolder(const char* program, const fs::path& chosen) {
  const char* environment = std::getenv("USER_FOLDER");
  fs::path wanted = !chosen.empty() ? chosen : environment ? environment : "";
  folder = fs::absolute(wanted.empty() ? DeviceFolder(program) : wanted);
  if (fs::create_directories(folder)) fs::permissions(folder, fs::perms::owner_all);
}

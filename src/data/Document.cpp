#include "data/Document.h"

#include <stdexcept>

#include "core/Cipher.h"
#include "core/Config.h"
#include "core/Localization.h"
#include "engine/files/Content.h"
#include "engine/files/Threads.h"

Routine ReadDocument(std::string name, std::string* text) {
  auto reading = InBackground([read = FindContent(name), &config = Config::Get()] {
    std::optional<std::string> stored = read ? read() : std::nullopt;
    if (stored) stored = Utility::DecodeText(std::move(*stored), config);
    return stored;
  });
  co_await Until{[reading] { return reading->has_value(); }};
  std::optional<std::string>& read = **reading;
  if (!read) throw std::runtime_error(name + " is missing or damaged");
  *text = std::move(*read);
}

std::optional<std::string> LoadLocalizedResource(const std::string& name) {
  std::filesystem::path path = name;
  path.replace_filename(path.stem().string() + "_" + GetLanguage() + path.extension().string());
  std::optional<std::string> localized = ReadContent(path.string());
  return localized ? localized : ReadContent(name);
}

// content/tables and texts: what records and texts are read from. Config.xml tells how they are stored.
#include <fmt/format.h>

#include <filesystem>

#include "core/Cipher.h"
#include "core/Config.h"
#include "pack/Joined.h"
#include "pack/Kinds.h"
#include "pack/Pack.h"

void PackDocuments(Target& target) {
  for (const std::string name : {"Config.xml", "Debug.Build.xml"}) {
    const std::string path = "content/" + name;
    if (std::filesystem::exists(path)) target.Make(name, ReadText(path), [&] { return ReadText(path); });
  }
  int key = Config::Get().fastTextKey;
  auto store = [&](const std::string& path, const std::string& text) {
    target.Make(path, std::to_string(key) + text,
                [&] { return key ? "QVF+" + Utility::FastEncrypt(text, uint8_t(key)) : text; });
  };
  for (const Joined& document : JoinDocuments()) {
    for (const std::string& fault : document.faults) fmt::print(stderr, "{}\n", fault);
    store(document.path, document.text);
  }
  store("texts/BannedKeywords.txt", ReadText("content/texts/BannedKeywords.txt"));
}

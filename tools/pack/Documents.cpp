// content/tables and texts: what records and texts are read from. Config.xml tells how they are stored.
#include "core/Cipher.h"
#include "core/Config.h"
#include "pack/Kinds.h"
#include "pack/Pack.h"

void PackDocuments(Target& target) {
  const std::string config = "content/Config.xml";
  for (const std::string& path : FilesBelow("content", "Config.xml"))
    if (path == config) target.Make("Config.xml", ReadText(path), [&] { return ReadText(path); });
  int key = Config::Get().fastTextKey;
  for (std::string folder : {"tables", "texts"})
    for (const std::string& path : FilesBelow("content/" + folder, "")) {
      pugi::xml_document file;
      if (path.ends_with(".xml")) ReadXml(path, file);
      std::string text = ReadText(path);
      target.Make(path.substr(path.find('/') + 1), std::to_string(key) + text,
                  [&] { return key ? "QVF+" + Utility::FastEncrypt(text, uint8_t(key)) : text; });
    }
}

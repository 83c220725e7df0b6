// content/screens, cells, kit, units, fx and maps: whatever is placed goes into the packs as it is, once it can be
// read.
#include "pack/Kinds.h"
#include "pack/Pack.h"

void PackLayouts(Target& target) {
  for (std::string folder : {"screens", "cells", "kit", "units", "fx", "maps"})
    for (const std::string& path : FilesBelow("content/" + folder, ".xml")) {
      pugi::xml_document file;
      ReadXml(path, file);
      std::string text = ReadText(path);
      target.Make(path.substr(path.find('/') + 1), text, [&] { return text; });
    }
}

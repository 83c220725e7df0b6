// content/screens, cells, kit, units, fx and maps: whatever is placed goes into the packs as it is, once it can be
// read. Screens, cells and effects lie in a folder a feature, which the packs leave out: they are found by name alone.
// content/additions has what features put into the layouts of others.
#include <filesystem>
#include <set>

#include "pack/Additions.h"
#include "pack/Kinds.h"
#include "pack/Pack.h"

void PackLayouts(Target& target) {
  Additions additions("content/additions");
  std::set<std::string> names;
  for (std::string folder : {"screens", "cells", "kit", "units", "fx", "maps"})
    for (const std::string& path : FilesBelow("content/" + folder, ".xml")) {
      bool isByFeature = folder == "screens" || folder == "cells" || folder == "fx";
      std::string name = isByFeature ? folder + path.substr(path.rfind('/')) : path.substr(path.find('/') + 1);
      if (!names.insert(name).second) throw std::runtime_error(path + ": another feature has a file of this name");
      pugi::xml_document file;
      ReadXml(path, file);
      std::string text = additions.AddTo(std::filesystem::path(path).stem(), ReadText(path));
      target.Make(name, text, [&] { return text; });
    }
  additions.ExpectAllAdded();
}

#include "lobby/chores/PreloadPopups.h"

#include "engine/template/Template.h"

Routine PreloadPopups(std::vector<std::string> names) {
  for (const std::string& name : names) {
    co_await Frames(1);
    if (HasTemplate(name)) FindTemplate(name);
  }
}

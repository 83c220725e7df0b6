/*
 * Opens a screen by its link, with the function that AddSample kept for it or else with OpenLink.
 */
#include "game/autoplay/Samples.h"

#include <map>

#include "engine/files/Content.h"
#include "engine/template/Template.h"
#include "game/tour/Tour.h"
#include "ui/UIPopup.h"

// Made at the first call, so AddSample can run while static variables of other files are still
// being set up.
static auto& Samples() {
  static std::map<std::string, void (*)()> samples;
  return samples;
}

bool AddSample(const char* screen, void (*open)()) {
  if (!Samples().emplace(screen, open).second) throw std::logic_error(std::string("two samples of ") + screen);
  return true;
}

std::vector<std::string> AllScreens() {
  std::vector<std::string> screens;
  for (const std::string& file : ListContent("screens")) {
    std::string name = std::filesystem::path(file).stem();
    const Node* description = FindTemplate(name);
    if (description && description->Get<UIPopup>()) screens.push_back(name);
  }
  return screens;
}

void OpenSample(const std::string& link) {
  if (link == "lobby") return GoTo(MapIDs::LOBBY);
  auto sample = Samples().find(link);
  if (sample != Samples().end())
    sample->second();
  else
    OpenLink(link);
  // A link "A:B" waits for "A"; without a colon, find gives npos and substr keeps the whole link.
  std::string screen = link.substr(0, link.find(':'));
  WaitFor(screen + " to stay open (a SAMPLE says how it is opened)", [&] { return CountShown(screen) > 0; }, 5);
}

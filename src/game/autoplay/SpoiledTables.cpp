#include "game/autoplay/SpoiledTables.h"

#include <fmt/format.h>
#include <sys/resource.h>
#include <unistd.h>

#include <fstream>
#include <new>
#include <pugixml.hpp>
#include <sstream>

#include "core/Parse.h"
#include "core/Random.h"
#include "data/LoadData.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "engine/base/Log.h"
#include "engine/files/Content.h"
#include "engine/files/ContentPack.h"
#include "engine/input/PushInput.h"
#include "engine/storage/UserFolder.h"
#include "game/autoplay/Copies.h"
#include "game/autoplay/Elements.h"
#include "game/autoplay/FrameWatch.h"
#include "game/autoplay/Samples.h"
#include "game/autoplay/SignInAtOnce.h"
#include "game/autoplay/Steps.h"
#include "rules/Verdict.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"

namespace {

// --- The tables

std::string SpoiledValue(const std::string& value, SeededRandom& dice) {
  const auto number = Utility::TryParse<double>(value);
  if (!number) return dice.Next(2) ? "" : "Nonsense";
  const std::string odd[] = {fmt::format("{}", *number * 1000), fmt::format("{}", -*number), "987654321", "0"};
  return odd[dice.Next(std::size(odd))];
}

void SpoilOne(pugi::xml_node element, SeededRandom& dice) {
  const int attributes = int(std::ranges::distance(element.attributes())), chosen = dice.Next(attributes + 1);
  if (chosen == attributes) {
    if (element.text()) element.text().set(SpoiledValue(element.text().get(), dice).c_str());
    return;
  }
  pugi::xml_attribute attribute = *std::next(element.attributes_begin(), chosen);
  if (dice.Next(4) == 0)
    element.remove_attribute(attribute);
  else
    attribute.set_value(SpoiledValue(attribute.value(), dice).c_str());
}

void Spoil(pugi::xml_node parent, int oneIn, SeededRandom& dice) {
  for (pugi::xml_node element = parent.first_child(), next; element; element = next) {
    next = element.next_sibling();
    if (element.type() != pugi::node_element) continue;
    if (dice.Next(oneIn * 8) == 0) {
      parent.remove_child(element);
      continue;
    }
    if (dice.Next(oneIn) == 0) SpoilOne(element, dice);
    Spoil(element, oneIn, dice);
  }
}

void LoadSpoiledTables(SeededRandom& dice) {
  const int oneIn = std::array{10, 50, 250}[dice.Next(3)];
  std::map<std::string, std::string> files;
  for (const std::string& name : ListContent("tables")) {
    pugi::xml_document document;
    document.load_string(ReadContent(name)->c_str());
    Spoil(document.document_element(), oneIn, dice);
    std::ostringstream text;
    document.save(text);
    files[name] = text.str();
  }
  const auto file = UserFolder() / fmt::format("spoiled{}", getpid());
  std::ofstream(file, std::ios::binary) << BuildContentPack(files);
  SetContentPacks({std::make_shared<ContentPack>(file)});
  std::filesystem::remove(file);
  Await(LoadData());
}

// --- The player

// What a sample misses is no fault: its screen may be closed for good reasons.
void Try(const std::function<void()>& steps) {
  try {
    steps();
  } catch (const std::exception&) {
  } catch (const Verdict&) {  // a server's
  }
}

std::string OddArgument(SeededRandom& dice) {
  const auto& items = ResourceManager::Get().Items();
  const auto& maps = ResourceManager::Get().Maps();
  const std::string odd[] = {"",
                             "0",
                             "-1",
                             "x",
                             "2147483647",
                             "1,2",
                             std::to_string(At(items, dice.Next(int(items.size())))->id),
                             std::to_string(At(maps, dice.Next(int(maps.size())))->id)};
  return odd[dice.Next(std::size(odd))];
}

void TapAround(SeededRandom& dice) {
  constexpr int taps = 6;
  for (int i = 0; i < taps; i++) {
    const std::vector<Node*> targets = TapTargets();
    if (targets.empty()) return;
    const Node& target = *At(targets, dice.Next(int(targets.size())));
    LogInfo("Tapping {}", PathOf(target));
    PushTap(target.GlobalRect().Center());
    Pass(0.4);
  }
}

void OpenInManyWays(const std::string& screen, SeededRandom& dice) {
  constexpr int links = 4;
  Try([&] { OpenSample(screen); });
  TapAround(dice);
  for (int i = 0; i < links && MyPlayer::Get(); i++) {
    GameManager::Get().HideAllPopups();
    const std::string link = screen + ":" + OddArgument(dice) + (dice.Next(2) ? ":" + OddArgument(dice) : "");
    LogInfo("Opening {}", link);
    GameManager::Get().ShowPopup(link);
    Pass(0.3);
    TapAround(dice);
  }
}

}  // namespace

Lines TrySpoiledTables(const std::string& screen, int seed) {
  constexpr unsigned patience = 90;
  const Lines lines = InACopy(patience, [&] {
    AllowError("");
    SeededRandom dice(seed + int(std::hash<std::string>()(screen) % 1'000'000));
    SignOutAtOnce();
    LoadSpoiledTables(dice);
    StartAgain();
    Try([] { ArrivesIn(MapIDs::LOBBY); });
    const bool isIn = bool(MyPlayer::Get());
    if (isIn) OpenInManyWays(screen, dice);
    return Lines{isIn ? "" : "not signed in"};
  });
  if (lines.empty()) return {fmt::format("{} with seed {}: the game has ended or stands still", screen, seed)};
  if (!lines[0].empty()) return {fmt::format("{} with seed {}: {}", screen, seed, lines[0])};
  return {};
}

void OpenOnSpoiledTables(const std::string& screen) {
  constexpr int seeds = 5;
  for (int i = 0; i < seeds; i++) {
    for (const std::string& fault : TrySpoiledTables(screen, Session::Get().outset.seed + i)) fmt::print("{}\n", fault);
  }
}

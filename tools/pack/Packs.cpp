#include "pack/Packs.h"

#include <fmt/format.h>

#include <algorithm>
#include <ctime>
#include <filesystem>
#include <map>
#include <sstream>
#include <stdexcept>

#include "core/Encoding.h"
#include "engine/files/ContentPack.h"
#include "pack/Pack.h"

namespace fs = std::filesystem;

using Files = std::map<std::string, std::string>;  // names and bytes

const std::string serverFolder = "veraveda_android/", start = "Start", rest = "Commons";

static std::map<std::string, Files> Divide(const std::string& content, const std::string& plan) {
  std::map<std::string, Files> packs{{start, {}}, {rest, {}}, {"Units", {}}, {"Maps", {}}};
  std::vector<std::pair<std::string, std::string>> rules;  // beginning of a path, pack
  std::istringstream lines(plan);
  for (std::string line, pack, beginning; std::getline(lines, line);) {
    std::istringstream words(line.substr(0, line.find('#')));
    if (!std::getline(words, pack, ':')) continue;
    if (!packs.contains(pack)) throw std::runtime_error("packs.txt: there is no pack " + pack);
    while (words >> beginning) rules.emplace_back(beginning, pack);
  }
  for (const std::string& path : FilesBelow(content, "")) {
    std::string name = fs::relative(path, content), pack = rest;
    auto fits = [&](auto& rule) { return name.starts_with(rule.first); };
    if (auto rule = std::ranges::find_if(rules, fits); rule != rules.end()) pack = rule->second;
    packs[pack][name] = ReadText(path);
  }
  return packs;
}

static void MakePack(const std::string& name, const Files& files, const std::string& folder, Target& server) {
  std::string file = serverFolder + name + ".assetpack", inputs;
  for (auto& [one, bytes] : files) inputs += fmt::format("{} {}\n{}", one, bytes.size(), bytes);
  server.Make(file, inputs, [&] { return BuildContentPack(files); });
  std::string path = folder + "/" + file;
  std::string info = fmt::format(R"({{"md5": "{}", "size": {}}})", Utility::MD5FromFile(path), fs::file_size(path));
  server.Make(serverFolder + name + ".json", info, [&] { return info; });
}

void MakePacks(const std::string& content, const std::string& plan, const std::string& output) {
  std::map<std::string, Files> packs = Divide(content, plan);
  Target program(output + "/start", output + "/notes/start");
  for (auto& [name, bytes] : packs[start]) program.Make(name, bytes, [&] { return bytes; });
  program.DeleteOthers();
  packs.erase(start);

  std::string folder = output + "/server";
  Target server(folder, output + "/notes/server");
  InParallel(packs.size(), [&](size_t i) {
    auto& [name, files] = *std::next(packs.begin(), long(i));
    MakePack(name, files, folder, server);
  });
  std::string state;
  for (auto& [name, files] : packs) state += ReadText(folder + "/" + serverFolder + name + ".json");
  server.Make("veraveda_status.json", state, [] { return fmt::format(R"({{"version": {}}})", std::time(nullptr)); });
  server.DeleteOthers();

  // What developers get who have switched on debug mode.
  fs::path debugFolder = folder + "/veraveda_android_dev";
  if (!fs::exists(debugFolder)) fs::create_directory_symlink("veraveda_android", debugFolder);
}

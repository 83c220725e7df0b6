#include "checks/Checks.h"

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <regex>
#include <set>

#include "core/Parse.h"
#include "data/GameData.h"
#include "data/MapType.h"
#include "engine/template/Template.h"
#include "pack/Pack.h"
#include "rules/RoomKinds.h"
#include "shell/BadgeSource.h"

namespace {

std::string StemOf(const std::string& path) { return std::filesystem::path(path).stem(); }

// Rows and other layouts name a template without its folder, and the first one that has the name is taken.
void CheckNames(const std::vector<Source>& layouts, Faults& faults) {
  std::map<std::string, const Source*> first;
  for (const Source& layout : layouts) {
    auto [other, isNew] = first.emplace(StemOf(layout.path), &layout);
    if (!isNew) faults.push_back(fmt::format("{}:1: {} has this name too", layout.path, other->second->path));
  }
}

// A layout with additions has other lines than its file, so the fault is looked for by the word that it names.
std::string Locate(const std::string& problem, const Source& layout, const std::vector<Source>& additions) {
  static const std::regex parts(R"re(^[^:]*:(\d+): (.*)$)re"), quoted(R"re("([^"]+)")re");
  std::smatch part, word;
  if (!std::regex_match(problem, part, parts)) return fmt::format("{}:1: {}", layout.path, problem);
  const std::string what = part[2];
  std::string where = fmt::format("{}:{}", layout.path, part[1].str());
  if (std::regex_search(what, word, quoted)) {
    const std::string named = word[1];
    for (const Source& addition : additions) {
      const size_t at = addition.text.find(named);
      if (at != addition.text.npos && layout.text.find(named) == layout.text.npos) where = addition.At(at);
    }
  }
  return where + ": " + what;
}

// Other classes may be parts of a layout that is called otherwise; a screen is opened by its name.
void CheckScreens(Faults& faults) {
  for (const ComponentType* type : ComponentType::All()) {
    if (type->name.starts_with("Popup_") && !type->name.ends_with("_Cell") && !HasTemplate(type->name))
      faults.push_back(fmt::format("{} is a screen without a layout", type->name));
  }
}

void CheckLinks(const Source& layout, Faults& faults) {
  for (auto& found : layout.Root().select_nodes("//*[@*[starts-with(name(),'ScreenButton.')]]")) {
    const pugi::xml_node button = found.node();
    if (!button.attribute("ScreenButton.opens"))
      faults.push_back(fmt::format("{}: a ScreenButton opens nothing", layout.At(button)));
  }
  for (auto& found : layout.Root().select_nodes("//@*[name()='ScreenButton.opens']")) {
    const std::string_view link = found.attribute().value();
    if (!HasTemplate(Utility::WithoutToken(link)))
      faults.push_back(fmt::format("{}: there is no screen {}", layout.At(found.parent(), link), link));
  }
}

// Each dot has a button that wears it and a source that lights it.
void CheckBadges(const std::vector<Source>& layouts, const std::vector<Source>& additions, Faults& faults) {
  std::set<std::string> worn;
  for (auto* placed : {&layouts, &additions}) {
    for (const Source& layout : *placed) {
      for (auto& found : layout.Root().select_nodes("//@*[name()='ScreenButton.badge']")) {
        const std::string badge = *worn.insert(found.attribute().value()).first;
        if (std::ranges::count(BadgeSource::All(), badge, &BadgeSource::badge) == 0)
          faults.push_back(fmt::format("{}: no BadgeSource lights {}", layout.At(found.parent(), badge), badge));
      }
    }
  }
  for (const BadgeSource* source : BadgeSource::All()) {
    if (!worn.contains(source->badge))
      faults.push_back(fmt::format("{}:{}: no button wears the badge {}", source->place.file_name(),
                                   source->place.line(), source->badge));
    if (source->events.empty())
      faults.push_back(fmt::format("{}:{}: nothing asks whether the badge {} is on", source->place.file_name(),
                                   source->place.line(), source->badge));
  }
}

// One that no layout calls was meant for a button, which does nothing.
void CheckActions(const std::vector<Source>& layouts, const std::vector<Source>& additions, const Code& code,
                  Faults& faults) {
  static const std::regex list(R"(\bACTIONS\(([^)]*)\))"), action(R"(\bOn[A-Z]\w*)"), word(R"(\w+)");
  std::set<std::string> called;
  for (auto* placed : {&layouts, &additions}) {
    for (const Source& layout : *placed) {
      for (auto& found : layout.Root().select_nodes("//@*")) {
        const std::string value = found.attribute().value();
        for (std::sregex_iterator one(value.begin(), value.end(), word), end; one != end; ++one)
          called.insert(one->str());
      }
    }
  }
  for (auto& [file, text] : code) {
    for (std::sregex_iterator one(text.begin(), text.end(), list), end; one != end; ++one) {
      const std::string names = (*one)[1];
      for (std::sregex_iterator name(names.begin(), names.end(), action); name != end; ++name) {
        const size_t line = LineAt(text, size_t(one->position(1) + name->position()));
        if (!called.contains(name->str()))
          faults.push_back(fmt::format("{}:{}: no layout calls the action {}", file, line, name->str()));
      }
    }
  }
}

void CheckCrosses(const std::vector<Source>& layouts, Faults& faults) {
  for (const Source& layout : layouts) {
    const pugi::xml_node window = layout.Root();
    const std::string_view frame = window.attribute("use").value();
    const bool isWindow = frame == "kit/Window" || frame == "kit/SmallWindow";
    if (isWindow && layout.path.starts_with("content/screens/") && !window.attribute("close") &&
        window.attribute("closable").as_bool(true))
      faults.push_back(fmt::format("{}: the window has a cross that closes nothing", layout.At(window)));
  }
}

// Code asks for tabs and options by the names of an ENUM.
void CheckValues(const std::vector<Source>& layouts, const Code& code, Faults& faults) {
  std::vector<EnumTable> enums;
  for (const std::string_view text : code | std::views::values) {
    for (size_t at = 0; (at = text.find("\nENUM(", at)) != text.npos; at++)
      enums.emplace_back(text.substr(at, text.find(')', at) - at));
  }
  for (const Source& layout : layouts) {
    for (auto& found : layout.Root().select_nodes("//*[Tab/@value or SubTab/@value or options/@value]")) {
      std::vector<std::string_view> names;
      for (pugi::xml_node one : found.node().children()) names.push_back(one.attribute("value").value());
      auto hasAll = [&](const EnumTable& table) {
        return std::ranges::all_of(names, [&](std::string_view name) { return table.Value(name).has_value(); });
      };
      if (std::ranges::none_of(enums, hasAll))
        faults.push_back(fmt::format("{}: no ENUM has {}", layout.At(found.node()), fmt::join(names, ", ")));
    }
  }
}

// A strip of goods takes them from its attribute, from what the game data has under the name of its screen, or, when it
// has a name, from the screen's code.
void CheckGoods(const std::vector<Source>& layouts, Faults& faults) {
  for (const Source& layout : layouts) {
    const bool isKnown = GameData::Get().displayGoodsByUIName.contains(layout.Root().name());
    for (auto& found : layout.Root().select_nodes("//GoodsStrip[not(@goods) and not(@name) and not(@use)]")) {
      if (!isKnown) faults.push_back(fmt::format("{}: a GoodsStrip without goods", layout.At(found.node())));
    }
    for (auto& found : layout.Root().select_nodes("//GoodsBar[not(*)]"))
      faults.push_back(fmt::format("{}: a GoodsBar without goods", layout.At(found.node())));
  }
}

void CheckRoomKinds(Faults& faults) {
  for (auto& [name, type] : TableOf(MapType{}).All()) {
    if (std::ranges::find(RoomKinds(), MapType(type), &RoomKind::type) == RoomKinds().end())
      faults.push_back(fmt::format("src/rules/RoomKinds.cpp:1: there is no line for {}", name));
  }
  for (const RoomKind& kind : RoomKinds()) {
    for (const char* screen : {ResultOf(nullptr, kind.mode), kind.goesOnAt}) {
      if (screen && *screen && !HasTemplate(screen))
        faults.push_back(
            fmt::format("src/rules/RoomKinds.cpp:1: {} opens {}, which is no screen", NameOf(kind.type), screen));
    }
  }
}

}  // namespace

void CheckLayouts(const std::vector<Source>& layouts, const std::vector<Source>& additions, const Code& code,
                  Faults& faults) {
  CheckNames(layouts, faults);
  for (const Source& layout : layouts) {
    for (const std::string& problem : TemplateProblems(StemOf(layout.path)))
      faults.push_back(Locate(problem, layout, additions));
    CheckLinks(layout, faults);
  }
  for (const Source& addition : additions) CheckLinks(addition, faults);
  CheckScreens(faults);
  CheckBadges(layouts, additions, faults);
  CheckActions(layouts, additions, code, faults);
  CheckCrosses(layouts, faults);
  CheckValues(layouts, code, faults);
  CheckGoods(layouts, faults);
  CheckRoomKinds(faults);
}

#include "game/autoplay/Lines.h"

#include <google/protobuf/text_format.h>

#include <algorithm>

#include "engine/controls/Control.h"
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "game/autoplay/Elements.h"
#include "lobby/display/LobbyHud.h"
#include "shell/GameManager.h"

using google::protobuf::FieldDescriptor;

void Describe(const google::protobuf::Message& record, const std::string& path, Lines& lines) {
  const auto& values = *record.GetReflection();
  std::vector<const FieldDescriptor*> fields;
  values.ListFields(record, &fields);
  for (const FieldDescriptor* field : fields) {
    const std::string name = path + field->name();
    if (!field->is_repeated() && field->cpp_type() == field->CPPTYPE_MESSAGE) {
      Describe(values.GetMessage(record, field), name + ".", lines);
      continue;
    }
    for (int i = 0; i < (field->is_repeated() ? values.FieldSize(record, field) : 1); i++) {
      google::protobuf::TextFormat::Printer printer;
      printer.SetSingleLineMode(true);
      std::string text;
      printer.PrintFieldValueToString(record, field, field->is_repeated() ? i : -1, &text);
      lines.push_back(name + " " + text);
    }
  }
}

static void DescribeParts(const Node& above, Lines& lines) {
  for (const Node* node : above.Children()) {
    if (!node->IsActive() || node->opacity == 0) continue;
    const Label* label = node->Get<Label>();
    const Image* image = node->Get<Image>();
    const Control* control = node->Get<Control>();
    if (label && !label->Text().empty()) lines.push_back(PathOf(*node) + " says " + label->Words().Text());
    if (image && image->picture) lines.push_back(PathOf(*node) + " shows " + image->picture->name);
    if (control && !control->IsInteractable()) lines.push_back(PathOf(*node) + " is off");
    DescribeParts(*node, lines);
  }
}

Lines DescribeParts(const Node& above) {
  Lines lines;
  DescribeParts(above, lines);
  return lines;
}

Lines DescribeScreen(const std::string& name) {
  if (name == "lobby") return DescribeParts(*LobbyHud::Get()->node);
  const Ref<UIPopup> screen = GameManager::Get().GetPopup(name);
  return screen ? DescribeParts(*screen->node) : Lines();
}

Lines OnlyIn(Lines some, Lines others) {
  std::ranges::sort(some);
  std::ranges::sort(others);
  Lines rest;
  std::ranges::set_difference(some, others, std::back_inserter(rest));
  return rest;
}

static std::string SubjectOf(const std::string& line) {
  for (const std::string_view verb : {" says ", " shows ", " lies "}) {
    if (const size_t at = line.find(verb); at != line.npos) return line.substr(0, at + verb.size() - 1);
  }
  return line;
}

Differences Compare(const Lines& one, const Lines& other) {
  Differences differences;
  for (const std::string& line : OnlyIn(one, other)) differences[SubjectOf(line)].first = line;
  for (const std::string& line : OnlyIn(other, one)) differences[SubjectOf(line)].second = line;
  return differences;
}

/*
 * Turns texts of game tables into field values and keeps track of the element that records are
 * read from. Constructing a TableElement makes it the current one. A record built while it exists
 * looks its field names up there, has the texts parsed by the ReadTableText overloads and reports
 * what does not fit to Warn or Fail. Elements nest through `outer`, which also gives messages
 * their path, so they must be destroyed in reverse order. While tableNotes is set, names and links
 * are collected along the way.
 */
#include "data/TableElement.h"

#include <fmt/format.h>

#include <array>
#include <ctime>
#include <regex>
#include <stdexcept>

#include "data/TableFields.h"
#include "engine/base/Log.h"

// Numbers past `count` are ignored: "3,4,5" fills a Vec2 with 3 and 4. The targets are written
// only once all have been read, so a failure leaves the value as it was.
template <size_t count>
static bool ReadNumbers(std::string_view text, std::array<float*, count> numbers) {
  std::array<float, count> given;
  size_t read = 0;
  for (auto part : text | std::views::split(',')) {
    if (read == count) break;
    if (!ReadTableText({part.begin(), part.end()}, given[read++])) return false;
  }
  if (read < count) return false;
  for (size_t i = 0; i < count; i++) *numbers[i] = given[i];
  return true;
}

constexpr const char* dateForms[] = {"%Y-%m-%d", "%Y/%m/%d", "%m/%d/%Y",  "--%m-%d",
                                     "%d %b %Y", "%b %d %Y", "%b %d, %Y", "%a, %d %b %Y"};
constexpr const char* timeForms[] = {"",          " %H:%M",       " %H:%M:%S",   " %I:%M %p",
                                     " %H:%M %z", " %H:%M:%S %z", " %I:%M:%S %p"};

// "2026-03-01T09:30:15.250Z" is "2026-03-01 09:30:15".
static std::string WithPlainTime(std::string_view text) {
  // For a final Z or GMT the group $1 is empty, so the mark just goes and the time is read as UTC.
  static const std::regex iso(R"(^(\d{4}-\d\d-\d\d)T)"), rest(R"((:\d\d)\.\d+|Z$| GMT$)");
  return std::regex_replace(std::regex_replace(std::string(text), iso, "$1 "), rest, "$1");
}

bool ReadTableText(std::string_view text, bool& value) {
  const auto word = StringKey::GetStringKey(Utility::Trim(text));
  if (word != "true" && word != "false") return false;
  return value = word == "true", true;
}

std::string WithoutGroups(std::string_view number) {
  std::string plain(number);
  std::erase(plain, ',');
  return plain;
}

bool ReadTableText(std::string_view text, std::string& value) { return value = text, true; }
bool ReadTableText(std::string_view text, Vec2& value) { return ReadNumbers<2>(text, {&value.x, &value.y}); }
bool ReadTableText(std::string_view text, Vec3& value) { return ReadNumbers<3>(text, {&value.x, &value.y, &value.z}); }

bool ReadTableText(std::string_view text, Color& value) {
  Color given;
  if (!Color::Parse(text, given) && !Color::Parse("#" + std::string(text), given)) return false;
  return value = given, true;
}

// The first pair of forms that uses up the whole text decides. Without an offset the time counts
// as UTC.
bool ReadTableText(std::string_view text, DateTime& value) {
  const std::string trimmed = WithPlainTime(Utility::Trim(text));
  for (std::string date : dateForms) {
    for (const char* time : timeForms) {
      std::tm parts{};
      const char* end = strptime(trimmed.c_str(), (date + time).c_str(), &parts);
      // tm_year counts from 1900, so this means a year below 100. "3/1/26" also fits %Y/%m/%d as
      // the year 3 and is passed over there; %m/%d/%Y then reads the year 26, made 2026.
      const bool hasShortYear = parts.tm_year < 100 - 1900;
      if (!end || *end || (hasShortYear && date.starts_with("%Y"))) continue;
      if (hasShortYear) parts.tm_year += 2000;
      // timegm normalizes `parts`, so the day and the offset are taken before the call. 09:30
      // +0900 has an offset of 32400 seconds and becomes 00:30 UTC.
      const int day = parts.tm_mday;
      const auto behindUTC = std::chrono::seconds(-parts.tm_gmtoff);
      const DateTime given{std::chrono::seconds(timegm(&parts)) + behindUTC};
      if (parts.tm_mday != day) return false;  // the 31st of February, which is made the 3rd of March
      return value = given, true;
    }
  }
  return false;
}

// True for every text, so an unfit name replaces the field's default by UNKNOWN and is not warned
// about.
bool ReadTableText(std::string_view text, UnitStat& value) {
  value = Utility::ParseEnum(text, UnitStat::UNKNOWN);
  if (value < UnitStat::HP || value >= UnitStat::COUNT) value = UnitStat::UNKNOWN;
  return true;
}

TableElement::TableElement(const TXMLElement& node) : node(node), outer(std::exchange(current, this)) {
  // Two names may share one of the 512 places. A clear bit proves that a name is absent, a set one
  // only suggests it, so lookups in `node` must still cope with null.
  for (const TXMLAttribute& attribute : node.GetAttributes()) names.set(Place(attribute.nameKey));
  for (const TXMLElement& child : node.GetChildren()) names.set(Place(child.NameKey()));
}

void TableElement::NoteName(StringKey name) const { tableNotes->names[Path()].insert(name); }

// An attribute wins over a child of the same name.
const std::string* TableElement::Text(StringKey name) const {
  if (!Has(name)) return nullptr;
  const std::string* attribute = node.GetAttribute(name);
  const TXMLElement* child = attribute ? nullptr : node.GetChild(name);
  return child ? &child->Text() : attribute;
}

const TXMLElement* TableElement::Child(StringKey name) const {
  WarnOfAttribute(name);
  return Has(name) ? node.GetChild(name) : nullptr;
}

void TableElement::WarnOfAttribute(StringKey name) const {
  const std::string* text = Has(name) ? node.GetAttribute(name) : nullptr;
  if (text) LogWarning("{}: \"{}\" cannot be read from an attribute, it needs an element", Where(), *text);
}

void TableElement::NoteLevels() const {
  if (tableNotes) tableNotes->names[Path()].insert({"Level", "Grade", "Increment", "Type", "MaxLevel"});
}

// Whether an entry of a record keeps the default for what can't be read. In all others that might mean something else.
static bool IsForgiving(const TableElement& entry, const TableElement& outer) {
  static const std::unordered_set<std::string_view> kinds{"DescGroup",
                                                          "SkillDesc",
                                                          "SpecialDesc",
                                                          "AwakenDesc",
                                                          "LayoutGroup",
                                                          "Param",
                                                          "AppearValidator",
                                                          "DisappearValidator",
                                                          "UltimateShurikenDescGroup",
                                                          "Part"};
  return kinds.contains(entry.node.Name()) || outer.node.Name() == "UltimateShurikenOption";
}

void TableElement::Warn(std::string_view field, std::string_view text) const {
  // Inside a nested element an unreadable value throws, while in the outermost one it is only
  // logged. With tableNotes set nothing throws here, so the checker can go on to the next value.
  if (outer && !tableNotes && !IsForgiving(*this, *outer)) Fail(field, text);
  const int id = Utility::TryParse<int>(node.GetAttributeText("ID")).value_or(0);
  const TXMLElement* child = node.GetChild(StringKey::GetStringKey(field));
  LogWarning("{}{} ID: {} / Failed to parse value {} = {}: it does not fit", outer ? "" : "Resource", node.Name(), id,
             child ? child->Name() : field, text);
}

void TableElement::Fail(std::string_view field, std::string_view text) const {
  throw std::runtime_error(fmt::format("{}: {} cannot be \"{}\"", Where(), field, text));
}

std::string TableElement::Where() const {
  std::string id(node.GetAttributeText("ID"));
  return fmt::format("{}{}{}{}", outer ? outer->Where() + "/" : "", node.Name(), id.empty() ? "" : " ", id);
}

// Leaves out IDs, unlike Where(), so that elements of one kind share a set of names.
std::string TableElement::Path() const { return (outer ? outer->Path() + "/" : "") + node.Name(); }

void TableElement::AddLink(std::string_view field, std::string_view type, std::string_view to) const {
  tableNotes->links.push_back({fmt::format("{}: {}", Where(), field), std::string(type), std::string(to)});
}

std::string ReadLocalized(const FieldName& name, std::string otherwise) {
  const TableElement* element = TableElement::Current();
  if (!element) return otherwise;
  // An empty text counts as missing, so a blank Title_Korean gives way to Title, and a blank Title
  // to the default.
  for (StringKey key : {name.whole.one.GetLocalizedStringKey(), name.whole.one}) {
    if (const std::string* text = element->Text(key); text && !text->empty()) return *text;
  }
  return otherwise;
}

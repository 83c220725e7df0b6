/*
 * Keeps values by level and grade, read from a record's attributes and child nodes, and works out
 * those that are not listed. The constructors fill a local Table, which Share exchanges for one
 * lasting copy that equal tables have in common. Get takes the exact entry first, then for grade 0
 * the equation, then the increment or the nearest entry below. This needs entries that are sorted
 * and keys that run by grade first and by level within a grade.
 */
#include "prefs/ConditionValue.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <tuple>
#include <unordered_map>
#include <unordered_set>

#include "core/Parse.h"
#include "core/SmartXmlNode.h"
#include "engine/base/Log.h"
#include "prefs/LevelEquation.h"

namespace {

template <class T>
T Convert(std::string_view text) {
  if constexpr (std::is_same_v<T, std::string>)
    return std::string(text);
  else
    return Utility::Parse<T>(text);
}

// Whole numbers take the nearest, the even one for a half. The limits of T stand in for what lies beyond them.
template <class T>
T Convert(double value) {
  if constexpr (std::is_same_v<T, std::string>)
    return FormatArgument(value).ToText();
  else if constexpr (std::is_floating_point_v<T>)
    return T(value);
  else {
    // 3.4999999999999996 lies 4.4e-16 from 3.5, within the allowed 3.5e-15, so it counts as 3.5
    // and becomes 4. The bound of 0.25 keeps out large whole numbers, which are 0.5 away from the
    // half.
    double half = std::floor(value) + 0.5;
    // As it would be in decimal arithmetic; a whole number never is one.
    bool isHalf = std::abs(value - half) <= std::min(std::abs(value) * 1e-15, 0.25);
    value = std::nearbyint(isHalf ? half : value);
    // Negated so that NaN ends here too, as the lowest number. The highest int64_t becomes 2^63 as
    // a double, and only values below that reach the cast.
    if (!(value > double(std::numeric_limits<T>::min()))) return std::numeric_limits<T>::min();
    return value < double(std::numeric_limits<T>::max()) ? T(value) : std::numeric_limits<T>::max();
  }
}

// Text that is no number stays as it is. A whole number takes only the whole part of the change,
// so 10 and 2.9 give 12, and it stops at the limit of T when the sum overflows.
template <class T>
T Increase(const T& base, double change) {
  if constexpr (std::is_same_v<T, std::string>) {
    auto number = Utility::TryParse<float>(base);
    return number ? FormatArgument(*number + float(change)).ToText() : base;
  } else if constexpr (std::is_floating_point_v<T>)
    return base + T(change);
  else {
    T sum;
    bool isBeyond = __builtin_add_overflow(base, Convert<T>(std::trunc(change)), &sum);
    return !isBeyond ? sum : change < 0 ? std::numeric_limits<T>::min() : std::numeric_limits<T>::max();
  }
}

template <class T>
T Attribute(const TXMLElement& node, StringKey key, T otherwise) {
  const std::string* text = node.GetAttribute(key);
  return text ? Utility::Parse<T>(*text) : otherwise;
}

constexpr int mostGrades = 100, mostLevels = 999'999;

// Throws for what no table can mean.
int KeyOf(int level, int grade) {
  if (level < -mostLevels || level > mostLevels) throw std::out_of_range("there is no level " + std::to_string(level));
  if (grade < -mostGrades || grade > mostGrades) throw std::out_of_range("there is no grade " + std::to_string(grade));
  return ConditionValue<int>::GetKey(level, grade);
}

// For looking up: what lies beyond finds no entry.
int NearestKey(int level, int grade) {
  // A grade of 150 becomes 101, which KeyOf refuses to make.
  return ConditionValue<int>::GetKey(std::clamp(level, -mostLevels, mostLevels),
                                     std::clamp(grade, -mostGrades - 1, mostGrades + 1));
}

int GradeOf(const TXMLElement& list) {
  const auto type = StringKey::GetStringKey(list.GetAttributeText("Type"));
  return type == "out" ? 0 : type == "in" ? 1 : type == "merge" ? 2 : Attribute(list, "Grade", 0);
}

}  // namespace

template <class T>
struct ConditionValue<T>::Table {
  T otherwise;
  std::vector<Entry> entries;
  double increment = 0;  // of the node that was read last
  std::string equation;
  int maxLevel = 0;
  mutable std::unordered_map<int, T> reckoned;  // by the equation, for each level that was asked

  // The reckoned values are left out: they only remember results, so tables that were asked for
  // different levels stay equal.
  bool operator==(const Table& other) const {
    return std::tie(otherwise, entries, increment, equation, maxLevel) ==
           std::tie(other.otherwise, other.entries, other.increment, other.equation, other.maxLevel);
  }
  bool IsEmpty() const { return entries.empty() && equation.empty(); }

  void Set(int key, T value) {
    // Keeps the entries sorted and each key single; a later value replaces the one before.
    auto place = std::ranges::lower_bound(entries, key, {}, &Entry::first);
    if (place == entries.end() || place->first != key) place = entries.emplace(place, key, T());
    place->second = std::move(value);
  }

  void AddValue(const TXMLElement& node, int repeatMaxGrade) {
    T value{};
    try {
      value = Convert<T>(Utility::Trim(node.Text()));
    } catch (const std::exception& error) {
      LogWarning("{}: {}", node.Name(), error.what());
    }
    // With a repeat up to 3 the value goes to grades 0 to 3, and the node's own Grade is not read.
    int level = Attribute(node, "Level", 1), grade = repeatMaxGrade < 0 ? Attribute(node, "Grade", 0) : 0;
    const int last = repeatMaxGrade < 0 ? grade : repeatMaxGrade;
    for (; grade <= last; grade++) Set(KeyOf(level, grade), value);
    increment = Attribute(node, "Increment", 0.0);
  }

  void AddValues(std::string_view list, int key) {
    // From level 1, "10,20,30" fills levels 1 to 3, as the next key is the next level. An empty
    // list adds nothing.
    for (auto part : list | std::views::split(',')) Set(key++, Convert<T>(std::string_view(part.begin(), part.end())));
  }

  void AddList(const TXMLElement& node) {
    AddValues(node.Text(), KeyOf(Attribute(node, "Level", 1), GradeOf(node)));
    increment = Attribute(node, "Increment", 0.0);
  }

  void SetEquation(const TXMLElement& node) {
    SetEquation(node.Text());
    maxLevel = Attribute(node, "MaxLevel", 0);
  }

  void SetEquation(std::string_view text) {
    equation = text;
    Reckon(1);  // tells of a bad one now
  }

  const T& Reckon(int level) const {
    if (auto found = reckoned.find(level); found != reckoned.end()) return found->second;
    T value = otherwise;
    try {
      value = Convert<T>(CalculateEquation(equation, level));
    } catch (const std::exception& error) {
      LogWarning("{}", error.what());
    }
    // After a failure the fallback is remembered, so a level does not warn again at each call. The
    // reference stays valid when the map grows.
    return reckoned[level] = std::move(value);
  }

  // Many records have the same tables, so there is one of each for the whole run.
  static const Table* Share(Table made) {
    struct Hash {
      size_t operator()(const Table& table) const {
        // Tables that differ only in increment or maxLevel get the same hash; the comparison tells
        // them apart.
        size_t hash = std::hash<std::string>()(table.equation) ^ std::hash<T>()(table.otherwise);
        for (auto& [key, value] : table.entries) hash = hash * 31 + size_t(key) * 17 + std::hash<T>()(value);
        return hash;
      }
    };
    // Nothing is erased and the elements of such a set do not move, so the pointers handed out
    // last for the whole run.
    static auto& tables = *new std::unordered_set<Table, Hash>;
    return &*tables.insert(std::move(made)).first;
  }
};

template <class T>
ConditionValue<T>::ConditionValue(Table made) {
  // An empty table with the default fallback is not kept, as Get answers the same for a null
  // pointer.
  if (!made.IsEmpty() || made.otherwise != T()) table = Table::Share(std::move(made));
}

template <class T>
ConditionValue<T>::ConditionValue(T otherwise) : ConditionValue(Table{std::move(otherwise)}) {}

template <class T>
ConditionValue<T>::ConditionValue(const TXMLElement& record, StringKey name, T otherwise) {
  Table made{std::move(otherwise)};
  // The order matters: where two sources name the same level and grade, the later one wins. The
  // increment is that of the last node, 0 if it names none.
  for (StringKey key : {name, name + "List"}) made.AddValues(record.GetAttributeText(key), GetKey(1, 0));
  if (auto* text = record.GetAttribute(name + "Equation")) made.SetEquation(*text);
  const TXMLElement* repeat = record.GetChild(name + "Repeat");
  int repeatMaxGrade = repeat ? Attribute(*repeat, "MaxGrade", -1) : -1;
  for (auto& node : record.GetChildren(name)) made.AddValue(node, repeatMaxGrade);
  for (auto& node : record.GetChildren(name + "List")) made.AddList(node);
  if (auto* node = record.GetChild(name + "Equation")) made.SetEquation(*node);
  *this = ConditionValue(std::move(made));
}

template <class T>
ConditionValue<T> ConditionValue<T>::FromLists(std::span<const TXMLElement* const> lists, T otherwise) {
  Table made{std::move(otherwise)};
  for (auto* node : lists) {
    if (node) made.AddList(*node);
  }
  return ConditionValue(std::move(made));
}

template <class T>
ConditionValue<T> ConditionValue<T>::FromEquation(const TXMLElement& equation, T otherwise) {
  Table made{std::move(otherwise)};
  made.SetEquation(equation);
  return ConditionValue(std::move(made));
}

template <class T>
T ConditionValue<T>::Get(int level, int grade) const {
  if (!table) return T();
  // Bound by position, so a change to the fields of Table must be made here too.
  const auto& [otherwise, entries, increment, equation, maxLevel, reckoned] = *table;
  if (maxLevel > 0) level = std::min(level, maxLevel);
  int key = NearestKey(level, grade);
  auto next = std::ranges::lower_bound(entries, key, {}, &Entry::first);
  if (next != entries.end() && next->first == key) return next->second;
  if (!equation.empty() && grade == 0) return table->Reckon(level);

  if (entries.empty() || grade < GetGrade(entries.front().first)) return otherwise;
  if (level <= 0) return entries.front().second;
  if (increment != 0) {
    auto& [lastKey, last] = entries.back();
    // Entries 10, 20 and 30 for levels 1 to 3 with an increment of 5 give 30 + 3 * 5 = 45 at level
    // 6. Subtracting as double avoids an overflow of int.
    return Increase(last, (double(level) - GetLevel(lastKey)) * increment);
  }
  // With entries for levels 1 and 5, level 3 takes that of level 1. A key before all entries takes
  // the first one. An entry of another grade does not count.
  auto& [foundKey, found] = *(next == entries.begin() ? next : std::prev(next));
  return GetGrade(foundKey) == grade ? found : otherwise;
}

template <class T>
void ConditionValue<T>::Set(T value, int level, int grade) {
  // Works on a copy, since other objects may point to the same shared table. Each call copies all
  // entries, and the former table stays in memory.
  Table made = table ? *table : Table{};
  made.Set(KeyOf(level, grade), std::move(value));
  *this = ConditionValue(std::move(made));
}

template <class T>
bool ConditionValue<T>::ContainsKey(int level, int grade) const {
  return std::ranges::binary_search(Entries(), NearestKey(level, grade), {}, &Entry::first);
}

template <class T>
bool ConditionValue<T>::Empty() const {
  return !table || table->IsEmpty();
}

template <class T>
int ConditionValue<T>::Count() const {
  // Without a MaxLevel the entries of all grades are counted together, and an equation alone gives
  // 0.
  return !table ? 0 : table->maxLevel > 0 ? table->maxLevel : int(table->entries.size());
}

template <class T>
auto ConditionValue<T>::Entries() const -> const std::vector<Entry>& {
  static const std::vector<Entry> none;
  return table ? table->entries : none;
}

// The member templates are defined here and not in the header, so a further T needs a line of its
// own.
template class ConditionValue<int>;
template class ConditionValue<int64_t>;
template class ConditionValue<float>;
template class ConditionValue<std::string>;

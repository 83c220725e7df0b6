#include "prefs/ConditionValue.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "core/Parse.h"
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
    double half = std::floor(value) + 0.5;
    bool isHalf = std::abs(value - half) <= std::abs(value) * 1e-15;  // as it would be in decimal arithmetic
    value = std::nearbyint(isHalf ? half : value);
    if (!(value > double(std::numeric_limits<T>::min()))) return std::numeric_limits<T>::min();
    return value < double(std::numeric_limits<T>::max()) ? T(value) : std::numeric_limits<T>::max();
  }
}

template <class T>
T Increase(const T& base, double change) {
  if constexpr (std::is_same_v<T, std::string>)
    return base;
  else if constexpr (std::is_floating_point_v<T>)
    return base + T(change);
  else {
    T sum;
    bool isBeyond = __builtin_add_overflow(base, Convert<T>(std::trunc(change)), &sum);
    return !isBeyond ? sum : change < 0 ? std::numeric_limits<T>::min() : std::numeric_limits<T>::max();
  }
}

template <class T>
T Attribute(const SmartXmlNode& node, StringKey key, T otherwise) {
  const std::string* text = node.GetAttribute(key);
  return text ? Utility::Parse<T>(*text) : otherwise;
}

int GradeOf(const SmartXmlNode& list) {
  StringKey type(list.GetAttributeText("Type"));
  return type == "out" ? 0 : type == "in" ? 1 : type == "merge" ? 2 : Attribute(list, "Grade", 0);
}

}  // namespace

template <class T>
struct ConditionValue<T>::Table {
  std::map<int, T> entries;
  double increment = 0;  // of the node that was read last
  std::string equation;
  int maxLevel = 0;

  Table() = default;
  Table(const SmartXmlNode& record, StringKey name) {
    const SmartXmlNode* repeat = record.GetChild(name + "Repeat");
    int repeatMaxGrade = repeat ? Attribute(*repeat, "MaxGrade", -1) : -1;
    for (auto& node : record.GetChildren(name)) AddValue(node, repeatMaxGrade);
    for (auto& node : record.GetChildren(name + "List")) AddList(node);
    if (auto* node = record.GetChild(name + "Equation")) SetEquation(*node);
  }

  void AddValue(const SmartXmlNode& node, int repeatMaxGrade) {
    T value{};
    try {
      value = Convert<T>(Utility::Trim(node.Text()));
    } catch (const std::exception& error) {
      LogWarning("{}: {}", node.Name(), error.what());
    }
    int level = Attribute(node, "Level", 1), grade = repeatMaxGrade < 0 ? Attribute(node, "Grade", 0) : 0;
    for (int last = std::max(grade, repeatMaxGrade); grade <= last; grade++) entries[GetKey(level, grade)] = value;
    increment = Attribute(node, "Increment", 0.0);
  }

  void AddValues(std::string_view list, int key) {
    for (auto part : list | std::views::split(',')) {
      entries[key++] = Convert<T>(std::string_view(part.begin(), part.end()));
    }
  }

  void AddList(const SmartXmlNode& node) {
    AddValues(node.Text(), GetKey(Attribute(node, "Level", 1), GradeOf(node)));
    increment = Attribute(node, "Increment", 0.0);
  }

  void SetEquation(const SmartXmlNode& node) {
    equation = node.Text();
    maxLevel = Attribute(node, "MaxLevel", 0);
    CalculateEquation(equation, 1);  // throws now rather than when a player needs the value
  }
};

template <class T>
ConditionValue<T>::ConditionValue(Table made, T otherwise) : otherwise(std::move(otherwise)) {
  if (!made.entries.empty() || !made.equation.empty()) table = std::make_shared<const Table>(std::move(made));
}

template <class T>
ConditionValue<T>::ConditionValue(const SmartXmlNode& record, StringKey name, T otherwise)
    : ConditionValue(Table(record, name), std::move(otherwise)) {}

template <class T>
ConditionValue<T> ConditionValue<T>::FromList(std::string_view values, T otherwise) {
  Table made;
  made.AddValues(values, GetKey(1, 0));
  return ConditionValue(std::move(made), std::move(otherwise));
}

template <class T>
ConditionValue<T> ConditionValue<T>::FromLists(std::span<const SmartXmlNode* const> lists, T otherwise) {
  Table made;
  for (auto* node : lists) made.AddList(*node);
  return ConditionValue(std::move(made), std::move(otherwise));
}

template <class T>
ConditionValue<T> ConditionValue<T>::FromEquation(const SmartXmlNode& equation, T otherwise) {
  Table made;
  made.SetEquation(equation);
  return ConditionValue(std::move(made), std::move(otherwise));
}

template <class T>
T ConditionValue<T>::Get(int level, int grade) const {
  if (!table) return otherwise;
  auto& entries = table->entries;
  if (table->maxLevel > 0) level = std::min(level, table->maxLevel);
  int key = GetKey(std::clamp(level, 1 - gradeNumber, gradeNumber - 1), grade);
  if (auto exact = entries.find(key); exact != entries.end()) return exact->second;
  if (!table->equation.empty() && grade == 0) return Convert<T>(CalculateEquation(table->equation, level));

  if (entries.empty() || grade < GetGrade(entries.begin()->first)) return otherwise;
  if (level <= 0) return entries.begin()->second;
  if (table->increment != 0) {
    auto& [lastKey, last] = *entries.rbegin();
    return Increase(last, (double(level) - GetLevel(lastKey)) * table->increment);
  }
  auto next = entries.upper_bound(key);
  auto& [foundKey, found] = *(next == entries.begin() ? next : std::prev(next));
  return GetGrade(foundKey) == grade ? found : otherwise;
}

template <class T>
int ConditionValue<T>::Count() const {
  return !table ? 0 : table->maxLevel > 0 ? table->maxLevel : int(table->entries.size());
}

template <class T>
const std::map<int, T>& ConditionValue<T>::Entries() const {
  static const std::map<int, T> none;
  return table ? table->entries : none;
}

template class ConditionValue<int>;
template class ConditionValue<int64_t>;
template class ConditionValue<float>;
template class ConditionValue<std::string>;

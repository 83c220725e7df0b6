#include "net/SoundNumbers.h"

#include <google/protobuf/message.h>

#include <algorithm>
#include <cmath>
#include <string_view>
#include <unordered_map>
#include <vector>

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

namespace {

// By what a field's name holds. The product of any two places and a time is still a float.
constexpr struct {
  std::string_view word;
  double limit;
} limits[] = {{"pos_", 1e4},   {"dir_", 1e4},   {"vel_", 1e4},   {"distance", 1e4}, {"speed", 1e4},
              {"power", 1e30}, {"stats", 1e30}, {"score", 1e30}, {"value", 1e30}};
constexpr double mostSeconds = 1e9, lastDate = 0xFFFFFFFF;  // for other floats, and for doubles, which are all dates

double LimitOf(const FieldDescriptor& field) {
  if (field.cpp_type() == field.CPPTYPE_DOUBLE) return lastDate;
  auto found = std::ranges::find_if(limits, [&](auto& one) { return field.name().find(one.word) != one.word.npos; });
  return found == std::end(limits) ? mostSeconds : found->limit;
}

// The fields of a type of message that have to be looked at.
struct Plan {
  struct Number {
    const FieldDescriptor* field;
    double limit;
  };
  std::vector<Number> numbers;
  std::vector<std::pair<const FieldDescriptor*, const Plan*>> records;
  bool isWhole = false;  // not yet while a record that holds its own kind is looked at
};

const Plan& PlanOf(const Descriptor& type) {
  thread_local std::unordered_map<const Descriptor*, Plan> plans;
  auto [found, isNew] = plans.try_emplace(&type);
  Plan& plan = found->second;
  if (!isNew) return plan;
  for (int i = 0; i < type.field_count(); i++) {
    const FieldDescriptor& field = *type.field(i);
    if (field.cpp_type() == field.CPPTYPE_FLOAT || field.cpp_type() == field.CPPTYPE_DOUBLE) {
      plan.numbers.push_back({&field, LimitOf(field)});
    } else if (field.cpp_type() == field.CPPTYPE_MESSAGE) {
      const Plan& inner = PlanOf(*field.message_type());
      if (!inner.isWhole || !inner.numbers.empty() || !inner.records.empty()) plan.records.emplace_back(&field, &inner);
    }
  }
  plan.isWhole = true;
  return plan;
}

void LimitOne(Message& message, const FieldDescriptor* field, double limit) {
  auto& access = *message.GetReflection();
  bool isFloat = field->cpp_type() == field->CPPTYPE_FLOAT;
  double value = isFloat ? access.GetFloat(message, field) : access.GetDouble(message, field);
  if (std::abs(value) <= limit) return;
  if (std::isnan(value)) return access.ClearField(&message, field);
  value = std::copysign(limit, value);
  isFloat ? access.SetFloat(&message, field, float(value)) : access.SetDouble(&message, field, value);
}

void LimitList(Message& message, const FieldDescriptor* field, double limit) {
  auto& access = *message.GetReflection();
  bool isFloat = field->cpp_type() == field->CPPTYPE_FLOAT;
  for (int i = access.FieldSize(message, field); i-- > 0;) {
    double value = isFloat ? access.GetRepeatedFloat(message, field, i) : access.GetRepeatedDouble(message, field, i);
    if (std::abs(value) <= limit) continue;
    value = std::isnan(value) ? 0 : std::copysign(limit, value);
    isFloat ? access.SetRepeatedFloat(&message, field, i, float(value))
            : access.SetRepeatedDouble(&message, field, i, value);
  }
}

void Follow(const Plan& plan, Message& message) {
  for (auto [field, limit] : plan.numbers) (field->is_repeated() ? LimitList : LimitOne)(message, field, limit);
  auto& access = *message.GetReflection();
  for (auto [field, inner] : plan.records) {
    if (field->is_repeated()) {
      for (int i = access.FieldSize(message, field); i-- > 0;) {
        Follow(*inner, *access.MutableRepeatedMessage(&message, field, i));
      }
    } else if (access.HasField(message, field)) {
      Follow(*inner, *access.MutableMessage(&message, field));
    }
  }
}

}  // namespace

void MakeNumbersSound(Message& message) { Follow(PlanOf(*message.GetDescriptor()), message); }

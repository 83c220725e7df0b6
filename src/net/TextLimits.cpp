/*
 * Walks a request with protobuf reflection and says whether each text and list in it stays within
 * its limit. IsWithinLimits goes over the fields that are set and gives their values to Fits,
 * which calls IsWithinLimits again for a nested message. The first value that is too long ends the
 * walk; nothing is cut or changed.
 */
#include "net/TextLimits.h"

#include <google/protobuf/message.h>

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "engine/text/Utf8.h"

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

constexpr size_t usualLetters = 256;

// Keys are full names, package and message included. A field that isn't found here, say after it
// was renamed in the schema, falls back to `usualLetters`.
constexpr struct {
  std::string_view field;
  size_t letters;
} limits[] = {
    // What players read of each other
    {"network.Signup.name", 10},
    {"network.Login.country", 16},
    {"network.ChangeIntroduction.text", 40},
    {"network.CreateRoom.name", 40},
    {"network.EditRoom.name", 40},
    {"network.CreateClan.name", 16},
    {"network.CreateClan.desc", 120},
    {"network.EditClan.desc", 120},
    {"network.ChangeClanDesc.text", 120},
    {"network.ChangeClanNotice.text", 120},
    {"network.ReportPlayer.memo", 200},
    // What devices and stores say
    {"network.UpdatePushToken.push_token", 4096},
    {"network.BuyCashItem.receipt", 200'000},
};

static size_t LongestOf(const FieldDescriptor& field) {
  auto found = std::ranges::find(limits, field.full_name(), [](auto& one) { return one.field; });
  return found == std::end(limits) ? usualLetters : found->letters;
}

// An `index` below 0 means a field that isn't repeated; reflection has separate getters for the
// two kinds.
static bool Fits(const Message& message, const FieldDescriptor& field, int index) {
  auto& access = *message.GetReflection();
  if (field.cpp_type() == field.CPPTYPE_MESSAGE) {
    return IsWithinLimits(index < 0 ? access.GetMessage(message, &field)
                                    : access.GetRepeatedMessage(message, &field, index));
  }
  if (field.cpp_type() != field.CPPTYPE_STRING) return true;
  // Reflection may build the string in here when the message doesn't hold it as one, so it has to
  // live as long as `text`.
  std::string copy;
  const std::string& text = index < 0 ? access.GetStringReference(message, &field, &copy)
                                      : access.GetRepeatedStringReference(message, &field, index, &copy);
  return CountCodePoints(text) <= LongestOf(field);
}

bool IsWithinLimits(const Message& request) {
  std::vector<const FieldDescriptor*> fields;
  request.GetReflection()->ListFields(request, &fields);
  return std::ranges::all_of(fields, [&](const FieldDescriptor* field) {
    if (!field->is_repeated()) return Fits(request, *field, -1);
    const int count = request.GetReflection()->FieldSize(request, field);
    // Stands before the loop, so an overlong list is refused without a look at its entries: 30,000
    // pass, 30,001 don't.
    if (count > mostEntries) return false;
    for (int i = 0; i < count; i++) {
      if (!Fits(request, *field, i)) return false;
    }
    return true;
  });
}

/*
 * Gives dialog conditions their numbers and logs one that was read without a type.
 */
#include "data/ResourceDialog.h"

#include "data/TableElement.h"
#include "engine/base/Log.h"

float ResourceDialog::Statement::Condition::ToNumber(std::string_view text) {
  float number = 0;
  ReadTableText(text, number);
  return number;
}

ResourceDialog::Statement::Condition::Condition() {
  // With no element being read, UNKNOWN is merely the default.
  bool isMissing = TableElement::Current() && type == Type::UNKNOWN;
  if (isMissing) LogError("[ResourceDialog] <Condition />의 Type 이 없습니다.");
}

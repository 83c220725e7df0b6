#include "data/ResourceDialog.h"

#include "engine/base/Log.h"

ResourceDialog::Statement::Condition::Condition() {
  bool isMissing = TableElement::Current() && type == Type::UNKNOWN;
  if (isMissing) LogError("[ResourceDialog] <Condition />의 Type 이 없습니다.");
}

#include "data/ResourceDialog.h"

#include "engine/base/Log.h"

ResourceDialog::Condition::Condition() {
  bool isMissing = TableElement::Current() && type == DialogConditionType::UNKNOWN;
  if (isMissing) LogError("[ResourceDialog] <Condition />의 Type 이 없습니다.");
}

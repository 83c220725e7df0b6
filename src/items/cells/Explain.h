#pragma once
// What a tap on an item, or on a sign beside it, opens: the tooltip, where the pointer is.
#include <string_view>

#include "shell/items/ItemRules.h"

void ExplainItem(int dataID);
void ExplainItem(const ItemPtr& item);  // with its level and options
void ExplainText(std::string_view title, std::string_view text);

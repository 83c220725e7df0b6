#pragma once
#include <string_view>

class Node;

enum class AttributeResult { Done, Unknown, Unreadable };

// Sets what every node has: name, anchor, position, size, opacity and so on; see the table in the .cpp file.
AttributeResult SetNodeAttribute(Node& node, std::string_view name, std::string_view value);

#pragma once
// Fields find their elements by name.
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/ComponentType.h"

// The nodes that one file may name: its own and those of the frame it uses, but not the insides of other parts.
using Scope = std::vector<Node*>;

// Binds the reference fields of the component that are still empty to the elements of `scope` at and below its node,
// and reports each that has no element, or more than one candidate.
void BindByName(Component& component, const Scope& scope, std::vector<std::string>& problems);

// The node at a path such as "Header/Title", seen from `root`; "." is the root itself.
Node* NodeAt(Node& root, std::string_view path);

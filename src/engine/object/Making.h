#pragma once
// The node and type of the component that is being made, so that constructors need no arguments.
class ComponentType;
class Node;

struct Making {
  Node* node = nullptr;
  const ComponentType* type = nullptr;
};
inline Making making;

#pragma once
#include <cstddef>

// Nodes, components and whatever else is an Object, also those that are destroyed but kept by a closure.
size_t ObjectsInMemory();

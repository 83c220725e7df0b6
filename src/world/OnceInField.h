#pragma once
#include <functional>

// Once the player stands in a field with its data loaded, where what is shown stays.
void OnceInField(std::function<void()> arrived);

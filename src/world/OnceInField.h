#pragma once
#include <functional>

// Once the player stands in a field with its data loaded, where what is shown stays.
void OnceInField(std::function<void()> arrived);

// The same, unless somebody else has signed in meanwhile. A screen with what was just received is shown again by it
// when the field is made anew under it, as after a lost line.
void OnceBackInField(std::function<void()> arrived);

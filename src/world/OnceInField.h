#pragma once
#include <functional>

// Once the player stands in a field with its data loaded, where what is shown stays.
void OnceInField(std::function<void()> arrived);

// The same after an advert or another program's page. Behind it the line may have died without a word, and what is sent
// would be lost: so the field's server is heard first.
void OnceBackInField(std::function<void()> arrived);

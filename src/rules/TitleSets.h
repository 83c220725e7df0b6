#pragma once

// The first stat group of a set needs three of its titles, each further group one more.
constexpr bool IsSetGroupActive(int position, int ownedTitles) { return position <= ownedTitles - 3; }

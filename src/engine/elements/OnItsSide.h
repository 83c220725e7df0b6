#pragma once
// Phones and tablets that lie on their side.

// Wider than high, as a phone that unfolds is, too
bool LiesOnItsSide();
// Less wide than so many times its height: there is more of that than on a phone.
constexpr float NARROW_RATIO = 1.6666666f;
bool IsTabletOnItsSide();

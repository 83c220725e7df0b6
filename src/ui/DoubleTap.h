#pragma once

// Seconds. Of two taps so close together the first is meant, and the second must not undo what it did.
constexpr double doubleTap = 0.5;

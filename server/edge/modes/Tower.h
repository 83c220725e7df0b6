#pragma once

constexpr int levelsAFloor = 2;  // that monsters gain

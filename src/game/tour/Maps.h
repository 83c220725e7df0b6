#pragma once

constexpr int reedBank = 10101, blossomPath = 10102;  // the first two hunting fields

#pragma once
#include "engine/base/Upcall.h"

inline Upcall<void()> tablesLoaded;  // at the title: the shop now knows what the store sells

#include "engine/stage/HidesBelow.h"

REGISTER(HidesBelow)

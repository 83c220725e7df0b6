#include "units/body/Mission_NPC.h"

REGISTER(Mission_NPC)

/*
 * Enters Mission_NPC in the engine's register and does nothing more.
 */
#include "units/Mission_NPC.h"

REGISTER(Mission_NPC)

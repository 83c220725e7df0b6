/*
 * Gives Get() a receiver that ignores all calls until another takes over.
 */
#include "units/FieldHud.h"

FieldHud FieldHud::none;
FieldHud* FieldHud::current = &none;

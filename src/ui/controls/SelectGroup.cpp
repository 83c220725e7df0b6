/*
 * Only registers SelectGroup; no behaviour is defined at this place.
 */
#include "ui/controls/SelectGroup.h"

REGISTER(SelectGroup)

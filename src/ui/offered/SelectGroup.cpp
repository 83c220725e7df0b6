/*
 * Registers a component whose ISelectGroup switch is the component's own enabled state.
 */
#include "ui/offered/SelectGroup.h"

REGISTER(SelectGroup)

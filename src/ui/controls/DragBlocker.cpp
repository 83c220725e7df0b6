/*
 * Only registers DragBlocker; no behaviour is defined at this place.
 */
#include "ui/controls/DragBlocker.h"

REGISTER(DragBlocker)

/*
 * Registers the component, whose header claims each drag offered to it.
 */
#include "ui/offered/DragBlocker.h"

REGISTER(DragBlocker)

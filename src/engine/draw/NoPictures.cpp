#include "engine/draw/Picture.h"

// Stands in until the picture store is there.
__attribute__((weak)) const Picture* FindPicture(std::string_view) { return nullptr; }

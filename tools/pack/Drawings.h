#pragma once
#include <string>
#include <vector>

#include "engine/draw/Picture.h"

class Target;

// One picture on its way into an atlas.
struct Drawing {
  Picture picture;
  std::string svg;    // paths, lines and gradients are understood; words, masks and filters are not
  float pixels = 1;   // how many a canvas unit gets
  std::string light;  // the name of the one of its atlas that glows
};

// Makes art/`name`.atlas, with larger pages if a picture needs them.
// Throws when two pictures have one name, whichever atlases they are in.
void PackDrawings(const std::string& name, const std::vector<Drawing>& drawings, Target& target, int pageSize = 1024);

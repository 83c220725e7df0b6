#pragma once
#include <string>
#include <vector>

#include "engine/frame/Routine.h"

// Loads all data files and names every fault in them, a line each: what cannot be read, two records with one id, names
// that no field has, and whatever is referred to but missing: records, pictures, sounds, layouts, texts.
Routine CheckData(std::vector<std::string>* faults);

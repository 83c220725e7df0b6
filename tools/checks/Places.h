#pragma once
// Everything has its place: what a screen asks for is found by whoever is of the level of a hunting field.
#include "checks/Source.h"

void CheckPlaces(Faults& faults);  // of the loaded tables

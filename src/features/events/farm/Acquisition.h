#pragma once
#include "data/AddItems.h"
#include "shell/items/ItemRules.h"

// Shows what was gathered, with its size within one of the bands of `sizes`. A rank of 0 is none.
void ShowAcquisition(const ItemPtr& item, const AddItems& sizes, int rank);

void ShowAcquisitionWiki(int eventID);  // the book of the event

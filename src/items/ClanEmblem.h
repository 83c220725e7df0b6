#pragma once

struct ResourceItem;

// The item whose picture is a clan's emblem: the first emblem when `emblemID` names no item, or one without a picture.
// Null when the tables lack that one too.
const ResourceItem* GetClanEmblem(int emblemID);

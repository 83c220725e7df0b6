#include "ui/texts/Title.h"

#include "data/ResourceItem.h"

REGISTER(Title)

void Title::Initialize(const ResourceItem& title) { txtWords->SetText(title.title.empty() ? title.name : title.title); }

#pragma once
// The kinds of content. Each has a file of its own, named like its folder below content/, and a line in Main.cpp.

class Target;

void PackArt(Target& target);
void PackDocuments(Target& target);
void PackIcons(Target& target);
void PackLayouts(Target& target);
void PackSounds(Target& target);

// From what the others have made.
void PackMinimaps(Target& target);
void OfferBanners(const char* drawings, const char* folder);  // beside the packs

#pragma once
// Where FindPicture looks. Only what brings pictures into the game needs this.
#include <span>

#include "engine/draw/Picture.h"

// Makes `picture` known by its name. `ownsTexture`: nothing else lies in its texture, which goes with it.
Picture* StorePicture(Picture picture, bool ownsTexture);
// Frees these textures. Pictures that lie in them are no longer known.
void RemoveTextures(std::span<const TextureId> textures);

#pragma once
// Where FindPicture looks. Only what brings pictures into the game needs this.
#include "engine/draw/Picture.h"

// Makes `picture` known by its name. `ownsTexture`: nothing else lies in its texture, which goes with it.
Picture* StorePicture(Picture picture, bool ownsTexture);
// Frees the textures that were made together with this one. Pictures that lie in them are no longer known.
void RemoveTextures(TextureId texture);

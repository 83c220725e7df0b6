#pragma once
#include <functional>
#include <string>

#include "engine/elements/Image.h"

// A picture from the web. A weapon stands in for it in `imgLoading`; one that is known already shows at once. `rectTra`
// takes the picture's shape, and goes when there is none.
void WebLoadImageTexture(Image* image, const std::string& url, Ref<Node> rectTra, Ref<Image> imgLoading = {},
                         std::function<void()> loadedAction = {});

float GetHeight(Vec2 imageSize, float width);  // of a picture that is to be so wide

#pragma once
// A copy of what a node shows at this moment, which stays behind and fades: after a dash, or behind a projectile.
#include <functional>

#include "engine/figures/Imprint.h"

struct GhostStyle {
  float seconds = 0.4f;
  Color color, endColor{1, 1, 1, 0};      // multiply the picture
  Color dark{0, 0, 0}, endDark{0, 0, 0};  // colour its dark texels
};

class Ghost : public Drawable {
 public:
  // Stands where `of` does, just behind it, and goes by itself. Shadows, name plates and whatever else has a layer of
  // its own are left out, and so is what `accepts` does not.
  static Ghost* Leave(const Node& of, const GhostStyle& style,
                      const std::function<bool(const Drawable&)>& accepts = {});

  void Update() override;
  void Draw(Painter& painter) override;

 private:
  GhostStyle style;
  float age = 0;
  Imprint imprint;
};

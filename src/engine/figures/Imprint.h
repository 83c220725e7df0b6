#pragma once
// What a node shows at one moment, kept as the corners of its pictures: it can be drawn again, in other colours.
#include <functional>
#include <vector>

#include "engine/stage/Drawable.h"

class Imprint {
 public:
  // In the units of `of`, in place of what was kept before. Shadows, name plates and whatever else has a layer of its
  // own are left out, and so is what `accepts` does not.
  void Take(const Node& of, const std::function<bool(const Drawable&)>& accepts = {});
  void Clear();
  void Add(Drawable& drawable, const Matrix& matrix, float opacity);  // in front of the rest
  // Leaves out light, and the pictures for whose four corners it answers false.
  void KeepSolid(const std::function<bool(const Vertex* corners)>& keeps);
  bool IsEmpty() const { return vertices.empty(); }

  // `tint` multiplies the pictures, `dark` colours their dark texels.
  void Draw(Painter& painter, Color32 tint, Color32 dark) const;
  Rect Area(const Matrix& place) const;  // that it fills there

 private:
  friend class ImprintPainter;
  struct Piece {
    TextureId texture;
    bool addsLight;
    size_t quads;
  };

  std::vector<Piece> pieces;
  std::vector<Vertex> vertices;
};

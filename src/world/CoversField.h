#pragma once
// Marks a part of the display that lies over the field, for what should be seen there, such as what somebody says.
//
//   <Minimap CoversField=""/>
//   <Column CoversField.yields="true"/>     its plates turn pale while they lie on the player's own unit or a boss
//   <Surface CoversField.hides="true"/>     signs of places under it are gone, so that they don't take its taps
#include <vector>

#include "engine/object/Node.h"

class CoversField : public Component {
  FIELDS(Component, yields, hides)
 public:
  bool yields = false, hides = false;

  static std::vector<Rect> Areas();  // on the canvas, of all that show now and hide nothing
  static bool Hides(const Rect& area);

  void Activated() override { shown.push_back(this); }
  void Deactivated() override { std::erase(shown, this); }
  void LateUpdate() override;

 private:
  struct Plate {
    Ref<Node> node;
    float paleness = 0;  // from 0 to 1
  };
  void FindPlates(const Node& within, std::vector<Plate>& found) const;

  std::vector<Plate> plates;  // of one that yields
  static inline std::vector<CoversField*> shown;
};

// Lower cells for its grid while the phone lies on its side:
//   <Grid cell="296 280" LandscapeGrid.height="246"/>
#include "engine/elements/OnItsSide.h"
#include "engine/elements/Rows.h"
#include "ui/layout/SuperLayoutElement.h"

class LandscapeGrid : public HearsTurns {
  FIELDS(Component, height, isLying)

  void Refresh() override {
    Grid& grid = *node->Get<Grid>();
    if (LiesOnItsSide() == isLying) return;
    isLying = !isLying;
    std::swap(grid.cell.y, height);
    node->LayoutChanged();
  }

  float height = 0;  // the other one
  bool isLying = false;
};
REGISTER(LandscapeGrid)

// Lower cells or fewer columns for its grid while the phone lies on its side:
//   <Grid cell="296 280" LandscapeGrid.height="246"/>
#include "engine/elements/OnItsSide.h"
#include "engine/elements/Rows.h"
#include "ui/layout/SuperLayoutElement.h"

class LandscapeGrid : public HearsTurns {
  FIELDS(Component, height, columns, isLying)

  void Refresh() override {
    Grid& grid = *node->Get<Grid>();
    if (LiesOnItsSide() == isLying) return;
    isLying = !isLying;
    if (height > 0) std::swap(grid.cell.y, height);
    if (columns > 0) std::swap(grid.columns, columns);
    node->LayoutChanged();
  }

  float height = 0;  // the other ones
  int columns = 0;
  bool isLying = false;
};
REGISTER(LandscapeGrid)

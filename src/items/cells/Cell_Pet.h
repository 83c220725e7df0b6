#pragma once
// A pet: a Cell_Item that marks by itself whether the pet is called out, dispatched, dead, at its highest level,
// promoted, new to the collection or not owned. An owned one with genes is drawn as they make it.
// A tap does what its screen makes of it, and nothing by itself.
//
//   <Cell_Pet/>     168; marks="false" leaves those marks out, as for the pets of other players
//
//   cell->Refresh(pet).ShowSelected(isChosen);      a record with the id 0 stands for a pet of the tables
//
// For a large one that moves see units/body/UIPetRenderer.h.
#include "items/cells/Cell_Item.h"
#include "units/body/UIPetRenderer.h"

struct ResourceAchievement;

class Cell_Pet : public Cell_Item {
  FIELDS(Cell_Item, renderer, goDead, goPromoted, goDispatched, goSpawned, goMastered, goNew, goNone)
 public:
  const ResourceAchievement* achGotPet = nullptr;  // the goal of owning it, if there is one

 protected:
  void DrawKind() override;
  void DrawOwned() override;

 private:
  void DrawMarks();

  Maybe<UIPetRenderer> renderer;
  Maybe<Node> goDead, goDispatched, goSpawned, goMastered, goNew, goNone;
  std::vector<Ref<Node>> goPromoted;  // one for each step, from none on
};

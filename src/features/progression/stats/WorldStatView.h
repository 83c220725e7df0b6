#pragma once
#include <optional>

#include "data/AddItems.h"
#include "engine/figures/Particles.h"
#include "items/cells/Cell_Cost.h"
#include "rules/StatGrowth.h"
#include "ui/Nodes.h"
#include "ui/lists/UITabBar_Old.h"

// One grade of a group of world stats: its sub stats on a ring, its main stat in the middle. Until that is chosen a tap
// on the middle fans out those that it could be.
class WorldStatView : public Component {
  FIELDS(Component, worldStatBar, btLeftArrow, btRightArrow, txtGrade, btReset, goSubStat, goMainStat, goChoice,
         btSelectMainStat, particleMainStatReady, txtName, txtDesc, goRequire, btLevelUp)
  ACTIONS(OnGrade, OnInfo, OnWorldStatReset, OnLevelUp, CloseChooser)
 public:
  void RefreshWorldStat();
  std::vector<int> Currencies() const;  // in which the selected stat is paid
  static void SaveGrades();             // that the player looked at last

  void Created() override;
  void Deactivated() override { CloseChooser(); }

 private:
  int Group() { return StatFamily::WORLD + worldStatBar->Selected(); }
  int MainSlot() const { return int(ring.subStats.size()); }
  int ShownSlot() const;
  const ResourceItem* Selected() const;

  void RefreshGroups(const StatList& stats);
  void RefreshGrade(const StatList& stats);
  void RefreshRing();
  void RefreshChooser();
  void Describe(const ResourceItem& stat);
  bool CanRaise(const ResourceItem& stat) const;
  std::string WhyNot(const ResourceItem& stat) const;

  void OnGrade(int step);
  void OnWorldStat(int slot);
  void OnSelectMainStat();
  void CloseChooser();
  void OnLevelUp();
  void Raise(const ResourceItem& stat);
  void OnWorldStatReset();
  void OnInfo();

  Ref<UITabBar_Old> worldStatBar;
  Ref<AnimatedButton> btLeftArrow, btRightArrow, btReset, btSelectMainStat, btLevelUp;
  Ref<Node> goSubStat, goChoice, goRequire;  // templates
  Ref<Node> goMainStat;
  Ref<Particles> particleMainStatReady;
  Ref<Label> txtGrade, txtName, txtDesc;

  WorldGrade ring;
  int grade = 1;
  int selectedSlot = -1;              // the main one comes after the sub stats
  std::optional<int> selectedChoice;  // while the chooser is open
  bool isAwaiting = false;            // the reply to a raise
  std::vector<Utility::RecycledChild> subCells, choiceCells;
};

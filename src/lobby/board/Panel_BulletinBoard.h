#pragma once
// The board at the side of the display, which can be folded away: one of several pages, each a heading with lines
// below. A page that makes no sense on the current map gives way to the next. BoardPages.cpp says what stands on each.
#include <optional>
#include <string>
#include <vector>

#include "core/EventBehaviour.h"
#include "data/MapType.h"
#include "engine/elements/Label.h"
#include "prefs/GamePrefs.h"
#include "ui/controls/AnimatedButton.h"
#include "ui/lists/UITableView.h"

struct ResourceItem;

class Panel_BulletinBoard : public EventBehaviour, public UIAdvancedTableViewDelegate {
  FIELDS(EventBehaviour, txtTitle, txtSubTitle, btInfos, txtFolded, imgArrow, board, tableLines)
  ACTIONS(NextType)
  REDRAWS_ON(MY_PLAYER_UPDATED, MY_PLAYER_ITEM_UPDATED, MY_ACHIEVEMENT_UPDATED, MY_ROOM_UPDATED, ROOM_PLAYER_UPDATED,
             MAP_LOADED)
 public:
  static Panel_BulletinBoard* Get() { return instance.Get(); }

  enum {
    TYPE_TRACKED_ACHS,
    TYPE_LEVEL_PACKAGE,
    TYPE_TIME_LIMITED_PARTY,
    TYPE_DAMAGES,
    TYPE_REWARDS,
    TYPE_MAX = TYPE_REWARDS
  };
  static bool IsDamages(std::optional<MapType> mapType);  // there players read how much each of them has done
  static const ResourceItem* GetLevelPackage();           // the one that still pays; null for none

  // What the player chose last
  static inline GamePrefs<int> type{
      "PANEL_BULLETIN_BOARD_TYPE", 0, {.autoSave = true, .eachChain = true}};  // one of the above
  static inline GamePrefs<bool> folded{"PANEL_BULLETIN_BOARD_FOLDED", true, {.autoSave = true, .eachChain = true}};

  void NextType(int step);  // to the next page that makes sense here, 1 or -1; a folded board only unfolds
  void Show(int page);
  void SetTimeLimitedParty() { Show(TYPE_TIME_LIMITED_PARTY); }
  void Fold();  // or unfold

  struct Line {
    struct Tip {
      std::string title, text;
    };
    std::string name, state = {};     // at the left and at the right end
    std::optional<float> share = {};  // of a bar below them, on which the state then stands
    std::string opens = {};           // the screen behind it,
    std::optional<Tip> tip = {};      // or what a tap explains
    // --- Of a player
    bool isTyped = false;  // a player chose the name
    std::string rank = {}, level = {};
    const Picture* icon = nullptr;
  };
  struct Content {
    std::string title, subTitle = {};
    std::vector<Line> lines = {};
  };

  void HandleEvent(const GameEvent& event) override;
  bool ListenEdgeEvents() const override { return false; }
  void Refresh() override;
  void Created() override;
  void Update() override;
  void Destroyed() override;

 private:
  static int ShownPage();
  void InitInfos(bool isFolded) { Slide(isFolded, 0); }         // where the board stands at first
  void RefreshInfos(bool isFolded) { Slide(isFolded, 0.35f); }  // it goes there
  void Slide(bool isFolded, float seconds);
  int NumberOfRowsInSection(int section) override { return int(lines.size()); }
  float GetHeightForRow(int section, int row) override;
  float RoomForLines() const;
  void RefreshCellForRow(int section, int row, Node& cell) override { ShowLine(cell, At(lines, row)); }
  int64_t SubjectOfRow(int section, int row) override {
    return int64_t(std::hash<std::string>()(At(lines, row).opens));
  }
  void ShowLine(Node& cell, const Line& line);

  static inline Ref<Panel_BulletinBoard> instance;

  Ref<Label> txtTitle, txtSubTitle;
  Ref<AnimatedButton> btInfos;  // folds it; it stands elsewhere, with these two
  Ref<Label> txtFolded;
  Ref<Node> imgArrow;
  Ref<Node> board;
  Ref<UITableView> tableLines;
  std::vector<Line> lines;
  float room = 0;
  double nextSecond = 0;  // Time().utc
};

namespace BoardPages {

bool IsAvailable(int page);
Panel_BulletinBoard::Content Read(int page);
void UntrackHidden();  // goals that the tables show no more

// --- So that the last field can still be read of in the town
void RememberLifetime();  // each frame
void RememberGains();     // when the player leaves

}  // namespace BoardPages

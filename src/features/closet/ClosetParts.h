#pragma once
// What the screens of the wardrobe have in common.
#include "features/closet/SkinRules.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/UIPopup.h"
#include "ui/controls/AnimatedButton.h"
#include "ui/controls/StarRow.h"
#include "units/body/UnitFigure.h"

class CustomDropdown;

// A tab of the wardrobe, which has it drawn while it shows.
class ClosetPage : public Component {
  FIELDS(Component)
 public:
  virtual void Refresh() = 0;
  virtual std::string GetCountText() const { return {}; }
  virtual std::optional<ItemType> GetStatsType() const { return {}; }  // of what adds stats by being owned

 protected:
  static std::string ToGotText(int got, int all);
};

// The skin that is looked at: <SkinStage/>. Its page shows the figure.
class SkinStage : public Component {
  FIELDS(Component, figure, imgGrade, txtGrade, txtName, objStars, goStat, btStory)
 public:
  void Show(const ResourceItem& skin, const std::vector<SkinLine>& lines, std::function<void(int option)> reroll = {});

  Ref<UnitFigure> figure;
  Ref<AnimatedButton> btStory;

 private:
  Ref<Image> imgGrade;
  Ref<Label> txtGrade, txtName;
  Ref<StarRow> objStars;
  Ref<Node> goStat;
};

// Fills a <SkinStat/>, or copies of one. With `reroll` the sub-options have a button.
void ShowSkinLine(Node& row, const SkinLine& line);
void ShowSkinLines(Node& sample, const std::vector<SkinLine>& lines, std::function<void(int option)> reroll = {});

// "All" and these grades. Gives the one that is chosen, 0 for all.
int OfferGrades(CustomDropdown& dropdown, const std::vector<int>& grades);

// Wears a character, a title or damage numbers, or takes them off.
void RequestLook(Component* asker, int dataID, bool isPutOn, AskOptions options = {});

// The row that a link names; null for one of another type.
const ResourceItem* RowOfLink(const std::vector<std::string>& tokens, ItemType type);

// As the others in the room see the player.
const network::TPlayerPublic& GetShownPlayer();

#pragma once
// A player in short: portrait, level, name, rank points and the weapons in use.
//   <Panel_Deck name="Deck"/>        panelDeck->Refresh(&player);
#include "engine/frame/Tween.h"
#include "items/cells/Cell_Card.h"
#include "net/messages/Names.h"

class Panel_Deck : public Component {
  FIELDS(Component, cards, imgHeroIcon, imgHeroPortraitIcon, imgHeroPortraitIcon2, imgHeroThumbIcon, txtLevel,
         panelName, txtName, txtRankEXP)
 public:
  // Null for nobody. With `showGameResult` the points count on to what the match has made of them.
  void Refresh(const network::TPlayer* player, bool showUpgradeDeck = true, bool showGameResult = false);

  static int RankEXPAfter(int rankEXP, int gotEXP);  // who has reached 100 stays there

 private:
  void ShowRankEXP(int from, int to);

  std::vector<Ref<Cell_Card>> cards;
  Maybe<Image> imgHeroIcon, imgHeroPortraitIcon, imgHeroPortraitIcon2, imgHeroThumbIcon;
  Maybe<Label> txtLevel, txtName, txtRankEXP;
  Maybe<Node> panelName;
  Tween counting;
};

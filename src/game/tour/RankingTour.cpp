#include "game/tour/Tour.h"

SAMPLE(Popup_RankRewardInfo) { OpenLink("Popup_RankRewardInfo:2600003"); }

ROAD(Boards) {
  TapOn("Hud/~Ranking");
  Sees("Rows/Cell_Ranking");
  TakePicture("board-power");
  TapOn("Boards/~This week");
  TakePicture("board-week");
  TapOn("Popup_Ranking/RewardInfo");
  TakePicture("board-rewards");
  PressBack();
  TapOn("Boards/~Tower");
  TakePicture("board-tower");
  TapOn("Rows/Cell_Ranking");
  Sees("Popup_PlayerInfo");
  for (auto [board, name] : {std::pair("2000001", "board-swiftest"), {"104", "board-boss"}}) {
    CloseScreens();
    OpenLink(std::string("Popup_Ranking:") + board);
    TakePicture(name);
  }
}

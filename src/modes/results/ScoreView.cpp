#include "modes/results/ScoreView.h"

#include "core/Localization.h"
#include "core/NumberTexts.h"
#include "data/ResourceMap.h"
#include "net/messages/players.pb.h"
#include "rules/RoomKinds.h"

bool ScoreView::HasList(int64_t totalDamage) const {
  if (!RoomKindOf(map.type).listsPlayers || map.ContainsTag(Tag::GAME_RESULT_INVISIBLE_DAMAGES)) return false;
  return totalDamage > 0 || map.ContainsTag(Tag::GAME_RESULT_SHOW_KILL_COUNT) ||
         map.ContainsTag(Tag::GAME_RESULT_SHOW_SCORE);
}

std::string ScoreView::Title() const {
  if (map.ContainsTag(Tag::GAME_RESULT_SHOW_SCORE)) return L("Popup_GameResult_Scores");
  if (map.ContainsTag(Tag::GAME_RESULT_SHOW_KILL_COUNT)) return L("Popup_GameResult_Kills");
  if (map.ContainsTag(Tag::GAME_RESULT_DAMAGE_RATIO)) return L("Popup_GameResult_Coop_Contribution");
  return L("Popup_GameResult_Coop_TotalDamage");
}

std::string ScoreView::TextOf(const network::TPlayerGame& game) const {
  if (map.ContainsTag(Tag::GAME_RESULT_SHOW_SCORE)) return L("Popup_GameResult_Coop_Score", game.score());
  if (map.ContainsTag(Tag::GAME_RESULT_SHOW_KILL_COUNT)) return L("Popup_GameResult_Coop_KillCount", game.kills());
  if (!map.ContainsTag(Tag::GAME_RESULT_DAMAGE_TEXT)) return "";
  return Utility::ToUnitString(double(game.damage()) * double(map.damageDivider));
}

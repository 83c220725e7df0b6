/*
 * Shows a player's name, level, portraits, weapons and rank points, with an empty form for a null
 * player. Refresh writes everything at once; after a game it also starts ShowRankEXP, which counts
 * from the old points to those of RankEXPAfter. The animation is kept in counting so that the next
 * Refresh can stop it.
 */
#include "items/cells/Panel_Deck.h"

#include "core/NumberTexts.h"
#include "data/ResourceItem.h"
#include "net/messages/players.pb.h"

REGISTER(Panel_Deck)

int Panel_Deck::RankEXPAfter(int rankEXP, int gotEXP) {
  constexpr int safe = 100;
  // A loss never takes a player who has reached 100 below it: 130 less 50 gives 100, while 80 less
  // 90 gives 0. The 64-bit sum cannot overflow before it is clamped.
  return int(std::clamp<int64_t>(int64_t(rankEXP) + gotEXP, rankEXP < safe ? 0 : safe, INT_MAX));
}

void Panel_Deck::Refresh(const network::TPlayer* player, bool showUpgradeDeck, bool showGameResult) {
  const network::TPlayer& shown = player ? *player : network::TPlayer::default_instance();
  panelName->SetActive(player);
  txtName->SetLiteralText(shown.public_().name());
  txtLevel->SetText(player ? std::to_string(shown.public_().level()) : "");

  const ResourceItem* avatar = shown.public_().has_avatar() ? GetData(shown.public_().avatar()) : nullptr;
  imgHeroIcon->SetPicture(avatar ? avatar->sprite.Get() : nullptr);
  for (auto& portrait : {imgHeroPortraitIcon, imgHeroPortraitIcon2})
    portrait->SetPicture(avatar ? avatar->spritePortrait.Get() : nullptr);
  imgHeroThumbIcon->SetPicture(avatar ? avatar->spriteThumb.Get() : nullptr);

  ItemList weapons = ToPointers(shown.game().equip_items());
  for (int i = 0; i < int(cards.size()); i++) {
    // Without a player the cards stay visible.
    cards[size_t(i)]->node->SetActive(!player || (showUpgradeDeck && !weapons.empty()));
    cards[size_t(i)]->Refresh(Utility::GetSafe(weapons, i), {});
  }

  // Stopped before the text is written, or a count still running would write over the new player's
  // points.
  counting.Stop();
  int rankEXP = shown.public_().rank_exp();
  txtRankEXP->SetText(player ? Utility::ToMoneyNum(rankEXP) : "");
  if (player && showGameResult) ShowRankEXP(rankEXP, RankEXPAfter(rankEXP, shown.game().got_exp()));
}

void Panel_Deck::ShowRankEXP(int from, int to) {
  counting = Animate(this, 0, 1, 1, [=, this](float way) {
    // Works in double, so the difference cannot overflow an int: halfway from 100 to 130 is 115.
    txtRankEXP->SetText(Utility::ToMoneyNum(int64_t(from + (double(to) - from) * way)));
  });
  counting.SetEase(Ease::InOutCirc);
}

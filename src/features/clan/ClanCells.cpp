/*
 * Fills the rows that show a clan or one of its members, and holds small helpers for bars, the
 * language selector, rankings and a tooltip. A TClan is shown directly, while a TClanStub is first
 * turned into one and has its member count written afterwards. RefreshPlayer and RefreshClan look
 * up the row inside a holder node and pass it the data. Handlers for clicks carry their own
 * copies, so they do not depend on the record that filled the row.
 */
#include "features/clan/ClanCells.h"

#include "core/NumberTexts.h"
#include "data/Localizer.h"
#include "data/ResourceItem.h"
#include "engine/elements/Surface.h"
#include "features/ranking/Rankings.h"
#include "features/social/players/Players.h"
#include "items/ClanEmblem.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/clans.pb.h"
#include "ui/OpenScreen.h"
#include "ui/texts/GameTexts.h"

REGISTER(Cell_Clan)
REGISTER(Cell_Clan_Member)

void Cell_Clan::Initialize(const network::TClan& clan, int powerCount, bool isShowOnlineMembers) {
  const ResourceItem* emblem = GetClanEmblem(clan.emblem_id());
  // An unknown emblem clears the picture, so a row used again does not keep the one before.
  imgEmblem->SetPicture(emblem ? emblem->sprite.Get() : nullptr);
  txtName->SetLiteralText(clan.name());
  txtMaster->SetLiteralText(clan.master());
  txtMinLevel->SetText(L("MinLevel_F", clan.min_level()));
  txtMinPower->SetText(L("Above_F", Utility::ToUnitString(clan.min_power(), 1)));
  // A record may come with players but a total of 0. Then the first player's power is shown: total
  // 0 and a first player of 5000 give 5000. With no players either, it shows 0.
  const bool hasOnlyMembers = clan.total_power() == 0 && !clan.players().empty();
  const float power = hasOnlyMembers ? clan.players(0).details().power() : clan.total_power();
  SetTextPower(power, powerCount);
  txtLevel->SetText(L("Popup_Clan_Level", clan.level()));
  SetTextMembers(clan.players_size(), clan.max_players(), isShowOnlineMembers, clan.online_players());
  // The id is taken by value because `clan` may be the temporary made from a stub. The button and
  // btRank are optional, unlike the texts above.
  if (auto* button = node->Get<AnimatedButton>()) {
    button->SetOnClick(this, [id = clan.id()] { OpenScreen("Popup_ClanInfo:" + std::to_string(id)); });
  }
  if (btRank) btRank->SetOnClick(this, [] { ShowClanRankings(); });
}

void Cell_Clan::Initialize(const network::TClanStub& stub, int powerCount, bool isShowOnlineMembers) {
  Initialize(ToClan(stub), powerCount, isShowOnlineMembers);
  // The call before counted the players listed in the record, whereas the stub brings their number
  // itself, so the text is written a second time. The online count passed on is 0.
  SetTextMembers(stub.players(), stub.max_players(), isShowOnlineMembers, 0);
}

void Cell_Clan::SetTextPower(float power, int powerCount) {
  txtPower->SetLiteralText(Utility::ToUnitString(power, powerCount));
}

void Cell_Clan::SetTextMembers(int count, int maxCount, bool isOnline, int onlineCount) {
  constexpr const char* onlineKey = "  <color=#90FF00>Online";
  std::string text = Utility::SFormat("{0}/{1}", count, maxCount);
  // The colour tag opened in `onlineKey` is closed by the second piece, so change both together.
  // With 12 of 30 members and 4 online, "12/30" is followed by the coloured online part ending in
  // " : 4".
  if (isOnline) text += L(onlineKey) + Utility::SFormat(" : {0}</color>", onlineCount);
  txtMembers->SetText(text);
}

Cell_Clan_Member& Cell_Clan_Member::Initialize(const network::TPlayer* player, bool isMyClan,
                                               const MemberOptions& options) {
  // A null player hides the row and leaves its old content untouched, so callers may pass null for
  // rows left over.
  node->SetActive(player);
  if (!player) return *this;
  const network::TPlayerPublic& known = player->public_();
  cellPlayer->Refresh(known);
  txtPower->SetLiteralText(Utility::ToUnitString(player->details().power()));
  txtOnline->SetText(Utility::GetPlayerOnlineText(known, known.online() ? "#70F282" : ""));
  txtContribution->SetLiteralText(Utility::ToMoneyNum(options.contribution));
  goPremium->SetActive(options.showPremiumCell);
  // Premium wins when both options are set.
  node->Get<Surface>()->SetLook(options.showPremiumCell ? "premium" : options.isDarkCell ? "dark" : "rest");
  // The whole player is copied, as the click may come long after the list that `player` points
  // into has changed.
  node->Get<AnimatedButton>()->SetOnClick(this, [isMyClan, member = *player] {
    ShowPlayerMenu(isMyClan ? PlayerMenuType::CLAN : PlayerMenuType::INFO, member);
  });
  return *this;
}

// The holder must contain the cell, since the result of the search is used unchecked. The same
// goes for RefreshClan.
void Clan::RefreshPlayer(Node& holder, const network::TPlayer& player, bool isMyClan) {
  holder.GetInChildren<Cell_Clan_Member>()->Initialize(&player, isMyClan);
}

void Clan::RefreshClan(Node& holder, const network::TClanStub& clan, int powerCount) {
  holder.GetInChildren<Cell_Clan>()->Initialize(clan, powerCount);
}

// The bar needs a child named "Label" for the text.
void ShowOnBar(Slider& bar, float share, std::string_view text) {
  bar.SetSilently(share);
  bar.node->Find<Label>("Label")->SetText(text);
}

// 30 of 120 gives a share of 0.25 and the text "30/120". A target of 0 gives an empty bar instead
// of a division by zero. A share above 1 is passed on uncapped.
void ShowOnBar(Slider& bar, int64_t reached, int64_t target) {
  ShowOnBar(bar, target > 0 ? float(reached) / float(target) : 0, Utility::SFormat("{0}/{1}", reached, target));
}

// The selector has one option more than the returned list, as "none" stands in front. Option 0 is
// therefore no language, and option 3 belongs to languages[2]; callers must shift by one.
std::vector<std::string> FillLanguages(CustomDropdown& selector) {
  std::vector<std::string> languages = Localizer::Get().GetList("ChannelLanguage");
  std::vector<CustomDropdown::Option> options{{L("ChannelLanguage_None")}};
  for (const std::string& language : languages) options.push_back({language});
  selector.SetOptions(std::move(options));
  return languages;
}

void ShowClanRankings() { ShowRankings({.tag = Tag::RANKING_GROUP_CLAN}); }

void ExplainWishLevel(const network::TClan& clan) {
  Popup_ItemTooltip::Show(L("Popup_Clan_WishLevel", clan.wish_level()), L("Popup_Clan_WishLevel_Desc"));
}

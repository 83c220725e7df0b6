// The account's own settings, and what players learn about each other.
#include <algorithm>

#include "core/Clock.h"
#include "core/RankingIDs.h"
#include "net/messages/account.pb.h"
#include "net/messages/social.pb.h"
#include "server/Handlers.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/Words.h"
#include "server/accounts.pb.h"
#include "server/model/Scores.h"

namespace {

network::AgreeTerms::Result AgreeTerms(WorldPlayer& me, const network::AgreeTerms&) {
  me.Me().Player().mutable_public_()->set_agreed_terms_at(uint32_t(Utility::GetSystemTime()));
  return {};
}

// Each setting has three values: 0 is skipped, 2 switches it on and anything else, such as 1,
// switches it off. So a request can change one setting and leave the others alone.
void UpdateSettings(WorldPlayer& me, const network::UpdatePlayerSettings& request) {
  constexpr int on = 2;  // 0 leaves it as it is
  auto& known = *me.Me().Player().mutable_public_();
  if (request.push_enabled()) known.set_push_enabled(request.push_enabled() == on);
  if (request.allow_invite()) known.set_allow_invite(request.allow_invite() == on);
  if (request.allow_follow()) known.set_allow_follow(request.allow_follow() == on);
}

// The reply is empty and has no record of its own.
network::ChangeIntroduction ChangeIntroduction(WorldPlayer& me, const network::ChangeIntroduction& request) {
  me.Me().Player().mutable_details()->set_introduction(request.text());
  return {};
}

network::ConnectSocial::Result ConnectSocial(WorldPlayer& me, const network::ConnectSocial& request) {
  // An empty id is refused before the accounts are asked to link anything to it.
  if (request.sns_id().empty()) throw Refusal{StatusCode::BAD_REQUEST};
  // False means that the id already belongs to somebody, which the client learns as a refusal.
  const bool isFree = me.servers.accounts.Relink(me.Me(), request.sns_id(), me.device);
  if (!isFree) throw Refusal{StatusCode::ALREADY_CONNECTED_SNS_ID_F};
  return {};
}

network::DeletePlayer::Result DeletePlayer(WorldPlayer& me, const network::DeletePlayer&) {
  me.servers.accounts.Delete(me.Me());
  return {};
}

// The two lists belong together by index: the first chain id goes with the first sns id. If one is
// longer, its surplus gets no answer.
network::GetPlayerName::Result GetNames(WorldPlayer& me, const network::GetPlayerName& request) {
  network::GetPlayerName::Result result;
  result.set_status(StatusCode::SUCCESS);
  result.set_message("");
  for (int i = 0; i < std::min(request.chain_ids_size(), request.sns_ids_size()); i++) {
    Account* account = me.servers.accounts.Find(request.sns_ids(i), request.chain_ids(i));
    // An unknown player gets an empty name instead of being left out, so that each name stays at
    // the index of its question.
    result.add_names(account ? account->Player().public_().name() : "");
  }
  return result;
}

network::GetPlayerInfo::Result GetPlayerInfo(WorldPlayer& me, const network::GetPlayerInfo& request) {
  // The name is used only when the player id is 0.
  Account* account = request.player_id() ? me.servers.accounts.Find(request.player_id())
                                         : me.servers.accounts.FindByName(request.player_name());
  if (!account) throw Refusal{StatusCode::NOT_FOUND_USER};
  network::GetPlayerInfo::Result result;
  *result.mutable_player() = account->AsSeenByOthers();
  // Works on the reply's copy, for the one who asks; the owner's own introduction stays as
  // written.
  Translate(me.Me(), *result.mutable_player()->mutable_details()->mutable_introduction());
  // The places are looked up for each request and must be filled in after the player is copied,
  // since that assignment replaces the whole message.
  result.mutable_player()->mutable_details()->set_power_rank(PlaceOf(*account, RankingIDs::PLAYER_POWER));
  result.mutable_player()->mutable_details()->set_clan_rank(PlaceOf(*account, RankingIDs::CLAN_RAID_1));
  result.mutable_player()->mutable_details()->set_rank_point_rank(PlaceOf(*account, RankingIDs::RANK_HONOR));
  // The points themselves, where the line before gives the place they earn.
  result.mutable_player()->mutable_details()->set_rank_point(account->Player().public_().rank_point());
  return result;
}

const Handlers handlers{AgreeTerms,   UpdateSettings, ChangeIntroduction, ConnectSocial,
                        DeletePlayer, GetNames,       GetPlayerInfo};

}  // namespace

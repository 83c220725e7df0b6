// Four players befriend, block, found, join, lead, leave and are gone, all at the same moment: whatever crosses, both
// sides know the same, and each clan has one who leads it.
#include <set>

#include "WorldFixture.h"
#include "core/ItemIDs.h"
#include "core/Random.h"
#include "net/messages/clans.pb.h"
#include "net/messages/social.pb.h"
#include "server/accounts.pb.h"
#include "server/world/clan/Clans.h"
#include "server/world/social/acquaintances.pb.h"

using namespace network;

namespace {

// The table of the test defines this item as a clan emblem, and founding a clan names it as the
// logo.
constexpr int emblem = 8;

struct Crossing : WorldFixture {
  using IDs = google::protobuf::RepeatedField<int64_t>;
  struct Guest {
    Account* account;
    std::unique_ptr<Visitor> line;
    GetFriends::Result lists;  // as the client knows them

    int64_t ID() const { return account->Player().id(); }
  };

  // Gives the guest a new line and a new account. The number in the name only rises, so who comes
  // after a deletion never takes up an earlier account, and the friend lists start empty like
  // those of a fresh client.
  void Come(Guest& one) {
    one.line = std::make_unique<Visitor>(*servers, servers->options.worldPort);
    const std::string name = fmt::format("Guest {}", ++comers);
    const auto login = one.line->Ask<LoginResult>(Make<Login>(fmt::format("sns_id: '{}'", name)));
    one.line->Ask<Signup::Result>(Make<Signup>(fmt::format("name: '{}'", name)));
    one.account = servers->accounts.Find(login.player().id());
    one.lists = {};
  }
  void Listen(Guest& one) {
    // Each answer with friend lists goes into the same record, and the handler goes on listening,
    // so that what is compared later is the latest news and not the first.
    auto hear = [&](const Packet& packet) {
      if (packet.type() == Packet::GetFriendsResult) Utility::Read(packet, one.lists);
      return false;
    };
    one.line->Next(hear, 0.02);
    if (TItem* rest = one.account->FindItemByDataID(ItemIDs::CLAN_CONST)) rest->set_count(0);  // before the next clan
  }

  // Exactly once: an id entered twice is as wrong as one that is missing.
  static bool Has(const IDs& ids, int64_t id) { return std::ranges::count(ids, id) == 1; }
  std::string WrongBetweenPlayers() {
    // Each row pairs a list of one player with the list in which the other must appear. Friendship
    // mirrors itself, while a follower on one side is a following on the other.
    static constexpr struct {
      const IDs& (TAcquaintances::*mine)() const;
      const IDs& (TAcquaintances::*theirs)() const;
    } sides[] = {{&TAcquaintances::friends, &TAcquaintances::friends},
                 {&TAcquaintances::followers, &TAcquaintances::followings},
                 {&TAcquaintances::followings, &TAcquaintances::followers}};
    for (const Guest& one : guests) {
      const auto& known = one.account->Kept<TAcquaintances>();
      for (auto [mine, theirs] : sides) {
        // For each known id three things must hold: the player still exists, the matching list
        // names this one in return, and the id is not blocked at the same time.
        for (int64_t id : (known.*mine)()) {
          auto other = std::ranges::find(guests, id, &Guest::ID);
          if (other == guests.end()) return "somebody who is gone is known";
          if (!Has((other->account->Kept<TAcquaintances>().*theirs)(), one.ID())) return "only one side knows";
          if (Has(known.blocked(), id)) return "who is blocked is known";
        }
      }
      // The client's view is compared by number only; who the friends are is checked on the
      // server's lists above.
      if (one.lists.friends_size() != known.friends_size()) return "the client knows other friends";
    }
    return "";
  }
  std::string WrongInClans() {
    // Catches a member who still carries the id of a clan that has been destroyed.
    for (const Guest& one : guests) {
      if (ClanIDOf(*one.account) && !ClanOf(*one.account)) return "a member of no clan";
    }
    for (const KeptClan& clan : AllClans(servers->accounts)) {
      const std::vector<Account*> members = MembersOf(servers->accounts, clan);
      // None and two are both wrong: a master who leaves as the lead is handed over could cause
      // either.
      if (std::ranges::count(members, int(ClanRole::MASTER), [](Account* one) { return RoleOf(*one); }) != 1)
        return "not one master";
      if (std::ssize(members) > SeatsOf(clan)) return "too many members";
      for (auto& request : clan.requests()) {
        // A request must end when its asker is deleted or has found a clan elsewhere, or it could
        // later be allowed for nobody.
        auto asker = std::ranges::find(guests, request.player_id(), &Guest::ID);
        if (asker == guests.end() || ClanOf(*asker->account)) return "a request of nobody who could join";
      }
    }
    return "";
  }

  std::vector<Guest> guests{4};
  int comers = 0;
};

TEST_F(Crossing, WhateverHappensAtOnceBothSidesKnowTheSame) {
  // The limits are below what four players could reach: a clan seats three of them, and each may
  // have two friends out of three others. So full clans and full lists come up often.
  StartWithTables({{"Items", fmt::format(R"(<Item ID="{}" Type="CLAN_EMBLEM"/> <Item ID="{}" Param1="0"/>)", emblem,
                                         int(ItemIDs::CLAN_CONST))},
                   {"GameData", R"(<Int Key="ClanSeats">3</Int> <Int Key="MaxFriends">2</Int>)"}});
  for (Guest& one : guests) Come(one);
  SeededRandom luck(1);
  auto anyClan = [&] {
    auto& clans = AllClans(servers->accounts);
    // With no clan there the id is 0, and the request is sent all the same.
    return clans.empty() ? 0 : clans[luck.Next(clans.size())].record().id();
  };
  // One deed is drawn evenly, so adding a friend and joining a clan, listed twice, come up twice
  // as often. Otherwise the deeds that undo things would keep friendships and clans rare.
  const std::function<void(Visitor&, int64_t)> deeds[] = {
      [&](Visitor& me, int64_t id) { me.Send(Make<AddFriend>(fmt::format("player_id: {}", id))); },
      [&](Visitor& me, int64_t id) { me.Send(Make<AddFriend>(fmt::format("player_id: {}", id))); },
      [&](Visitor& me, int64_t id) { me.Send(Make<RemoveFriend>(fmt::format("player_id: {}", id))); },
      [&](Visitor& me, int64_t id) {
        // Two times out of three this lifts a block, so that blocks do not pile up until nobody
        // can befriend anybody.
        me.Send(Make<BanPlayer>(fmt::format("player_id: {} unban: {}", id, luck.Next(3) > 0)));
      },
      [&](Visitor& me, int64_t) {
        // With three names for all clans, two guests often want the same one, also in the same
        // moment.
        me.Send(Make<CreateClan>(
            fmt::format("name: 'Clan {}' clan_logo_id: {} join_type: {}", luck.Next(3), emblem, luck.Next(2))));
      },
      [&](Visitor& me, int64_t) { me.Send(Make<JoinClan>(fmt::format("id: {}", anyClan()))); },
      [&](Visitor& me, int64_t) { me.Send(Make<JoinClan>(fmt::format("id: {}", anyClan()))); },
      [&](Visitor& me, int64_t) { me.Send(Make<DeleteClanJoinRequests>(fmt::format("clan_id: {}", anyClan()))); },
      [&](Visitor& me, int64_t id) {
        me.Send(Make<AllowJoinRequest>(fmt::format("player_id: {} allow: {}", id, luck.Next(3) > 0)));
      },
      [&](Visitor& me, int64_t id) { me.Send(Make<SetClanRole>(fmt::format("player_id: {} role: 1", id))); },
      [&](Visitor& me, int64_t id) { me.Send(Make<KickClanPlayer>(fmt::format("player_id: {}", id))); },
      [](Visitor& me, int64_t) { me.Send(GiveClan()); },
      [](Visitor& me, int64_t) { me.Send(LeaveClan()); },
      [](Visitor& me, int64_t) { me.Send(DestroyClan()); },
  };
  std::set<size_t> clanSizes;
  for (int step = 0; step < 500; step++) {
    // Three deeds go out without waiting for an answer, possibly by the same guest or aimed at
    // oneself, and only then is anything read.
    for (int i = 0; i < 3; i++) {
      const Guest &me = guests[size_t(luck.Next(4))], &other = guests[size_t(luck.Next(4))];
      deeds[luck.Next(std::size(deeds))](*me.line, other.ID());
      me.line->Send(GetFriends());  // as clients do after a change of their own
    }
    for (Guest& one : guests) Listen(one);
    if (luck.Next(20) == 0) {
      Guest& gone = guests[size_t(luck.Next(4))];
      // Waits until the deletion is answered, so that the deeds which follow surely come from a
      // player who no longer exists. None of them may leave a trace with the others.
      gone.line->Ask<DeletePlayer::Result>(DeletePlayer());
      for (auto& deed : deeds) deed(*gone.line, guests[size_t(luck.Next(4))].ID());  // it talks on
      Listen(gone);
      Come(gone);
      // The others listen once more, because the deletion may have changed their friend lists
      // after they last read them.
      for (Guest& one : guests) Listen(one);
    }
    // Both checks return an empty text when all is right, so joining them leaves the text of
    // whichever failed.
    ASSERT_EQ(WrongBetweenPlayers() + WrongInClans(), "") << "step " << step;
    for (const KeptClan& clan : AllClans(servers->accounts))
      clanSizes.insert(MembersOf(servers->accounts, clan).size());
    AdvanceClock(3);
  }
  // Shows that the random deeds have really led to clans of one, two and three members, and that
  // no step ended with an empty or overfull one.
  EXPECT_EQ(clanSizes, std::set<size_t>({1, 2, 3}));
}

}  // namespace

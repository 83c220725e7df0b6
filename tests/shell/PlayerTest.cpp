#include <gmock/gmock.h>

#include "ShellTest.h"
#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "data/ResourceManager.h"
#include "net/messages/clans.pb.h"
#include "net/messages/progress.pb.h"
#include "net/records/Parameters.h"
#include "platform/PlatformManager.h"

using testing::ElementsAre;

namespace {

struct PlayerTest : ShellTest {
  static void SetUpTestSuite() {
    LoadTables({{"Items", R"(
        <Item ID="10"><Type>WEAPON</Type><Tag>WEAPON_MASTER</Tag><Grade>1</Grade></Item>
        <Item ID="20"><Type>MATERIAL</Type><Tag>INVENTORY_ITEM</Tag><ClientMaterialGroupID>7</ClientMaterialGroupID></Item>
        <Item ID="21"><Type>MATERIAL</Type><Tag>INVENTORY_ITEM</Tag></Item>
        <Item ID="30"><Type>PET</Type></Item>
        <Item ID="40"><Type>TICKET</Type></Item>
        <Item ID="50"><Type>RING</Type><InventoryIndex>2</InventoryIndex></Item>
        <Item ID="70"><Type>BONUS</Type><Tag>AD_FREE</Tag></Item>
        <Item ID="-25"><Type>SYSTEM</Type></Item>)"},
                {"GameData", R"(<LongArray Key="EXPs">100,200,400,800</LongArray>)"}});
  }
};

network::TItem InSlot(network::TItem item, int slot) {
  item.set_slot(slot);
  return item;
}
network::TItem WithOrb(network::TItem item, int64_t orb) {
  network::TItem* set = item.mutable_option()->add_orbs();
  set->set_id(orb);
  set->set_data_id(orb > 0 ? 60 : 0);
  return item;
}

network::LoginResult LoginWith(const std::vector<network::TItem>& items) {
  network::LoginResult login;
  login.mutable_player()->set_id(5);
  for (auto& item : items) *login.mutable_player()->mutable_private_bag()->add_items() = item;
  return login;
}
void PushItems(const std::vector<network::TItem>& items) {
  network::CashItemUpdated push;
  for (auto& item : items) *push.add_items() = item;
  ShellTest::Push(push);
}

std::vector<int64_t> IDs(const ItemList& items) {
  std::vector<int64_t> ids;
  for (auto& item : items) ids.push_back(item->id());
  return ids;
}

// Everything that look-ups answer with.
struct Known {
  std::vector<std::vector<int64_t>> lists;
  std::map<int, int64_t> slots;
  std::map<int, int> levels;
  bool operator==(const Known&) const = default;

  explicit Known(const MyPlayer& player) {
    for (ItemType type : {ItemType::WEAPON, ItemType::MATERIAL, ItemType::PET, ItemType::RING}) {
      lists.push_back(IDs(player.GetItemsByType(type)));
    }
    lists.push_back(IDs(player.GetItemsByTag(Tag::INVENTORY_ITEM)));
    lists.push_back(IDs(player.GetItemsByClientMaterialGroupID(7)));
    lists.push_back(IDs(player.Items()));
    for (int tab : {1, 2}) {
      for (auto& [slot, item] : player.GetItemsByInventory(tab)) slots[tab * 100 + slot] = item->id();
    }
    for (int dataID : {10, 20, 21, 30, 40, 50}) levels[dataID] = player.GetOrCreateItem(dataID)->level();
    for (int orb : {901, 902}) levels[orb] = player.registeredOrbs.contains(orb);
  }
};
void PrintTo(const Known& known, std::ostream* out) {
  *out << testing::PrintToString(known.lists) << testing::PrintToString(known.slots)
       << testing::PrintToString(known.levels);
}

}  // namespace

TEST_F(PlayerTest, FindsAfterPushesWhatItWouldFindAfterANewLogin) {
  network::TItem weapon = Item(1, 10), risen = weapon;
  risen.set_level(4);
  using Items = std::vector<network::TItem>;
  struct Case {
    const char* what;
    std::vector<Items> pushes;
    Items owned;
  };
  const Items before{weapon, InSlot(Item(2, 20), 3), InSlot(Item(3, 21), 5), WithOrb(Item(4, 50), 901)};
  Case cases[] = {
      {"nothing", {}, before},
      {"a new thing and a higher level", {{Item(5, 30), risen}}, {risen, before[1], before[2], before[3], Item(5, 30)}},
      {"two things change places, one push after the other",
       {{InSlot(Item(2, 20), 5)}, {InSlot(Item(3, 21), 3)}},
       {weapon, InSlot(Item(2, 20), 5), InSlot(Item(3, 21), 3), before[3]}},
      {"one is taken out of the bag", {{Item(2, 20)}}, {weapon, Item(2, 20), before[2], before[3]}},
      {"one becomes another thing", {{Item(1, 30)}}, {Item(1, 30), before[1], before[2], before[3]}},
      {"an orb goes to another ring, which has it before the first one has lost it",
       {{WithOrb(Item(6, 50), 901)}, {WithOrb(Item(4, 50), 0)}},
       {weapon, before[1], before[2], WithOrb(Item(4, 50), 0), WithOrb(Item(6, 50), 901)}},
      {"an orb is taken out", {{WithOrb(Item(4, 50), 0)}}, {weapon, before[1], before[2], WithOrb(Item(4, 50), 0)}},
  };
  for (auto& [what, pushes, owned] : cases) {
    MyPlayer& player = Login(LoginWith(before));
    for (auto& items : pushes) PushItems(items);
    Known pushed(player);
    EXPECT_EQ(pushed, Known(Login(LoginWith(owned)))) << what;
  }
}

TEST_F(PlayerTest, KeepsWhatAPushLeavesOut) {
  network::LoginResult login = LoginWith({Item(1, 10)});
  login.mutable_player()->mutable_public_()->set_name("Wick");
  MyPlayer& player = Login(login);
  network::PlayerUpdated push;
  push.mutable_player()->set_id(5);
  push.mutable_player()->mutable_private_()->set_cash_money(7);
  Push(push);
  EXPECT_EQ(std::pair(player.Name(), player.CashMoney()), std::pair(std::string("Wick"), int64_t(7)));
  EXPECT_TRUE(player.HasItem(10));
}

TEST_F(PlayerTest, HasWhatLiesInTheBagAndIsNotOver) {
  network::TItem ticket = Item(2, 40), old = Item(3, 30);
  ticket.set_param3(2);
  old.set_until_at(uint32_t(worldClock.ServerTime()) - 1);
  MyPlayer& player = Login(LoginWith({Item(1, 20), ticket, old, Item(4, -1, 77)}));
  EXPECT_FALSE(player.HasItem(20));  // in no slot
  EXPECT_TRUE(player.GetItem(1));
  EXPECT_EQ(player.GetItemCount(40), 3);
  EXPECT_EQ(player.GetItemCount(30), 0);
  EXPECT_TRUE(player.GetItemByDataID(30, {.checkUntilAt = false}));
  EXPECT_EQ(player.GetItemCount(ItemIDs::COIN), 0);  // money is not in the bag
  EXPECT_EQ(player.GetOrCreateItem(999)->data_id(), 999);
  EXPECT_TRUE(player.GetItemsByType(ItemType::BOOTS).empty());
}

TEST_F(PlayerTest, SeesAdvertsAgainOnceWhatSparedThemHasRunOut) {
  Login(LoginWith({Item(1, 70)}));
  EXPECT_TRUE(platformHooks.ownsAdFree());
  PushItems({Item(1, 70, 0)});
  EXPECT_FALSE(platformHooks.ownsAdFree());
}

TEST_F(PlayerTest, FindsTheStackThatIsLeft) {
  MyPlayer& player = Login(LoginWith({Item(1, 30, 5), Item(2, 30, 3)}));
  PushItems({Item(2, 30, 0)});
  EXPECT_EQ(player.GetItemCount(30), 5);
  EXPECT_EQ(Login(LoginWith({Item(1, 30, 5), Item(2, 30, 0)})).GetItemCount(30), 5);
}

TEST_F(PlayerTest, ReplacesRecords) {
  MyPlayer& player = Login(LoginWith({Item(1, 10, 3)}));
  ItemPtr shown = player.GetItem(1);
  auto record = player.TPlayer();
  PushItems({Item(1, 10, 4)});
  EXPECT_EQ(shown->count(), 3);
  EXPECT_EQ(player.GetItem(1)->count(), 4);
  EXPECT_EQ(events.back().args[1].Share<network::TItem>(), player.GetItem(1));

  network::PlayerPartUpdated part;
  part.mutable_player()->set_game_money(50);
  Push(part);
  EXPECT_EQ(record->private_().game_money(), 0);
  EXPECT_EQ(player.GetItemCount(ItemIDs::COIN), 50);
}

TEST_F(PlayerTest, TellsTheFieldOfWhatItWorksWith) {
  network::TItem level2 = Item(1, 10), broken = Item(4, 50), whole = Item(4, 50);
  level2.set_level(2);
  whole.mutable_option()->set_durability(1);
  broken.mutable_option()->set_durability(0);
  struct Case {
    const char* what;
    network::TItem item;
    int logins;
  };
  Case cases[] = {{"another count", Item(1, 10, 2), 0}, {"a level", level2, 1},       {"a new weapon", Item(8, 10), 1},
                  {"a new material", Item(9, 20), 0},   {"a ticket", Item(3, 40), 1}, {"a broken ring", broken, 1}};
  for (auto& [what, item, logins] : cases) {
    Login(LoginWith({Item(1, 10), Item(3, 40), whole}));
    PushItems({item});
    EXPECT_EQ(host.edgeLogins, logins) << what;
  }

  // While requests ask for it, the field waits; then it hears once of everything.
  MyPlayer& player = Login(LoginWith({Item(3, 40)}));
  player.SetSkipRefreshEdge(true);
  PushItems({Item(3, 40, 2), Item(8, 10)});
  EXPECT_EQ(host.edgeLogins, 0);
  player.SetSkipRefreshEdge(false);
  player.SetSkipRefreshEdge(false);
  EXPECT_EQ(host.edgeLogins, 1);
}

TEST_F(PlayerTest, CountsWhatWasGained) {
  network::LoginResult login;
  login.mutable_player()->mutable_public_()->set_level(1);
  login.mutable_player()->mutable_private_()->set_exp(60);
  MyPlayer& player = Login(login);
  TemporaryGotItems& gains = player.temporaryGotItems;
  auto gain = [](int exp) {
    network::PlayerPartUpdated push;
    push.mutable_player()->set_exp(exp);
    Push(push);
  };
  auto rise = [](int level, int exp) {
    network::PlayerUpdated push;
    push.mutable_player()->mutable_public_()->set_level(level);
    push.mutable_player()->mutable_private_()->set_exp(exp);
    Push(push);
  };
  gains.Clear(player.Private());
  EXPECT_EQ(gains.exp, 0);
  gain(90);
  EXPECT_EQ(gains.exp, 30);
  rise(3, 10);  // the rest of level 1, and level 2
  EXPECT_EQ(gains.exp, 40 + 200 + 10);
  EXPECT_EQ(gains.level, 2);
  EXPECT_EQ(Count(GameEventType::MY_PLAYER_LEVEL_UP), 1u);
  rise(3, 20);
  EXPECT_EQ(Count(GameEventType::MY_PLAYER_LEVEL_UP), 1u);
  rise(INT32_MIN, 0);
  EXPECT_LT(gains.level, 0);

  network::ShowGotItems got;
  got.set_show_popup(false);
  got.set_show_log(true);
  *got.add_items() = Item(0, 20, 5);
  *got.add_items() = Item(0, -25, 7);
  *got.add_items() = Item(0, 40, 2);
  ExtraTickets.Set(*got.mutable_items(2), 3);
  Push(got);
  got.set_show_popup(true);
  Push(got);
  EXPECT_EQ(gains.oniGem, 7);
  EXPECT_EQ(gains.gacha, (std::map<int, int64_t>{{20, 5}, {40, 2}}));
}

TEST_F(PlayerTest, TakesTheSingleRecordOfAPushBeforeItsList) {
  MyPlayer& player = Login();
  network::CashItemUpdated items;
  *items.mutable_item() = Item(1, 40, 5);
  *items.add_items() = Item(1, 40, 7);
  Push(items);
  EXPECT_EQ(player.GetItemCount(40), 7);

  network::AchievementUpdated goals;
  goals.mutable_achievement()->set_id(1);
  goals.add_achievements()->set_id(2);
  events.clear();
  Push(goals);
  ASSERT_EQ(Count(GameEventType::MY_ACHIEVEMENT_UPDATED), 2u);
  EXPECT_EQ(events.back().args[0].As<network::TAchievement>()->id(), 2);
}

TEST_F(PlayerTest, KnowsItsPets) {
  network::LoginResult login = LoginWith({Item(11, 30), Item(12, 30), Item(13, 30)});
  auto& all = *login.mutable_player()->mutable_public_();
  *all.add_support_pets() = Item(11, 30);
  *all.add_support_pets() = Item(0, 0);
  *all.add_combat_pets() = Item(12, 30);
  MyPlayer& player = Login(login);
  EXPECT_EQ(player.SpawnedSlot(12), 2);
  EXPECT_FALSE(player.IsSpawned(13));
  network::TItem fed = Item(12, 30);
  fed.mutable_option()->mutable_pet_option()->set_fullness(9);
  PushItems({fed});
  EXPECT_EQ(player.Public().combat_pets(0).option().pet_option().fullness(), 9);
}

#include "items/RewardRules.h"

#include "../shell/ShellTest.h"
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "items/CraftRules.h"
#include "rules/Items.h"

namespace {

struct RewardRulesTest : ShellTest {
  static void SetUpTestSuite() {
    LoadTables({{"Items", R"(
        <Item ID="-1"/> <Item ID="1"/> <Item ID="2" Type="TICKET"/>
        <Item ID="3" ParentID="3" InventoryIndex="2"><Tag>UNSTACKABLE_ITEM</Tag></Item>
        <Item ID="10">
          <AddItem ID="1" MinCount="5" MaxCount="10" ProbPercent="50"/> <AddItem ID="1" Count="3"/>
          <AddItem ID="-11" Count="30"/> <AddItem ID="-1" Count="5"/> <AddItem ID="2" Focus="true"/>
          <AddItemGroup ID="1"><AddItem ID="1" Count="2"/><AddItem ID="1" Count="3"/><AddItem ID="2" MinLevel="99"/></AddItemGroup>
        </Item>
        <Item ID="20"><MaterialItem ID="3" Level="3"/><MaterialItem ID="3" Level="5"/></Item>
        <Item ID="21"><MaterialItem ID="3" Level="5" Count="2"/></Item>
        <Item ID="22"><MaterialItem ID="2" Count="5"/></Item>
        <Item ID="26"><MaterialItem ID="2" Count="6"/></Item>
        <Item ID="23" CashPrice="10" Price="1000"/>
        <Item ID="24" Price="100"><MaterialItem ID="1" Count="3"/></Item>
        <Item ID="27" CashPrice="10"/> <Item ID="28"><MaterialItem ID="3" Level="5"/></Item>
        <Item ID="25"><Tag>CRAFT_ORB</Tag><MaterialItem ID="1" Count="3"/></Item>)"}});
  }

  void LoginWithMaterials() {
    network::LoginResult login;
    login.mutable_player()->mutable_private_()->set_game_money(250);
    login.mutable_player()->mutable_private_()->set_cash_money(25);
    auto add = [&](network::TItem item) -> network::TItem& {
      item.set_slot(int(item.id()));
      return *login.mutable_player()->mutable_private_bag()->add_items() = item;
    };
    add(Item(1, 1, 10));
    add(Item(2, 2, 2)).set_param3(3);
    add(Item(3, 3)).set_level(4);
    add(Item(4, 3)).set_level(6);
    Login(login);
  }
};

TEST_F(RewardRulesTest, PromisesAreSummedByItem) {
  const ResourceItem& box = *ResourceItem::Get(10);
  EXPECT_EQ(Utility::GetAddItems(box.addItems.Values(), false),
            (AmountRanges{{1, {3, 13}}, {ItemIDs::COIN, {3'000'000'005, 3'000'000'005}}}));
  EXPECT_EQ(Utility::GetAddItems(box.addItems.Values(), true), (AmountRanges{{2, {1, 1}}}));

  Login();
  AddItemTemplates templates;
  Utility::Combine(templates, box.addItemGroups[0]);
  ASSERT_EQ(templates.size(), 1u);
  EXPECT_EQ(templates[0].count, 5);
}

TEST_F(RewardRulesTest, ShrinkMergesOnlyWhatStacks) {
  network::TItem expired = Item(0, 2);
  expired.set_until_at(5);
  ItemList items = ToPointers(
      std::vector{Item(0, 1, INT_MAX), Item(1, 3), expired, Item(0, 999), Item(0, 1, 3), Item(2, 3), Item(0, 2, 0)});
  auto withExtra = std::make_shared<network::TItem>(*items[4]);
  withExtra->set_param3(5);
  items[4] = withExtra;
  Utility::Shrink(items);
  EXPECT_EQ(items[0]->param3(), 5) << "extra ones too";
  std::vector<std::pair<int, int64_t>> left;
  for (const ItemPtr& item : items) left.emplace_back(item->data_id(), GetItemCount(*item));
  EXPECT_EQ(left, (decltype(left){{1, INT_MAX + 3LL}, {3, 1}, {3, 1}}));
}

TEST_F(RewardRulesTest, CraftsSayWhatIsMissing) {
  LoginWithMaterials();
  using enum BlockCraftReason;
  struct {
    int recipe, count;
    BlockCraftReason reason;
    int registered = -1;
  } cases[] = {
      {999, 1, NULL_ITEM},
      {20, 1, NONE},
      {20, 1, NONE, 1},
      {20, 1, NOT_ENOUGH_MATERIAL, 0},
      {20, 2, NOT_ENOUGH_MATERIAL},
      {21, 1, NOT_ENOUGH_MATERIAL},
      {22, 1, NONE},
      {26, 1, NOT_ENOUGH_MATERIAL},
      {23, 2, NONE},
      {23, 3, NOT_ENOUGH_CASH},
      {24, 3, NOT_ENOUGH_GAME_MONEY},
      {24, 4, NOT_ENOUGH_MATERIAL},
      {25, 1, NOT_ENOUGH_MATERIAL},
      {25, 1, NONE, 3},
  };
  for (auto& [id, count, reason, registered] : cases)
    EXPECT_EQ(CraftAvailable(ResourceItem::Get(id), count, registered), reason) << id << " times " << count;
  for (auto [recipe, most] : {std::pair(24, 2), {21, 1}, {27, 2}, {28, 1}})
    EXPECT_EQ(GetMaxCraftCount(*ResourceItem::Get(recipe)), most) << recipe;
}

TEST(RerollTarget, IsCountedInUnitsOfTheLargestInt) {
  network::TItem ticket;
  SetRerollTargetID(ticket, 2LL * INT32_MAX + 7);
  EXPECT_EQ(std::pair(ticket.param4(), ticket.param1()), std::pair(2, 7));
  EXPECT_EQ(RerollTargetID(ticket), 2LL * INT32_MAX + 7);
}

}  // namespace

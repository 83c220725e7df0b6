#include "../shell/ShellTest.h"
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "engine/template/Template.h"
#include "items/Price.h"
#include "items/cells/Cell_Cost.h"
#include "items/cells/Cell_Equipment.h"
#include "items/cells/Cell_Pet.h"
#include "items/cells/Cell_Skin.h"
#include "items/cells/Panel_Deck.h"
#include "items/cells/RewardRow.h"
#include "net/messages/players.pb.h"
#include "net/messages/progress.pb.h"
#include "ui/controls/Stepper.h"
#include "ui/lists/UITableView.h"

namespace {

struct CellsTest : ShellTest {
  static void SetUpTestSuite() {
    LoadTables({{"Items", R"(
        <Item ID="1" Tags="INVENTORY_ITEM" MaxCount="999"/> <Item ID="2" Tags="INVENTORY_ITEM" MaxCount="1000"/>
        <Item ID="3" Name="Stone"/> <Item ID="4" Tags="ORB,SPECIAL"/>
        <Item ID="10" Type="BODY" MaxDurability="250"/> <Item ID="11" Type="RING"/>
        <Item ID="20" Type="PET" Grade="1" ParentID="20" MaxLevel="9"/> <Item ID="21" Type="PET" Grade="3" ParentID="20"/>
        <Item ID="30" Tags="MATERIAL_SKIN"/>
        <Item ID="31"><AddStat Key="ATTACK">5</AddStat><AddStat Key="MP">-1</AddStat><AddStat Key="HP">7</AddStat></Item>
        <Item ID="40" CashPrice="0"/> <Item ID="41" Tags="AD_SHOP"/> <Item ID="42" SilkPrice="0" CashPrice="9"/>
        <Item ID="43" RealPrice="1200" Price="5"/> <Item ID="44" CashPrice="1500" Price="7"/> <Item ID="45" Price="1500"/>
        <Item ID="46" Type="RECIPE"><MaterialItem ID="3" Count="4"/></Item>)"},
                {"Tomos", R"(<Tomo Type="Rozoz"/>)"},
                {"Strings", R"(<String Key="WatchAD">Advert</String>)"},
                {"GameData", R"(<String Key="DetailedDurabilityFormat">{0}/{1} {2}</String>
                    <String Key="DetailedDurabilityFormat_HasAdded">{0}+{3}={4}/{1} {2}</String>)"}});
    SetContentFolder("build/content");
  }
  ~CellsTest() override { ResetScene(); }

  template <class T>
  T& Make(std::string_view layout) {
    return *Instantiate(layout, Scene())->Get<T>();
  }
  static ItemPtr Owned(int dataID, int count = 1, int level = 1) {
    network::TItem item = Item(dataID, dataID, count);
    item.set_level(level);
    return std::make_shared<const network::TItem>(item);
  }
  static bool Shows(Component& cell, std::string_view mark) { return cell.node->Find(mark)->IsActive(); }
  void Give(const network::TItem& item) {
    network::CashItemUpdated update;
    *update.mutable_item() = item;
    Push(update);
  }
};

TEST_F(CellsTest, CountsSayHowFullAStackIs) {
  auto& cell = Make<Cell_Item>("Cell_Item");
  const std::tuple<int, int, const char*> cases[] = {
      {1, 5, "5/999"}, {2, 5, "5 /1,000"}, {3, 0, ""}, {3, 12345, "12,345"}, {999, 5, ""}};
  for (auto [dataID, count, text] : cases) {
    EXPECT_EQ(cell.Refresh(Owned(dataID, count)).txtCount->Text(), text);
    EXPECT_EQ(Shows(cell, "Empty"), dataID == 999);
  }
}

// Where things are merged: so many are left, of so many.
TEST_F(CellsTest, TwoNumbersOfFiveDigitsFit) {
  auto& cell = Make<Cell_Item>("Cell_Item");
  cell.Refresh(Owned(3)).RefreshCountText("12345/12345");
  EXPECT_FALSE(cell.txtCount->Words().IsCut());
}

TEST_F(CellsTest, ATapExplainsUnlessTheListWantsIt) {
  struct Counting : Cell_Item {
    void Explain() override { explained++; }
    int explained = 0;
  };
  auto& table = Make<UITableView>("Table");
  table.node->SetSize({900, 900});
  Node* row = table.content->Add("Row");
  row->SetActive(false);
  row->SetSize({168, 168});
  row->Add<Counting>()->bt = row->Add<AnimatedButton>();
  table.prefabs = {row};

  Counting* shown = nullptr;
  auto fill = [&](int, Counting& cell) { shown = &cell, cell.Refresh(Owned(3)); };
  auto tap = [&] { shown->bt->onClick(), shown->bt->onButtonReleased(true); };
  int clicks = 0;
  table.Initialize(&table, 1, fill);
  tap();
  shown->bt->onButtonReleased(false);
  EXPECT_EQ(shown->explained, 1);
  table.Initialize(&table, 1, fill, [&](int) { clicks++; });
  shown->explained = 0;
  tap();
  EXPECT_EQ(std::pair(shown->explained, clicks), std::pair(0, 1));
}

TEST_F(CellsTest, OrbsAndTamasShowTheirSteps) {
  auto& cell = Make<Cell_Item>("Cell_Item");
  EXPECT_EQ(cell.RefreshForTama(Owned(3, 1, 4)).txtLevel->Text(), "+3");
  EXPECT_EQ(cell.RefreshForTama(Owned(3, 1, 1)).txtLevel->Text(), "");
  EXPECT_TRUE(Shows(cell.RefreshForOrb(Owned(4, 1, 3)), "Extracted") && Shows(cell, "Special"));
  EXPECT_FALSE(Shows(cell.RefreshForOrb(Owned(3, 1, 2)), "Extracted") || Shows(cell, "Special"));
  EXPECT_FALSE(cell.RefreshForOrb(nullptr).node->IsActive());
}

TEST_F(CellsTest, NothingOfABrokenPieceStaysForTheNext) {
  auto& cell = Make<Cell_Equipment>("Cell_Equipment");
  network::TItem robe = Item(1, 10);
  EXPECT_FALSE(Shows(cell.Refresh(robe), "Crashed"));  // without options nothing is known of it
  robe.mutable_option()->add_tamas();
  robe.set_until_at(5);
  cell.Refresh(robe);
  for (const char* mark : {"Crashed", "Durability", "Tama", "UntilAt"}) EXPECT_TRUE(Shows(cell, mark)) << mark;
  EXPECT_NE(cell.imgGrade->color, Color());
  cell.Refresh(Owned(11));
  for (const char* mark : {"Crashed", "Durability", "Tama", "UntilAt"}) EXPECT_FALSE(Shows(cell, mark)) << mark;
  EXPECT_EQ(cell.imgGrade->color, Color());
}

TEST_F(CellsTest, DurabilityIsNoneOnlyWhenBroken) {
  EXPECT_EQ(GetDurabilityText(1, 0, 250, false), "1%");
  EXPECT_EQ(GetDurabilityText(0, 0, 250, true), "0/250 0%");
  EXPECT_EQ(GetDurabilityText(900, 99, 1000, true), "900+99=999/1,000 100%");
  EXPECT_EQ(GetDurabilityText(5, 0, 0, false), "0%");
}

TEST_F(CellsTest, CopiesCountTowardsALevelAndThenAPromotion) {
  using Fill = CopiesGauge::Fill;
  const std::pair<CopiesGauge, CopiesGauge> cases[] = {
      {CopiesGauge::Of({0, 10, 4, true, true}), {"0/10", 0, Fill::ForLevelUp}},
      {CopiesGauge::Of({1, 10, 4, true, true}), {"1/10", 0.166f, Fill::ForLevelUp}},
      {CopiesGauge::Of({2, 10, 4, false, true}), {"2/4", 0.5f, Fill::ForUpgrade}},
      {CopiesGauge::Of({3, 0, 4, true, true}), {"3/0", 3, Fill::Enough}},
      {CopiesGauge::Of({7, 10, 4, false, false}), {"7", 0, Fill::Enough}}};
  for (auto& [is, wanted] : cases) {
    EXPECT_EQ(std::tie(is.text, is.value, is.fill), std::tie(wanted.text, wanted.value, wanted.fill));
  }
  EXPECT_EQ(Panel_Deck::RankEXPAfter(150, -80), 100);
  EXPECT_EQ(Panel_Deck::RankEXPAfter(60, -80), 0);
}

TEST_F(CellsTest, APetWearsTheMarksOfItsState) {
  network::LoginResult login;
  *login.mutable_player()->mutable_private_()->add_conquer_pets() = *Owned(20);
  Login(login);
  Give(*Owned(20));
  auto& cell = Make<Cell_Pet>("Cell_Pet");
  cell.Refresh(Owned(20, 1, 9));
  EXPECT_TRUE(Shows(cell, "Dispatched") && Shows(cell, "Mastered"));
  EXPECT_FALSE(Shows(cell, "None") || Shows(cell, "Dead") || Shows(cell, "Step2"));
  cell.Refresh(Item(0, 21));
  EXPECT_TRUE(Shows(cell, "None") && Shows(cell, "Step2"));
  EXPECT_FALSE(Shows(cell, "Dispatched") || Shows(cell, "Mastered"));
  EXPECT_EQ(cell.txtLevel->Text(), "Lv.1");
}

TEST_F(CellsTest, GenesThatAreTooShortMeanNoPartAndTheFirstColours) {
  using enum TomoPartType;
  PetGenes whole = PetGenes::Make(TomoType::Rozoz, {200, 0, 0, 0, 0, 3, 2, 4, 0, 0, 0, 0, 5});
  EXPECT_TRUE(whole.Kind());
  EXPECT_EQ(std::tuple(whole.Of(Body), whole.ColorSetOf(Body), whole.ColorSetOf(Wing), whole.ColorSetOf(Charm)),
            std::tuple(200, 4, 5, 1));
  for (size_t length : {0, 1, 2, 8}) {
    PetGenes cut(whole.Record().substr(0, length));
    EXPECT_EQ(bool(cut.Kind()), length > 1);
    EXPECT_EQ(std::pair(cut.Of(Wing), cut.ColorSetOf(Wing)), std::pair(0, 1));
  }
}

TEST_F(CellsTest, SkinsCountTheirPiecesAndListWhatTheyGive) {
  Login();
  auto& cell = Make<Cell_Skin>("Cell_Skin");
  EXPECT_EQ(cell.Initialize(ResourceItem::Get(30)).txtCount->Text(), "0");
  Give(Item(1, 30, 5));
  cell.SetPieceCount(2);
  EXPECT_EQ(cell.txtCount->Text(), "3/5");
  cell.SetPieceCount(5);
  EXPECT_EQ(cell.txtCount->Text(), "<color=#ff0000>0</color>/5");
  auto stats = Utility::GetSkinStats(Item(1, 31));
  ASSERT_EQ(stats.size(), 2u);
  EXPECT_EQ(std::pair(stats[0].stat, stats[1].value), std::pair(UnitStat::HP, 5.0f));
}

TEST_F(CellsTest, TheFirstPriceThatIsSetCounts) {
  using namespace ItemIDs;
  const struct {
    int offer;
    PriceOptions options;
    const char* text;
    int currencyID;
  } cases[] = {{40, {}, "Free", 0},
               {41, {}, "Advert", 0},
               {42, {}, "0", SILK},
               {43, {.count = 3}, "$119.99", 0},
               {44, {.count = 3}, "4,500", RUBY},
               {44, {.monies = {.cashPrice = 50}}, "50", RUBY},
               {44, {.monies = {.cashPrice = 0}}, "7", COIN},
               {44, {.count = 0}, "0", RUBY},
               {44, {.count = INT_MAX}, "3,221,225,470,500", RUBY},
               {45, {.count = 3}, "4K 500", COIN},
               {46, {.count = 2}, "8", 3}};
  for (auto& [offer, options, text, currencyID] : cases) {
    PriceInfo price = GetPriceInfo(*ResourceItem::Get(offer), options);
    EXPECT_EQ(price.text, text) << offer;
    EXPECT_EQ(price.currencyID, currencyID) << offer;
  }
}

TEST_F(CellsTest, RewardsThatFindNoRoomAreCounted) {
  auto& row = Make<RewardRow>("RewardRow");
  row.most = 3;
  row.Show({{1, 1}, {2, 5}, {999, 1}, {3, 1}, {4, 1}});
  ASSERT_EQ(row.Cells().size(), 2u);
  EXPECT_EQ(row.node->Find("More")->GetInChildren<Label>()->Text(), "+2");
  row.Show(ItemList{Owned(3, 7), Owned(2), Owned(1)});
  ASSERT_EQ(row.Cells().size(), 3u);
  EXPECT_EQ(row.Cells()[0]->txtCount->Text(), "7");
  EXPECT_FALSE(Shows(row, "More"));
}

TEST_F(CellsTest, ACostKeepsUpWithWhatThePlayerHas) {
  Login();
  auto& cost = Make<Cell_Cost>("CostLabel");
  EXPECT_FALSE(cost.Show({3, 20}));
  RunFrame();
  Give(Item(1, 3, 25));
  RunFrame();
  EXPECT_EQ(cost.node->Find<Label>("Amounts")->Text(), ToHaveNeedText(25, 20));
  auto& row = Make<CostRow>("CostRow");
  EXPECT_FALSE(Utility::RefreshMaterialTable(row, {{3, 25}, {1, 0}}));
  EXPECT_TRUE(Utility::RefreshMaterialTable(row, {{1, 1}, {3, 25}}));
}

TEST_F(CellsTest, AStepperStaysWithinItsRange) {
  auto& stepper = Make<Stepper>("Stepper");
  stepper.step = 10;
  stepper.SetRange(1, 8);
  stepper.node->Find<AnimatedButton>("More")->onAutoClick();
  EXPECT_EQ(stepper.Value(), 8);
  EXPECT_TRUE(stepper.node->Find<AnimatedButton>("More")->IsInteractable());
  stepper.SetRange(1, 0);
  EXPECT_EQ(stepper.Value(), 1);
  EXPECT_TRUE(stepper.node->Find<AnimatedButton>("Most")->IsInteractable());
  stepper.SetRange(0, 0);
  EXPECT_FALSE(stepper.node->Find<AnimatedButton>("Most")->IsInteractable());
}

}  // namespace

#include "engine/input/PushInput.h"
#include "features/equipment/UpgradeRules.h"
#include "features/equipment/parts/Parts.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/using.pb.h"
#include "tests/features/equipment/Smith.h"

using namespace smith;

namespace {

// The two screens that upgrade
struct Anvil {
  const char *screen, *once, *automatic, *more, *extend;
  void Open(int64_t id) const {
    smith::Open(screen, id);
    if (CountShown("UpgradeTab") > 0) TapOn("UpgradeTab");
  }
};
constexpr Anvil anvils[] = {
    {"Popup_EquipmentInfo", "UpgradePage/Upgrade", "UpgradePage/AutoUpgrade", "SupportCount/More",
     "UpgradePage/Extend"},
    {"Popup_UpgradeEquipment", "Popup_UpgradeEquipment/Upgrade", "AutoLevelUp", "Boosters/More", "UpgradeExtend"}};

int Attempts() { return CountSent(network::LevelUpItem()); }
bool ShowsSuccess() { return Sees("Stage").Find<Particles>("UpgradeSuccess")->IsVisible(); }

}  // namespace

TEST(GearUpgrade, LeavesAloneWhatGrowsByItsOrbsOrNotAtAll) {
  constexpr int ringWithSockets = 2500301, capeSkin = 31010;
  Game game;
  for (int dataID : {ringWithSockets, capeSkin}) {
    const int64_t id = Give(MyAccount(), dataID).at(0).id();
    network::LevelUpItem request;
    request.set_item_id(id);
    EXPECT_EQ(Ask(request).status(), StatusCode::CANNOT_DO_NOW) << dataID;
  }
  Open("Popup_EquipmentInfo", Piece(ringWithSockets).id());
  TapOn("TabBar/UpgradeTab");
  Sees("Popup_Toast");
}

TEST(GearUpgrade, OffersNoMoreBoostersThanThereAre) {
  Game game;
  Piece(robe).set_level(10);
  for (int owned : {0, 1}) {
    Give(clover, owned - Owned(clover));
    Pass(0.2);
    EXPECT_EQ(MostBoosters(*MyPlayer::Get()->GetItem(Piece(robe).id())), owned);
  }
}

TEST(GearUpgrade, GoesOnWithThisPieceUpToItsCapAndSpendsBoostersOnce) {
  for (const Anvil& anvil : anvils) {
    Game game;
    const int64_t id = Piece(robe).id(), clovers = Owned(clover);
    Piece(robe).set_level(18);
    const int64_t otherID = Give(MyAccount(), robe).at(0).id();
    anvil.Open(id);
    TapOn(anvil.more);
    TapOn(anvil.more);
    const Vec2 stop = Sees(anvil.automatic).GlobalRect().Center();
    TapOn(anvil.automatic);
    network::TItem& other = OwnedItem(MyAccount(), otherID);
    for (; CountShown("Popup_Toast") == 0; Pass(0.1)) other.set_exp(other.exp() + 1);  // the latest record of its kind
    Pass(0.6);
    PushTap(stop);  // by who has not seen yet that it has stopped by itself, and that the cap is raised there now
    WaitUntilIdle();
    EXPECT_EQ(std::pair(OwnedItem(MyAccount(), id).level(), other.level()), std::pair(20, 1));
    EXPECT_EQ(Owned(clover), clovers - 2);
    EXPECT_GE(OwnedItem(MyAccount(), id).option().weapon_options(0).level(), 2);
    TapOn(anvil.extend);
    Sees(anvil.once);
    EXPECT_EQ(OwnedItem(MyAccount(), id).option().max_level(), 21);
  }
}

TEST(GearUpgrade, StopsAtARefusalAndAtALostReply) {
  for (const Anvil& anvil : anvils) {
    Game game;
    anvil.Open(Piece(robe).id());
    RefuseNext(network::LevelUpItem());
    TapOn(anvil.automatic);
    TapOn("Popup_Alert/OK");
    WaitUntilIdle();
    EXPECT_EQ(Attempts(), 1);

    LoseNextReply(network::LevelUpItem());
    TapOn(anvil.automatic);
    PressBack();
    Sees(anvil.screen);
    WaitUntilIdle();
    EXPECT_EQ(Attempts(), 2);
    CanBeClosed(anvil.screen);
  }
}

TEST(GearUpgrade, RunsOneThingAtATimeAndForgetsAnOldStop) {
  for (const Anvil& anvil : anvils) {
    Game game;
    anvil.Open(Piece(robe).id());
    Button& automatic = *Sees(anvil.automatic).Get<Button>();
    TapOn(anvil.once);
    automatic.onClick();
    WaitUntilIdle();
    EXPECT_EQ(Attempts(), 1);

    Piece(robe).mutable_option()->set_durability(5);  // so the run ends by itself, with the stop still unheard
    Pass(0.2);
    TapOn(anvil.automatic);
    automatic.onClick();
    WaitUntilIdle();
    EXPECT_EQ(Attempts(), 2);

    Piece(robe).mutable_option()->set_durability(15);
    Pass(0.2);
    TapOn(anvil.automatic);
    WaitUntilIdle();
    EXPECT_EQ(Attempts(), 5);
  }
}

TEST(GearUpgrade, EndsWhenThePieceGoesMeanwhile) {
  for (const Anvil& anvil : anvils) {
    Game game;
    const int64_t id = Piece(robe).id();
    anvil.Open(id);
    TapOn(anvil.automatic);
    OwnedItem(MyAccount(), id).set_count(0);
    WaitFor("the news", [id] { return !MyPlayer::Get()->GetItem(id); });
    WaitUntilIdle();
    Pass(1);
    EXPECT_LE(Attempts(), 2);
  }
}

TEST(GearUpgrade, ShowsNoSuccessAfterARefusal) {
  Game game;
  auto expectNoSuccess = [](const google::protobuf::Message& request, const char* button) {
    RefuseNext(request);
    TapOn(button);
    for (; IsBusy(); Pass(0.1)) EXPECT_FALSE(ShowsSuccess()) << button;
    TapOn("Popup_Alert/OK");
  };
  Piece(robe).set_level(20);
  anvils[0].Open(Piece(robe).id());
  expectNoSuccess(network::ExtendLevelItem(), "UpgradePage/Extend");
  TapOn("TabBar/TamaTab");
  expectNoSuccess(network::UseCashItem(), "TamaPage/Act");
  TapOn("TamaPage/Act");
  WaitFor("the success of the second try", ShowsSuccess);
}

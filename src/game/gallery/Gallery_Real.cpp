// The cells that show things of the game, with rows of the tables and made-up records.
#include "core/Clock.h"
#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "data/LoadData.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceUnit.h"
#include "game/gallery/GalleryPage.h"
#include "items/Price.h"
#include "items/cells/Cell_Cost.h"
#include "items/cells/Cell_Equipment.h"
#include "items/cells/Cell_Pet.h"
#include "items/cells/Cell_Skin.h"
#include "items/cells/GoodsStrip.h"
#include "items/cells/Panel_Deck.h"
#include "items/cells/RewardRow.h"
#include "net/messages/players.pb.h"
#include "ui/GlobalData.h"
#include "ui/Nodes.h"
#include "ui/texts/Title.h"
#include "units/body/UnitFigure.h"

// Rows of the data tables that the samples are built from. The chest's row is dereferenced without
// a test, so it has to exist.
constexpr int potion = 50607, stone = 50615, crystal = 50619, chest = 53001, wing = 31008, swallow = 61001,
              rozoz = 2290001, title = 140001, boss = 2003;

// The counter lives as long as the program, so each record gets an ID of its own, from 1 upwards,
// even when the page is opened again.
static network::TItem Make(int dataID, int count = 1, int level = 1) {
  static int64_t lastID = 0;
  network::TItem item;
  item.set_id(++lastID);
  item.set_data_id(dataID);
  item.set_count(count);
  item.set_level(level);
  return item;
}

// Works out level and genes from n, so the same n always looks the same. The first seven of the 13
// parts run from 1 to 3, the others from 1 to 5. Below n = 3 the step n / 3 is 0 and all parts are
// alike, for instance 3 for n = 2. With n = 4 the step is 1 and the parts begin 2, 3, 1, at level
// 13.
static network::TItem MakeRozoz(int n) {
  network::TItem pet = Make(rozoz, 1, 3 * n + 1);
  std::vector<int> parts;
  for (int part = 0; part < 13; part++) parts.push_back(1 + (n + part * (n / 3)) % (part < 7 ? 3 : 5));
  pet.mutable_option()->mutable_pet_option()->set_genes(PetGenes::Make(TomoType::Rozoz, parts).Record());
  return pet;
}

class Gallery_Real : public GalleryPage {
  FIELDS(GalleryPage)
  ACTIONS(OnCount)

  void Started() override { Run(Fill()); }

 private:
  // A routine, because the tables may have to be loaded first and everything after that reads
  // them.
  Routine Fill() {
    // One known item stands for all the tables: if it is there, nothing is loaded again.
    if (!ResourceItem::Get(potion)) co_await LoadData();
    ShowItems();
    ShowEquipment();
    ShowWeapons();
    ShowFigures();
    ShowGrades();
    // Gives the prices a first value before the count has been changed.
    OnCount(3);
  }

  // Has the named node provide count children and returns the wanted part of each, in order. The
  // callers use fixed indices, so count must cover the highest of them.
  template <class Cell>
  std::vector<Cell*> Cells(std::string_view name, int count) {
    std::vector<Cell*> cells;
    for (Node* one : Utility::GetRecycleChildren(node->Find(name), count)) cells.push_back(PartOf<Cell>(*one));
    return cells;
  }

  // Shows all prices again for the new count. With 3 the gold price is 3600; from 11 on it is
  // 13'200 or more and passes the fixed 12'480 beside it.
  void OnCount(int count) {
    node->Find<Cell_Cost>("Gold")->Show({ItemIDs::COIN, 1200 * count, 12'480});
    ShowPrice(*node->Find("Upgrade"), ItemIDs::COIN, 1200 * count);
    Utility::ApplyPriceInfo(*ResourceItem::Get(chest), *node->Find("Buy"), {.count = count});
  }

  void ShowItems() {
    node->Find<GoodsStrip>("Strip")->RefreshGoods({ItemIDs::COIN, ItemIDs::RUBY, ItemIDs::SPAWN_TICKET});
    // One cell for each way to fill it: a record of the player's, a bare row of the table, a
    // reward, and null in the last. The marks for new, selected, equipped, locked, dimmed and
    // taken are spread over them.
    auto cells = Cells<Cell_Item>("Item", 10);
    cells[0]->Refresh(Make(potion, 99));
    cells[1]->Refresh(Make(stone, 12'345)).ShowNew(true);
    cells[2]->Refresh(Make(crystal, 36)).ShowSelected(true);
    cells[3]->Refresh(Make(160001, 2));
    cells[4]->Refresh(Make(10205, 0, 12)).ShowEquipped(true).ShowLocked(true);
    cells[5]->Refresh(ResourceItem::Get(chest)).ShowDimmed(true);
    cells[6]->InitToReward({ItemIDs::COIN, 1'250'000});
    cells[7]->InitToReward({ItemIDs::RUBY, 300})->ShowTaken(true);
    cells[8]->Refresh(ResourceItem::Get(50704));
    cells[9]->Refresh(nullptr);
    node->Find<Cell_Item>("Potion")->Refresh(Make(potion, 24));
    node->Find<Cell_Item>("Offer")->Refresh(ResourceItem::Get(chest));
    Utility::ApplyPriceInfo(*ResourceItem::Get(chest), *node->Find("Tag"));
    node->Find<RewardRow>("Rewards")->Show(
        {{ItemIDs::COIN, 125'000}, {ItemIDs::RUBY, 30}, {crystal, 5}, {10205, 1}, {potion, 9}, {stone, 80}});
    node->Find<RewardRow>("Had")->Show({{ItemIDs::EXP, 900}, {chest, 2}});
    node->Find<RewardRow>("Had")->ShowTaken(true);
    // Crystals are the one material with a second number below the first, 2 against 5.
    Utility::RefreshMaterialTable(*node->Find<CostRow>("Costs"),
                                  {{stone, 20, 340}, {crystal, 5, 2}, {ItemIDs::COIN, 48'000, 1'250'000}});
  }

  void ShowEquipment() {
    int n = 0;
    for (Cell_Equipment* cell : Cells<Cell_Equipment>("Armour", 10)) {
      network::TItem piece = Make(31001 + n, 1, 1 + 3 * n);
      // Falls from 150 by 14 a piece down to 24 for the last; the third piece is set to 0 instead.
      piece.mutable_option()->set_durability(n == 2 ? 0 : 150 - 14 * n);
      // Pieces 0, 3, 6 and 9 run out in 9000 seconds, two and a half hours.
      if (n % 3 == 0) piece.set_until_at(uint32_t(edgeClock.ServerTime()) + 9000);
      // Pieces 1, 4 and 7 get one entry each. That of piece 1 is an empty record, the others hold
      // an item.
      if (n % 3 == 1) *piece.mutable_option()->add_tamas() = n == 1 ? network::TItem() : Make(50704);
      cell->Refresh(piece).ShowEquipped(n == 0).ShowLocked(n == 4);
      // n goes up only here, after its last use for this piece. The fourth piece, which also has a
      // time limit, is shown a second time on its own.
      if (n++ == 3) node->Find<Cell_Equipment>("Head")->Refresh(piece);
    }
  }

  void ShowWeapons() {
    network::TPlayer player;
    int n = 0;
    for (Cell_Card* card : Cells<Cell_Card>("Weapon", 5)) {
      network::TItem weapon = Make(10201 + n, 2 * n, 4 * n + 1);
      // Adds n - 2 options: none for the first three weapons, one for the fourth and two for the
      // fifth.
      for (int step = 2; step < n; step++) weapon.mutable_option()->mutable_shuriken_option()->add_awaken_options();
      card->Refresh(weapon).ShowNew(n == 1);
      // The last two weapons also go into the player's record, which the deck below is drawn from.
      if (n++ > 2) *player.mutable_game()->add_equip_items() = weapon;
    }
    // The underscore is protobuf's, since public is a keyword in C++.
    player.mutable_public_()->set_name("Wick");
    player.mutable_public_()->set_level(48);
    player.mutable_public_()->set_rank_exp(1280);
    *player.mutable_public_()->mutable_avatar() = Make(ItemIDs::DEFAULT_AVATAR1);
    node->Find<Panel_Deck>("Deck")->Refresh(&player);
  }

  void ShowFigures() {
    network::TItem gear = Make(wing, 1, 12), companion = MakeRozoz(4);
    node->Find<UnitFigure>("Hero")->Show(ResourceUnit::Get(ItemIDs::DEFAULT_AVATAR2), &gear);
    Utility::SetTitleUI(title, *node->Find("Worn"));
    node->Find<UIPetRenderer>("Companion")->Initialize(&companion);
    node->Find<UnitFigure>("Boss")->Show(ResourceUnit::Get(boss));

    auto pets = Cells<Cell_Pet>("Pet", 10);
    // Seven pets at levels 1, 4, 7 and so on up to 19, the first three with uniform parts.
    for (int n = 0; n < 7; n++) pets[size_t(n)]->Refresh(MakeRozoz(n));
    network::TItem pet = Make(swallow, 1, 99);
    pets[7]->Refresh(pet).ShowSelected(true);
    pet.set_level(7);
    // The record of the cell before is changed and used again, so both cells show the same ID.
    // This pet comes back in 60 seconds, counted on the world clock and not on the edge clock as
    // the armour's limit is.
    pet.mutable_option()->mutable_pet_option()->set_respawn_at(worldClock.ServerTime() + 60);
    pets[8]->Refresh(pet);
    pet = Make(swallow);
    // Zero is an ID that Make never gives out.
    pet.set_id(0);
    pets[9]->Refresh(pet);

    auto skins = Cells<Cell_Skin>("Skin", 3);
    skins[0]->Initialize(ResourceItem::Get(ItemIDs::DEFAULT_AVATAR1)).ShowEquipped(true);
    skins[1]->Initialize(ResourceItem::Get(ItemIDs::DEFAULT_AVATAR2));
    skins[2]->Initialize(ResourceItem::Get(ItemIDs::DEFAULT_AVATAR2));
    // The same skin as in the cell before, so that the two forms can be compared.
    skins[2]->SetPieceForm(true);
  }

  void ShowGrades() {
    const GlobalData& shared = GlobalData::Get();
    int grade = 1;
    // One row for each grade from 1 to 8. The grade goes up in the last statement, so that all
    // pictures and the number of a row agree.
    for (Node* row : Utility::GetRecycleChildren(node->Find("Family"), 8)) {
      const std::pair<const char*, const Picture*> pictures[] = {
          {"Plate", shared.GetLabelGradeSprite(grade)},
          {"Ribbon", shared.GetGradeBar(grade)},
          {"Gem", shared.GetGearGradeSprite(grade)},
          {"Jigsaw", shared.GetPieceGradeSprite(grade)},
          {"Wheel", shared.GetShurikenGradeSprite(grade)},
          {"Seal", shared.GetMissionGradeSprite(grade)},
          {"Banner", shared.GetConquestCollectionBannerGradeSprite(grade)},
          {"Frame", shared.GetPetGradeSprite(grade)},
          {"Awaken", shared.GetAwakensSprite(grade)},
          {"Tama", shared.GetTamaLevelGradeSprite(grade - 1)}};
      for (auto [name, picture] : pictures) row->Find<Image>(name)->SetPicture(picture);
      row->Find<Label>("Number")->SetText(std::to_string(grade++));
    }
  }
};
REGISTER(Gallery_Real)

// Sets of five weapons that the server keeps, to be taken in hand at once.
#include "data/MapType.h"
#include "data/ResourceMap.h"
#include "features/weapons/WeaponScreen.h"
#include "items/cells/Cell_Card.h"
#include "net/messages/items/growth.pb.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/scenes/AccountWatch.h"
#include "ui/lists/UITableView.h"
#include "world/Room.h"

class Popup_Weapon_Presets : public WeaponScreen {
  FIELDS(WeaponScreen, myDecks, itemsTable, imgRowBgList)
  ACTIONS(OnNewPreset)
 public:
  void Started() override {
    WeaponScreen::Started();
    SetContentActive(false);
    auto show = [this](auto& result) {
      TakePresets(result);
      SetContentActive(true);
    };
    Load(this, network::GetSavedWeapons(), show, {.failed = [this] { Hide(); }});
  }

  void Refresh() override {
    auto show = [](Cell_Card& card, const ItemPtr& weapon) {
      card.Refresh(weapon && weapon->data_id() != 0 && GetData(*weapon) ? weapon : nullptr, {});
    };
    const ItemList equipped = GetEquippedWeapons();
    for (size_t i = 0; i < myDecks.size(); i++) show(*myDecks[i], i < equipped.size() ? equipped[i] : nullptr);
    itemsTable->Initialize(this, CountPresets(), [this, show](int row, Node& cell) {
      cell.Get<Surface>()->SetPicture(At(imgRowBgList, row % 2));
      cell.Find<Label>("Title")->SetText(L("Popup_Weapon_Presets_Preset", row + 1));
      cell.Find<AnimatedButton>("Save")->SetOnClick(this, [this, row] { OnSave(row); });
      cell.Find<AnimatedButton>("Load")->SetOnClick(this, [this, row] { OnLoad(row); });
      int position = 0;
      for (Cell_Card* card : cell.AllInChildren<Cell_Card>()) {
        show(*card, MyPlayer::Get()->GetOrCreateItem(Utility::GetSafe(WeaponsOf(row), position++)));
      }
    });
  }

 private:
  std::vector<int> WeaponsOf(int row) const {
    auto begin = weaponDataIDs.begin() + std::min<ptrdiff_t>(row * weaponSlotCount, std::ssize(weaponDataIDs));
    return {begin, begin + std::min<ptrdiff_t>(weaponSlotCount, weaponDataIDs.end() - begin)};
  }

  bool IsEmpty(int row) const { return std::ranges::none_of(WeaponsOf(row), std::identity()); }
  int CountPresets() const { return (int(weaponDataIDs.size()) + weaponSlotCount - 1) / weaponSlotCount; }

  void TakePresets(const auto& result) {
    weaponDataIDs.assign(result.weapon_data_ids().begin(), result.weapon_data_ids().end());
    Redraw();
  }

  // Into the first empty one. When there is none it takes the place of the first, if the player agrees.
  void OnNewPreset() {
    int row = 0;
    while (row < CountPresets() && !IsEmpty(row)) row++;
    const bool hasPlace = row < CountPresets() || row == 0;
    hasPlace && !IsInGym() ? Save(row) : OnSave(0);
  }

  void OnSave(int row) {
    if (IsInGym()) return GameManager::Get().ShowToast(L("Popup_Weapon_Presets_SaveBlocked_Gym"));
    Confirm(this, L("Popup_Weapon_Presets_SaveAlert", row + 1), [this, row] { Save(row); });
  }

  void Save(int row) {
    network::SaveWeapons request;
    request.set_idx(row);
    Ask(this, request, [this](auto& result) { TakePresets(result); }, {.withLoading = false});
  }

  void OnLoad(int row) {
    constexpr double pause = 10;  // seconds, outside of lobbies
    const double left = *loadedAt + pause - worldClock.ServerTime();
    if (left > 0 && left <= pause && playState.map && playState.map->type != MapType::LOBBY) {
      return GameManager::Get().ShowToast(L("Popup_Weapon_Presets_LoadBlocked", int(left)));
    }
    auto ask = [this, row] { Confirm(this, L("Popup_Weapon_Presets_LoadAlert"), [this, row] { TakeInHand(row); }); };
    if (!IsWithSpawnedPet(WeaponsOf(row))) return ask();
    Confirm(this, L("Popup_Weapon_OnEquip_Alert_SpawnedPetEquipped"), ask);
  }

  void TakeInHand(int row) {
    if (IsAsking(this)) return;  // the pets keep their weapons, too
    const std::vector<int> ids = WeaponsOf(row);
    TakeOffPets(ids);
    if (IsInGym()) {
      ItemList lent;
      for (int id : ids) lent.push_back(GetWeapon(id));
      return TakeInGym(lent);
    }
    network::LoadWeapons request;
    request.set_idx(row);
    auto done = [](auto&) {
      *loadedAt = worldClock.ServerTime();
      loginEdge({nullptr, [](bool) {}});
    };
    Ask(this, request, done, {.withLoading = false, .outlives = true});
  }

  std::vector<Ref<Cell_Card>> myDecks;
  Ref<UITableView> itemsTable;
  std::vector<const Picture*> imgRowBgList;  // they take turns

  std::vector<int> weaponDataIDs;  // five of each preset
  static inline OfAccount<double> loadedAt;
};
REGISTER(Popup_Weapon_Presets)

#include "features/weapons/WeaponScreen.h"

#include "core/Parse.h"
#include "data/AddItems.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "features/weapons/Weapons.h"
#include "items/received/Received.h"
#include "net/messages/items.pb.h"
#include "net/records/Parameters.h"
#include "rules/PetNumbers.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "units/MyPlayerUnit.h"
#include "world/Room.h"

using network::TItem;

void WeaponScreen::InitializeUsingToken(const std::vector<std::string>& tokens) {
  subjectID = Utility::TryParse<int64_t>(tokens.empty() ? "" : tokens.back()).value_or(0);
}

void ShowWeaponInfo(int dataID) { GameManager::Get().ShowPopup("Popup_WeaponInfo:" + std::to_string(dataID)); }

// --- Weapons in hand

bool IsInGym() { return playState.map && playState.map->ContainsTag(Tag::GYM); }

ItemPtr GetWeapon(int dataID) {
  MyPlayer& me = *MyPlayer::Get();
  const ItemPtr& own = me.GetOrCreateItem(dataID);
  const ResourceItem* row = ResourceItem::Get(dataID);
  if (!IsInGym() || !row) return own;
  ItemPtr& lent = me.gymWeapons[dataID];
  if (lent) return lent;
  auto copy = std::make_shared<TItem>(*own);
  if (!IsOwned(*own)) copy->set_level(row->testable ? 1 : 0);
  return lent = copy;
}

bool IsOwned(const TItem& weapon) { return weapon.id() > 0 && weapon.level() > 0; }

ItemList GetEquippedWeapons() { return Room::Get() ? Room::Get()->MyTRoomPlayerEquipItems() : ItemList(); }

void TakeInGym(const ItemList& bySlot) {
  if (!Room::Get()) return;
  for (size_t slot = 0; slot < bySlot.size(); slot++) Room::Get()->SetMyPlayerTempEquipItem(slot, bySlot[slot]);
  if (MyPlayerUnit::Get()) MyPlayerUnit::Get()->RefreshReplaceSkillIDsFromEquipItems();
}

void TryInGym(const TItem& weapon) {
  const ItemPtr lent = MyPlayer::Get()->gymWeapons[weapon.data_id()] = std::make_shared<TItem>(weapon);
  if (Room::Get()) Room::Get()->SetMyPlayerTempEquipItem(lent);
  if (MyPlayerUnit::Get()) MyPlayerUnit::Get()->RefreshReplaceSkillIDsFromEquipItems();
  gameEvents.DispatchEvent(GameEventType::MY_PLAYER_UPDATED);
}

void ShowInField(bool withStats) {
  gameEvents.DispatchEvent(GameEventType::MY_PLAYER_UPDATED);
  withStats ? RenewField() : LoginEdgeQuick();
}

// On the training ground only copies change hands.
static ItemList PetsWith(const std::vector<int>& weaponIDs) {
  if (IsInGym()) return {};
  ItemList pets = MyPlayer::Get()->GetItemsByType(ItemType::PET);
  std::erase_if(pets, [&](const ItemPtr& pet) {
    int carried = pet->option().pet_option().equip_item_data_id();
    return pet->count() < 1 || carried == 0 || std::ranges::count(weaponIDs, carried) == 0;
  });
  return pets;
}

bool IsWithSpawnedPet(const std::vector<int>& weaponIDs) {
  return std::ranges::any_of(PetsWith(weaponIDs), [](auto& pet) { return MyPlayer::Get()->IsSpawned(pet->id()); });
}

void TakeOffPets(const std::vector<int>& weaponIDs) {
  for (const ItemPtr& pet : PetsWith(weaponIDs)) {
    UseCashItem(nullptr, pet->id(), {.param1 = PetUse::WEAPON, .param2 = 0}, {}, {.skipRefreshEdge = true});
  }
}

// --- Items under review

const ResourceItem* GetCandidate(const AddItemGroup* group) {
  const AddItem* first = group ? group->addItems.GetSafe(0) : nullptr;
  return first ? ResourceItem::Get(first->id) : nullptr;
}

const ResourceItem* GetCandidate(const TItem& underReview) {
  const ResourceItem* row = GetData(underReview);
  return row ? GetCandidate(row->AddItemGroupsByID(CandidateID(underReview))) : nullptr;
}

void Reveal(const ResourceItem& weapon, OwnedCall<> closed) {
  auto shown = std::make_shared<TItem>();
  shown->set_data_id(weapon.id);
  shown->set_count(1);
  ShowReceived(ItemList{shown}, {.form = ReceivedForm::Reveal, .closed = std::move(closed)});
}

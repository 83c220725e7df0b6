/*
 * Looks after the player's unit from a per-frame Update: potions first, then pet food. Both halves
 * hold themselves back by the server's clock, and feeding also waits for the answers to earlier
 * meals. The choices themselves are static functions that depend only on their arguments, while
 * the private methods gather settings and player data for them.
 */
#include "lobby/chores/AutoCare.h"

#include "core/Clock.h"
#include "core/Collections.h"
#include "data/ResourceItem.h"
#include "engine/base/Guard.h"
#include "lobby/display/LobbyHud.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "net/messages/units.pb.h"
#include "prefs/GameSettings.h"
#include "prefs/PetAutoFeedType.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "units/MyPlayerUnit.h"
#include "units/controls/FieldButtons.h"
#include "world/GameContainer.h"
#include "world/Room.h"

// The order of the slots is their priority: if both would help, the first is used. A slot has to
// be set for health or mana, that share has to be low, and the potion has to restore just that.
// With at = 0.5, a share of 0.5 counts as low and 0.51 does not.
const ResourceItem* AutoCare::ChoosePotion(std::span<const Slot> slots, float hp, float mp) {
  for (const Slot& slot : slots) {
    if (!slot.potion) continue;
    auto isLow = [&slot](float share) { return share <= slot.at && share < 1; };  // "at 100%" is at any loss
    bool heals = slot.forHP && isLow(hp) && UseItemButton::HealsHP(*slot.potion);
    bool restores = slot.forMP && isLow(mp) && UseItemButton::HealsMP(*slot.potion);
    if (heals || restores) return slot.potion;
  }
  return nullptr;
}

bool AutoCare::IsHungry(int fullness, int maxFullness, int type) {
  // Multiplying by 100.0 keeps the fraction: 31 of 200 is 15.5 percent. A pet exactly at the limit
  // is not fed yet. The check of maxFullness also prevents a division by zero.
  return type >= 0 && maxFullness > 0 && fullness * 100.0 / maxFullness < PetAutoFeedType::GetFeedAt(type);
}

void AutoCare::Update() {
  MyPlayerUnit* unit = MyPlayerUnit::Get();
  if (!MyPlayer::Get() || !unit) return;
  // Room states before PLAYING count as well, since the comparison takes all up to it.
  bool isPlaying = Room::Get() && Room::Get()->State() <= RoomState::PLAYING && !unit->IsDead();
  // Called even when not playing, because it also gives the warning of low health.
  UseAutoPotion(isPlaying);
  if (isPlaying) UseAutoFeed();
}

static const ResourceItem* PotionInSlot(int slot) {
  const auto& equipped = MyPlayer::Get()->Private().equip_items();
  // The list of equipped items may be shorter than the slots. A used-up item also gives null, so
  // that the slot counts as empty.
  if (slot >= equipped.size()) return nullptr;
  const ItemPtr& item = MyPlayer::Get()->GetItemByDataID(equipped[slot].data_id());
  return item && item->count() > 0 ? ResourceItem::Get(item->data_id()) : nullptr;
}

void AutoCare::UseAutoPotion(bool isPlaying) {
  constexpr float low = 0.3f;
  // The later of the two times counts. Until it has passed there is neither a potion nor a
  // warning.
  if (std::max(*UseItemButton::PotionCooldownAt, *UseItemButton::worksAt) > worldClock.ServerTime()) return;
  const network::TUnit& me = MyPlayerUnit::Get()->TUnit();
  float hp = Ratio(float(me.hp()), float(me.max_hp())), mp = Ratio(float(me.mp()), float(me.max_mp()));
  const Slot slots[] = {{PotionInSlot(0), gameSettings.autoPotionAt.Get(), gameSettings.autoPotionForHP.Get(),
                         gameSettings.autoPotionForMP.Get()},
                        {PotionInSlot(1), gameSettings.autoPotionAt2.Get(), gameSettings.autoPotionForHP2.Get(),
                         gameSettings.autoPotionForMP2.Get()}};
  // A potion in either slot rules out the warning below, even if none is needed or fits now.
  if (isPlaying && (slots[0].potion || slots[1].potion)) {
    if (const ResourceItem* potion = ChoosePotion(slots, hp, mp)) UseItemButton::UseItem(potion, {});
    return;
  }
  GameContainer* field = GameContainer::Get();
  bool isWatching = field && field->observeTargetUnitID != 0;
  // Only below 30 percent, and not while another unit is being watched.
  if (hp < low && !isWatching && LobbyHud::Get()) LobbyHud::Get()->playerBlock->Hurt();
}

void AutoCare::Feed(int64_t petID, int foodID) {
  ++*mealsUnderWay;
  // Serves for success and failure alike, so that a failed meal is counted off too; a count that
  // stayed above 0 would stop all later feeding. The copied pointer keeps the counter alive until
  // the answer comes.
  auto answered = [meals = mealsUnderWay] { --*meals; };
  UseCashItemByDataID(nullptr, foodID, {.targetItemID = petID}, answered,
                      {.failed = answered, .withLoading = false, .notice = GameManager::Notice::None});
}

void AutoCare::UseAutoFeed() {
  if (nextFeeding > worldClock.ServerTime() || *mealsUnderWay > 0) return;
  // Moved on before the checks, so that a missing food or setting is not looked up again in each
  // frame.
  nextFeeding = worldClock.ServerTime() + 1;
  MyPlayer& me = *MyPlayer::Get();
  int foodID = gameSettings.petAutoFeedItem.Get(), type = gameSettings.petAutoFeed.Get();
  const ResourceItem* food = ResourceItem::Get(foodID);
  if (!food || food->addPetFullness <= 0 || me.GetOrCreateItem(foodID)->count() <= 0) return;
  for (const auto* pets : {&me.Public().support_pets(), &me.Public().combat_pets()}) {
    for (const network::TItem& pet : *pets) {
      // An ID of 0 marks a place without a pet. The waiting for meals is tested only before the
      // loop, so one round can feed several pets.
      const ResourceItem* kind = pet.id() != 0 ? ResourceItem::Get(pet.data_id()) : nullptr;
      if (kind && IsHungry(pet.option().pet_option().fullness(), kind->maxFullness, type)) Feed(pet.id(), foodID);
    }
  }
}

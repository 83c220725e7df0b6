/*
 * Answers questions about the player's pets, sends the requests that use them, and turns their
 * stats into lines for screens. State is read from MyPlayer and the world server's clock; what is
 * kept here is the time of the last switch for each slot and each pet, which Pets::Spawn writes
 * and WhyNotSpawn reads. Several functions need a player to exist, while GetOrderedPetList,
 * FindPet and GetMyPetStats cope without one. Stats pass through AsShown before their limits and
 * signs are judged, so that screens agree on sign and rounding.
 */
#include "features/pets/PetRules.h"

#include <fmt/format.h>

#include <cmath>

#include "core/NumberTexts.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "net/messages/players.pb.h"
#include "shell/Ask.h"
#include "shell/items/ItemOptions.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/AccountWatch.h"

using network::TItem;

// --- Order

ItemList GetOrderedPetList(const PetTest& predicate) {
  const MyPlayer* me = MyPlayer::Get();
  if (!me) return {};
  std::vector<std::pair<int32_t, ItemPtr>> keyed;
  for (const ItemPtr& pet : me->GetItemsByType(ItemType::PET)) {
    // Records with a count of 0 are skipped before the predicate sees them, and an empty predicate
    // lets the rest through.
    if (pet->count() < 1 || (predicate && !predicate(*pet))) continue;
    bool isSpawned = me->IsSpawned(pet->id());
    // INT32_MAX puts a pet that is called out on top. Keys are computed once for each pet, and the
    // stable sort below keeps equal ones in the player's order.
    keyed.emplace_back(isSpawned ? INT32_MAX : PetSortKey(GetData(*pet)->grade, pet->data_id(), pet->level()), pet);
  }
  std::ranges::stable_sort(keyed, std::greater(), [](auto& one) { return one.first; });
  ItemList pets;
  for (auto& [key, pet] : keyed) pets.push_back(std::move(pet));
  return pets;
}

// With large ids the sum wraps round.
int32_t PetSortKey(int grade, int dataID, int level) {
  // Grade 3, id 12 and level 5 give 3,120,500. From id 100 on the id reaches into the digits of
  // the grade: grade 1 with id 250 gives 3,500,000 and comes before it. The sum is unsigned
  // because signed overflow would be undefined; id 214,749 alone gives 2,147,490,000, which turns
  // negative as int32_t and sorts to the end.
  return int32_t(uint32_t(grade) * 1'000'000u + uint32_t(dataID) * 10'000u + uint32_t(level) * 100u);
}

// --- One pet

ItemPtr FindPet(int64_t id) {
  ItemPtr pet = MyPlayer::Get() ? MyPlayer::Get()->GetItem(id) : nullptr;
  // The row stays null for a missing pet, a count of 0 or an unknown data id, so the type is read
  // from a real row below.
  const ResourceItem* row = pet && pet->count() > 0 ? GetData(*pet) : nullptr;
  return row && row->type == ItemType::PET ? pet : nullptr;
}

bool IsCombatPet(const TItem& pet) { return GetData(pet) && GetData(pet)->ContainsTag(Tag::COMBAT); }
// The pet is alive again at the very moment of respawn_at, as the comparison is strict.
bool IsDeadPet(const TItem& pet) { return pet.option().pet_option().respawn_at() > worldClock.ServerTime(); }

bool IsDispatched(int64_t petID) { return IsDispatched(*MyPlayer::Get(), petID); }

int ShownCloseness(const TItem& pet) {
  auto& away = MyPlayer::Get()->Private().conquer_pets();
  auto found = std::ranges::find(away, pet.id(), &TItem::id);
  // A pet that is not away passes 0 as its start; the end of the list is checked first, because
  // there is no record to read there.
  return WorkOf(pet, nullptr, found == away.end() ? 0 : found->created_at(), worldClock.ServerTime(), 0).closeness;
}

// --- Slots

int64_t PetInSlot(PetSlot slot) {
  const network::TPlayerPublic& known = MyPlayer::Get()->Public();
  auto& pets = Fights(slot) ? known.combat_pets() : known.support_pets();
  // The slot's place within its kind: TAB_COMBAT_B is 3, which gives place 1 among the combat
  // pets. A shorter list means an empty slot.
  const int place = int(slot) % PetSlots::TAB_COUNT_BY_TYPE;
  return place < pets.size() ? pets[place].id() : 0;
}

ItemList PetsForSlot(PetSlot slot) {
  // Flipping the lowest bit pairs 0 with 1 and 2 with 3, which yields the other slot of the same
  // kind.
  return GetOrderedPetList([fights = Fights(slot), other = PetInSlot(PetSlot(int(slot) ^ 1))](auto& pet) {
    return IsCombatPet(pet) == fights && pet.id() != other;
  });
}

namespace {

// When a slot and a pet were last switched, on the world server's clock
OfAccount<std::map<int, double>> spawnedAtByTab;
OfAccount<std::map<int64_t, double>> spawnedAtById;

// Gives the first reason found, or an empty text when the switch may go ahead. Calling a pet back
// is exempt from the delay and from hunger, but not from the tests for dispatch and death.
std::string WhyNotSpawn(const TItem& pet, bool isSpawned, int slot) {
  const double now = worldClock.ServerTime(), limit = now - GameData::Get().GetFloat("SwitchPetDelaySecond", 5);
  for (double at : {(*spawnedAtByTab)[slot], (*spawnedAtById)[pet.id()]}) {
    // With a delay of 5, a switch at 100 and a clock at 102.5, the limit is 97.5 and the text says
    // 3 seconds. A slot or pet not seen before reads as 0. A time ahead of the clock is ignored,
    // so a clock that goes back does not lock the slot.
    if (!isSpawned && at > limit && at <= now) return L("Tab_Pet_Info_SpawnFailed_TooFast", std::ceil(at - limit));
  }
  if (IsDispatched(pet.id())) return L("Tab_Pet_Info_SpawnFailed_Dispatched");
  if (!isSpawned && pet.option().pet_option().fullness() <= 0) return L("Tab_Pet_Info_SpawnFailed_Hungry");
  return IsDeadPet(pet) ? L("Tab_Pet_Info_SpawnFailed_Dead") : "";
}

}  // namespace

void Pets::Spawn(Component* asker, const TItem& pet, bool isSpawned, int slot, std::function<void()> successAction) {
  if (IsAsking(asker)) return;
  if (std::string why = WhyNotSpawn(pet, isSpawned, slot); !why.empty()) return GameManager::Get().ShowToast(why);
  (*spawnedAtByTab)[slot] = (*spawnedAtById)[pet.id()] = worldClock.ServerTime();
  // The place carries the kind in its sign: combat slots 2 and 3 become 1 and 2, support slots 0
  // and 1 become -1 and -2. The slot must therefore suit the kind of the pet.
  const int place = IsCombatPet(pet) ? slot - 1 : -slot - 1;
  UsePet(asker, pet.id(), isSpawned ? PetUse::WITHDRAW : PetUse::SPAWN, place, {}, std::move(successAction));
}

void UsePet(Component* asker, int64_t petID, int use, int param2, std::optional<int> param3,
            std::function<void()> done) {
  UseCashItem(asker, petID, {.param1 = use, .param2 = param2, .param3 = param3}, std::move(done),
              {.skipRefreshEdge = true});
}

// --- Stats

PetSheet Utility::GetMyPetStats(const TItem& pet) {
  const MyPlayer* me = MyPlayer::Get();
  // A sheet of nothing but zeros counts as not there yet, and PetSheetOf then gets an empty span.
  bool hasSheet = me && std::ranges::any_of(me->stats.rawData, [](float value) { return value != 0; });
  return PetSheetOf(pet, hasSheet ? std::span<const float>(me->stats.rawData) : std::span<const float>());
}

constexpr float largeStat = 1'000'000;

static float AsShown(UnitStat stat, float value) {
  // The sign is turned before rounding, so the rounding applies to the number that is displayed.
  return Utility::RoundDown(value * float(GlobalConstants::GetStatSign(stat)), 2);
}

PetStatLines CombatStatLines(const TItem& pet) {
  const PetSheet sheet = Utility::GetMyPetStats(pet);
  PetStatLines lines;
  // The index in the sheet is the value of UnitStat; stats at 0 get no line.
  for (size_t i = 0; i < sheet.size(); i++) {
    if (sheet[i] == 0) continue;
    const float value = AsShown(UnitStat(i), sheet[i]);
    std::string name = PetStatName(UnitStat(i));
    std::string text = GlobalConstants::IsStatPercent(UnitStat(i)) ? Utility::SFormat("{0}%", value)
                       : value > largeStat                         ? Utility::ToUnitString(value)
                                                                   : Utility::SFormat("{0}", value);
    // Lines are matched by translated name, so a flat and a percent stat of one name can read "120
    // |  5%".
    if (auto same = std::ranges::find(lines, name, &PetStatLine::key); same != lines.end())
      same->value += "  |  " + text;
    else
      lines.push_back({name, text});
  }
  return lines;
}

PetStatLines SupportStatLines(const TItem& pet) {
  PetStatLines lines;
  const ResourceItem* row = GetData(pet);
  if (!row) return lines;
  for (auto& stat : row->equipAddStats.Stats()) {
    // A record without a level shows the values of level 1.
    const float value = stat.value.Get(std::max(pet.level(), 1));
    const std::string descKey = std::string(NameOf(stat.key)) + "_DESC";
    // A text equal to its key means that there is no translation, so the line stays without a
    // description and ShowStats makes it untappable.
    lines.push_back({L(fmt::format("UnitStat_{}", int(stat.key))), Utility::ToStatString(stat.key, value),
                     PetStatName(stat.key), L(descKey) == descKey ? "" : L(descKey, AsShown(stat.key, value))});
  }
  return lines;
}

PetStatLines SubOptionLines(const TItem& pet) {
  PetStatLines lines;
  for (const OptionData& option : ToSubOptionStats(pet)) lines.push_back({option.optionName, option.valueString});
  return lines;
}

std::string PetStatName(UnitStat stat) { return L(NameOf(stat)); }

std::string GetStatStr(UnitStat stat, float value) {
  value = AsShown(stat, value);
  if (GlobalConstants::IsStatPercent(stat)) return Utility::AttachSign(value) + "%";
  return value > largeStat ? Utility::ToUnitString(value) : Utility::AttachSign(value);
}

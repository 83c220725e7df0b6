// What buffs do to a unit, and what it says.
#include <ranges>

#include "core/Localization.h"
#include "core/Parse.h"
#include "data/ResourceBuff.h"
#include "data/ResourceItem.h"
#include "data/ResourceUnit.h"
#include "engine/base/Log.h"
#include "engine/elements/Image.h"
#include "engine/figures/Pool.h"
#include "engine/frame/Tween.h"
#include "net/messages/units.pb.h"
#include "net/records/Units.h"
#include "shell/GameManager.h"
#include "shell/Sounds.h"
#include "units/MyPlayerUnit.h"
#include "units/body/UnitSkin.h"
#include "units/body/UnitStarter.h"
#include "units/buffs/UnitBuff.h"
#include "units/effects/CustomEffectManager.h"
#include "world/Popup_UnitDialog.h"

static bool Tints(const ResourceBuff& buff) { return buff.addTintColor || buff.addTintDarkColor; }

// A view into the unit's own record, not a copy: use it before the record changes, or copy the
// buffs as Panel_Buffs does.
std::span<const network::TBuff* const> MovableUnit::Buffs() const {
  const auto& buffs = tunit->buffs().buffs();
  return {buffs.data(), size_t(buffs.size())};
}

bool MovableUnit::HasBuffByTag(Tag tag) const {
  return std::ranges::any_of(tunit->buffs().buffs(), [&](const network::TBuff& buff) {
    const ResourceBuff* data = ResourceBuff::Get(buff.data_id());
    return data && data->ContainsTag(tag);
  });
}

bool MovableUnit::HasBuffByDataID(int dataID) const {
  return std::ranges::any_of(tunit->buffs().buffs(),
                             [&](const network::TBuff& buff) { return buff.data_id() == dataID; });
}

// --- buffs. What comes or goes is shown once; how the unit looks always follows from all that it has.

void MovableUnit::RefreshBuff() {
  // Brings `shownBuffs` in line with the record: new buffs are added, known ones get their current
  // levels, and those that the record no longer has are removed.
  const auto& present = tunit->buffs().buffs();
  const bool hadAny = !shownBuffs.empty();
  for (const network::TBuff& buff : present) {
    if (!shownBuffs.contains(buff.id())) HandleBuffAdded(buff);
    // This makes the entry if HandleBuffAdded did not, even for a buff that the tables lack, so
    // its error is logged once and not at each refresh. An object that is already there is carried
    // over in the next line.
    ShownBuff& shown = shownBuffs[buff.id()];
    shown = {buff.data_id(), buff.out_level(), buff.in_level(), shown.object};
    if (shown.object) shown.object->Refresh(buff);
  }
  // What is noted here silences a buff only for the refresh that first shows it.
  heardBuffs.clear();
  for (auto next = shownBuffs.begin(); next != shownBuffs.end();) {
    // Steps on before the removal, which takes the entry out of the map and would leave the
    // iterator invalid.
    uint32_t id = (next++)->first;
    if (std::ranges::find(present, id, &network::TBuff::id) == present.end()) HandleBuffRemoved(id);
  }
  // When the last buff has just gone, this must run once more to bring back the usual scale, tint
  // and visibility.
  if (hadAny || !shownBuffs.empty()) ShowBuffs();
}

void MovableUnit::HandleBuffAdded(const network::TBuff& buff) {
  const ResourceBuff* data = ResourceBuff::Get(buff.data_id());
  if (!data) return LogError("Unknown ResourceBuff: {}", buff.data_id());
  MyPlayerUnit* me = MyPlayerUnit::Get();
  // Sides are seen from the player's unit; while there is none, the enemy's look is taken. A
  // `prefab` common to both sides goes first.
  const TemplatePath& bySide = me && IsAllyWith(me) ? data->allyPrefab : data->enemyPrefab;
  if (Node* object = PutOn(data->prefab ? data->prefab : bySide, data->targetPosition)) {
    shownBuffs[buff.id()].object = object->GetOrAdd<UnitBuff>();
  }
  for (const AddGhostTrail& entry : data->addGhostTrails) {
    // The buff's id goes along so that HandleBuffRemoved can find the effect again.
    if (entry.attachTo == EffectTarget::UNIT) CustomEffectManager::AddGhostTrailToUnit(entry, *this, buff.id());
  }
  for (const AddGlitter& entry : data->addGlitters) {
    if (entry.attachTo == EffectTarget::UNIT) CustomEffectManager::AddGlitterToUnit(entry, *this, buff.id());
  }
  if (Tints(*data)) newestTint = buff.id();
  // The looks above are needed in any case; only the sound and the label are left out.
  if (heardBuffs.contains(buff.id())) return;
  // With this tag the sound is played only if the buff is on the local player's unit.
  if (isLocalPlayer || !data->ContainsTag(Tag::PLAY_SOUND_TO_ME)) PlayFX(data->sound, *node);
  if (!data->statusKey.empty()) GameManager::Get().ShowCenterLabel(L(data->statusKey, resUnit->name));
}

void MovableUnit::HandleBuffRemoved(uint32_t id) {
  // The id must be in the map, since an empty node has no `mapped()`. Both callers take it from
  // there.
  const ShownBuff gone = shownBuffs.extract(id).mapped();
  const ResourceBuff* data = ResourceBuff::Get(gone.dataID);
  // Without a newest one, ShowTint settles for the last tinting buff in the map.
  if (data && Tints(*data)) newestTint = 0;
  if (gone.object) GiveBack(gone.object->node);
  CustomEffectManager::RemoveGhostTrailFromUnitByBuff(*this, id);
  CustomEffectManager::RemoveGlitterFromUnitByBuffID(*this, id);
}

void MovableUnit::ShowBuffs() {
  float scale = 1;
  bool hides = false;
  for (auto& [id, buff] : shownBuffs) {
    const ResourceBuff* data = ResourceBuff::Get(buff.dataID);
    if (!data) continue;
    hides |= data->ContainsTag(Tag::INVISIBLE);
    // Scales multiply: 1.5 and 2 give 3. Starting from 1 each time means that a buff that has gone
    // leaves nothing behind.
    if (!data->unitScale.Empty()) scale *= data->unitScale.Get({buff.outLevel, buff.inLevel}, 1, 1);
  }
  ShowTint();
  // The exchange stores the new value and compares the old one, so the plate is scaled again only
  // after a real change. Visibility below works the same way.
  if (std::exchange(multiplyUnitScale, scale) != scale) starter->RefreshScale();
  if (std::exchange(isInvisible, hides) != hides) ShowInvisible(hides);
}

void MovableUnit::ShowTint() {
  const ResourceBuff* shown = nullptr;
  for (auto& [id, buff] : shownBuffs) {  // the last one, or the newest
    const ResourceBuff* data = ResourceBuff::Get(buff.dataID);
    if (data && Tints(*data)) shown = data;
    // If the map gives tinting buffs 3, 5 and 9 in this order and 5 is the newest, the loop stops
    // with 5; if none is marked as newest, it ends with 9.
    if (id == newestTint) break;
  }
  shown ? unitSkin->SetTintColor(shown->addTintColor, shown->addTintDarkColor)
        : unitSkin->SetTintColor(resUnit->tintColor, resUnit->tintDarkColor);
}

void MovableUnit::ShowInvisible(bool hides) {
  // A dead avatar keeps its canvas hidden and its skeleton's alpha untouched, even when the
  // invisibility ends.
  const bool isTombStone = IsDead() && resUnit->ContainsTag(Tag::AVATAR);
  starter->SetPanelStatusBarActive(!hides);
  starter->SetCanvasUIEnabled(!hides && !isTombStone);
  unitSkin->node->SetActive(!hides);
  if (!hides && !isTombStone) unitSkin->SetSpineAlpha(1, 1);
  for (Cloth& cloth : clothes) {
    if (cloth.object) cloth.object->SetActive(!hides);
  }
  if (!hides && HasState(UnitState::RUNNING)) MovableUnit::HandleStateChanged();  // its dust and steps ended with it
}

void MovableUnit::ClearBuffs() {
  if (shownBuffs.empty()) return;
  while (!shownBuffs.empty()) HandleBuffRemoved(shownBuffs.begin()->first);
  // The map is empty by now, so this puts back scale 1, the unit's own tint and its visibility.
  ShowBuffs();
}

void MovableUnit::AnimateBuff(uint32_t id) {
  auto found = shownBuffs.find(id);
  if (found != shownBuffs.end() && found->second.object) found->second.object->Animate();
}

// --- speech

void MovableUnit::Say(std::string_view text, float seconds) {
  // Only the first blank splits: "/dialog Well met" gives the argument "Well met". Text without a
  // blank, or with nothing after it, is ignored.
  size_t blank = text.find(' ');
  if (blank == text.npos || blank + 1 == text.size()) return;
  std::string_view command = text.substr(0, blank), argument = text.substr(blank + 1);
  if (command == "/dialog") {
    const float shown = seconds > 0 ? seconds : Popup_UnitDialog::usualDuration;
    Popup_UnitDialog::Open()->Initialize(tunit->data_id(), argument, shown);
  }
  // An argument that is not a number shows no emotion.
  if (auto itemID = Utility::TryParse<int>(argument); itemID && command == "/emotion") ShowEmotion(*itemID);
}

// Above its head: it grows, stays for a moment and shrinks.
void MovableUnit::ShowEmotion(int itemID) {
  constexpr Vec2 overName{0, 2.5f};
  constexpr float growing = 0.33f, stays = 1.5f;
  const ResourceItem* item = ResourceItem::Get(itemID);
  if (!item) return;
  // One bubble is made at the first emotion and used again for later ones.
  if (!emotion) emotion = Instantiate("Emotion", starter->canvasAlwaysOn.Get());
  if (!emotion) return;
  emotion->SetGlobalPosition(starter->txtName->node->GlobalPosition() + overName);
  emotion->Find<Image>("Icon")->SetPicture(item->sprite.Get());
  // Else the shrinking of an earlier emotion could still run and close the new one too soon.
  StopTweens(emotion.Get());
  emotion->SetScale(0);
  // The whole takes 0.33 + 1.5 + 0.33 = 2.16 seconds. The bubble may be gone when growing ends,
  // hence the check.
  ScaleTo(emotion.Get(), 1, growing).SetEase(Ease::OutBack).Then([bubble = emotion] {
    if (bubble) ScaleTo(bubble.Get(), 0, growing).SetDelay(stays);
  });
}

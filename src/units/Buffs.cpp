// What buffs do to a unit, what it wears, and what it says.
#include <set>

#include "core/Localization.h"
#include "core/Parse.h"
#include "data/ResourceBuff.h"
#include "data/ResourceItem.h"
#include "data/ResourceUnit.h"
#include "engine/elements/Image.h"
#include "engine/figures/Pool.h"
#include "engine/frame/Tween.h"
#include "net/messages/units.pb.h"
#include "net/rules/Units.h"
#include "shell/GameManager.h"
#include "units/FieldEffects.h"
#include "units/FieldHud.h"
#include "units/MyPlayerUnit.h"
#include "units/UnitBuff.h"
#include "units/UnitSkin.h"
#include "units/UnitStarter.h"
#include "world/Popup_UnitDialog.h"

bool MovableUnit::HasBuffByTag(Tag tag) const {
  return std::ranges::any_of(tunit->buffs().buffs(), [&](const network::TBuff& buff) {
    const ResourceBuff* data = ResourceBuff::Get(buff.data_id());
    // A buff without data has no tags and does not count.
    return data && data->ContainsTag(tag);
  });
}

bool MovableUnit::HasBuffByDataID(int dataID) const {
  return std::ranges::any_of(tunit->buffs().buffs(),
                             [&](const network::TBuff& buff) { return buff.data_id() == dataID; });
}

// --- buffs. What comes or goes is shown once; how the unit looks always follows from all that it has.

void MovableUnit::RefreshBuff() {
  // Brings the unit's own records in line with the buffs in tunit. Each buff is copied under its
  // ID and a new one gets its effect, sound and words once; then records and figures whose ID is
  // gone are removed. Only after that does ShowBuffs work out the look, as it reads the finished
  // list.
  std::set<uint32_t> present;
  for (const network::TBuff& buff : tunit->buffs().buffs()) {
    present.insert(buff.id());
    // Has to be asked before the next line stores the buff, or nothing would ever be new.
    bool isNew = !buffs.contains(buff.id());
    buffs[buff.id()] = std::make_shared<const network::TBuff>(buff);
    if (isNew) ShowBuffAdded(buff);
    // The lookup leaves an empty entry for a buff without a figure; the second clean-up below
    // removes it again.
    if (Ref<UnitBuff> object = buffObjects[buff.id()]) object->Refresh(buff);
  }
  std::erase_if(buffs, [&](auto& buff) { return !present.contains(buff.first); });
  std::erase_if(buffObjects, [&](auto& entry) {
    if (present.contains(entry.first)) return !entry.second;
    if (entry.second) GiveBack(entry.second->node);
    return true;
  });
  ShowBuffs();
  if (isLocalPlayer) FieldHud::Get().RefreshBuffs();
}

void MovableUnit::ShowBuffAdded(const network::TBuff& buff) {
  const ResourceBuff* data = ResourceBuff::Get(buff.data_id());
  if (!data) return;
  MyPlayerUnit* me = MyPlayerUnit::Get();
  bool isAlly = me && IsAllyWith(me);
  // The buff's common effect comes first, then the one for allies or enemies, and the first that
  // yields a figure is the only one. While there is no local player the unit counts as an enemy.
  for (const TemplatePath* effect : {&data->prefab, isAlly ? &data->allyPrefab : &data->enemyPrefab}) {
    Node* object = PutOn(*effect, data->targetPosition);
    if (!object) continue;
    buffObjects[buff.id()] = object->GetOrAdd<UnitBuff>();
    break;
  }
  // With the tag only the player whose unit it is hears the sound.
  if (isLocalPlayer || !data->ContainsTag(Tag::PLAY_SOUND_TO_ME)) PlaySound(data->sound, position);
  if (!data->statusKey.empty()) GameManager::Get().ShowCenterLabel(L(data->statusKey, resUnit->name));
}

void MovableUnit::ShowBuffs() {
  // Without buffs this passes one more time after the last has gone, to put the usual look back,
  // and then returns at once.
  if (buffs.empty() && !std::exchange(looksBuffed, false)) return;
  looksBuffed = !buffs.empty();
  const ResourceBuff* tint = nullptr;  // of several the one that came last
  float scale = 1;
  bool hides = false;
  for (auto& [id, buff] : buffs) {
    const ResourceBuff* data = ResourceBuff::Get(buff->data_id());
    if (!data) continue;
    hides |= data->ContainsTag(Tag::INVISIBLE);
    if (data->addTintColor || data->addTintDarkColor) tint = data;
    // Scales multiply, starting from 1 on each call: 1.5 and 0.8 together give 1.2, however often
    // this runs.
    if (!data->unitScale.Empty()) scale *= data->unitScale.Get({buff->out_level(), buff->in_level()}, 1, 1);
  }
  if (tint)
    unitSkin->SetTintColor(tint->addTintColor, tint->addTintDarkColor);
  else
    unitSkin->SetTintColor(resUnit->tintColor, resUnit->tintDarkColor);
  if (std::exchange(multiplyUnitScale, scale) != scale) starter->RefreshScale();
  // Going on only when this changes leaves the node and the canvas alone during ordinary
  // refreshes.
  if (std::exchange(isInvisible, hides) == hides) return;
  unitSkin->node->SetActive(!hides);
  // An avatar that is dead keeps its canvas off even when it becomes visible again.
  starter->SetCanvasUIEnabled(!hides && !(IsDead() && resUnit->ContainsTag(Tag::AVATAR)));
}

// As if it had never had any: somebody else gets its body.
void MovableUnit::DropBuffs() {
  for (auto& [id, object] : buffObjects) {
    if (object) GiveBack(object->node);
  }
  // Both lists are emptied before ShowBuffs, which then finds no buffs and resets tint, scale and
  // visibility.
  buffObjects.clear();
  buffs.clear();
  ShowBuffs();
}

void MovableUnit::AnimateBuff(uint32_t id) {
  // Uses find, because the index operator would add an empty entry for an unknown ID.
  auto found = buffObjects.find(id);
  if (found != buffObjects.end() && found->second) found->second->Animate();
}

// --- clothes

Node* MovableUnit::PutOn(const LazyLoad<Node>& thing, UnitSkinPosition place) {
  Node* at = unitSkin->Target(place);
  // A skin that lacks the place gets the thing on the unit's own node.
  return TakePooled(thing, at ? at : node);
}

void MovableUnit::RefreshClothes() {
  for (int slot = 0; slot < EquipSlot::COUNT; slot++) {
    const network::TItem* worn = WornItem(tunit->clothes(), slot);
    const ResourceItem* item = worn ? ResourceItem::Get(worn->data_id()) : nullptr;
    Cloth& cloth = clothes[size_t(slot)];
    int id = item ? item->id : 0;
    // An unchanged item keeps its figure instead of being taken from the pool anew. The ID is
    // stored even if no figure comes of it, so that is not tried again until the item changes.
    if (std::exchange(cloth.itemID, id) == id) continue;
    if (cloth.object) GiveBack(cloth.object.Get());
    cloth.object = item ? PutOn(item->prefab, item->targetPosition) : nullptr;
  }
}

void MovableUnit::DropClothes() {
  for (Cloth& cloth : clothes) {
    if (cloth.object) GiveBack(cloth.object.Get());
    // Forgets the item ID as well, by which RefreshClothes would otherwise skip the slot.
    cloth = {};
  }
  if (emotion) GiveBack(emotion.Get());
}

// --- speech

void MovableUnit::Say(std::string_view text, float seconds) {
  // Only the first blank divides the text: "/dialog Hello there" gives the command "/dialog" and
  // the argument "Hello there". A text without a blank, or with nothing after it, is ignored.
  size_t blank = text.find(' ');
  if (blank == text.npos || blank + 1 == text.size()) return;
  std::string_view command = text.substr(0, blank), argument = text.substr(blank + 1);
  if (command == "/dialog") Popup_UnitDialog::Show(tunit->data_id(), argument, seconds);
  if (auto itemID = Utility::TryParse<int>(argument); itemID && command == "/emotion") ShowEmotion(*itemID);
}

// Above its head: it grows, stays for a moment and shrinks.
void MovableUnit::ShowEmotion(int itemID) {
  constexpr float growing = 0.33f, stays = 1.5f;
  const ResourceItem* item = ResourceItem::Get(itemID);
  if (!item || !GameManager::Get().emotionAvailable.Get()) return;
  // One bubble serves all emotions of the unit, so a new one takes the place of that still
  // showing.
  if (!emotion) emotion = TakePooled("Emotion", starter->canvasAlwaysOn.Get());
  if (!emotion) return;
  emotion->Find<Image>("Icon")->SetPicture(item->sprite.Get());
  // Otherwise the shrinking of the emotion before could still run and hide the new one too early.
  StopTweens(emotion.Get());
  emotion->SetScale(0);
  // In all 0.33 + 1.5 + 0.33 = 2.16 seconds. The bubble may be gone by the time it should shrink,
  // hence the check.
  ScaleTo(emotion.Get(), 1, growing).SetEase(Ease::OutBack).Then([bubble = emotion] {
    if (bubble) ScaleTo(bubble.Get(), 0, growing).SetDelay(stays);
  });
}

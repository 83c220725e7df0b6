/*
 * Fills a skeleton on a screen with the figure from the template of a unit or item, and adds tint,
 * motion and gear. The Show methods turn what they are given into a unit or item and hand it to
 * the SetUnitSkeletonUI functions, which take body and skin through TakeFigure. The answer whether
 * a figure is seen is passed back up, and ShowGround switches the ground by it.
 */
#include "units/body/UnitFigure.h"

#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "data/ResourceUnit.h"
#include "net/messages/players.pb.h"
#include "net/records/Units.h"
#include "units/MyPlayerUnit.h"
#include "units/body/GearAttachment.h"
#include "units/body/SkeletonSlotUtility.h"

REGISTER(UnitFigure)

static void SetGear(SkeletonPlayer& avatar, const network::TItem* gear) {
  Node* holder = avatar.node->Parent();
  auto* attachment = holder->GetInChildren<GearAttachment>();
  // Made only once there is a gear; an attachment from an earlier call is used again, and is told
  // of a null gear too.
  if (!attachment && gear) attachment = Instantiate<GearAttachment>("Gear", holder);
  if (attachment) attachment->Initialize(gear, &avatar);
}

// As the figure in a template looks. One that is shown already goes on moving.
static bool TakeFigure(SkeletonPlayer& avatar, const Node* body, std::optional<std::string_view> skin,
                       std::string_view motion) {
  const SkeletonPlayer* world = body ? body->GetInChildren<SkeletonPlayer>() : nullptr;
  // The same body is not set again, which would restart it. A missing figure, or a body that
  // SetBody refuses, hides the avatar.
  bool isShown = world && ((avatar.Data() && avatar.body == world->body) || avatar.SetBody(world->body));
  avatar.node->SetActive(isShown);
  if (!isShown) return false;
  avatar.SetSkin(skin.value_or(world->skin));
  avatar.flip = world->flip;
  if (auto* slots = body->GetInChildren<SkeletonSlotUtility>()) slots->ApplyGenes({}, avatar);
  if (!motion.empty()) avatar.Loop(motion);
  return true;
}

// Without a unit the colours go back to plain ones, else an avatar used again would keep the last
// unit's tint.
static void Tint(SkeletonPlayer& avatar, const ResourceUnit* unit) {
  avatar.color = unit ? unit->tintColor : Color();
  avatar.dark = unit ? unit->tintDarkColor : Color{0, 0, 0};
}

bool Utility::SetUnitSkeletonUI(SkeletonPlayer& avatar, const ResourceUnit* unit, std::string_view animationName,
                                const network::TItem* gear) {
  const Node* body = unit ? unit->prefab.Get() : nullptr;
  const bool isMadeOfGenes = body && body->GetInChildren<SkeletonSlotUtility>();
  if (isMadeOfGenes && unit->uiPrefab) body = unit->uiPrefab.Get();  // its own for screens
  bool isShown = TakeFigure(avatar, body, unit ? unit->skin : "", animationName);
  Tint(avatar, unit);
  // Comes after TakeFigure, so that the attachment meets the new body; a hidden figure gets no
  // gear.
  SetGear(avatar, isShown ? gear : nullptr);
  return isShown;
}

bool Utility::SetUnitSkeletonUI(SkeletonPlayer& avatar, const ResourceItem* item, std::string_view animationName) {
  Tint(avatar, nullptr);
  SetGear(avatar, nullptr);
  return TakeFigure(avatar, item ? item->prefab.Get() : nullptr, {}, animationName);
}

bool Utility::Initialize(SkeletonPlayer& skeleton, const ResourceUnit* unit) {
  if (skeleton.Data()) skeleton.SetBody(skeleton.body);  // else the same one would go on moving
  return SetUnitSkeletonUI(skeleton, unit, "");
}

bool UnitFigure::Show(const ResourceUnit* unit, const network::TItem* gear) {
  return ShowGround(Utility::SetUnitSkeletonUI(*avatar, unit, "Idle", gear));
}

bool UnitFigure::Show(const ResourceItem* item) {
  // When the item has no figure of its own, the first call hides avatar and ground, and Show for
  // its unit may bring both back.
  return ShowGround(Utility::SetUnitSkeletonUI(*avatar, item)) || (item && Show(item->Unit()));
}

bool UnitFigure::Show(const network::TPlayer& player) {
  const ResourceItem* skin = ResourceItem::Get(player.public_().avatar().data_id());
  // News of one's own record may come without the clothes, which the field knows.
  const MyPlayerUnit* me = player.has_clothes() ? nullptr : MyPlayerUnit::Get();
  const bool isMe = me && me->TUnit().player_id() == player.id();
  const network::TUnitClothes& clothes = isMe ? me->TUnit().clothes() : player.clothes();
  const auto& equipments = clothes.equipments();
  const network::TItem* gear = WornItem(clothes, EquipSlot::GEAR);
  // A gear skin replaces the gear in looks. The list may be too short to hold that slot, so its
  // size is checked first.
  if (equipments.size() > EquipSlot::GEAR_SKIN && equipments[EquipSlot::GEAR_SKIN].data_id() >= 1)
    gear = &equipments[EquipSlot::GEAR_SKIN];
  return Show(ResourceUnit::Get(skin ? skin->unitID : ItemIDs::DEFAULT_AVATAR1), gear);
}

void UnitFigure::Poke() {
  // ThenLoop is reached only if one of the two played, so a body with neither keeps its motion.
  if (avatar->Play(0, "Stun1") || avatar->Play(0, "Stun")) avatar->ThenLoop("Idle");
}

bool UnitFigure::ShowGround(bool on) {
  goGround->SetActive(on);
  return on;
}

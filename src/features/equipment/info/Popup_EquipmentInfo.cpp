#include "features/equipment/info/Popup_EquipmentInfo.h"

#include <fmt/chrono.h>

#include "core/Clock.h"
#include "core/NumberTexts.h"
#include "core/Renew.h"
#include "engine/elements/OnItsSide.h"
#include "engine/input/ScreenChange.h"
#include "features/equipment/EquipmentRules.h"
#include "features/equipment/GearRequests.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/records/Parameters.h"
#include "rules/EquipmentGrowth.h"
#include "rules/GearUse.h"
#include "rules/LevelUp.h"
#include "ui/Nodes.h"

REGISTER(Popup_EquipmentInfo)

// What the player has locked on this device; the server is told too.
static GameHashSetPrefs<int64_t> lockedIDs("Popup_EquipmentInfo_LockedIDs", {.autoSave = true, .eachChain = true},
                                           [] { gameEvents.DispatchEvent(GameEventType::LOCKED_EQUIPMENT_UPDATED); });

bool IsLocked(int64_t itemID) {
  constexpr int locked = 1;
  const ItemPtr& item = MyPlayer::Get()->GetItem(itemID);
  return lockedIDs.Contains(itemID) || (item && EquipmentLock(*item) == locked);
}

static const bool isFilled =
    lookAtEquipment.Fill([](const ItemPtr& piece) { ShowEquipmentInfo(piece, EquipmentMode::VIEW_ONLY_WITH_OPTIONS); });

void ShowEquipmentInfo(const ItemPtr& item, EquipmentMode mode, OwnedCall<> registered) {
  GameManager::Get().ShowPopup<Popup_EquipmentInfo>()->Initialize(item, mode, std::move(registered));
}

void Popup_EquipmentInfo::InitializeUsingToken(const std::vector<std::string>& tokens) {
  ItemScreen::InitializeUsingToken(tokens);
  Initialize(Item(), ParseEnum<EquipmentMode>(tokens.size() > 1 ? tokens[1] : "").value_or(EquipmentMode::DEFAULT));
}

// What is only looked at may be the player's own.
void Popup_EquipmentInfo::HandleEvent(const GameEvent& event) {
  if (!shown || event.type != GameEventType::MY_PLAYER_ITEM_UPDATED) return;
  const ItemPtr changed = event.args[1].Share<network::TItem>();
  if (changed && changed->id() == shown->id()) shown = changed;
}

void Popup_EquipmentInfo::Initialize(const ItemPtr& item, EquipmentMode how, OwnedCall<> callback) {
  if (!item || !item->has_option() || !GetData(*item)) return Hide();
  itemID = item->id();
  if (how == EquipmentMode::VIEW_ONLY_WITH_OPTIONS) shown = item;
  mode = how;
  registered = std::move(callback);
  toggleLock->SetIsOnWithoutNotify(IsLocked(itemID));
  tabBar->onTabSelected.Set(this, [this](int) { Redraw(); });
  if (IsOwnersView()) return;
  tabBar->OnSelectTab(TAB_INDEX_STAT, {.silently = true});
  tabBar->node->SetActive(false);
  goGoods->SetActive(false);
  if (!LiesOnItsSide()) goFrame->Stretch(16, 260, 16, 260);  // there is less to show
}

void Popup_EquipmentInfo::Draw() {
  isRepairing = false;
  stage->Show(Item());
  RefreshTimeLeft();
  RefreshRepairStrip();
  LockTab(TAB_INDEX_UPGRADE, Row().maxOrbSlot > 0 ? L("Popup_EquipmentInfo_RealmEquipment_LockUpgrade") : "");
  LockTab(TAB_INDEX_TAMA, HasTamaSlot(*Item()) ? "" : L("Popup_EquipmentInfo_LockTamaTab"));
  tabBar->Page().Get<EquipmentTab>()->Refresh();
}

void Popup_EquipmentInfo::OnLock(bool isLocked) {
  isLocked ? lockedIDs.Add(itemID) : lockedIDs.Remove(itemID);
  network::UseCashItem request;
  request.set_item_id(itemID);
  request.set_param1(isLocked ? GearUse::LOCK : GearUse::UNLOCK);
  auto failed = [this] { toggleLock->SetIsOnWithoutNotify(IsLocked(itemID)); };  // the server may keep it locked
  Load(this, request, {}, {.failed = failed, .notice = GameManager::Notice::None});
}

void Popup_EquipmentInfo::RefreshTimeLeft() {
  txtTimeLeft->node->SetActive(Item()->until_at() != 0);
  if (Item()->until_at() == 0) return;
  auto until = std::time_t(Utility::ToSeconds(Utility::ToLocalTime(Utility::FromSeconds(Item()->until_at()))));
  std::string text = L("Popup_EquipmentInfo_ExpiredAt", fmt::format("{:%Y-%m-%d %H:%M}", fmt::gmtime(until)));
  txtTimeLeft->SetText(Utility::SFormat("<color={0}>{1}</color>", IsExpired() ? "#FF5532" : "#FFF031", text));
}

void Popup_EquipmentInfo::LockTab(EquipmentInfoTab tab, const std::string& reason) {
  tabBar->SetTabLock(tab, false);
  if (reason.empty()) return;
  if (tabBar->Value<EquipmentInfoTab>() == tab)
    tabBar->OnSelectTab(TAB_INDEX_STAT, {.bMoveWithTween = true, .silently = true});
  tabBar->SetTabLock(this, tab, true, [reason] { Utility::ToToast(reason); });
}

// --- The repair strip: a tap uses one material, a longer press counts up

void Popup_EquipmentInfo::RefreshRepairStrip() {
  const int durability = Item()->option().durability();
  ItemList materials = GetRepairMaterials();
  std::ranges::reverse(materials);
  const bool isBroken = Row().maxDurability > 0 && durability < 1;
  panelRepair->SetActive(IsOwnersView() && (!materials.empty() || isBroken));
  panelDurabilityAlert->SetActive(isBroken);

  const auto cells = Utility::GetRecycleChildren(cellRepairItem.Get(), int(materials.size()));
  std::vector<int> kinds;
  for (const ItemPtr& material : materials) kinds.push_back(material->data_id());
  if (Utility::Renew(repairKinds, kinds)) {  // the finger did not mean the one that is there now
    for (Node* cell : cells) MeansAnother(cell);
  }
  for (size_t i = 0; i < cells.size(); i++) {
    const ResourceItem* material = GetData(*materials[i]);
    const int64_t owned = GetItemCount(*materials[i]);
    const int held = material->id == heldMaterialID ? heldCount : 0;
    cells[i]->Find<Image>("Icon")->SetPicture(GetIcon(*material));
    cells[i]->Find<Label>("Text_Amount")->SetText(Utility::ToUnitString(owned - held));
    AnimatedButton* button = cells[i]->Get<AnimatedButton>();
    button->SetInteractable(owned > 0);
    button->SetOnAutoClick(this, [=, this] { OnClickRepairItem(*material, *button); });
    button->SetOnReleased(this, [=, this](bool isInside) { OnReleaseRepairItem(material->id, isInside && owned > 0); });
    if (held == 0) continue;
    int64_t added = std::min<int64_t>(held * RepairPerUnit(*material, Row()), Row().maxDurability - durability);
    stage->cell->RefreshDurability(durability, int(added));
  }
}

void Popup_EquipmentInfo::OnClickRepairItem(const ResourceItem& material, AnimatedButton& button) {
  if (std::exchange(heldMaterialID, material.id) != material.id) heldCount = 0;
  auto isWhole = [&] {
    return Item()->option().durability() + heldCount * RepairPerUnit(material, Row()) >= Row().maxDurability;
  };
  if (isWhole() || heldCount >= MyPlayer::Get()->GetItemCount(material.id)) {
    button.enableAutoClick = false;
    return;
  }
  heldCount++;
  if (isWhole()) button.enableAutoClick = false;
  RefreshRepairStrip();
}

void Popup_EquipmentInfo::OnReleaseRepairItem(int dataID, bool isInside) {
  int count = std::exchange(heldMaterialID, 0) == dataID ? heldCount : 0;
  heldCount = 0;
  if (!Alive() || !HasItem()) return;
  if (count == 0 && Item()->option().durability() < Row().maxDurability) count = 1;  // a tap
  isRepairing = isInside && count > 0;
  if (isRepairing) return RequestRepair(this, *Item(), {{dataID, count}});
  if (isInside) Utility::ToToast("Popup_EquipmentInfo_AlreadyMaxDurability");
  Refresh();
}

// The bag: the player in what is worn, and three tabs.
#include <fmt/format.h>

#include <set>

#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "data/GameData.h"
#include "data/ResourceUnit.h"
#include "features/equipment/EquipmentRules.h"
#include "features/inventory/bag/Tab_Inventory_Equipments.h"
#include "features/inventory/bag/Tab_Inventory_Items.h"
#include "features/inventory/craft/Tab_Inventory_Craft.h"
#include "items/cells/GoodsStrip.h"
#include "items/cells/IGoodsViewer.h"
#include "items/received/Received.h"
#include "net/messages/players.pb.h"
#include "net/messages/units.pb.h"
#include "rules/Items.h"
#include "shell/BadgeSource.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/Stats.h"
#include "ui/OpenScreen.h"
#include "ui/texts/GameTexts.h"
#include "ui/texts/Title.h"
#include "units/MyPlayerUnit.h"
#include "units/body/UnitFigure.h"
#include "world/Room.h"

using namespace Inventory;

const BadgeSource newItems("Inventory", {GameEventType::MY_PLAYER_ITEM_UPDATED}, HasNewItems);
const BadgeSource gotGacha("Inventory", {GameEventType::MY_PLAYER_ITEM_UPDATED}, Tab_Inventory_Craft::HasNew);

class Popup_Inventory : public UIPopup, public IGoodsViewer {
  FIELDS(UIPopup, tab, items, equipments, craft, goods, goItemsSpace, goEquipmentsSpace, goHero, goSmelting, txtName,
         txtLevel, txtPower, traTitle, avatarView, equippedFromInventory)
  ACTIONS(OnIncreaseItemsSpace, OnIncreaseEquipmentsSpace, OnAvatar, OnClickAvatar, OnMoveToEquipment)
  REDRAWS_ON(MY_PLAYER_UPDATED, MY_UNIT_UPDATED, MY_STATS_UPDATED, ROOM_PLAYER_UPDATED, LOCKED_EQUIPMENT_UPDATED)
 public:
  Ref<Tab_Inventory_Equipments> equipments;

  void Created() override {
    UIPopup::Created();
    for (Component* part : goSmelting->AllInChildren<Component>()) {
      if (auto* panel = dynamic_cast<ITamaPanel*>(part)) equipments->tamaPanel = panel;
    }
    for (UITabBarEx* bar : {tab.Get(), equipments->tabEquipments.Get()})
      bar->SetTabEnableGeneralValidator(this, [this] { return !blockHide; });
    tab->onTabSelected.Set(this, [this](int) { Redraw(); });
  }

  void Activated() override {
    equipments->tabEquipments->OnSelectTab(Tab_Inventory_Equipments::TAB_EQUIPMENTS_EQUIPMENT, {.silently = true});
    items->goEquipItemToggle->SetActive(false);
    oldEquipments.reset();
    UIPopup::Activated();
    RefreshStat();
  }

  void Started() override {
    UIPopup::Started();
    if (IsOpen()) OfferReroll();
  }

  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    InventoryLink link = ParseInventoryLink(Utility::GetSafe(tokens, 0));
    if (link.craftTab) return ShowCraftTab(*link.craftTab, link.craftRow);
    if (link.tab >= 0) tab->SetSelectedTabIndex(InventoryTab(link.tab));
  }

  void RefreshGoods(std::vector<int> goodsIDs) override { goods->RefreshGoods(std::move(goodsIDs)); }

  void ShowCraftTab(int index, std::optional<int> row = {}) {
    tab->SetSelectedTabIndex(TAB_CRAFT);
    if (tab->Value<InventoryTab>() == TAB_CRAFT) craft->Show(index, row);
  }

  void Hide() override {
    if (blockHide) return;
    if (MyPlayer::Get()) {
      newItems.Refresh();
      gotGacha.Refresh();
    }
    UIPopup::Hide();
  }

  void HandleEvent(const GameEvent& event) override {
    if (blockHide) return;
    if (event.type == GameEventType::MY_UNIT_UPDATED || event.type == GameEventType::MY_STATS_UPDATED) RefreshStat();
  }

  void Refresh() override {
    const MyPlayerUnit* unit = MyPlayerUnit::Get();
    if (!unit || !MyPlayer::Get()) return Hide();
    RefreshExpanding();
    RefreshTab();
    RefreshGoods();
    RefreshPlayerInfo();
    RefreshTitle();
    RefreshGear(unit->TUnit().clothes());
    RefreshAvatar(unit->TUnit().clothes());
    tab->RefreshBadge(TAB_ITEMS, HasNewItems());
    tab->RefreshBadge(TAB_CRAFT, Tab_Inventory_Craft::HasNew());
  }

  void RefreshGoods() override {
    if (ShowsTamas() && goods->RefreshGoods("Popup_Inventory_Tama")) return;
    if (!goods->RefreshGoods("Popup_Inventory")) goods->RefreshGoods(std::vector<int>());
  }

 private:
  bool IsBusy() const override { return blockHide; }

  // --- Life

  // A paid option that still waits is decided first. Of two, that of the first ticket.
  void OfferReroll() {
    for (int ticketID : {ItemIDs::UTILITY_REROLL_WEAPON_OPTION, ItemIDs::UTILITY_COMMON_REROLL_WEAPON_OPTION}) {
      const ItemPtr& ticket = MyPlayer::Get()->GetItemByDataID(ticketID, {.checkSlot = false});
      if (!ticket || RerollTargetID(*ticket) == 0) continue;
      const ItemPtr item = GetItemUnderReroll(ticketID);
      if (item) OpenScreen(fmt::format("Popup_EquipmentSubOptionChange:{}", item->id()));
      return;
    }
  }

  // Once at each opening, and when the field knows other quick slots.
  void RefreshStat() {
    if (!MyPlayer::Get()) return;
    std::set<int64_t> ids;
    for (const network::TItem& entry : MyPlayer::Get()->Private().equip_items()) ids.insert(entry.id());
    if (std::exchange(oldEquipments, ids) != ids) MyPlayer::Get()->UpdateStats(this);
  }

  // --- Drawing

  bool ShowsTamas() {
    return tab->Value<InventoryTab>() == TAB_EQUIPMENTS &&
           equipments->Shown() == Tab_Inventory_Equipments::TAB_EQUIPMENTS_TAMA;
  }

  // Recipes take the whole window, and the smelting panel takes the figure's place.
  void RefreshExpanding() {
    bool smelts = ShowsTamas() && equipments->tamaPanel;
    goSmelting->SetActive(smelts);
    goHero->SetActive(!smelts && tab->Value<InventoryTab>() != TAB_CRAFT);
    goItemsSpace->SetActive(tab->Value<InventoryTab>() == TAB_ITEMS);
    goEquipmentsSpace->SetActive(tab->Value<InventoryTab>() == TAB_EQUIPMENTS);
  }

  void RefreshTab() {
    if (tab->Value<InventoryTab>() == TAB_CRAFT) return craft->Refresh();
    if (tab->Value<InventoryTab>() == TAB_ITEMS) {
      items->Refresh();
      return goItemsSpace->Find<Label>("Label")->SetText(items->grid->SpaceText());
    }
    equipments->RefreshEquipments();
    Label& space = *goEquipmentsSpace->Find<Label>("Label");
    space.SetText(equipments->SpaceText(space));
    const BagTab shown = equipments->Shown();
    goEquipmentsSpace->Find("Plus")->SetActive(shown == Tab_Inventory_Equipments::TAB_EQUIPMENTS_EQUIPMENT);
  }

  void RefreshPlayerInfo() {
    txtName->SetLiteralText(MyPlayer::Get()->Name());
    txtLevel->SetText(Utility::GetPlayerLevelText(MyPlayer::Get()->Public()));
    txtPower->SetText(Utility::ToUnitString(Stats::Power()));
  }

  void RefreshTitle() {
    int id = Room::Get() ? Room::Get()->MyTRoomPlayer().public_().title_data_id() : 0;
    if (std::exchange(oldTitleDataID, id) == id) return;
    traTitle->DestroyChildren();
    Utility::SetTitleUI(id, *traTitle, {0.5f, 0});
  }

  void RefreshGear(const network::TUnitClothes& clothes) {
    auto worn = SortClothesEquipmentsForUI(clothes);
    for (int slot = 0; slot < EquipSlot::COUNT; slot++) {
      if (EquipSlot::IsSkinSlot(slot)) continue;
      Cell_Item& cell = *At(equippedFromInventory, EquipSlot::ToEquipmentSlot(slot));
      const network::TItem* item = Utility::GetSafe(worn, slot);
      cell.node->SetActive(item && GetData(*item));
      if (!cell.node->IsActiveSelf()) continue;
      cell.Refresh(*item);
      cell.bt->SetOnClick(this, [id = item->id()] { OpenScreen(fmt::format("Popup_EquipmentInfo:{}", id)); });
    }
  }

  void RefreshAvatar(const network::TUnitClothes& clothes) {
    auto wornAt = [&](int slot) -> const network::TItem& {
      return slot < clothes.equipments_size() ? clothes.equipments(slot) : network::TItem::default_instance();
    };
    const network::TItem &gear = wornAt(EquipSlot::GEAR), &skin = wornAt(EquipSlot::GEAR_SKIN);
    int avatarID = MyPlayer::Get()->Public().avatar().data_id();
    std::tuple look(avatarID, gear.id(), gear.level(), skin.id());
    if (std::exchange(oldLook, look) == look) return;
    const ResourceItem* avatar = ResourceItem::Get(avatarID);
    const network::TItem* shownGear = skin.data_id() > 0 ? &skin : &gear;
    avatarView->Show(ResourceUnit::Get(avatar ? int(avatar->unitID) : avatarID), gear.id() > 0 ? shownGear : nullptr);
  }

  void OnShop() {
    if (!blockHide) OpenScreen("Popup_Shop");
  }
  void OnIncreaseItemsSpace() { OnShop(); }
  void OnIncreaseEquipmentsSpace() { OnShop(); }
  void OnAvatar() { OpenScreen("Popup_Closet"); }
  void OnClickAvatar() { avatarView->Poke(); }
  void OnMoveToEquipment() { tab->SetSelectedTabIndex(TAB_EQUIPMENTS); }

  Ref<UITabBarEx> tab;
  Ref<Tab_Inventory_Items> items;
  Ref<Tab_Inventory_Craft> craft;
  Ref<GoodsStrip> goods;
  Ref<Node> goItemsSpace, goEquipmentsSpace, goHero, goSmelting, traTitle;
  Ref<Label> txtName, txtLevel, txtPower;
  Ref<UnitFigure> avatarView;
  std::vector<Ref<Cell_Item>> equippedFromInventory;  // by EquipSlot::ToEquipmentSlot, in the order for screens

  // What shows now
  std::optional<int> oldTitleDataID;
  std::optional<std::tuple<int, int64_t, int, int64_t>> oldLook;  // avatar, gear, its level, its skin
  std::optional<std::set<int64_t>> oldEquipments;                 // in the quick slots
};
REGISTER(Popup_Inventory)

// --- For the other features

static Ref<Popup_Inventory> OpenBag() { return GameManager::Get().GetPopup<Popup_Inventory>(); }

const bool isFilled = showLastCraftTab.Fill([] {
  if (auto bag = OpenBag(); bag && Tab_Inventory_Craft::HasNew()) bag->ShowCraftTab(INT_MAX);
});

bool Inventory::IsOpen() { return bool(OpenBag()); }

ItemList Inventory::SelectedItems() { return OpenBag() ? OpenBag()->equipments->SelectedItems() : ItemList(); }

void Inventory::SelectOrDeselectEquipmentToDecompose(const ItemPtr& item) {
  if (OpenBag()) OpenBag()->equipments->SelectOrDeselectEquipmentToDecompose(item);
}

void Inventory::RefreshEquipments() {
  if (OpenBag()) OpenBag()->equipments->RefreshEquipments();
}

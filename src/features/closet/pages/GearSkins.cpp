// Skins that gear and capes show in the place of their own look.
#include "core/Constants.h"
#include "data/ResourceManager.h"
#include "data/ResourceUnit.h"
#include "engine/controls/CustomDropdown.h"
#include "engine/input/ScreenChange.h"
#include "features/closet/Popup_Closet.h"
#include "features/equipment/EquipmentRules.h"
#include "items/cells/Cell_Item.h"
#include "net/messages/players.pb.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/lists/UITableView.h"

// Worn items are addressed by slot position. A slot beyond the end of the list gives the shared
// default item, whose data_id is 0, so callers can compare ids without asking whether the slot is
// filled.
static const network::TItem& WornAt(int slot) {
  const auto& worn = GetWornClothes().equipments();
  return slot < worn.size() ? worn[slot] : network::TItem::default_instance();
}

class Popup_Closet_GearSkin : public ClosetPage {
  FIELDS(ClosetPage, tab, stage, btEquipped, btNotGot, btEquip, dropdownGrade, tableSkin)
  ACTIONS(OnTab, OnFilter, OnSkinEquip)
 public:
  // The first call builds the sorted lists. Later calls only filter them again, so the order of
  // the skins holds while filters, tabs and selection change.
  void Refresh() override {
    if (kinds.empty()) InitField();
    Kind& kind = Shown();
    listed = OfGrade(kind.skins, OfferGrades(*dropdownGrade, {1, 2, 3, 4, 5, 6, 7}));
    // Falls back to the first listed skin only when nothing is selected yet. A selection made
    // earlier survives a change of grade, even if the new list doesn't contain it.
    if (!kind.selected && !listed.empty()) kind.selected = listed.front();
    tableSkin->Initialize(this, int(listed.size()), [this](int row, Cell_Item& cell) {
      const ResourceItem* skin = At(listed, row);
      cell.Refresh(skin).ShowSelected(skin == Shown().selected).ShowDimmed(!GetOwnedLook(skin->id));
      cell.RefreshCountText(WornAt(Shown().slot).data_id() == skin->id ? L("Popup_Closet_Equipped") : "");
      // A tap only moves the selection and draws again. Nothing is worn until the equip button is
      // pressed.
      cell.bt->SetOnClick(this, [this, skin] {
        Shown().selected = skin;
        Refresh();
      });
    });
    stage->btStory->node->SetActive(!listed.empty());
    RefreshAvatar(kind);
  }

  // Counts over all grades of the shown tab, not over the filtered list.
  std::string GetCountText() const override {
    const ItemRows& skins = Shown().skins;
    return ToGotText(int(GetOrderSkins(skins, SkinOrder::GOT).size()), int(skins.size()));
  }

  std::optional<ItemType> GetStatsType() const override { return tab->Value<ItemType>(); }

 private:
  // Each tab keeps its own slot, list and selection, so switching back finds the skin that was
  // selected there.
  struct Kind {
    int slot;
    ItemRows skins = {};
    const ResourceItem* selected = nullptr;
  };

  // Works only after InitField has filled the map: at() throws for a type without an entry.
  Kind& Shown() { return kinds.at(tab->Value<ItemType>()); }
  const Kind& Shown() const { return kinds.at(tab->Value<ItemType>()); }

  // The order stays while the screen is open, so that nothing moves under the finger.
  void InitField() {
    kinds = {{ItemType::GEAR_SKIN, {EquipSlot::GEAR_SKIN}}, {ItemType::CAPE_SKIN, {EquipSlot::CAPE_SKIN}}};
    for (auto& [type, kind] : kinds) {
      const auto& rows = ResourceManager::Get().GetItemsByType(type);
      kind.skins.assign(rows.begin(), rows.end());
      // Owned skins share the lowest key and come first. The others follow by falling grade: grade
      // 7 gives -7 and precedes grade 3 with -3. Equal keys keep the order of the tables.
      std::ranges::stable_sort(kind.skins, {},
                               [](auto* skin) { return GetOwnedLook(skin->id) ? INT_MIN : -skin->grade; });
      // Starts from the worn skin. Where this gives null, Refresh picks the first listed one.
      kind.selected = ResourceItem::Get(WornAt(kind.slot).data_id());
    }
  }

  // Also when the chosen grade has no skin: the buttons act on the selected one.
  void RefreshAvatar(const Kind& kind) {
    const ResourceItem* skin = kind.selected;
    const bool isOwned = skin && GetOwnedLook(skin->id), isWorn = skin && WornAt(kind.slot).data_id() == skin->id;
    // Wearing needs an owned skin that isn't worn yet. Without a selection the three buttons and
    // the stage are all hidden.
    btEquip->node->SetActive(isOwned && !isWorn);
    btEquipped->node->SetActive(isWorn);
    btNotGot->node->SetActive(skin && !isOwned);
    stage->node->SetActive(skin);
    if (!skin) return;
    std::vector<SkinLine> lines = GetSkinLines(*skin);
    for (SkinLine& line : lines) line.option = SkinLine::plain;
    stage->Show(*skin, lines);
    stage->btStory->SetOnClick(this, [skin] { Popup_Closet::Get()->ShowStory(*skin, skin->sprite.Get()); });
    SkeletonPlayer& figure = *stage->figure->avatar;
    // Undoes the shift that a cape may have left, because the same figure serves both tabs.
    figure.node->SetPosition({});
    if (skin->type == ItemType::CAPE_SKIN) {  // it hangs from shoulders that are not there
      constexpr float aboveGround = 90;
      // Centres the cape by its resting bounds: a centre at x = 12 moves the figure to x = -12.
      if (stage->figure->Show(skin)) figure.node->SetPosition({-figure.RestBounds().Center().x, aboveGround});
      return;
    }
    // A temporary item that carries nothing but the skin's id, so the player's own avatar can be
    // shown holding gear that may not be owned.
    network::TItem gear;
    gear.set_data_id(skin->id);
    const ResourceItem* avatar = GetData(MyPlayer::Get()->Public().avatar());
    stage->figure->Show(avatar ? avatar->Unit() : nullptr, &gear);
  }

  void OnTab() { Popup_Closet::Get()->Redraw(); }
  void OnFilter(int) { Refresh(); }

  void OnSkinEquip(bool equip) {
    const ItemPtr owned = GetOwnedLook(Shown().selected->id);
    if (equip && !owned) return;
    // Putting on sends the id of the owned item, while taking off sends the id of whatever lies in
    // the slot. Both are ids of the player's items, not of table rows.
    const int64_t id = equip ? owned->id() : WornAt(Shown().slot).id();
    auto changed = [this] { MeansAnother(btEquip->node->Parent()); };  // its button does the opposite now
    UseCashItem(this, id, {.param1 = int(equip)}, changed, {.skipRefreshEdge = true});
  }

  Ref<UITabBar_Old> tab;
  Ref<SkinStage> stage;
  Ref<AnimatedButton> btEquipped, btNotGot, btEquip;
  Ref<CustomDropdown> dropdownGrade;
  Ref<UITableView> tableSkin;

  std::map<ItemType, Kind> kinds;
  // Rows of the table refer to this list by index, so it has to outlive Refresh.
  ItemRows listed;
};
REGISTER(Popup_Closet_GearSkin)

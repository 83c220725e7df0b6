// The characters, and the skins or pieces of the one that is chosen.
#include <fmt/format.h>

#include "data/ResourceUnit.h"
#include "engine/controls/CustomDropdown.h"
#include "features/closet/Popup_Closet.h"
#include "items/cells/Cell_Skin.h"
#include "net/messages/players.pb.h"
#include "ui/lists/UITableView.h"

ENUM(SkinListing, SKINS, PIECES)

static const ResourceItem* WornSkin() { return ResourceItem::Get(MyPlayer::Get()->Public().avatar().data_id()); }

static void ShowInList(Cell_Skin& cell, const ResourceItem& skin, bool isSelected, bool canRise) {
  cell.Initialize(&skin).ShowSelected(isSelected).ShowDimmed(!GetOwnedLook(skin.id));
  cell.node->Find("Badge")->SetActive(canRise);
}

// Refresh rebuilds everything from the two selections, first the characters, then the list of the
// chosen one, then stage and buttons. Clicks and filters go through Choose, which changes the
// selections and refreshes. The later steps depend on the earlier ones having set a selection.
class Popup_Closet_Character : public ClosetPage {
  FIELDS(ClosetPage, stage, btEquipped, btNotGot, btEquip, btPromote, txtPromote, tableCharacter, tableSkin,
         objLeftArrow, objRightArrow, dropdownSkinType, dropdownGrade, goButtons)
  ACTIONS(OnFilter, OnScroll, OnPromote, OnSkinEquip, OnCombine)
 public:
  void Refresh() override {
    // Built anew each time, as the player's items may have changed. The selections outlast it
    // because they point to resource rows and not into this data.
    data.emplace();
    if (!resSelectedCharacter && WornSkin()) {
      // On the first showing the character of the worn skin is preselected. If it is not listed,
      // none is, and the stage and buttons stay hidden.
      auto worn = std::ranges::find(data->characters, WornSkin()->parentID, &ResourceItem::id);
      if (worn != data->characters.end()) resSelectedCharacter = *worn;
    }
    InitCharacter();
    for (Node* ofSkin : {stage->node, goButtons.Get()}) ofSkin->SetActive(resSelectedCharacter);
    if (!resSelectedCharacter) return;
    InitSkin();
    ShowSkin();
    ShowButtons();
  }

  // Needs a Refresh before it, which fills data.
  std::string GetCountText() const override { return ToGotText(data->gotCount, int(data->skins.size())); }
  std::optional<ItemType> GetStatsType() const override { return ItemType::AVATAR; }

 private:
  void InitCharacter() {
    auto fill = [this](int row, Cell_Skin& cell) {
      const ResourceItem* character = At(data->characters, row);
      ShowInList(cell, *character, character == resSelectedCharacter, HasUpgradableSkin(character->id));
      cell.bt->SetOnClick(this, [this, character] { Choose(character, nullptr); });
    };
    tableCharacter->Initialize(this, int(data->characters.size()), fill);
    OnScroll();
  }

  // The selection follows its line when that is promoted.
  void InitSkin() {
    const bool arePieces = dropdownSkinType->Chosen<SkinListing>() == SkinListing::PIECES;
    // The grades on offer come from the skins of all characters, so they do not change with the
    // chosen one.
    listed = data->Of(resSelectedCharacter->id, arePieces, OfferGrades(*dropdownGrade, GradesOf(data->skins)));
    if (std::ranges::count(listed, skinSelected) == 0) {
      // The old selection may have left the list through a promotion or a filter. Its line id
      // still finds the tier that replaced it; without an old selection the worn line is tried. If
      // neither is listed, PickSkin falls back to an owned skin, then to the first.
      const ResourceItem* ofLine = skinSelected ? skinSelected : WornSkin();
      skinSelected = PickSkin(listed, ofLine ? int(ofLine->skinParentID) : 0);
    }
    // An empty list leaves the character itself selected, since the stage and buttons below
    // dereference the selection.
    if (!skinSelected) skinSelected = resSelectedCharacter;
    tableSkin->Initialize(this, int(listed.size()), [this](int row, Cell_Skin& cell) {
      const ResourceItem* skin = At(listed, row);
      ShowInList(cell, *skin, skin == skinSelected, GetOwnedLook(skin->id) && IsUpgradable(skin->id));
      cell.bt->SetOnClick(this, [this, skin] { Choose(resSelectedCharacter, skin); });
    });
  }

  void ShowSkin() {
    const bool isPiece = skinSelected->type == ItemType::MATERIAL;
    // A piece has no look of its own here; the figure wears the item to which the piece points.
    stage->figure->Show(isPiece ? ResourceItem::Get(skinSelected->currentItemID) : skinSelected);
    stage->Show(*skinSelected, GetSkinLines(*skinSelected), [this](int option) {
      // Ownership is asked at the click, because the popup needs the id of the player's record and
      // not that of the kind.
      if (ItemPtr owned = GetOwnedLook(skinSelected->id))
        Popup_Closet::Get()->ShowPopup(fmt::format("Popup_SkinSubOptionChange:{}:{}", owned->id(), option));
    });
    stage->btStory->SetOnClick(this, [this] { OnStory(); });
  }

  void ShowButtons() {
    const bool isSkin = skinSelected->type == ItemType::AVATAR, isOwned = bool(GetOwnedLook(skinSelected->id));
    const bool isWorn = skinSelected == WornSkin();
    btEquipped->node->SetActive(isWorn);
    // A skin can be put on only if its character is owned as well.
    btEquip->node->SetActive(isSkin && isOwned && !isWorn && GetOwnedLook(skinSelected->parentID));
    btNotGot->node->SetActive(!isOwned);
    txtPromote->SetText(isSkin && isOwned ? "Popup_PromoteSkin" : "Popup_CraftSkin");
    btPromote->SetBadges(isSkin && isOwned && IsUpgradable(skinSelected->id));
    // An owned skin leads to promotion, another one to crafting, for which it needs a recipe.
    // Pieces offer neither, and the button then gives the reason as a toast.
    btPromote->GetInteractor()
        .Update(isSkin && (isOwned || skinSelected->recipeID > 0), "Popup_Closet_Toast_PromoteDisabled")
        .Apply();
  }

  void Choose(const ResourceItem* character, const ResourceItem* skin) {
    resSelectedCharacter = character;
    skinSelected = skin;
    // A null skin lets InitSkin choose anew, beginning with the worn line.
    Refresh();
  }

  // The old skin is dropped along with the filter, so the new list starts from its own default.
  void OnFilter(int) { Choose(resSelectedCharacter, nullptr); }

  void OnScroll() {
    // Arrows make sense only when the content is wider than its frame. The margin of 0.1 hides an
    // arrow shortly before its end is reached.
    const bool isLong = tableCharacter->content->Width() > tableCharacter->node->Width();
    objLeftArrow->SetActive(isLong && tableCharacter->Position().x > 0.1f);
    objRightArrow->SetActive(isLong && tableCharacter->Position().x < 0.9f);
  }

  void OnPromote() {
    // Promotion names the player's record, while crafting can only name the kind, as there is no
    // record to promote.
    const ItemPtr owned = GetOwnedLook(skinSelected->id);
    Popup_Closet::Get()->ShowPopup(owned ? fmt::format("Popup_PromoteSkin:{}", owned->id())
                                         : fmt::format("Popup_CraftSkin:{}", int(skinSelected->id)));
  }

  void OnSkinEquip() {
    RequestLook(this, skinSelected->id, false, {.withLoading = false, .notice = GameManager::Notice::None});
  }
  void OnCombine() { Popup_Closet::Get()->ShowPopup("Popup_Closet_Combine"); }

  void OnStory() {
    const ResourceUnit* unit = ResourceUnit::Get(resSelectedCharacter->id);
    const Picture* picture = unit ? unit->spriteIllust.Get() : nullptr;
    // The full illustration is preferred and the cropped one is the fallback; without a unit the
    // picture stays null.
    Popup_Closet::Get()->ShowStory(*resSelectedCharacter, picture || !unit ? picture : unit->spriteIllustCropped.Get());
  }

  Ref<SkinStage> stage;
  Ref<AnimatedButton> btEquipped, btNotGot, btEquip, btPromote;
  Ref<Label> txtPromote;
  Ref<UITableView> tableCharacter, tableSkin;
  Ref<Node> objLeftArrow, objRightArrow, goButtons;
  Ref<CustomDropdown> dropdownSkinType, dropdownGrade;

  std::optional<SkinData> data;
  ItemRows listed;
  const ResourceItem *resSelectedCharacter = nullptr, *skinSelected = nullptr;
};
REGISTER(Popup_Closet_Character)

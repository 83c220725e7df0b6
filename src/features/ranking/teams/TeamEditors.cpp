// The editors for a team's characters, their gear and their weapons.
#include "core/Constants.h"
#include "data/ResourceItem.h"
#include "data/ResourceUnit.h"
#include "features/equipment/Equipment.h"
#include "features/equipment/parts/Parts.h"
#include "features/inventory/bag/SlotGrid.h"
#include "features/pets/PetParts.h"
#include "features/ranking/teams/TeamEditor.h"
#include "features/shop/Shop.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/StatusCode.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "platform/PlatformManager.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/lists/UITabBar_Old.h"

// Begins with a padded empty team, so that code which indexes its slots finds an entry there even
// before Initialize has run.
TeamEditor::TeamEditor() : selectedPreset(std::make_unique<Team>(Padded({}))) {}
TeamEditor::~TeamEditor() = default;
// Assigns into the team that already exists; the pointer is const and stays the same for the
// editor's whole life.
void TeamEditor::Initialize(const Team& preset) { *selectedPreset = preset; }

// Nothing is validated at the end: however the editor is closed, `closed` gets the team as it
// stands at that moment. The reference points into the editor's own copy, so a receiver that needs
// the team later has to copy it.
void EditTeam(std::string_view link, const Team& team, OwnedCall<const Team&> closed) {
  auto* editor = dynamic_cast<TeamEditor*>(GameManager::Get().ShowPopup(link).Get());
  // When the link opens no popup, or one that is not a TeamEditor, `closed` is never called.
  if (!editor) return;
  editor->Initialize(Padded(team));
  editor->onHide.Add(editor, [editor, closed] { closed(*editor->selectedPreset); });
}

namespace {

// Null for an id that the player does not hold, which includes the 0 of an empty slot. The callers
// below test for it.
const ItemPtr& Owned(int64_t id) { return MyPlayer::Get()->GetItem(id); }
const ResourceItem* KindOf(int64_t id) { return Owned(id) ? GetData(*Owned(id)) : nullptr; }

// The result of Find is dereferenced at once, so the layout must hold a child such as "Character0"
// for each index asked for.
Node& Numbered(Node& parent, const char* name, int index) { return *parent.Find(name + std::to_string(index)); }

// In a <CharacterSlot>
void ShowCharacter(Node& slot, int64_t id) {
  // An id whose item is gone from the player is drawn like an empty slot, though it still stands
  // in the team.
  const ResourceItem* kind = KindOf(id);
  slot.Find<Image>("Icon")->SetPicture(kind ? kind->sprite.Get() : nullptr);
  slot.Find("None")->SetActive(!kind);
}

void ExplainCharacter(const ResourceItem* kind) {
  if (kind) Popup_ItemTooltip::Show("", "<size=35><color=#FFC528>" + GetRankStatText(*kind) + "</color></size>");
}

}  // namespace

// --- Characters

class Popup_RankHonor_Character : public TeamEditor {
  FIELDS(TeamEditor, tableCharacters, goSelected, goCenter, goSide)
  REDRAWS_ON(EDGE_SERVER_LOGINED)
  ACTIONS(OnSlot)
 public:
  void Initialize(const Team& preset) override {
    // The copy is filled first. The selection then starts at the first gap, so {11, 0, 0} selects
    // slot 1, and a full team selects slot 0.
    TeamEditor::Initialize(preset);
    selected = FirstEmptySlot(preset.avatar_item_ids());
  }

  void Refresh() override {
    for (int i = 0; i < teamSize; i++) {
      Node& slot = Numbered(*node, "Character", i);
      const ResourceItem* kind = KindOf(selectedPreset->avatar_item_ids(i));
      const ResourceUnit* unit = kind ? kind->Unit() : nullptr;
      slot.Find<Image>("Icon")->SetPicture(unit ? unit->spriteIllustCropped.Get() : nullptr);
      slot.Find<Label>("Name")->SetText(unit ? std::string(unit->name) : "");
      slot.Find("None")->SetActive(!unit);
      // There is one marker for all slots: it is hung under the selected one instead of each slot
      // having its own.
      if (i == selected) {
        goSelected->SetParent(&slot);  // and moves with it when the phone is turned
        goSelected->SetSiblingIndex(0);
      }
    }
    // Slot 1 has its own marker. The other slots share goSide, which is mirrored for those after
    // the middle.
    goCenter->SetActive(selected == 1);
    goSide->SetActive(selected != 1);
    goSide->SetScale({selected == 0 ? 1.0f : -1.0f, 1});
    const std::vector<const ResourceItem*> listed = ListCharacters();
    // The callback keeps its own copy of the list, because it can be called for a row after this
    // method has returned.
    tableCharacters->Initialize(this, int(listed.size()),
                                [this, listed](int row, Node& cell) { ShowRow(At(listed, row), cell); });
  }

 private:
  // Sets every part for owned and unowned characters alike, so a cell that showed another row
  // before keeps nothing of it. Owned characters get the Pick button, the others Shop.
  void ShowRow(const ResourceItem* kind, Node& cell) {
    const ItemPtr& owned = MyPlayer::Get()->GetItemByDataID(kind->id);
    const ResourceUnit* unit = kind->Unit();
    cell.Find<Image>("Face")->SetPicture(unit ? unit->spriteIcon.Get() : nullptr);
    cell.Find<Label>("Name")->SetText(unit ? std::string(unit->name) : "");
    cell.Find("Pick")->SetActive(owned != nullptr);
    // The id is 0 for a character that is not owned, but the button is hidden in that case.
    cell.Find<Button>("Pick")->SetOnClick(this, [this, id = owned ? owned->id() : 0] { Place(id); });
    cell.Find<Button>("Info")->SetOnClick(this, [kind] { ExplainCharacter(kind); });

    cell.Find("Shop")->SetActive(!owned);
    cell.Find<Button>("Shop")->SetOnClick(this, [this, kind] {
      const ResourceItem* offer = FindOfferOf(*kind, Tag::SKIN_SHOP);
      offer ? Buy(*kind, *offer) : Utility::ToToast(std::to_string(StatusCode::NOT_BUYABLE));
    });
  }

  void OnSlot(int slot) {
    selected = slot;
    Refresh();
  }

  // Fills the selected slot and moves on to the next gap. With {11, 0, 0} and slot 1 selected,
  // placing 12 gives {11, 12, 0} and selects slot 2. When no gap is left the selection stays where
  // it was.
  void Place(int64_t id) {
    PlaceInSlot(*selectedPreset->mutable_avatar_item_ids(), selected, id);
    OnSlot(FirstEmptySlot(selectedPreset->avatar_item_ids(), selected));
  }

  void Buy(const ResourceItem& character, const ResourceItem& offer) {
    // The answer comes later, so the two ids are copied instead of the references, and the popup
    // may have been closed by then.
    auto answered = [this, offerID = offer.id, characterID = character.id](int answer, int) {
      if (answer != OK || !IsOpen()) return;
      ::Buy(this, offerID);
      // The event names the character, while the purchase itself goes by the id of the offer.
      PlatformManager::LogEvent("Buy_Item", {{"Item_Id", std::to_string(characterID)}});
    };
    ConfirmPurchase({&offer}, {this, answered});
  }

  Ref<UITableView> tableCharacters;
  Ref<Node> goSelected, goCenter, goSide;
  int selected = 0;
};
REGISTER(Popup_RankHonor_Character)

// --- Gear and weapons: a tap on a candidate opens a panel, in which the player chooses its slot and confirms.

class PlacingEditor : public TeamEditor {
  FIELDS(TeamEditor, panelGuide, goChoice)
  ACTIONS(OnSlot, OnGuideOK, OnGuideCancel)
 public:
  void Refresh() override {
    // The item may have left the player's bag since it was tapped. Dropping it here closes the
    // panel, before anything below draws it.
    if (!Owned(candidateID)) candidateID = 0;
    panelGuide->SetActive(candidateID > 0);
    goChoice->opacity = candidateID > 0 ? 0 : 1;
    for (int i = 0; i < Slots().size(); i++) {
      Numbered(*node, "Slot", i)
          .Get<Cell_Item>()
          ->Refresh(Owned(Slots()[i]))
          .ShowSelected(candidateID > 0 && i == target);
    }
  }

 protected:
  // The list inside selectedPreset that is being edited. Ask for it anew each time: for weapons it
  // depends on the character shown.
  virtual TeamList& Slots() = 0;
  virtual void Explain(const ItemPtr& item) = 0;
  virtual void Place() { PlaceInSlot(Slots(), target, candidateID); }

  // The one way in and out of the panel: an id opens it, 0 closes it. The target is chosen again
  // each time, as the first gap, or slot 0 when all are filled.
  void Propose(int64_t id) {
    candidateID = id;
    target = FirstEmptySlot(Slots());
    Refresh();
  }

  // A tap has two meanings. With the panel closed it explains what is in the slot, if anything;
  // with it open it makes the slot the target, and nothing is placed before OK.
  void OnSlot(int slot) {
    if (candidateID == 0) return Owned(Slots()[slot]) ? Explain(Owned(Slots()[slot])) : void();
    target = slot;
    Refresh();
  }

  Ref<Node> panelGuide, goChoice;  // one covers the other
  int64_t candidateID = 0;         // 0 while the panel is closed
  int target = 0;

 private:
  void OnGuideOK() {
    // Place reads candidateID, so it has to come before Propose(0), which clears it.
    if (candidateID > 0) Place();
    Propose(0);
  }

  void OnGuideCancel() { Propose(0); }
};

class Popup_RankHonor_Equipment : public PlacingEditor {
  FIELDS(PlacingEditor, grid, panelGuideEquipped, panelGuideToCompare)
  ACTIONS(OnCharacter)
 public:
  void Started() override {
    // Both callbacks are set before the base class starts, so that a drawing which it sets off
    // finds them there. A cell without an item has a null titem.
    grid->filled.Set(this, [](Cell_Item& cell) {
      cell.ShowEquipped(cell.titem && IsWorn(*cell.titem)).ShowLocked(cell.titem && IsLocked(cell.titem->id()));
    });
    grid->tapped.Set(this, [this](const ItemPtr& item) { Propose(item->id()); });
    PlacingEditor::Started();
  }

  void Refresh() override {
    // The base goes first because it may drop the candidate, and the check further down relies on
    // that.
    PlacingEditor::Refresh();
    for (int i = 0; i < teamSize; i++)
      ShowCharacter(Numbered(*node, "Character", i), selectedPreset->avatar_item_ids(i));
    grid->Refresh();
    if (candidateID == 0) return;
    // What the target slot holds now, beside the candidate. For an empty slot the item is null and
    // Describe hides the panel.
    Describe(*panelGuideEquipped, Owned(Slots()[target]));
    Describe(*panelGuideToCompare, Owned(candidateID));
    // When the candidate already stands in the target slot the button says so, and pressing it
    // takes the piece out, by way of ToggleInSlot.
    panelGuide->Find("OK")->Find<Label>("Label")->SetText(
        L(Slots()[target] == candidateID ? "Popup_EquipmentInfo_Equipped" : "Popup_EquipmentInfo_Equip"));
  }

 private:
  // One list for the whole team, in which the slot number is also the number of the character who
  // wears the piece.
  TeamList& Slots() override { return *selectedPreset->mutable_clothes_item_ids(); }
  void Place() override { ToggleInSlot(Slots(), target, candidateID); }
  void Explain(const ItemPtr& item) override { ShowEquipmentInfo(item, EquipmentMode::VIEW_ONLY_WITH_OPTIONS); }
  void OnCharacter(int slot) {
    // A place without a character can neither be tapped as a target nor explained.
    if (selectedPreset->avatar_item_ids(slot) < 1) return;
    candidateID > 0 ? OnSlot(slot) : ExplainCharacter(KindOf(selectedPreset->avatar_item_ids(slot)));
  }

  static void Describe(Node& panel, const ItemPtr& item) {
    panel.SetActive(item != nullptr);
    if (!item) return;
    panel.GetInChildren<Cell_Item>()->Refresh(item);
    OptionRows main = ToRows(ToMainOptionStats(*item));
    // Prefix options are appended to the main ones, so both appear in one list, main options
    // first.
    std::ranges::move(ToRows(ToPrefixOptionStats(*item)), std::back_inserter(main));
    panel.Find<OptionList>("MainOptions")->Show(main);
    panel.Find<OptionList>("SubOptions")->Show(ToRows(ToSubOptionStats(*item)));
  }

  Ref<SlotGrid> grid;
  Ref<Node> panelGuideEquipped, panelGuideToCompare;
};
REGISTER(Popup_RankHonor_Equipment)

ENUM(TeamWeapons, USUAL, TRANSCENDENT)

class Popup_RankHonor_Weapon : public PlacingEditor {
  FIELDS(PlacingEditor, goCharacter, tab, table, cellCandidate)
  ACTIONS(OnStep, Refresh)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    // Clamped while still 64 bits wide, so a huge or negative token ends at the last or first
    // character and the cast to int loses nothing.
    character = int(std::clamp<int64_t>(FirstToken(tokens), 0, teamSize - 1));
  }

  void Refresh() override {
    PlacingEditor::Refresh();
    ShowCharacter(*goCharacter, selectedPreset->avatar_item_ids(character));
    cellCandidate->Refresh(Owned(candidateID));
    const std::vector<const ResourceItem*> listed = ListWeapons(tab->Value<TeamWeapons>() == TeamWeapons::TRANSCENDENT);
    // Looks the item up when a row is drawn or tapped, so both callbacks see its present state. A
    // weapon that the player lacks still gets a record, with level 0, and is drawn grey.
    auto weaponAt = [listed](int row) { return MyPlayer::Get()->GetOrCreateItem(At(listed, row)->id); };
    constexpr float grey = 0x5E / 255.0f;
    auto fill = [weaponAt, missing = Color{grey, grey, grey, 1}](int row, Cell_Item& cell) {
      const ItemPtr weapon = weaponAt(row);
      cell.Refresh(weapon).ShowNew(false);
      // Set in both cases, or a cell that was grey once would stay grey for an owned weapon.
      cell.imgIcon->color = weapon->level() > 0 ? Color() : missing;
    };
    table->Initialize(this, int(listed.size()), fill, [this, weaponAt](int row) { Choose(*weaponAt(row)); });
  }

 private:
  // Just the weapons of the character shown, so placing one can swap slots within that character
  // but never between two.
  TeamList& Slots() override { return *selectedPreset->mutable_weapons(character)->mutable_weapon_item_ids(); }
  void Explain(const ItemPtr& item) override { Popup_ItemTooltip::Show(*item); }

  void OnStep(int step) {
    // Adding teamSize keeps the sum from going negative: a step of -1 from character 0 gives
    // teamSize - 1.
    character = (character + step + teamSize) % teamSize;
    Propose(0);  // what was offered may be with the one before
  }

  void Choose(const network::TItem& weapon) {
    const int64_t id = weapon.id();
    if (weapon.level() < 1) return;  // one that was given up has left its record
    // Checked before the panel opens, since Place does not ask again. The answer holds for this
    // character alone, and OnStep drops the candidate on a change.
    const std::string reason = WhyNotCarried(*selectedPreset, character, id);
    reason.empty() ? Propose(id) : void(GameManager::Get().ShowAlert(L(reason)));
  }

  Ref<Node> goCharacter;
  Ref<UITabBar_Old> tab;
  Ref<UITableView> table;
  Ref<Cell_Item> cellCandidate;
  int character = 0;
};
REGISTER(Popup_RankHonor_Weapon)

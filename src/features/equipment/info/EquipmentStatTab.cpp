/*
 * Fills the stat page of the equipment popup and carries out its buttons. Refresh() redraws the
 * option lists, the tama summary and the buttons from the screen's current item. The click
 * handlers then send a request, switch the tab, or go on to another popup through a link that
 * carries the item id. After a wear request the new state is kept in isEquipped, and
 * RefreshButtons() drops it once the item data agrees.
 */
#include "data/GameData.h"
#include "data/ItemDisplay.h"
#include "data/ResourceItem.h"
#include "engine/input/ScreenChange.h"
#include "features/equipment/EquipmentRules.h"
#include "features/equipment/GearRequests.h"
#include "features/equipment/OptionRules.h"
#include "features/equipment/info/Popup_EquipmentInfo.h"
#include "features/inventory/Inventory.h"
#include "features/inventory/InventoryRules.h"
#include "items/ValueTexts.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "shell/items/ItemTexts.h"
#include "ui/OpenScreen.h"

// What a piece gives, the ways to the screens that change it, and putting it on.
class EquipmentStatTab : public EquipmentTab {
  FIELDS(EquipmentTab, mainOptions, subOptions, specialOptions, panelTamaOptions, imgTama, txtTamaName, txtTamaOptions,
         btTamaOption, txtDesc, panelShortcuts, btSubOptionChange, btUltimateOptionChange, btEquipmentInherit,
         btOrbManagement, panelButtons, btDecompose, btEquip, btRegister)
  ACTIONS(OnEquip, OnDecompose, OnRegister, OnTama, OnSubOptionChange, OnUltimateOptionChange, OnEquipmentInherit,
          OnClickOrbManagement)
 public:
  void Refresh() override {
    mainOptions->Show(ToRows(GetMainLines(Item()), "MainOptionFormat"));
    // Orbs and sub options share the subOptions list, so a piece with orbs shows those in place of
    // its sub options.
    if (Item().option().orbs().empty())
      RefreshSubOptionStats();
    else
      RefreshOrbOptionStats();
    RefreshSpecialOptions();
    RefreshTamaSummary();
    txtDesc->SetText(Screen().Row().desc);
    RefreshButtons();
  }

 private:
  // Dereferenced without a test, so the screen must hold an item whenever this tab refreshes or
  // handles a click.
  const network::TItem& Item() const { return *Screen().Item(); }
  // A state remembered from a request made here wins over the item data.
  bool IsEquipped() const { return isEquipped.value_or(IsWorn(Item())); }
  // For item 42 and "Popup_ManageOrb" this gives "Popup_ManageOrb:42"; callers append further
  // arguments after another colon.
  std::string LinkTo(std::string_view screen) const { return Utility::SFormat("{0}:{1}", screen, Item().id()); }

  void GoOnTo(const std::string& link) {
    Screen().ShowPopup(link);
    Screen().Hide();
  }

  void RefreshOrbOptionStats() {
    const std::string& emptyOrb = FindOrNone(GameData::Get().spritesByKey, "EmptyOrb");
    OptionRows rows;
    std::optional<size_t> firstEmpty;
    for (auto& [orb, line] : ToOrbOptionStats(Item())) {
      // The index is taken before the row is pushed, so it is that of the row about to be added.
      // With orbs at 0 and 2 and nothing at 1 and 3, firstEmpty is 1, and that row alone gets the
      // button.
      if (!orb && !firstEmpty) firstEmpty = rows.size();
      std::string icon = GetSpriteString(orb, emptyOrb);
      rows.push_back({ByFormat("OrbOptionFormat", line.optionName, line.valueString, line.valueRangeString, icon)});
    }
    subOptions->node->Find<Label>("Title")->SetText(L("Popup_EquipmentInfo_Orbs"));
    const bool canRegister = firstEmpty && Screen().IsOwnersView();
    if (canRegister) rows[*firstEmpty].button = "RegisterOrb";
    std::vector<Node*> lines = subOptions->Show(rows);
    if (!canRegister) return;
    // The copy capture matters: firstEmpty is a local that is gone by the time of the click. The
    // index becomes the last part of the link, as in "Popup_RegisterOrb:42:1".
    lines[*firstEmpty]->Find<AnimatedButton>("RegisterOrb")->SetOnClick(this, [=, this] {
      OpenScreen(LinkTo("Popup_RegisterOrb") + ":" + std::to_string(*firstEmpty));
    });
  }

  void RefreshSubOptionStats() {
    OptionRows rows = ToRows(ToSubOptionStats(Item()), "SubOptionFormat");
    // Pads with locked rows up to the maximum of the piece: 2 lines with a maximum of 4 get 2
    // locked ones, while 5 lines stay 5, as none may be cut. The inner max keeps a negative
    // maximum from turning into a huge size_t.
    rows.resize(std::max(rows.size(), size_t(std::max(Screen().Row().optionMaxCount, 0))), {.isLocked = true});
    subOptions->Show(rows);
  }

  void RefreshSpecialOptions() {
    OptionRows rows = GetElementRows(Item());
    // Weapon rows must come after the element rows, because the info button below is put on the
    // last row.
    std::ranges::move(GetWeaponRows(Item()), std::back_inserter(rows));
    const ResourceItem* weapon = GetWeaponOfSkill(Item().option().weapon_replace_skill_data_id());
    if (weapon) rows.back().button = "InfoButton";
    std::vector<Node*> lines = specialOptions->Show(rows);
    if (!weapon) return;
    lines.back()->Find<AnimatedButton>("InfoButton")->SetOnClick(this, [weapon] {
      if (weapon->specialDescs.empty()) return void(Popup_ItemTooltip::Show(weapon->id));
      const DescGroup& special = weapon->specialDescs[0];
      // The numbers in the tooltip follow the level of the player's own item of that weapon, not
      // the level of the piece shown.
      const int level = MyPlayer::Get()->GetOrCreateItem(weapon->id)->level();
      auto value = [level](const ConditionValue<float>& param) { return ColorStatMul("{0:0.#}", param, level, 0); };
      Popup_ItemTooltip::Show("", Utility::SFormat(special.desc, level, value(special.param1), value(special.param2),
                                                   value(special.param3), value(special.param4)));
    });
  }

  // The button label follows three states: "Release" with a tama set, "Register" with a free slot,
  // "Create" without a slot. The button itself just opens the tama tab, where the change is made.
  void RefreshTamaSummary() {
    panelTamaOptions->SetActive(HasTamaSlot(Item()));
    btTamaOption->node->SetActive(Screen().IsOwnersView());
    auto txtButton = btTamaOption->node->Find<Label>("Label");
    const network::TItem* tama = GetRegisteredTama(Item());
    const ResourceItem* kind = tama ? GetData(*tama) : nullptr;
    imgTama->SetPicture(kind ? GetIcon(*kind) : nullptr);
    if (!kind) {
      bool hasSlot = HasEnabledTamaSlot(Item());
      txtTamaName->SetText(L("Popup_EquipmentInfo_EmptyTamaOption"));
      txtTamaOptions->SetText(hasSlot ? L("Popup_EquipmentInfo_RegisterTama_Desc")
                                      : L("Popup_EquipmentInfo_CreateTamaSlot_Desc"));
      return txtButton->SetText(hasSlot ? L("Register") : L("Create"));
    }
    std::string text;
    for (const TamaLine& line : GetTamaLines(*tama)) text += line.text + "\n";
    txtTamaName->SetText(kind->name);
    txtTamaOptions->SetText(text);
    txtButton->SetText(L("Release"));
  }

  void RefreshButtons() {
    const Popup_EquipmentInfo& screen = Screen();
    const bool isGear = screen.Row().type == ItemType::GEAR;
    // Gear can change its options even with none listed; another type needs at least one weapon
    // option.
    const bool canReroll = isGear || !Item().option().weapon_options().empty();
    panelShortcuts->SetActive(screen.IsOwnersView() && (canReroll || IsOrbRegistered(Item())));
    btSubOptionChange->node->SetActive(canReroll);
    btUltimateOptionChange->node->SetActive(canReroll);
    btEquipmentInherit->node->SetActive(isGear);
    btOrbManagement->node->SetActive(IsOrbRegistered(Item()));

    // An empty optional never equals a bool, so this clears just a remembered state that the item
    // data has caught up with. It has to run before the IsEquipped() calls below, which then read
    // the item data again.
    if (isEquipped == IsWorn(Item())) isEquipped.reset();
    panelButtons->SetActive(screen.mode != EquipmentMode::VIEW_ONLY_WITH_OPTIONS);
    btRegister->node->SetActive(screen.mode == EquipmentMode::REGISTER);
    btDecompose->node->SetActive(screen.IsOwnersView());
    btEquip->node->SetActive(screen.IsOwnersView());
    btEquip->node->Find<Label>("Label")->SetText(IsEquipped() ? L("Popup_EquipmentInfo_Equipped")
                                                              : L("Popup_EquipmentInfo_Equip"));
    // Expiry blocks putting a piece on, but one that is already worn can still be taken off.
    btEquip->GetInteractor().Update(IsEquipped() || !screen.IsExpired(), "Popup_EquipmentInfo_Expired").Apply();
  }

  void OnEquip() {
    const bool isPutOn = !IsEquipped();
    // Checked again on the click, since the piece may have expired after the button was last
    // drawn; the refresh then turns the button off.
    if (isPutOn && Screen().IsExpired()) {
      Utility::ToToast("Popup_EquipmentInfo_Expired");
      return RefreshButtons();
    }
    const network::TItem* worn = GetWornInSlotOf(Screen().Row());
    // A different piece in the same slot leads to the comparison popup, and no request is sent
    // from here. Taking off skips this.
    if (isPutOn && worn && worn->id() != Item().id()) return GoOnTo(LinkTo("Popup_CompareEquipment"));
    // isPutOn is captured by value, so the callback stores the state that was asked for, whatever
    // IsEquipped() would say by then.
    RequestWear(&Screen(), Item(), isPutOn ? GearUse::WEAR : GearUse::TAKE_OFF, [this, isPutOn] {
      isEquipped = isPutOn;
      MeansAnother(btEquip->node);  // it does the opposite now
      RefreshButtons();
    });
  }

  void OnDecompose() {
    if (const Verdict verdict = MayDecompose(Item()); !verdict) return Utility::ToToast(TextOf(verdict));
    // With the inventory closed, the click just opens it: nothing is selected and this popup is
    // not hidden.
    if (!Inventory::IsOpen()) return void(OpenScreen("Popup_Inventory:1"));
    Inventory::SelectOrDeselectEquipmentToDecompose(Screen().Item());
    Screen().Hide();
  }

  void OnRegister() {
    if (IsLocked(Item().id())) return Utility::ToToast("Popup_EquipmentInfo_RegisterLockedAlert");
    // The registered() callback may close the screen itself, so the Ref is tested again before
    // Hide().
    Ref<Popup_EquipmentInfo> screen = &Screen();
    screen->registered();
    if (screen) screen->Hide();
  }

  void OnTama() { Screen().tabBar->SetSelectedTabIndex(Popup_EquipmentInfo::TAB_INDEX_TAMA); }
  // This link and the next open the same popup and differ in the last argument, 0 or 1.
  void OnSubOptionChange() { GoOnTo(LinkTo("Popup_EquipmentSubOptionChange") + ":0"); }
  void OnUltimateOptionChange() { GoOnTo(LinkTo("Popup_EquipmentSubOptionChange") + ":1"); }
  void OnEquipmentInherit() { GoOnTo(LinkTo("Popup_EquipmentInherit")); }
  void OnClickOrbManagement() { OpenScreen(LinkTo("Popup_ManageOrb")); }

  Ref<OptionList> mainOptions, subOptions, specialOptions;
  Ref<Node> panelTamaOptions, panelShortcuts, panelButtons;
  Ref<Image> imgTama;
  Ref<Label> txtTamaName, txtTamaOptions, txtDesc;
  Ref<AnimatedButton> btTamaOption, btSubOptionChange, btUltimateOptionChange, btEquipmentInherit, btOrbManagement,
      btDecompose, btEquip, btRegister;
  std::optional<bool> isEquipped;  // as it was changed here, until the field knows it
};
REGISTER(EquipmentStatTab)
